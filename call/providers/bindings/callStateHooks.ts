import { useCallback } from 'react';
import { type CallParticipant, EMPTY_CALL_VALUES as EMPTY } from '../../../clients/call';
import { useCall } from './contexts';
import { useObservable } from './useObservable';

const useCallState = () => useCall()?.state;

export const useCallCallingState = () => useObservable(useCallState()?.callingState$, EMPTY.callingState);
export const useCallMembers = () => useObservable(useCallState()?.members$, EMPTY.members);
export const useParticipants = () => useObservable(useCallState()?.participants$, EMPTY.participants);
export const useLocalParticipant = () => useObservable(useCallState()?.localParticipant$, undefined);
export const useDominantSpeaker = () => useObservable(useCallState()?.dominantSpeaker$, undefined);
export const useParticipantCount = () => useObservable(useCallState()?.participantCount$, 0);
export const useCallSession = () => useObservable(useCallState()?.session$, undefined);
export const useCallSettings = () => useObservable(useCallState()?.settings$, undefined);
export const useOwnCapabilities = () => useObservable(useCallState()?.ownCapabilities$, undefined);
export const useHasOngoingScreenShare = () => useObservable(useCallState()?.hasOngoingScreenShare$, false);
export const useIsCallLive = () => useObservable(useCallState()?.isLive$, false);
export const useIsCallHLSBroadcastingInProgress = () =>
  useObservable(useCallState()?.isHLSBroadcasting$, false);
export const useCallStartsAt = () => useObservable(useCallState()?.startsAt$, undefined);
export const useCallEndedAt = () => useObservable(useCallState()?.endedAt$, undefined);
export const useIncomingVideoSettings = () =>
  useObservable(useCallState()?.incomingVideoSettings$, EMPTY.incomingVideoSettings);

export function useHasPermissions(capability: string): boolean {
  const isHeld = useCallback((held?: readonly string[]) => held?.includes(capability) ?? false, [capability]);
  return useObservable(useCallState()?.ownCapabilities$, false, isHeld);
}

export function useCameraState() {
  const camera = useCall()?.camera;
  return {
    camera,
    direction: useObservable(camera?.state.direction$, undefined),
    optimisticIsMute: useObservable(camera?.state.optimisticIsMute$, true),
    selectedDevice: useObservable(camera?.state.selectedDevice$, undefined),
  };
}

export function useMicrophoneState() {
  const microphone = useCall()?.microphone;
  return { microphone, optimisticIsMute: useObservable(microphone?.state.optimisticIsMute$, true) };
}

/** Why microphone and camera failed when they were last switched on. Each message says what to do. */
export function useDeviceErrors(): Error[] {
  const call = useCall();
  const microphone = useObservable(call?.microphone.state.error$, undefined);
  const camera = useObservable(call?.camera.state.error$, undefined);
  return [microphone, camera].filter((error) => error !== undefined);
}

/** Whether this phone reaches neither the service nor anybody in the call. It keeps trying. */
export const useIsCutOff = () => useObservable(useCallState()?.isCutOff$, EMPTY.isCutOff);

/** Those whose phones are out of reach although this one's line is fine. Their last pictures stand still. */
export function useLostParticipants(): CallParticipant[] {
  const lost = useObservable(useCallState()?.lostSessions$, EMPTY.lostSessions);
  return useParticipants().filter(({ sessionId }) => lost.includes(sessionId));
}

const HOOKS = {
  useCallCallingState,
  useCallEndedAt,
  useCallMembers,
  useCallSession,
  useCallSettings,
  useCallStartsAt,
  useCameraState,
  useDeviceErrors,
  useDominantSpeaker,
  useHasOngoingScreenShare,
  useHasPermissions,
  useIncomingVideoSettings,
  useIsCallHLSBroadcastingInProgress,
  useIsCallLive,
  useIsCutOff,
  useLocalParticipant,
  useLostParticipants,
  useMicrophoneState,
  useOwnCapabilities,
  useParticipantCount,
  useParticipants,
};

/** The accessors of the current call's state. Each redraws on a change, and without a call gives an empty value. */
export const useCallStateHooks = () => HOOKS;
