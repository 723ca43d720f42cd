import { useCallback, useEffect } from 'react';
import {
  type Call,
  type CallParticipant,
  CallTypes,
  defaultSortPreset,
  hasAudio,
  hasScreenShare,
  hasVideo,
  type SortPreset,
  speakerLayoutSortPreset,
} from '../../../clients/call';
import { useCall } from './contexts';
import { useObservable } from './useObservable';

const rank = (participant: CallParticipant) =>
  (hasScreenShare(participant) ? 0 : 4) +
  (participant.pin ? 0 : 2) +
  (participant.isLocalParticipant ? 1 : 0);

/** Of two people the other one keeps the spotlight, whoever speaks. */
const otherPersonFirst: SortPreset = (a, b) => rank(a) - rank(b);

/** Orders the call's participants for the spotlight, those who share their screen first, while the caller is shown. */
export function useSpeakerLayoutSortPreset(call: Call | undefined, exactlyTwo: boolean): void {
  useEffect(() => {
    if (!call) return;
    call.setSortParticipantsBy(exactlyTwo ? otherPersonFirst : speakerLayoutSortPreset);
    return () =>
      call.setSortParticipantsBy(CallTypes.get(call.type)?.options.sortParticipantsBy ?? defaultSortPreset);
  }, [call, exactlyTwo]);
}

/** Whether nothing can come in this stream of theirs yet: it is there before the two phones are connected. */
export function useIsAwaited(
  { isLocalParticipant, sessionId }: CallParticipant,
  stream?: MediaStream,
): boolean {
  const isAmong = useCallback((sessions: string[]) => sessions.includes(sessionId), [sessionId]);
  const isConnecting = useObservable(useCall()?.state.awaitedSessions$, false, isAmong);
  return !isLocalParticipant && (!stream || isConnecting);
}

/** Whether their sound is published and not received yet. */
export const useIsAudioConnecting = (participant: CallParticipant): boolean =>
  useIsAwaited(participant, participant.audioStream) && hasAudio(participant);

/** Whether their picture is published and not received yet. */
export const useIsVideoConnecting = (participant: CallParticipant): boolean =>
  useIsAwaited(participant, participant.videoStream) && hasVideo(participant);
