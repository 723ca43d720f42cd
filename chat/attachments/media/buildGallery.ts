/*
 * Turns a list of attachments into a grid of tiles with fixed sizes, using the recorded dimensions
 * and the limits in the size config. One item gets a block fitted to its own ratio, while two or
 * more share the full grid, in rows or columns chosen from their ratios. Both paths end in the
 * same step, which makes the tile and requests a picture of about its pixels. Items that find no
 * place in the grid are dropped here, and the caller works out their number from `MOST_TILES`.
 */
import { FileTypes, type MessageAttachment } from '../../../clients/chat';
import { clamp } from '../../../common';
import { getResizedImageUrl } from '../../ui/image/getResizedImageUrl';
import { localIdOf } from '../upload/localIdOf';
import { getUrlOfImageAttachment } from './getUrlOfImageAttachment';

/**
 * Has to match the number of places in the largest grid, the two pairs at the end of
 * `buildGallery`, or the count on the last tile would be wrong.
 */
export const MOST_TILES = 4;

export type GallerySizeConfig = Record<`${'grid' | 'max' | 'min'}${'Height' | 'Width'}`, number>;

export interface GalleryTile {
  /** Its share of its group's length. */
  flex: number;
  localId?: string;
  resizeMode: 'contain' | 'cover';
  thumb_url?: string;
  type?: string;
  url?: string;
}

interface Size {
  height: number;
  width: number;
}

export interface MediaGridLayout extends Size {
  /** The groups are rows; otherwise they are columns. */
  invertedDirections?: boolean;
  /**
   * The outer list holds the groups and the inner ones their tiles.
   */
  thumbnailGrid: GalleryTile[][];
}

export interface BuildGalleryParams {
  /** Pictures and videos in showing order, at least one. */
  images: MessageAttachment[];
  resizableCDNHosts?: string[];
  sizeConfig: GallerySizeConfig;
}

/**
 * A missing or zero dimension counts as square, which also avoids dividing by zero. Other types
 * throw, so a caller must pass pictures and videos.
 */
export function getAspectRatio({ original_height, original_width, type }: MessageAttachment): number {
  if (type !== FileTypes.Image && type !== FileTypes.Video) {
    throw new Error('getAspectRatio() can only be called on an image attachment or video thumbnail');
  }
  return original_height && original_width ? original_width / original_height : 1;
}

function sizeOfSingle(image: MessageAttachment, limits: GallerySizeConfig): Size {
  const { original_height, original_width } = image;
  if (!original_height || !original_width) return { height: limits.gridHeight, width: limits.gridWidth };
  const ratio = getAspectRatio(image);
  const fitHeight = (height: number) => clamp(height, limits.minHeight, limits.maxHeight);
  const fitWidth = (width: number) => clamp(width, limits.minWidth, limits.maxWidth);

  // The longer side is fitted first and the other follows from it. For 1080 × 1920 with limits of
  // 120 to 192 for the height and 120 to 256 for the width, the height becomes 192 and the width
  // 192 × 0.5625 = 108, raised to 120.
  if (ratio <= 1) {
    const height = fitHeight(original_height);
    const width = fitWidth(height * ratio);
    // If the width was stopped at its upper limit, the height is taken from it again, to stay near
    // the photo's ratio.
    return { height: width === limits.maxWidth ? fitHeight(width / ratio) : height, width };
  }
  // The same for a wide picture, starting from the width. For 9000 × 100 it is 256, and the height
  // of 2.8 is raised to the lower limit of 120.
  const width = fitWidth(original_width);
  const height = fitHeight(width / ratio);
  return { height, width: height === limits.maxHeight ? fitWidth(height * ratio) : width };
}

interface TileParams extends Size, Pick<BuildGalleryParams, 'resizableCDNHosts'> {
  flex: number;
  image: MessageAttachment;
}

function buildThumbnail({ flex, image, resizableCDNHosts, ...size }: TileParams): GalleryTile {
  const { original_height, original_width, thumb_url, type } = image;
  // Compares the sums of both sides, so 100 × 100 is small for a tile of 128 × 96, as 200 ≤ 224.
  // Without recorded dimensions the picture is not taken as small and a resized one is requested.
  const isSmall =
    original_height && original_width && original_height + original_width <= size.height + size.width;
  // Cropped by the service: a picture that was fitted into the tile would have to be blown up to cover it.
  const resized = (url?: string) =>
    url && !isSmall ? getResizedImageUrl({ ...size, resizableCDNHosts, resize: 'crop', url }) : url;
  // For a video this is left as it is and just the still is resized.
  const url = getUrlOfImageAttachment(image);
  return {
    flex,
    localId: localIdOf(image),
    resizeMode: 'cover',
    thumb_url: resized(thumb_url),
    type,
    url: type === FileTypes.Video ? url : resized(url),
  };
}

interface GridParams extends BuildGalleryParams {
  /** The groups, each with the weights of its tiles. The images fill them in order. */
  grid: number[][];
  invertedDirections?: boolean;
}

function buildThumbnailGrid(params: GridParams): MediaGridLayout {
  const { grid, images, invertedDirections = false, resizableCDNHosts, sizeConfig } = params;
  const { gridHeight: height, gridWidth: width } = sizeConfig;
  // A copy, because `splice` below takes the items out and the caller's list must stay whole.
  const waiting = [...images];
  const thumbnailGrid = grid.map((weights) => {
    const sum = weights.reduce((total, weight) => total + weight);
    // Takes as many items as the group has weights. Of seven items in two pairs, three are left in
    // `waiting` and get no tile.
    return waiting.splice(0, weights.length).map((image, at) => {
      const flex = weights[at] ?? 1;
      // A group has an equal share of one direction and its tiles divide the other by weight. In
      // columns of `[[1], [1, 1]]` on 256 × 192, the first tile is 128 × 192 and the others are
      // 128 × 96.
      const [across, down] = invertedDirections
        ? [flex / sum, 1 / grid.length]
        : [1 / grid.length, flex / sum];
      return buildThumbnail({ flex, height: height * down, image, resizableCDNHosts, width: width * across });
    });
  });
  return { height, invertedDirections, thumbnailGrid, width };
}

function buildGalleryOfSingleImage({
  image,
  resizableCDNHosts,
  sizeConfig,
}: Omit<BuildGalleryParams, 'images'> & { image: MessageAttachment }): MediaGridLayout {
  const size = sizeOfSingle(image, sizeConfig);
  return { ...size, thumbnailGrid: [[buildThumbnail({ ...size, flex: 1, image, resizableCDNHosts })]] };
}

function buildGalleryOfTwoImages({ images, ...params }: BuildGalleryParams) {
  // Two wide pictures are stacked as rows. Otherwise both stand in one row, with a wide one moved
  // to the front: the ratios 0.5 and 2 come out as the second, then the first.
  const landscape = images.filter((image) => getAspectRatio(image) > 1);
  return buildThumbnailGrid({
    ...params,
    grid: landscape.length === 2 ? [[1], [1]] : [[1, 1]],
    images: [...landscape, ...images.filter((image) => getAspectRatio(image) <= 1)],
    invertedDirections: true,
  });
}

/** The one that is farthest from square gets the long tile. */
function buildGalleryOfThreeImages({ images, ...params }: BuildGalleryParams) {
  const ratios = images.map(getAspectRatio);
  const [widest, narrowest] = [Math.max(...ratios), Math.min(...ratios)];
  // Compares how far the widest and the narrowest are from square. For 0.75, 1.5 and 2, the 2
  // exceeds 1 ÷ 0.75 = 1.33, so the third gets a whole row. For 0.75, 0.5 and 1.5, the 1.5 does
  // not exceed 1 ÷ 0.5 = 2, so the second gets a whole column.
  const invertedDirections = widest > 1 / Math.min(narrowest, 1);
  // Among equal ratios the first one leads, and the other two keep their order.
  const leading = ratios.indexOf(invertedDirections ? widest : narrowest);
  return buildThumbnailGrid({
    ...params,
    grid: [[1], [1, 1]],
    images: [...images.slice(leading, leading + 1), ...images.filter((_, at) => at !== leading)],
    invertedDirections,
  });
}

/** Lays out a message's media from their recorded sizes alone, so that nothing moves when they load. */
export function buildGallery(params: BuildGalleryParams): MediaGridLayout {
  const { images } = params;
  const [image] = images;
  if (image && images.length === 1) return buildGalleryOfSingleImage({ ...params, image });
  if (images.length === 2) return buildGalleryOfTwoImages(params);
  if (images.length === 3) return buildGalleryOfThreeImages(params);
  // Four or more items share two rows of two. Both rows can use the same array because the weights
  // are just read.
  const pair = [1, 1];
  return buildThumbnailGrid({ ...params, grid: [pair, pair], invertedDirections: true });
}
