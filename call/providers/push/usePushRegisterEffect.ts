import { useEffect } from 'react';
import { type Call, CallingState, type DravelVideoClient, videoLoggerSystem } from '../../../clients/call';
import { appState, pushService } from '../../../platform';
import { useCalls, useDravelVideoClient } from '../bindings/contexts';
import { useObservable } from '../bindings/useObservable';
import { CallKitConfig } from '../CallKitConfig';
import { getRellixLibIfAvailable } from '../optionalLibraries';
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

/** Registers the phone's token and each later one, and gives the undo. A browser's is left to the app. */
function registerToken(client: DravelVideoClient, providerName: string) {
  let isEnded = false;
  let isRegistered = false;
  const register = async (id: string) => {
    if (isEnded) return;
    await client.addDevice({ id, push_provider: pushService.provider, push_provider_name: providerName });
    isRegistered = true;
  };
  const logFailure = (error: unknown) => logger.debug('This device is not registered for rings', error);
  const registerHeldToken = () => {
    if (!isRegistered) pushService.getToken().then(register).catch(logFailure);
  };
  registerHeldToken();
  const stopFollowing = pushService.onTokenChange((token) => void register(token).catch(logFailure));
  // At the start there may have been no internet.
  const stopRetrying = appState.onActive(registerHeldToken);
  return () => {
    isEnded = true;
    stopFollowing();
    stopRetrying();
  };
}

function useInitAndroidTokenAndRest() {
  const client = useDravelVideoClient();
  useEffect(() => {
    const { pushProviderName, enableOngoingCalls = false } = CallKitConfig.getConfig().push.android;
    if (!client || !pushProviderName) return;
    getRellixLibIfAvailable()?.setup?.({ enableOngoingCalls });
    return registerToken(client, pushProviderName);
  }, [client]);
}

function useRingsInTray() {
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

/** Has rings pushed to this phone, and keeps their notifications in step. Must run inside `DravelVideoProvider`. */
export function usePushRegisterEffect(): void {
  useInitAndroidTokenAndRest();
  useRingsInTray();
}
