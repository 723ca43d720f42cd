import { useEffect } from 'react';
import { CallingState } from '../../../clients/call';
import { useCallCallingState } from '../bindings/callStateHooks';
import { CallKitNativeModule } from '../CallKitNativeModule';
import { disablePiPMode$ } from './pipState';

/** Lets the phone shrink the app to a small window when the user leaves it during a joined call. */
export function useAutoEnterPiPEffect(disablePictureInPicture: boolean | undefined): void {
  const callingState = useCallCallingState();

  useEffect(() => {
    if (!disablePictureInPicture && callingState === CallingState.JOINED)
      CallKitNativeModule.canAutoEnterPipMode(true);
  }, [callingState, disablePictureInPicture]);

  useEffect(() => {
    disablePiPMode$.next(disablePictureInPicture === true);
    if (disablePictureInPicture) CallKitNativeModule.canAutoEnterPipMode(false);
    return () => CallKitNativeModule.canAutoEnterPipMode(false);
  }, [disablePictureInPicture]);
}
