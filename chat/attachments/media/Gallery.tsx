/*
 * Puts a message's media into one list, has a layout computed for it and draws that layout as
 * nested views: groups in the block, tiles in the groups. What the caller does not pass comes from
 * the message's context, and press handlers and the like travel on to the tiles untouched. The
 * outer component reads the overlay's context and hands down just its setter, so the memoized
 * inner one can skip a redraw when the rest of that context changes. Media beyond the last tile
 * appear as a count on it.
 */
import { memo, useMemo } from 'react';
import { View } from 'react-native';
import { useChatConfigContext } from '../../root/contexts/ChatConfigContext';
import { type MessageContextValue, useMessageContext } from '../../root/contexts/MessageContext';
import { type OverlayContextValue, useOverlayContext } from '../../root/contexts/OverlayContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import type { AttachmentPressProps } from '../AttachmentPressable';
import { buildGallery, MOST_TILES } from './buildGallery';
import { GalleryThumbnail } from './GalleryThumbnail';
import { getGalleryImageBorderRadius } from './getGalleryImageBorderRadius';

/** Whatever is left out is the message's. */
export type GalleryProps = AttachmentPressProps &
  Partial<Pick<MessageContextValue, 'alignment' | 'images' | 'message' | 'messageContentOrder' | 'videos'>> &
  Partial<Pick<OverlayContextValue, 'setOverlay'>>;

/** A message's pictures and videos as a block of up to four tiles. */
export function Gallery(props: GalleryProps) {
  const { setOverlay } = useOverlayContext();
  return <GalleryWithContext {...props} setOverlay={props.setOverlay ?? setOverlay} />;
}

Gallery.displayName = 'Gallery{messageItemView{gallery}}';

// Apart, because the overlay's context changes when a picture opens, which would wait for every tile of the chat.
const GalleryWithContext = memo(function GalleryWithContext(
  props: GalleryProps & Pick<OverlayContextValue, 'setOverlay'>,
) {
  const ofMessage = useMessageContext();
  // These defaults replace `undefined` but not `null`. Whatever is not named here ends up in
  // `overrides` and goes to the tiles.
  const {
    alignment = ofMessage.alignment,
    images = ofMessage.images,
    message = ofMessage.message,
    messageContentOrder: blocks = ofMessage.messageContentOrder,
    setOverlay,
    videos = ofMessage.videos,
    ...overrides
  } = props;
  const styles = useStyles();
  const sizeConfig = useTheme().theme.messageItemView.gallery;
  const { resizableCDNHosts } = useChatConfigContext();
  // Pictures come before videos whatever their order in the message. The list is memoized because
  // a new array on each render would also have the layout computed anew.
  const media = useMemo(() => [...(images ?? []), ...(videos ?? [])], [images, videos]);
  // `buildGallery` needs at least one item, so an empty list gives no layout and the component
  // draws nothing.
  const layout = useMemo(
    () => (media.length ? buildGallery({ images: media, resizableCDNHosts, sizeConfig }) : undefined),
    [media, resizableCDNHosts, sizeConfig],
  );
  // Stands below the hooks, which have to run in the same order on every render.
  if (!layout) return null;

  const { height, invertedDirections: inRows, thumbnailGrid, width } = layout;
  // True for a single picture or video in a message that has no other block, such as text. The
  // corner radii depend on it.
  const messageHasOnlyOneMedia = media.length === 1 && blocks?.length === 1 && blocks[0] === 'gallery';
  // Found by identity in the layout, so it is right for any number of groups. With seven media it
  // gets 7 − 4 = 3 as its count; with two the count is −2, which the tile treats as none.
  const lastTile = thumbnailGrid.flat().at(-1);
  const side = alignment === 'right' ? styles.atEnd : styles.atStart;

  return (
    <View
      style={[{ height, width }, side, !inRows && styles.sideBySide, styles.block]}
      testID="gallery-container"
    >
      {thumbnailGrid.map((tiles, colIndex) => {
        // The ids follow the direction, for example `gallery-row-1` or `gallery-column-0`, and the
        // tile ids build on them.
        const groupId = `gallery-${inRows ? 'row' : 'column'}-${colIndex}`;
        return (
          <View key={groupId} style={[inRows && styles.sideBySide, styles.group]} testID={groupId}>
            {tiles.map((tile, rowIndex) => {
              // Without a message a tile could not open anything, so it is left out while the
              // block keeps its size.
              if (!message) return null;
              const tileId = `${groupId}-item-${rowIndex}`;
              return (
                <GalleryThumbnail
                  borderRadius={getGalleryImageBorderRadius({
                    colIndex,
                    layout,
                    messageHasOnlyOneMedia,
                    rowIndex,
                    sizeConfig,
                  })}
                  key={tileId}
                  message={message}
                  moreCount={tile === lastTile ? media.length - MOST_TILES : 0}
                  overrides={overrides}
                  setOverlay={setOverlay}
                  testID={tileId}
                  thumbnail={tile}
                />
              );
            })}
          </View>
        );
      })}
    </View>
  );
});

/**
 * `flex: 1` gives the groups equal shares of the block, which is what the layout assumes when it
 * works out the pixels of a tile. `sideBySide` goes on the block when the groups are columns and
 * on the groups when they are rows.
 */
const useStyles = createStyles(({ messageItemView: { gallery } }) => ({
  atEnd: { alignSelf: 'flex-end' },
  atStart: { alignSelf: 'flex-start' },
  block: { gap: primitives.spacingXxs, maxWidth: '100%', ...gallery.galleryContainer },
  group: { flex: 1, gap: primitives.spacingXxs, ...gallery.galleryItemColumn },
  sideBySide: { flexDirection: 'row' },
}));
