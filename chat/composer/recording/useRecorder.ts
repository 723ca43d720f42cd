import { useEffect } from 'react';
import type { MessageComposer } from '../../../clients/chat';
import { useMessageComposerContext } from '../../root/contexts/MessageComposerContext';
import { AudioRecorderManager } from './AudioRecorderManager';
import { KeptRecording } from './KeptRecording';
import { toVoiceAttachment } from './voiceAttachment';

const recorders = new WeakMap<MessageComposer, AudioRecorderManager>();

/** Brings back what the app's last run left. The controls would hide what is being written: there it is attached. */
async function restore(recorder: AudioRecorderManager, composer: MessageComposer) {
  const { attachmentManager, textComposer } = composer;
  // A quote is not in its way: the recording may be the reply.
  const isUnused = () => !textComposer.text.trim() && !attachmentManager.attachments.length;
  const recorded = await recorder.findKept(() => isUnused() || attachmentManager.isUploadEnabled);
  if (!recorded) return;
  if (isUnused()) return recorder.state.next(recorded);
  const attachment = toVoiceAttachment(recorded);
  recorder.reset();
  await attachmentManager.uploadFile(attachment);
}

/** What was said stays with the unfinished text of its chat, as long as that: it reaches no other, and outlasts the screen. */
export function useRecorder(): AudioRecorderManager {
  const { channel, thread } = useMessageComposerContext();
  const { messageComposer } = thread ?? channel;
  const recorder =
    recorders.get(messageComposer) ?? new AudioRecorderManager(new KeptRecording(messageComposer));
  recorders.set(messageComposer, recorder);

  useEffect(() => void restore(recorder, messageComposer), [messageComposer, recorder]);
  return recorder;
}
