import { useEffect, useMemo } from 'react';
import { useCallCallingState } from '../bindings/callStateHooks';
import { useCall } from '../bindings/contexts';
import { keeperOf } from './CallKeeper';

/** Lets the current call go on while the app is in the background. */
export function useAndroidKeepCallAliveEffect(): void {
  const call = useCall();
  const callingState = useCallCallingState();
  const isRinging = call?.ringing ?? false;
  const keeper = useMemo(() => call && keeperOf(call), [call]);

  useEffect(() => keeper?.follow(callingState, isRinging), [keeper, callingState, isRinging]);
  useEffect(() => () => keeper?.end(), [keeper]);
}
