import { useCallback } from 'react';
import { SectionList, type SectionListProps, Text, View } from 'react-native';
import type { Message, SearchSource } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { EmptyList } from '../../ui/indicators/emptyLists';
import { NotificationList } from '../../ui/notifications/NotificationList';
import { smallText } from '../../ui/textStyles';
import { directed, listStyles } from '../look';
import { FileAttachmentListLoadingSkeleton } from '../parts/skeletons';
import { BESIDE_KEYBOARD, useFirstSearch, useOnceTrue, useSearchList } from '../parts/useSearchList';
import { DetailsTarget, useChannelDetailsContext } from '../state/ChannelDetailsContext';
import {
  ChannelFileAttachmentListProvider,
  useChannelFileAttachmentListContext,
} from '../state/listContexts';
import {
  type AttachmentListEntry,
  type FileAttachmentListSection,
  keyOfEntry,
  useFileAttachmentListSections,
} from './entries';

export interface FileAttachmentListProps {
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

const renderHeader = ({ section }: { section: FileAttachmentListSection }) => (
  <FileAttachmentListSectionHeader title={section.title} />
);

function FileAttachmentListContent({ additionalSectionListProps }: FileAttachmentListProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { FileAttachmentItem, icons } = useComponentsContext();
  const { searchSource } = useChannelFileAttachmentListContext();
  const failure = t('channelDetails.fileAttachmentList.load.error', 'Failed to load files');
  const { error, items, loading, paging } = useSearchList(searchSource, {
    emitter: 'ChannelFileAttachmentList',
    message: failure,
    type: 'api:channel:query-file-attachments:failed',
  });
  useFirstSearch(searchSource);
  const isAnswered = useOnceTrue(Boolean(items));
  const sections = useFileAttachmentListSections(items);
  const renderItem = useCallback(
    ({ item }: { item: AttachmentListEntry }) => <FileAttachmentItem {...item} />,
    [FileAttachmentItem],
  );
  const noFiles = !isAnswered ? (
    <EmptyList icon={icons.Folder} title={failure} />
  ) : (
    <EmptyList
      icon={icons.Folder}
      subtitle={t('channelDetails.fileAttachmentList.empty.description', 'Share a file to see it here')}
      title={t('channelDetails.fileAttachmentList.empty.title', 'No files')}
    />
  );

  return (
    <View style={styles.container}>
      <SectionList
        {...BESIDE_KEYBOARD}
        {...paging}
        contentContainerStyle={styles.listContent}
        keyExtractor={keyOfEntry}
        ListEmptyComponent={loading || !(isAnswered || error) ? FileAttachmentListLoadingSkeleton : noFiles}
        renderItem={renderItem}
        renderSectionHeader={renderHeader}
        sections={sections}
        stickySectionHeadersEnabled
        style={styles.list}
        testID="file-attachment-list"
        {...additionalSectionListProps}
      />
      <NotificationList />
    </View>
  );
}

export function FileAttachmentList({ searchSource, ...props }: FileAttachmentListProps) {
  const { channel } = useChannelDetailsContext();
  if (!channel.cid) return null;
  return (
    <ChannelFileAttachmentListProvider channel={channel} searchSource={searchSource}>
      <DetailsTarget kind="file-attachment-list">
        <FileAttachmentListContent {...props} />
      </DetailsTarget>
    </ChannelFileAttachmentListProvider>
  );
}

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
