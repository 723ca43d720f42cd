/*
 * Works out the four corner radii of one tile in a media block. The tile's place in its group and
 * the group's place in the block become flags for down and across, and a corner at the block's
 * edge in both directions gets the outer radius.
 */
import { primitives } from '../../theme/tokens/primitives';
import type { GallerySizeConfig, MediaGridLayout } from './buildGallery';

export interface TilePlace {
  /** The group's position in the block. */
  colIndex: number;
  layout: MediaGridLayout;
  /** The bubble then gives the picture its lower corners. */
  messageHasOnlyOneMedia?: boolean;
  /** The tile's position in its group. */
  rowIndex: number;
  sizeConfig: GallerySizeConfig;
}

/**
 * True for a lone tile whose shorter side sits at its minimum; its outer corners then get the
 * medium radius too.
 */
function isSliver(
  { height, thumbnailGrid, width }: MediaGridLayout,
  { minHeight, minWidth }: GallerySizeConfig,
) {
  if (thumbnailGrid.flat().length !== 1) return false;
  return (height > width && width === minWidth) || (height < width && height === minHeight);
}

/** The block's outer corners are rounder than those between its tiles. */
export function getGalleryImageBorderRadius({
  colIndex,
  layout,
  messageHasOnlyOneMedia,
  rowIndex,
  sizeConfig,
}: TilePlace) {
  const { invertedDirections: inRows, thumbnailGrid: groups } = layout;
  const [numOfColumns, numOfRows] = [groups.length, groups[colIndex]?.length];
  const ofGroup = { first: colIndex === 0, last: colIndex + 1 === numOfColumns };
  const ofTile = { first: rowIndex === 0, last: rowIndex + 1 === numOfRows };
  // Inverted, the groups are stacked rows; otherwise they are columns. In two columns, the
  // second's top tile has down.first and across.last, so its top end corner is an outer one.
  const [down, across] = inRows ? [ofGroup, ofTile] : [ofTile, ofGroup];

  const outer = isSliver(layout, sizeConfig) ? primitives.radiusMd : primitives.radiusLg;
  const top = (isAtSide: boolean) => (down.first && isAtSide ? outer : primitives.radiusMd);
  const bottom = (isAtSide: boolean) => {
    if (messageHasOnlyOneMedia) return primitives.radiusNone;
    return down.last && isAtSide ? outer : primitives.radiusMd;
  };
  return {
    borderBottomEndRadius: bottom(across.last),
    borderBottomStartRadius: bottom(across.first),
    borderTopEndRadius: top(across.last),
    borderTopStartRadius: top(across.first),
  };
}
