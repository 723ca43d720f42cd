import { useMessageInputContext } from '../../root/contexts/MessageInputContext';
import { useStateStore } from '../../root/useStateStore';
import type { AudioRecorderState } from './AudioRecorderManager';

export const idleRecordingStateSelector = ({ status }: AudioRecorderState) => ({
  isRecordingStateIdle: status === 'idle',
});

export const audioRecorderSelector = ({ micLocked, status }: AudioRecorderState) => ({
  isRecordingStateIdle: status === 'idle',
  micLocked,
  recordingStatus: status,
});

/** A part of the state of the screen's recorder. */
export const useRecorderState = <Picked>(selector: (state: AudioRecorderState) => Picked) =>
  useStateStore(useMessageInputContext().audioRecorderManager.state, selector);

/** For a voice action that nobody waits for: it has told the member of its failure already. */
export const told = () => {};
