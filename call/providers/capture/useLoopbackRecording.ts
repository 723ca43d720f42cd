import { useCallback, useEffect, useState } from 'react';
import { CallingState, getLoopbackStreams } from '../../../clients/call';
import { useCallCallingState, useLocalParticipant, useParticipantCount } from '../bindings/callStateHooks';
import { useCall } from '../bindings/contexts';
import { useObservable } from '../bindings/useObservable';
import {
  clearRecordings,
  getRecordings,
  LoopbackRecorder,
  type LoopbackRecordingOptions,
} from './LoopbackRecorder';

/** Lets someone who is alone in a call record how they look and sound to others. It stops when anybody comes. */
export function useLoopbackRecording() {
  const call = useCall();
  const callingState = useCallCallingState();
  const participantCount = useParticipantCount();
  const { loopbackAudioStream, loopbackVideoStream } = getLoopbackStreams(call, useLocalParticipant());
  const [recorder] = useState(() => new LoopbackRecorder());
  const recordingState = useObservable(recorder.state$, 'idle');

  useEffect(() => {
    if (callingState === CallingState.LEFT || callingState === CallingState.IDLE)
      recorder.stopQuietly('auto-stopping recording on call leave / end');
  }, [callingState, recorder]);

  useEffect(() => {
    if (recordingState !== 'idle' && participantCount > 1)
      recorder.stopQuietly('auto-stopping recording on participant count change');
  }, [participantCount, recorder, recordingState]);

  useEffect(() => () => recorder.stopQuietly('auto-stopping recording on unmount'), [recorder]);

  const startRecording = useCallback(
    (options?: LoopbackRecordingOptions) => recorder.start(call, options),
    [call, recorder],
  );

  return {
    clearRecordings,
    getRecordings,
    loopbackAudioStream,
    loopbackVideoStream,
    recordingState,
    startRecording,
    stopRecording: recorder.stop,
  };
}
