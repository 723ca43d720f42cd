/*
 * Shows the own camera's picture while the camera is switched on and its use is permitted. The
 * camera's state starts the question for the permission, and both together make the preview
 * active.
 */
import { useEffect, useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { mediaPermissions } from '../../../platform';
import { useCallStateHooks } from '../../providers/bindings/callStateHooks';
import { CameraPreview } from '../../providers/media/CameraPreview';
import { COVER } from '../shared/layout';

export interface LobbyCameraPreviewProps {
  objectFit?: 'contain' | 'cover';
  style?: StyleProp<ViewStyle>;
}

/** Fills its parent with the own camera's picture, before the call is joined. */
export function LobbyCameraPreview({ objectFit = 'cover', style }: LobbyCameraPreviewProps) {
  const { useCameraState } = useCallStateHooks();
  const { direction, optimisticIsMute: isOff } = useCameraState();
  const isPermitted = useCameraPermission(!isOff);
  return (
    <CameraPreview
      active={!isOff && isPermitted}
      mirror={direction !== 'back'}
      objectFit={objectFit}
      style={[COVER, style]}
    />
  );
}

/** Asks each time that the camera is wanted, until the answer is yes. */
function useCameraPermission(isWanted: boolean) {
  const [isPermitted, setPermitted] = useState(false);
  useEffect(() => {
    // A refusal leaves the state at false, so nothing runs again until the camera is switched off
    // and on.
    if (!isWanted || isPermitted) return;
    let isAwaited = true;
    // Only 'granted' skips the request; 'denied' still leads to one. A query or request that fails
    // counts as a no.
    mediaPermissions
      .query('camera')
      .then((state) => state === 'granted' || (isAwaited && mediaPermissions.request('camera')))
      .catch(() => false)
      .then((answer) => isAwaited && setPermitted(answer));
    // Once the camera is off or the component gone, a late answer neither opens a request nor sets
    // the state.
    return () => {
      isAwaited = false;
    };
  }, [isPermitted, isWanted]);
  return isPermitted;
}
