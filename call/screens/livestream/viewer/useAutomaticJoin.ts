import { useEffect, useState } from 'react';
import { CallingState } from '../../../../clients/call';
import { useCallStateHooks } from '../../../providers/bindings/callStateHooks';
import { useCall } from '../../../providers/bindings/contexts';
import { useEverySecond } from '../useEverySecond';

const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 30_000;

/** "asap" joins as soon as the viewer may, "live" only once the livestream is live. */
export type JoinBehavior = 'asap' | 'live';

/** Joins the call when the time has come, unless the viewer has left it. */
export function useAutomaticJoin(behavior: JoinBehavior) {
  const call = useCall();
  const { useCallCallingState, useCallEndedAt, useIsCallLive, useOwnCapabilities } = useCallStateHooks();
  const callingState = useCallCallingState();
  const hasEnded = useCallEndedAt() !== undefined;
  const isLive = useIsCallLive();
  const mayJoinBackstage = useOwnCapabilities()?.includes('join-backstage') ?? false;
  const mayJoinEarly = useMayJoinEarly();
  const hasLeft = useLatch(callingState === CallingState.LEFT);
  const isTime =
    behavior === 'asap' ? isLive || mayJoinEarly || mayJoinBackstage : behavior === 'live' && isLive;
  const isDue = isTime && !hasLeft && !hasEnded && callingState === CallingState.IDLE;

  // A failed join is idle again at once, so the state alone would start the next one without a pause.
  const [{ failures, phase }, setTries] = useState({
    failures: 0,
    phase: 'ready' as 'ready' | 'joining' | 'pausing',
  });

  useEffect(() => {
    if (!call || !isDue || phase !== 'ready') return;
    setTries((before) => ({ ...before, phase: 'joining' }));
    call.join().then(
      () => setTries({ failures: 0, phase: 'ready' }),
      (error) => {
        console.error('Failed to join call', error);
        setTries((before) => ({ failures: before.failures + 1, phase: 'pausing' }));
      },
    );
  }, [call, isDue, phase]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each of them may end what spoke against the last try
  useEffect(() => {
    setTries((before) => ({ failures: 0, phase: before.phase === 'joining' ? 'joining' : 'ready' }));
  }, [behavior, isLive, mayJoinBackstage, mayJoinEarly]);

  useEffect(() => {
    if (phase !== 'pausing') return;
    const pause = Math.min(LONGEST_PAUSE_MS, FIRST_PAUSE_MS * 2 ** (failures - 1));
    const timer = setTimeout(() => setTries({ failures, phase: 'ready' }), pause);
    return () => clearTimeout(timer);
  }, [failures, phase]);
}

function useMayJoinEarly() {
  const { useCallSettings, useCallStartsAt } = useCallStateHooks();
  const aheadMs = 1000 * (useCallSettings()?.backstage.join_ahead_time_seconds ?? 0);
  const startsAt = useCallStartsAt();
  const [now, setNow] = useState(Date.now);
  const mayJoin = useLatch(startsAt !== undefined && now >= startsAt.getTime() - aheadMs);
  useEverySecond(startsAt !== undefined && !mayJoin, () => setNow(Date.now()));
  return mayJoin;
}

/** True from the first time that `value` is. */
function useLatch(value: boolean) {
  const [wasTrue, setWasTrue] = useState(value);
  if (value && !wasTrue) setWasTrue(true);
  return value || wasTrue;
}
