/*
 * Lists the files shared in a channel, grouped under sticky section headers. FileAttachmentList
 * sets up the scope that provides a search source; the content below reads that source, runs the
 * search and turns the found items into sections. The search hook also returns the list props that
 * go with its loading, empty and failure settings. Pressing a row opens its file, as no handler is
 * passed to the items.
 */
import { useCallback } from 'react';
import { SectionList, type SectionListProps, Text, View } from 'react-native';
import type { Message, SearchSource } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { given } from '../../root/contexts/withInputs';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { NotificationList } from '../../ui/notifications/NotificationList';
import { smallText } from '../../ui/textStyles';
import { directed, listStyles } from '../look';
import { FileAttachmentListLoadingSkeleton } from '../parts/skeletons';
import { BESIDE_KEYBOARD } from '../parts/useSearchList';
import {
  ChannelFileAttachmentListProvider,
  ListScope,
  useChannelFileAttachmentListContext,
} from '../state/listContexts';
import {
  type AttachmentListEntry,
  type FileAttachmentListSection,
  keyOfEntry,
  useFileAttachmentListSections,
} from './entries';
import { useAttachmentSearch } from './useAttachmentSearch';

export interface FileAttachmentListProps {
  /**
   * Applied after the list's own props, so an entry here, such as renderItem or sections, replaces
   * the built-in one.
   */
  additionalSectionListProps?: Partial<SectionListProps<AttachmentListEntry, FileAttachmentListSection>>;
  /** In place of the search for the channel's files. */
  searchSource?: SearchSource<Message>;
}

export function FileAttachmentListSectionHeader({ title }: { title: string }) {
  const styles = useStyles();
  return (
    <View style={styles.sectionHeader}>
      <Text role="heading" style={styles.sectionHeaderText}>
        {title}
      </Text>
    </View>
  );
}

FileAttachmentListSectionHeader.displayName = 'FileAttachmentListSectionHeader{fileAttachmentList}';

/**
 * Defined outside the component, so the list receives the same function on every render.
 */
const renderHeader = ({ section }: { section: FileAttachmentListSection }) => (
  <FileAttachmentListSectionHeader title={section.title} />
);

function FileAttachmentListContent({ additionalSectionListProps }: FileAttachmentListProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { FileAttachmentItem, icons } = useComponentsContext();
  const { searchSource } = useChannelFileAttachmentListContext();
  // The hook is told what to show in each case: the folder icon and texts when there are no files,
  // the message and type to report when loading fails, and the skeleton for loading.
  const { items, listProps } = useAttachmentSearch(searchSource, {
    empty: {
      icon: icons.Folder,
      subtitle: t('channelDetails.fileAttachmentList.empty.description', 'Share a file to see it here'),
      title: t('channelDetails.fileAttachmentList.empty.title', 'No files'),
    },
    failure: {
      emitter: 'ChannelFileAttachmentList',
      message: t('channelDetails.fileAttachmentList.load.error', 'Failed to load files'),
      type: 'api:channel:query-file-attachments:failed',
    },
    Skeleton: FileAttachmentListLoadingSkeleton,
  });
  // SectionList takes sections rather than a flat array, so the found items are grouped before
  // they reach it.
  const sections = useFileAttachmentListSections(items);
  // Keeps its identity until FileAttachmentItem itself is replaced, so a render for another reason
  // does not hand the list a new function and make it redraw its rows.
  const renderItem = useCallback(
    ({ item }: { item: AttachmentListEntry }) => <FileAttachmentItem {...item} />,
    [FileAttachmentItem],
  );

  // The order of the spreads decides who wins: the keyboard settings first, then the props from
  // the search, then the fixed ones, and last the caller's additions. Moving the caller's spread
  // up would let the fixed props override it.
  return (
    <View style={styles.container}>
      <SectionList
        {...BESIDE_KEYBOARD}
        {...listProps}
        contentContainerStyle={styles.listContent}
        keyExtractor={keyOfEntry}
        renderItem={renderItem}
        renderSectionHeader={renderHeader}
        sections={sections}
        stickySectionHeadersEnabled
        style={styles.list}
        testID="file-attachment-list"
        {...given(additionalSectionListProps)}
      />
      <NotificationList />
    </View>
  );
}

/**
 * searchSource is taken out of the props and given to the scope alone; the content gets it back
 * through the context. The content must therefore stay below ListScope, because its context hook
 * would otherwise run outside the provider.
 */
export function FileAttachmentList({ searchSource, ...props }: FileAttachmentListProps) {
  return (
    <ListScope
      kind="file-attachment-list"
      Provider={ChannelFileAttachmentListProvider}
      searchSource={searchSource}
    >
      <FileAttachmentListContent {...props} />
    </ListScope>
  );
}

/**
 * The container, list and listContent styles used above come from listStyles. The section header
 * needs its background because it is sticky: rows scroll beneath it and would show through.
 */
const useStyles = createStyles(({ channelDetails: { fileAttachmentList }, semantics }) => ({
  ...listStyles(fileAttachmentList, primitives.spacingXl),
  sectionHeader: {
    backgroundColor: semantics.backgroundCoreSurfaceSubtle,
    paddingHorizontal: primitives.spacingMd,
    paddingVertical: primitives.spacingXs,
    ...fileAttachmentList.sectionHeader,
  },
  sectionHeaderText: {
    ...smallText,
    ...directed(),
    color: semantics.chatTextSystem,
    fontWeight: primitives.typographyFontWeightSemiBold,
    ...fileAttachmentList.sectionHeaderText,
  },
}));
