import { type ComponentProps, memo, useState } from 'react';
import { ScrollView, View } from 'react-native';
import {
  isLocalAudioAttachment,
  isLocalImageAttachment,
  isLocalVoiceRecordingAttachment,
  isVideoAttachment,
  type LocalAttachment,
} from '../../../clients/chat';
import { useAnimationsContext } from '../../root/animations/AnimationsContext';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useMessageComposer } from '../../root/contexts/MessageComposerContext';
import { useMessageInputContext } from '../../root/contexts/MessageInputContext';
import { useOwnCapabilitiesContext } from '../../root/contexts/OwnCapabilitiesContext';
import { isSoundPackageAvailable } from '../../root/native/NativeHandlers';
import { useStableCallback } from '../../root/useStableCallback';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { useAttachmentManagerState } from '../composerState';
import { Zooming } from '../Zooming';
import { useSteadyRow } from './useSteadyRow';

/** A card that filled the row would hide that there are more. */
const NEIGHBOUR_IN_SIGHT = primitives.spacingLg;

const idOf = ({ localMetadata }: LocalAttachment) => localMetadata.id;

const isSound = (attachment: LocalAttachment) =>
  isLocalVoiceRecordingAttachment(attachment) ||
  (isLocalAudioAttachment(attachment) && isSoundPackageAvailable());

/** The attachments of the message that is being written: sounds one under another, the rest in a row that scrolls. */
export const AttachmentUploadPreviewList = memo(function AttachmentUploadPreviewList() {
  const { attachments } = useAttachmentManagerState();
  const { audioRecordingSendOnComplete } = useMessageInputContext();
  // Such a recording only passes through the composer. One that stays, as in an edit, must be seen to be removed.
  const isPassing = (attachment: LocalAttachment) =>
    audioRecordingSendOnComplete &&
    isLocalVoiceRecordingAttachment(attachment) &&
    attachment.localMetadata.uploadState === 'pending';
  const sounds = attachments.filter((each) => isSound(each) && !isPassing(each));
  const others = attachments.filter((each) => !isSound(each));
  return (
    <>
      {sounds.length > 0 && <SoundBlock attachments={sounds} />}
      {others.length > 0 && <PreviewRow attachments={others} />}
    </>
  );
});

AttachmentUploadPreviewList.displayName =
  'AttachmentUploadPreviewList{messageComposer{attachmentUploadPreviewList}}';

export function AttachmentPreviewCell(props: ComponentProps<typeof Zooming>) {
  return <Zooming layout={useAnimationsContext().transitions.attachmentUploadPreviews.layout} {...props} />;
}

function SoundBlock({ attachments }: { attachments: LocalAttachment[] }) {
  return (
    <AttachmentPreviewCell style={useStyles().sounds}>
      {attachments.map((attachment) => (
        <AttachmentPreviewCell key={idOf(attachment)}>
          <Preview attachment={attachment} />
        </AttachmentPreviewCell>
      ))}
    </AttachmentPreviewCell>
  );
}

function PreviewRow({ attachments }: { attachments: LocalAttachment[] }) {
  const styles = useStyles();
  const { measureCell, scrollProps, spacerWidth } = useSteadyRow(attachments.map(idOf));
  // Measured around the row, which is no wider than its cells so that it zooms where they stand.
  const [room, setRoom] = useState<number>();
  const maxWidth = room ? room - (attachments.length > 1 ? NEIGHBOUR_IN_SIGHT : 0) : undefined;
  return (
    <View onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.width)}>
      <AttachmentPreviewCell style={styles.rowHolder}>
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
          <View style={[styles.spacer, { width: spacerWidth }]} />
        </ScrollView>
      </AttachmentPreviewCell>
    </View>
  );
}

/** Whatever is not picture, video or sound shows as a file, so that everything that would be sent can be removed. */
const Preview = memo(function Preview({ attachment }: { attachment: LocalAttachment }) {
  const slots = useComponentsContext();
  const { attachmentManager } = useMessageComposer();
  // Not the manager's `isUploadEnabled`: that is false in a full composer, but a retry needs no free place.
  const { uploadFile: mayUpload } = useOwnCapabilitiesContext();
  const props = {
    attachment,
    handleRetry: useStableCallback(
      (failed: LocalAttachment) => mayUpload && attachmentManager.uploadFile(failed),
    ),
    removeAttachments: useStableCallback((ids: string[]) => attachmentManager.removeAttachments(ids)),
  };
  if (isLocalImageAttachment(attachment)) return <slots.ImageAttachmentUploadPreview {...props} />;
  if (isSound(attachment)) return <slots.AudioAttachmentUploadPreview {...props} />;
  if (isVideoAttachment(attachment)) return <slots.VideoAttachmentUploadPreview {...props} />;
  return <slots.FileAttachmentUploadPreview {...props} />;
});

const useStyles = createStyles(({ messageComposer: { attachmentUploadPreviewList: slot } }) => ({
  sounds: { maxWidth: 560, width: '100%', ...slot.audioAttachmentsContainer },
  rowHolder: { alignSelf: 'flex-start', maxWidth: '100%' },
  row: { flexGrow: 0, ...slot.flatList },
  cells: { alignItems: 'flex-start' },
  cell: { flexDirection: 'row' },
  spacer: { pointerEvents: 'none' },
  separator: { width: primitives.spacingXs, ...slot.itemSeparator },
}));
