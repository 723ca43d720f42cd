import { useEffect } from 'react';
import { type Call, CallingState, videoLoggerSystem } from '../../../clients/call';
import { useCalls } from '../bindings/contexts';
import { useObservable } from '../bindings/useObservable';
import { acceptedInTray$, endRing } from './ringNotices';

const logger = videoLoggerSystem.getLogger('push');

const isRinging = (call: Call) => call.state.callingState === CallingState.RINGING;

/** Only one call is shown, so the one that was chosen takes the place of the others. */
function accept(call: Call, calls: readonly Call[]) {
  for (const other of calls.filter((each) => each !== call))
    void other.leave(
      isRinging(other) ? { reject: true, reason: other.isCreatedByMe ? 'cancel' : 'busy' } : {},
    );
  call.join().catch((error) => logger.warn('Failed to join the accepted call', error));
}

/** The server knows one token for each session, which the app registers: it serves for calls too. */
function useInitAndroidTokenAndRest() {
  const calls = useCalls();
  const acceptedCid = useObservable(acceptedInTray$, undefined);

  useEffect(() => {
    const subscriptions = calls.map((call) =>
      call.state.callingState$.subscribe(() => isRinging(call) || void endRing(call.cid)),
    );
    return () => {
      for (const subscription of subscriptions) subscription.unsubscribe();
    };
  }, [calls]);

  useEffect(() => {
    const call = calls.find(({ cid }) => cid === acceptedCid);
    if (!call) return;
    acceptedInTray$.next(undefined);
    if (isRinging(call)) accept(call, calls);
  }, [calls, acceptedCid]);
}

/** Keeps the rings' notifications in step with the client's calls. Must run inside `DravelVideoProvider`. */
export function usePushRegisterEffect(): void {
  useInitAndroidTokenAndRest();
}
