/*
 * Shows a channel's photos and videos as a three-column grid whose tiles open the image gallery.
 * MediaList puts the search source into a ListScope, and MediaListContent reads it back from the
 * context, so the content has to be rendered beneath that scope. The messages that the search
 * yields go two ways: useMediaList turns them into one tile for each attachment, and useOpenTile
 * keeps them for the gallery, so that a press can open the whole loaded set. Skeleton and tiles
 * take their size from the same hook, which keeps the grid in place when the answer arrives.
 */
import { useCallback } from 'react';
import { FlatList, type FlatListProps, View } from 'react-native';
import { FileTypes, type Message, type SearchSource } from '../../../clients/chat';
import { useImageGalleryContext } from '../../attachments/gallery/ImageGalleryContext';
import { getUrlOfImageAttachment } from '../../attachments/media/getUrlOfImageAttachment';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useOverlayContext } from '../../root/contexts/OverlayContext';
import { given } from '../../root/contexts/withInputs';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { isVideoPlayerAvailable } from '../../root/native/NativeHandlers';
import { useStableCallback } from '../../root/useStableCallback';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { SkeletonBlock } from '../../ui/indicators/SkeletonBlock';
import { NotificationList } from '../../ui/notifications/NotificationList';
import { square } from '../../ui/shapes';
import { useWindowContentWidth } from '../../ui/useWindowContentWidth';
import { listStyles } from '../look';
import { useChannelDetailsContext } from '../state/ChannelDetailsContext';
import { ChannelMediaListProvider, ListScope, useChannelMediaListContext } from '../state/listContexts';
import { type AttachmentListEntry, keyOfEntry, openFile, useMediaList } from './entries';
import type { MediaItemPress } from './MediaItem';
import { useAttachmentSearch } from './useAttachmentSearch';

export interface MediaListProps {
  additionalFlatListProps?: Partial<FlatListProps<AttachmentListEntry>>;
  /** In place of the search for the channel's photos and videos. */
  searchSource?: SearchSource<Message>;
}

/**
 * The length sets the number of columns in both the FlatList and the skeleton, and the divisor for
 * the tile side. The values themselves serve just as React keys.
 */
const COLUMNS = [0, 1, 2];
const GAP = primitives.spacingXxxs;

/**
 * Three columns leave two gaps between them, and these are taken off before the width is shared
 * out. With a content width of 304 and a gap of 2, for example, a side would be (304 - 4) / 3 =
 * 100. The result isn't rounded.
 */
const useTileSide = () => (useWindowContentWidth() - (COLUMNS.length - 1) * GAP) / COLUMNS.length;

/**
 * Draws six lines of three blocks, 18 in all, each as large as a real tile.
 */
export function MediaListLoadingSkeleton() {
  const styles = useStyles();
  const side = useTileSide();
  return (
    <View style={styles.gaps} testID="media-list-loading-skeleton">
      {[0, 1, 2, 3, 4, 5].map((line) => (
        <View key={line} style={styles.line}>
          {COLUMNS.map((column) => (
            <SkeletonBlock duration={1000} key={column} style={[square(side), styles.placeholder]} />
          ))}
        </View>
      ))}
    </View>
  );
}

MediaListLoadingSkeleton.displayName = 'MediaListLoadingSkeleton';

/** Opens a tile in the gallery, among all that is loaded. */
function useOpenTile(loaded: Message[] = []) {
  const { channel } = useChannelDetailsContext();
  const { imageGalleryStateStore } = useImageGalleryContext();
  const { setOverlay } = useOverlayContext();
  return useStableCallback(({ attachment, requesterNode }: MediaItemPress) => {
    const url = getUrlOfImageAttachment(attachment);
    // The gallery finds its starting picture by url, so an attachment without one has nothing to
    // open and the press is ignored.
    if (!url) return;
    // Without a video player the gallery couldn't play the video, so its address goes to openFile
    // and the gallery stays closed. Pictures skip this branch.
    if (attachment.type === FileTypes.Video && !isVideoPlayerAvailable()) return openFile(url);
    // Formatting waits for the press, so scrolling and loading more pages don't pay for it. The
    // list covers every loaded message, while the url says which attachment to start from.
    const messages = loaded.map((message) => channel.state.formatMessage(message));
    imageGalleryStateStore.openImageGallery({ channel, messages, requesterNode, selectedAttachmentUrl: url });
    // Comes after the store is filled, so that the gallery has its messages and its selected url
    // by the time it is shown.
    setOverlay('gallery');
  });
}

function MediaListContent({ additionalFlatListProps }: MediaListProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { icons, MediaItem } = useComponentsContext();
  const { searchSource } = useChannelMediaListContext();
  // The items are messages, not tiles, and may be undefined until there is an answer. The list
  // props carry the paging and whatever stands in for the rows while there are none.
  const { items, listProps } = useAttachmentSearch(searchSource, {
    empty: {
      icon: icons.Picture,
      subtitle: t('channelDetails.mediaList.empty.description', 'Share a photo or video to see it here'),
      title: t('channelDetails.mediaList.empty.title', 'No photos or videos'),
    },
    failure: {
      emitter: 'ChannelMediaList',
      message: t('channelDetails.mediaList.load.error', 'Failed to load media'),
      type: 'api:channel:query-media:failed',
    },
    Skeleton: MediaListLoadingSkeleton,
  });
  const tiles = useMediaList(items);
  const side = useTileSide();
  const open = useOpenTile(items);
  // Keeps its identity until the tile component, the press handler or the side changes. A new
  // window width gives a new side and so redraws the tiles.
  const renderItem = useCallback(
    ({ item }: { item: AttachmentListEntry }) => <MediaItem {...item} onPress={open} size={side} />,
    [MediaItem, open, side],
  );

  return (
    <View style={styles.container}>
      <FlatList
        {...listProps}
        columnWrapperStyle={styles.gaps}
        contentContainerStyle={[styles.gaps, styles.listContent]}
        data={tiles}
        keyExtractor={keyOfEntry}
        numColumns={COLUMNS.length}
        renderItem={renderItem}
        style={styles.list}
        testID="media-list"
        {...given(additionalFlatListProps)}
      />
      <NotificationList />
    </View>
  );
}

/**
 * The search source is taken out of the props here because the content gets it from the scope and
 * not from its own props.
 */
export function MediaList({ searchSource, ...props }: MediaListProps) {
  return (
    <ListScope kind="media-list" Provider={ChannelMediaListProvider} searchSource={searchSource}>
      <MediaListContent {...props} />
    </ListScope>
  );
}

/**
 * The gaps style is used twice in the FlatList: on the column wrapper it parts the tiles of a
 * line, on the content container it parts the lines. The skeleton has no column wrapper, so its
 * lines need the row direction spelled out.
 */
const useStyles = createStyles(({ channelDetails }) => ({
  ...listStyles(channelDetails.mediaList),
  gaps: { gap: GAP },
  line: { flexDirection: 'row', gap: GAP },
  placeholder: { borderRadius: primitives.radiusXxs, overflow: 'hidden' },
}));
