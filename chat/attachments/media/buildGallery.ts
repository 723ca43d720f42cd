import { FileTypes, type MessageAttachment } from '../../../clients/chat';
import { clamp } from '../../../common';
import { getResizedImageUrl } from '../../ui/image/getResizedImageUrl';
import { localIdOf } from '../upload/localIdOf';
import { getUrlOfImageAttachment } from './getUrlOfImageAttachment';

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
  thumbnailGrid: GalleryTile[][];
}

export interface BuildGalleryParams {
  /** Pictures and videos in showing order, at least one. */
  images: MessageAttachment[];
  resizableCDNHosts?: string[];
  sizeConfig: GallerySizeConfig;
}

interface Arrangement {
  groups: MessageAttachment[][];
  inRows: boolean;
}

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

  if (ratio <= 1) {
    const height = fitHeight(original_height);
    const width = fitWidth(height * ratio);
    return { height: width === limits.maxWidth ? fitHeight(width / ratio) : height, width };
  }
  const width = fitWidth(original_width);
  const height = fitHeight(width / ratio);
  return { height, width: height === limits.maxHeight ? fitWidth(height * ratio) : width };
}

function arrangeTwo(images: MessageAttachment[]): Arrangement {
  const landscape = images.filter((image) => getAspectRatio(image) > 1);
  if (landscape.length === 2) return { groups: images.map((image) => [image]), inRows: true };
  return { groups: [[...landscape, ...images.filter((image) => getAspectRatio(image) <= 1)]], inRows: true };
}

/** The one that is farthest from square gets the long tile. */
function arrangeThree(images: MessageAttachment[]): Arrangement {
  const ratios = images.map(getAspectRatio);
  const [widest, narrowest] = [Math.max(...ratios), Math.min(...ratios)];
  const inRows = widest > 1 / Math.min(narrowest, 1);
  const leading = ratios.indexOf(inRows ? widest : narrowest);
  return { groups: [images.slice(leading, leading + 1), images.filter((_, at) => at !== leading)], inRows };
}

function arrange(images: MessageAttachment[]): Arrangement {
  if (images.length === 1) return { groups: [images], inRows: false };
  if (images.length === 2) return arrangeTwo(images);
  if (images.length === 3) return arrangeThree(images);
  return { groups: [images.slice(0, 2), images.slice(2, MOST_TILES)], inRows: true };
}

function buildThumbnail(image: MessageAttachment, size: Size, resizableCDNHosts?: string[]): GalleryTile {
  const { original_height, original_width, thumb_url, type } = image;
  const isSmall =
    original_height && original_width && original_height + original_width <= size.height + size.width;
  // Cropped by the service: a picture that was fitted into the tile would have to be blown up to cover it.
  const resized = (url?: string) =>
    url && !isSmall ? getResizedImageUrl({ ...size, resizableCDNHosts, resize: 'crop', url }) : url;
  const url = getUrlOfImageAttachment(image);
  return {
    flex: 1,
    localId: localIdOf(image),
    resizeMode: 'cover',
    thumb_url: resized(thumb_url),
    type,
    url: type === FileTypes.Video ? url : resized(url),
  };
}

/** Lays out a message's media from their recorded sizes alone, so that nothing moves when they load. */
export function buildGallery({ images, resizableCDNHosts, sizeConfig }: BuildGalleryParams): MediaGridLayout {
  const single = images.length === 1 ? images[0] : undefined;
  const { height, width } = single
    ? sizeOfSingle(single, sizeConfig)
    : { height: sizeConfig.gridHeight, width: sizeConfig.gridWidth };
  const { groups, inRows } = arrange(images);

  const thumbnailGrid = groups.map((group) => {
    const [across, down] = inRows ? [group.length, groups.length] : [groups.length, group.length];
    const tile = { height: height / down, width: width / across };
    return group.map((image) => buildThumbnail(image, tile, resizableCDNHosts));
  });
  return { height, invertedDirections: inRows, thumbnailGrid, width };
}
