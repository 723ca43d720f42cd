/*
 * Shows the gallery's assets as square tiles in a list with several columns. Each asset becomes an
 * item that carries its own selectAndClose, so a pressed tile sets the store's currentIndex and
 * closes the sheet without knowing its place in the list. Tile and list both work out the column
 * count from the same prop and default, and they must agree for the rows to fill the width.
 */
import { useMemo } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { FileTypes } from '../../../clients/chat';
import { useChatConfigContext } from '../../root/contexts/ChatConfigContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { VideoPlayIndicator } from '../../ui/badges/VideoPlayIndicator';
import { DravelBottomSheetModalFlatList } from '../../ui/bottom-sheet/DravelBottomSheetModalFlatList';
import { BOTTOM_SHEET_MAX_WIDTH } from '../../ui/bottom-sheet/geometry';
import { getResizedImageUrl } from '../../ui/image/getResizedImageUrl';
import { SvgAwareImage } from '../../ui/image/SvgAwareImage';
import { centred, square } from '../../ui/shapes';
import { useWindowContentWidth } from '../../ui/useWindowContentWidth';
import { useImageGalleryContext, useImageGalleryState } from './ImageGalleryContext';
import type { ImageGalleryAsset, ImageGalleryState } from './ImageGalleryStateStore';

const DEFAULT_COLUMNS = 3;
const TILE_MARGIN = 1;

export interface ImageGalleryGridProps {
  closeGridView: () => void;
  numberOfImageGalleryGridColumns?: number;
}

interface GridItem extends ImageGalleryAsset {
  numberOfImageGalleryGridColumns?: number;
  selectAndClose: () => void;
}

/**
 * Paging leaves the same array in the state, so the items built from it below are not built again.
 */
const selectAssets = ({ assets }: ImageGalleryState) => assets;

function GridImage({ item }: { item: GridItem }) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { resizableCDNHosts } = useChatConfigContext();
  const rowWidth = Math.min(useWindowContentWidth(), BOTTOM_SHEET_MAX_WIDTH);
  // The margins are taken off so that a row adds up to the full width: 390 in 3 columns gives 130
  // each, a side of 128 and a margin of 1 on both sides. A column count of 0 falls back to the
  // default, which also avoids dividing by zero.
  const side = rowWidth / (item.numberOfImageGalleryGridColumns || DEFAULT_COLUMNS) - 2 * TILE_MARGIN;
  const isVideo = item.type === FileTypes.Video;
  // A video's uri is not a picture, so its still is used. Without a still the tile keeps its
  // background colour and the play mark.
  const url = isVideo ? item.thumb_url : item.uri;
  // A sheet full of whole photos would take a gigabyte.
  const uri = url && getResizedImageUrl({ ...square(side), resizableCDNHosts, resize: 'crop', url });

  return (
    <Pressable
      accessibilityLabel={t('imageGallery.grid.image.accessibilityLabel', 'Grid Image')}
      onPress={item.selectAndClose}
      role="button"
      style={[square(side), styles.tile]}
    >
      {uri ? <SvgAwareImage source={{ uri }} style={StyleSheet.absoluteFill} /> : null}
      {isVideo && (
        <View style={styles.playMark}>
          <VideoPlayIndicator size="md" />
        </View>
      )}
    </Pressable>
  );
}

const renderItem = ({ item }: { item: GridItem }) => <GridImage item={item} />;
/**
 * The id joins message and position, so the same picture sent twice still gets two keys.
 */
const keyOf = ({ id }: GridItem) => id;

/** All assets of the gallery as tiles, for its sheet. */
export function ImageGalleryGrid({ closeGridView, numberOfImageGalleryGridColumns }: ImageGalleryGridProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { imageGalleryStateStore: store } = useImageGalleryContext();
  const assets = useImageGalleryState(selectAssets);
  const columns = numberOfImageGalleryGridColumns || DEFAULT_COLUMNS;
  // Each item holds the index it had in this array. The memo depends on assets, so after a
  // deletion the indexes are counted afresh and a press selects the tile that was pressed.
  const items = useMemo(
    () =>
      assets.map((asset, index) => ({
        ...asset,
        numberOfImageGalleryGridColumns,
        selectAndClose() {
          store.currentIndex = index;
          closeGridView();
        },
      })),
    [assets, closeGridView, numberOfImageGalleryGridColumns, store],
  );

  return (
    <DravelBottomSheetModalFlatList<GridItem>
      accessibilityLabel={t('imageGallery.grid.list.accessibilityLabel', 'Image Grid')}
      contentContainerStyle={styles.content}
      data={items}
      // A list cannot change its number of columns.
      key={columns}
      keyExtractor={keyOf}
      numColumns={columns}
      renderItem={renderItem}
      role="group"
      style={styles.list}
      windowSize={5}
    />
  );
}

ImageGalleryGrid.displayName = 'ImageGalleryGrid{imageGallery{grid}}';

/**
 * The tile's margin is the one used to work out its side. A theme that sets another margin in
 * gridImage changes the sum of a row. playMark covers the whole tile and lets touches through, so
 * that the press reaches the tile.
 */
const useStyles = createStyles(({ imageGallery: { grid }, semantics }) => ({
  content: {
    backgroundColor: semantics.backgroundCoreApp,
    flexGrow: 1,
    marginTop: primitives.spacingSm,
    ...grid.contentContainer,
  },
  list: grid.container,
  playMark: { ...StyleSheet.absoluteFill, ...centred, pointerEvents: 'none' },
  tile: {
    backgroundColor: semantics.chatBgAttachmentIncoming,
    margin: TILE_MARGIN,
    overflow: 'hidden',
    ...grid.gridImage,
  },
}));
