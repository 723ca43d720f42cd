import { useEffect } from 'react';
import type { Call } from '../../../clients/call';
import { appState, onPageClose, pictureInPicture } from '../../../platform';
import { useCall } from '../bindings/contexts';
import { reviveMicrophone } from './reviveMicrophone';

function pauseCameraOutOfSight({ camera }: Call) {
  let resume: (() => void) | undefined;
  function follow() {
    if (appState.isActive() || pictureInPicture.isActive()) {
      resume?.();
      resume = undefined;
    } else if (camera.state.mediaStream) {
      // Only a running one: Android's question for the permission also sends the app to the background.
      resume ??= camera.pause();
    }
  }
  const opening = camera.state.mediaStream$.subscribe(follow);
  const undos = [appState.onChange(follow), pictureInPicture.onChange(follow)];
  return () => {
    opening.unsubscribe();
    for (const undo of undos) undo();
    if (!resume) return;
    // Android may end the screen while the call goes on: until there is one again, nobody sees the app.
    const stopWaiting = appState.onActive(() => {
      stopWaiting();
      resume?.();
    });
  };
}

/** Nobody is filmed by an app that they cannot see, and a page that is closed hangs up. */
export function AppStateListener() {
  const call = useCall();
  useEffect(() => call && pauseCameraOutOfSight(call), [call]);
  useEffect(() => call && reviveMicrophone(call), [call]);
  useEffect(() => call && onPageClose(() => void call.leave().catch(() => {})), [call]);
  return null;
}
