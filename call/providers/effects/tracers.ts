import { useEffect } from 'react';
import { combineLatest } from 'rxjs';
import { CallingState } from '../../../clients/call';
import { useAudioDeviceStatus } from '../audio/useAudioDeviceStatus';
import { useCall } from '../bindings/contexts';
import { useObservable } from '../bindings/useObservable';

/** Writes the time from the ring to the join to the call's tracer. */
export function useCallingExpWithCallingStateEffect(): void {
  const call = useCall();
  useEffect(() => {
    let rangAt: number | undefined;
    const subscription = call?.state.callingState$.subscribe((state) => {
      if (state === CallingState.RINGING) rangAt ??= Date.now();
      if (state !== CallingState.JOINED || rangAt === undefined) return;
      call.tracer.trace('ringToJoinMs', Date.now() - rangAt);
      rangAt = undefined;
    });
    return () => subscription?.unsubscribe();
  }, [call]);
}

/** Writes what microphone and camera deliver to the tracer, whenever one of them opens or closes. */
export function DeviceStats() {
  const call = useCall();
  useEffect(() => {
    if (!call) return;
    const streams$ = combineLatest([call.microphone.state.mediaStream$, call.camera.state.mediaStream$]);
    const subscription = streams$.subscribe((streams) => {
      const [microphone, camera] = streams.map((stream) => stream?.getTracks()[0]?.getSettings());
      call.tracer.trace('deviceStats', { microphone, camera });
    });
    return () => subscription.unsubscribe();
  }, [call]);
  return null;
}

/** Writes to the tracer when the system takes the microphone away, as for a telephone call, and gives it back. */
export function AudioInterruptionTracer() {
  const call = useCall();
  const track = useObservable(call?.microphone.state.mediaStream$, undefined)?.getAudioTracks()[0];
  useEffect(() => {
    if (!call || !track) return;
    const trace = ({ type }: Event) =>
      call.tracer.trace('audioInterruption', type === 'mute' ? 'began' : 'ended');
    track.addEventListener('mute', trace);
    track.addEventListener('unmute', trace);
    return () => {
      track.removeEventListener('mute', trace);
      track.removeEventListener('unmute', trace);
    };
  }, [call, track]);
  return null;
}

/** Writes every change of the sound's outputs to the tracer. */
export function AudioSessionDiagnosticsTracer() {
  const call = useCall();
  const status = useAudioDeviceStatus();
  useEffect(() => {
    if (status) call?.tracer.trace('audioSession', status);
  }, [call, status]);
  return null;
}
