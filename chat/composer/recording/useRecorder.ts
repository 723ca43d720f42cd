import { useEffect } from 'react';
import type { MessageComposer } from '../../../clients/chat';
import { useMessageComposerContext } from '../../root/contexts/MessageComposerContext';
import { AudioRecorderManager } from './AudioRecorderManager';
import { KeptRecording } from './KeptRecording';

const recorders = new WeakMap<MessageComposer, AudioRecorderManager>();

/** What was said stays with the unfinished text of its chat, as long as that: it reaches no other, and outlasts the screen. */
export function useRecorder(): AudioRecorderManager {
  const { channel, thread } = useMessageComposerContext();
  const { messageComposer } = thread ?? channel;
  const recorder =
    recorders.get(messageComposer) ?? new AudioRecorderManager(new KeptRecording(messageComposer));
  recorders.set(messageComposer, recorder);

  useEffect(() => {
    const { attachmentManager, textComposer } = messageComposer;
    // A quote is not in its way: the recording may be the reply.
    void recorder.restore(() => !textComposer.text.trim() && !attachmentManager.attachments.length);
  }, [messageComposer, recorder]);
  return recorder;
}
