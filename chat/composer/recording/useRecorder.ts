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
    void recorder.restore(() => messageComposer.compositionIsEmpty);
  }, [messageComposer, recorder]);
  return recorder;
}
