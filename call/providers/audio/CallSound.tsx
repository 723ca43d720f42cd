import { useEffect } from 'react';
import { CallingState, videoLoggerSystem } from '../../../clients/call';
import { RemoteSound, tones } from '../../../platform';
import { useCallCallingState, useCallSettings, useParticipants } from '../bindings/callStateHooks';
import { useCall } from '../bindings/contexts';
import { useObservable } from '../bindings/useObservable';
import { leftToTray$ } from '../push/ringNotices';
import { defaultOutputRef, isSpeakerMuted$ } from './callManager';

const logger = videoLoggerSystem.getLogger('CallSound');

function useRingTone() {
  const call = useCall();
  const isLeftToTray = useObservable(leftToTray$, undefined)?.some((cid) => cid === call?.cid);
  const isRinging = useCallCallingState() === CallingState.RINGING && !isLeftToTray;
  const tone = call?.isCreatedByMe ? 'ringback' : 'ring';
  useEffect(() => {
    if (!isRinging) return;
    tones.play(tone).catch((error) => logger.warn('Failed to play the ring', error));
    return () => tones.stop(tone);
  }, [isRinging, tone]);
}

function useDefaultOutput() {
  const output = useCallSettings()?.audio.default_device;
  useEffect(() => {
    defaultOutputRef.current = output;
    return () => {
      defaultOutputRef.current = undefined;
    };
  }, [output]);
}

/** All that is heard of the current call: its ring, then the others' voices. */
export function CallSound() {
  useRingTone();
  useDefaultOutput();
  const muted = useObservable(isSpeakerMuted$, false);
  return useParticipants()
    .filter(({ isLocalParticipant }) => !isLocalParticipant)
    .flatMap(({ audioStream, screenShareAudioStream }) => [audioStream, screenShareAudioStream])
    .map((stream) => stream && <RemoteSound key={stream.id} stream={stream} muted={muted} />);
}
