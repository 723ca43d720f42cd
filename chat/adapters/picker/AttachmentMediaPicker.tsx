/*
 * Shows the photo library as a grid that grows page by page. A `PhotoPager` holds the entries and
 * whether loading failed; `usePhotos` starts it, restarts it when the phone reports another
 * library selection, and hands its state to the list. Reaching the end of the list asks the pager
 * for more. After a failure a notice about denied access stands in the grid's place.
 */
import { useEffect, useMemo } from 'react';
import { FlatList } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useAttachmentPickerContext } from '../../root/contexts/AttachmentPickerContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { NativeHandlers } from '../../root/native/NativeHandlers';
import { useStateStore } from '../../root/useStateStore';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { AccessDenied, type AttachmentPickerContentProps } from './AttachmentPickerGenericContent';
import { renderAttachmentPickerItem, useCellSide } from './AttachmentPickerItem';
import { PhotoPager, type PhotoPagerState, type PickerEntry } from './PhotoPager';

export function AttachmentMediaPickerIcon() {
  const { Picture } = useComponentsContext().icons;
  return <Picture height={22} stroke={useTheme().theme.semantics.textTertiary} width={22} />;
}

const selectAll = ({ entries, hasFailed }: PhotoPagerState) => ({ entries, hasFailed });
const keyOf = ({ uri }: PickerEntry) => uri;

function usePhotos(pageSize: number) {
  // Another page size makes a new pager, and the effect below then loads its first page and moves
  // the subscription over to it.
  const pager = useMemo(() => new PhotoPager(pageSize), [pageSize]);
  useEffect(() => {
    void pager.loadMore();
    // The handler is optional, so there may be no subscription to end in the cleanup.
    const subscription = NativeHandlers.oniOS14GalleryLibrarySelectionChange?.(() => void pager.restart());
    return () => subscription?.unsubscribe();
  }, [pager]);
  return { ...useStateStore(pager.state, selectAll), loadMore: () => void pager.loadMore() };
}

/** Lets a fling pass over rows that were never drawn. Tiles that a theme restyles are measured. */
function useRowLayout() {
  const length = useCellSide();
  const isRestyled = Object.keys(useTheme().theme.attachmentPicker.image).length > 0;
  // With several columns the list asks for the layout of rows, not of single tiles. With a side of
  // 128, the row at index 3 starts at 384.
  return isRestyled ? undefined : (_: unknown, index: number) => ({ index, length, offset: index * length });
}

/** The phone's photos and videos. What is selected is what the composer holds: the grid keeps no selection. */
export function AttachmentMediaPicker({ height }: AttachmentPickerContentProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { numberOfAttachmentImagesToLoadPerCall, numberOfAttachmentPickerImageColumns: columns } =
    useAttachmentPickerContext();
  const { entries, hasFailed, loadMore } = usePhotos(numberOfAttachmentImagesToLoadPerCall);
  const getRowLayout = useRowLayout();

  // The hooks above have run by now, so the pager stays subscribed behind the notice and a restart
  // can bring the grid back.
  if (hasFailed) {
    const description = t(
      'attachmentPicker.photoLibrary.denied.description',
      'You have not granted access to the photo library.',
    );
    return <AccessDenied description={description} height={height} Icon={AttachmentMediaPickerIcon} />;
  }
  // A mounted `FlatList` refuses another `numColumns`, so `key` makes a new list when the number
  // of columns changes.
  return (
    <FlatList
      contentContainerStyle={styles.content}
      data={entries}
      getItemLayout={getRowLayout}
      initialNumToRender={4}
      key={columns}
      keyExtractor={keyOf}
      numColumns={columns}
      onEndReached={loadMore}
      renderItem={renderAttachmentPickerItem}
      showsVerticalScrollIndicator={false}
      testID="attachment-picker-list"
      updateCellsBatchingPeriod={16}
      // Every mounted tile holds a decoded picture.
      windowSize={9}
    />
  );
}

const useStyles = createStyles(({ attachmentPicker, semantics }) => ({
  content: {
    backgroundColor: semantics.backgroundCoreElevation1,
    flexGrow: 1,
    ...attachmentPicker.bottomSheetContentContainer,
  },
}));
