import { useEffect } from 'react';
import type { MessageComposer } from '../../../clients/chat';
import { useMessageComposerContext } from '../../root/contexts/MessageComposerContext';
import { AudioRecorderManager } from './AudioRecorderManager';
import { toRecorderState } from './voiceAttachment';

const recorders = new WeakMap<MessageComposer, AudioRecorderManager>();

/** Brings back what the app's last run left. The controls would hide what is being written: there it is attached. */
async function restore(recorder: AudioRecorderManager, composer: MessageComposer) {
  const { attachmentManager, client, textComposer } = composer;
  // A quote is not in its way: the recording may be the reply.
  const isUnused = () => !textComposer.text.trim() && !attachmentManager.attachments.length;
  // The controls would also hide the photos that come back after them.
  await client.unsentFiles.bringBack(composer);
  if (recorder.state.getLatestValue().status !== 'idle') return;
  const hasRoom = isUnused() || attachmentManager.isUploadEnabled;
  const recorded = hasRoom && client.unsentFiles.take(composer, 'voice-recording');
  if (!recorded) return;
  if (isUnused()) recorder.state.next(toRecorderState(recorded));
  else await attachmentManager.uploadFile(recorded);
}

/** What was said stays with the unfinished text of its chat, as long as that: it reaches no other, and outlasts the screen. */
export function useRecorder(): AudioRecorderManager {
  const { channel, thread } = useMessageComposerContext();
  const { messageComposer } = thread ?? channel;
  const recorder = recorders.get(messageComposer) ?? new AudioRecorderManager(messageComposer);
  recorders.set(messageComposer, recorder);

  useEffect(() => void restore(recorder, messageComposer), [messageComposer, recorder]);
  return recorder;
}
