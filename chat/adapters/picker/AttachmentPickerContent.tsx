/*
 * Draws the pane below the picker's bar for the kind of attachment selected last.
 * `AttachmentPickerContent` remembers that kind and chooses the component; files, polls and the
 * camera share one generic layout with a button, whose action comes from the message input's
 * context. The camera pane also acts without a tap when it mounts, and gives way to a notice once
 * it learns that access has to be granted in the settings.
 */
import { useEffect, useRef, useState } from 'react';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useMessageInputContext } from '../../root/contexts/MessageInputContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useAttachmentPickerState } from '../../root/state-hooks/useAttachmentPickerState';
import { useStableCallback } from '../../root/useStableCallback';
import { AttachmentCommandPicker } from './AttachmentCommandPicker';
import { AttachmentMediaPicker } from './AttachmentMediaPicker';
import {
  AccessDenied,
  type AttachmentPickerContentProps,
  AttachmentPickerGenericContent,
} from './AttachmentPickerGenericContent';

export function AttachmentFilePicker({ height }: AttachmentPickerContentProps) {
  const { t } = useTranslationContext();
  return (
    <AttachmentPickerGenericContent
      buttonText={t('attachmentPicker.files.label', 'Open Files')}
      description={t('attachmentPicker.files.description', 'Select files to share')}
      height={height}
      Icon={useComponentsContext().icons.FilePickerIcon}
      onPress={useMessageInputContext().pickFile}
    />
  );
}

export function AttachmentPollPicker({ height }: AttachmentPickerContentProps) {
  const { t } = useTranslationContext();
  // The dialog is optional, and without one the button does nothing. `sendMessage` is passed along
  // so that an app's own dialog can send the message itself.
  const { openPollCreationDialog, sendMessage } = useMessageInputContext();
  return (
    <AttachmentPickerGenericContent
      buttonText={t('attachmentPicker.poll.label', 'Create Poll')}
      description={t('attachmentPicker.poll.description', 'Create a poll and let everyone vote')}
      height={height}
      Icon={useComponentsContext().icons.PollThumbnail}
      onPress={() => openPollCreationDialog?.({ sendMessage })}
    />
  );
}

export interface AttachmentCameraPickerProps extends AttachmentPickerContentProps {
  videoOnly?: boolean;
}

/** Opens the camera by itself when it comes up. */
export function AttachmentCameraPicker({ height, videoOnly }: AttachmentCameraPickerProps) {
  const { t } = useTranslationContext();
  const { icons } = useComponentsContext();
  const { takeAndUploadImage } = useMessageInputContext();
  const [isBlocked, setIsBlocked] = useState(false);
  const take = useStableCallback(async () => {
    const result = await takeAndUploadImage(videoOnly ? 'video' : 'image');
    // A plain cancel leaves the pane as it is. Nothing here sets the flag back, so the notice
    // stays until the pane unmounts.
    if (result?.askToOpenSettings) setIsBlocked(true);
  });

  // Effects can run more than once for one mount, as in React's strict mode. The ref outlives such
  // a run and keeps the camera from opening twice.
  const hasOpened = useRef(false);
  useEffect(() => {
    if (!hasOpened.current) void take();
    hasOpened.current = true;
  }, [take]);

  if (isBlocked) {
    const description = t(
      'attachmentPicker.camera.denied.description',
      'You have not granted access to your camera',
    );
    return <AccessDenied description={description} height={height} Icon={icons.Camera} />;
  }
  return (
    <AttachmentPickerGenericContent
      buttonText={t('attachmentPicker.camera.label', 'Open Camera')}
      description={
        videoOnly
          ? t('attachmentPicker.camera.videoOnly.description', 'Take a video and share')
          : t('attachmentPicker.camera.description', 'Take a photo and share')
      }
      height={height}
      Icon={videoOnly ? icons.VideoIcon : icons.Camera}
      onPress={take}
    />
  );
}

/** The pane that was selected last: the selection is cleared before the sheet has slid away. */
export function AttachmentPickerContent({ height }: AttachmentPickerContentProps) {
  const { selectedPicker } = useAttachmentPickerState();
  const [pane, setPane] = useState(selectedPicker);
  // React allows a component to set its own state while rendering and renders it again at once;
  // the comparison ends that loop. When 'files' is cleared, `pane` stays 'files'.
  if (selectedPicker && selectedPicker !== pane) setPane(selectedPicker);

  switch (pane) {
    case 'images':
      return <AttachmentMediaPicker height={height} />;
    case 'files':
      return <AttachmentFilePicker height={height} />;
    // Both kinds return the same component in the same place, so React keeps its state. Going from
    // photo to video therefore neither opens the camera again nor forgets that it is blocked.
    case 'camera-photo':
    case 'camera-video':
      return <AttachmentCameraPicker height={height} videoOnly={pane === 'camera-video'} />;
    case 'polls':
      return <AttachmentPollPicker height={height} />;
    case 'commands':
      return <AttachmentCommandPicker />;
    // Reached while no kind has been selected yet.
    default:
      return null;
  }
}
