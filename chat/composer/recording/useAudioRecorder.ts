import { useEffect, useMemo } from 'react';
import type { LocalAttachment, MessageComposer } from '../../../clients/chat';
import { appState, microphone } from '../../../platform';
import { onAudioInterrupted } from '../../root/audio/interruptAudio';
import {
  useMessageComposer,
  useMessageComposerAPIContext,
  useMessageComposerContext,
} from '../../root/contexts/MessageComposerContext';
import type { VoiceActions } from '../../root/contexts/MessageInputContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useStableCallback } from '../../root/useStableCallback';
import type { AudioRecorderManager } from './AudioRecorderManager';
import { toVoiceAttachment } from './voiceAttachment';

export interface UseAudioRecorderOptions {
  audioRecorderManager: AudioRecorderManager;
  sendMessage: () => Promise<void>;
}

/** Locks a recording that outlasts the finger, so that the controls show with which it can be sent or deleted. */
export function keepInReach(recorder: AudioRecorderManager) {
  if (recorder.state.getLatestValue().recording) recorder.micLocked = true;
}

/** For when the member can no longer see or reach the recording. It is kept. */
export async function interruptRecording(recorder: AudioRecorderManager) {
  keepInReach(recorder);
  await recorder.stopRecording().catch((error) => console.warn('A recording could not be stopped', error));
}

let lastStarted: AudioRecorderManager | undefined;

/** There is one microphone. The chat under a thread would go on showing a recording that hears nothing any more. */
function takeMicrophone(recorder: AudioRecorderManager) {
  if (lastStarted && lastStarted !== recorder) void interruptRecording(lastStarted);
  lastStarted = recorder;
}

/** An edit comes first: what was recorded would hide it, and go into the edited message in place of a new one. */
function useSetAsideForEdits(recorder: AudioRecorderManager) {
  const isEditing = Boolean(useMessageComposerContext().editing);
  useEffect(() => {
    if (!isEditing) return;
    let isOver = false;
    let bringBack = () => {};
    void interruptRecording(recorder).then(() => {
      if (!isOver) bringBack = recorder.setAside();
    });
    return () => {
      isOver = true;
      bringBack();
    };
  }, [isEditing, recorder]);
}

/** The composer's four voice actions. No recording runs on when the caller is gone, when a call comes, or where the microphone hears nothing. */
export function useAudioRecorder({
  audioRecorderManager: recorder,
  sendMessage,
}: UseAudioRecorderOptions): VoiceActions {
  const composer = useMessageComposer();
  const { clearEditingState } = useMessageComposerAPIContext();
  const { t } = useTranslationContext();

  const startVoiceRecording = useStableCallback(() => {
    // A saved edit that fails from now on must not come back and cut the speaker off.
    if (!composer.editedMessage) clearEditingState();
    takeMicrophone(recorder);
    return recorder.startRecording();
  });

  const stopVoiceRecording = useStableCallback(async (discard?: boolean) => {
    try {
      await recorder.stopRecording(discard);
    } catch (error) {
      keepInReach(recorder);
      const text = t(
        'messageInput.audioRecorder.failed.error',
        'The recording failed. Delete it and try again.',
      );
      composer.notify('audioRecording:stop:failed', text);
      throw error;
    }
  });

  function refuseUpload() {
    keepInReach(recorder);
    if (!composer.attachmentManager.hasRoom()) return;
    const text = t(
      'messageInput.audioRecorder.notAllowed.error',
      "You can't send voice messages in this chat.",
    );
    composer.notify('validation:audio:recording:blocked', text);
  }

  const isActive = useStableCallback((candidate: MessageComposer) => candidate === composer);

  async function send(attachment: LocalAttachment) {
    const { attachmentManager } = composer;
    attachmentManager.upsertAttachments([attachment]);
    try {
      // During the stop the screen may have turned to another chat, whose unfinished message must not go out.
      await (isActive(composer) ? sendMessage() : composer.send());
    } catch {
      // Refused, as while a file uploads, it is still in the composer. Uploaded, it shows there.
      if (attachmentManager.attachments.includes(attachment)) await attachmentManager.uploadFile(attachment);
    }
  }

  const uploadVoiceRecording = useStableCallback(async (sendOnComplete: boolean) => {
    const { attachmentManager } = composer;
    const finished = recorder.state.getLatestValue();
    try {
      await stopVoiceRecording();
      // An earlier press may have taken or deleted it meanwhile.
      if (!finished.recording || recorder.state.getLatestValue().recording !== finished.recording) return;
      if (!attachmentManager.isUploadEnabled) return refuseUpload();

      const attachment = toVoiceAttachment(finished);
      recorder.reset();
      if (!sendOnComplete) return await attachmentManager.uploadFile(attachment);
      void send(attachment);
    } catch (error) {
      console.warn('Error uploading voice recording: ', error);
    }
  });

  useEffect(() => {
    const stop = () => void interruptRecording(recorder);
    const undo = onAudioInterrupted(stop);
    // Not a pending start: the question for the permission takes the app out of the front, too.
    const isRecording = () => recorder.state.getLatestValue().status === 'recording';
    const undoBackground = appState.onChange((state) => {
      if (state === 'background' && !microphone.hearsInBackground && isRecording()) stop();
    });
    return () => {
      undo();
      undoBackground();
      stop();
    };
  }, [recorder]);
  useSetAsideForEdits(recorder);

  return useMemo(
    () => ({
      deleteVoiceRecording: () => stopVoiceRecording(true),
      startVoiceRecording,
      stopVoiceRecording,
      uploadVoiceRecording,
    }),
    [startVoiceRecording, stopVoiceRecording, uploadVoiceRecording],
  );
}
