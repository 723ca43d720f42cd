import { type ComponentProps, memo } from 'react';
import { ScrollView, View } from 'react-native';
import { isLocalImageAttachment, isVideoAttachment, type LocalAttachment } from '../../../clients/chat';
import { useAnimationsContext } from '../../root/animations/AnimationsContext';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useMessageComposer } from '../../root/contexts/MessageComposerContext';
import { useOwnCapabilitiesContext } from '../../root/contexts/OwnCapabilitiesContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { useAttachmentManagerState } from '../composerState';
import { Zooming } from '../Zooming';
import { useSteadyRow } from './useSteadyRow';

/** A card that filled the row would hide that there are more. */
const NEIGHBOUR_IN_SIGHT = primitives.spacingLg;

const idOf = ({ localMetadata }: LocalAttachment) => localMetadata.id;

/** The attachments of the message that is being written, in one row that scrolls. */
export const AttachmentUploadPreviewList = memo(function AttachmentUploadPreviewList() {
  const { attachments } = useAttachmentManagerState();
  return attachments.length ? <PreviewRow attachments={attachments} /> : null;
});

AttachmentUploadPreviewList.displayName =
  'AttachmentUploadPreviewList{messageComposer{attachmentUploadPreviewList}}';

export function AttachmentPreviewCell(props: ComponentProps<typeof Zooming>) {
  return <Zooming layout={useAnimationsContext().transitions.attachmentUploadPreviews.layout} {...props} />;
}

function PreviewRow({ attachments }: { attachments: LocalAttachment[] }) {
  const styles = useStyles();
  const { measureCell, scrollProps, spacerWidth, viewportWidth } = useSteadyRow(attachments.map(idOf));
  const maxWidth = viewportWidth
    ? viewportWidth - (attachments.length > 1 ? NEIGHBOUR_IN_SIGHT : 0)
    : undefined;
  return (
    <ScrollView
      contentContainerStyle={styles.cells}
      horizontal
      keyboardShouldPersistTaps="always"
      scrollEventThrottle={16}
      showsHorizontalScrollIndicator={false}
      style={styles.row}
      testID="attachment-upload-preview-list"
      {...scrollProps}
    >
      {attachments.map((attachment, index) => (
        <AttachmentPreviewCell
          key={idOf(attachment)}
          onLayout={measureCell(idOf(attachment))}
          style={[styles.cell, { maxWidth }]}
        >
          {index > 0 && <View style={styles.separator} />}
          <Preview attachment={attachment} />
        </AttachmentPreviewCell>
      ))}
      <View style={{ width: spacerWidth }} />
    </ScrollView>
  );
}

/** Whatever is neither picture nor video shows as a file, so that everything that would be sent can be removed. */
const Preview = memo(function Preview({ attachment }: { attachment: LocalAttachment }) {
  const slots = useComponentsContext();
  const { attachmentManager } = useMessageComposer();
  // Not the manager's `isUploadEnabled`: that is false in a full composer, but a retry needs no free place.
  const { uploadFile: mayUpload } = useOwnCapabilitiesContext();
  const props = {
    attachment,
    handleRetry: (failed: LocalAttachment) => mayUpload && attachmentManager.uploadFile(failed),
    removeAttachments: (ids: string[]) => attachmentManager.removeAttachments(ids),
  };
  if (isLocalImageAttachment(attachment)) return <slots.ImageAttachmentUploadPreview {...props} />;
  if (isVideoAttachment(attachment)) return <slots.VideoAttachmentUploadPreview {...props} />;
  return <slots.FileAttachmentUploadPreview {...props} />;
});

const useStyles = createStyles(({ messageComposer: { attachmentUploadPreviewList: slot } }) => ({
  row: { flexGrow: 0, ...slot.flatList },
  cells: { alignItems: 'flex-start' },
  cell: { flexDirection: 'row' },
  separator: { width: primitives.spacingXs, ...slot.itemSeparator },
}));
