import type { RefObject } from 'react';
import { type Call, hasScreenShare, OwnCapability, videoLoggerSystem } from '../../../clients/call';
import { useStableCallback } from '../../../common';
import { useCallStateHooks } from '../../providers/bindings/callStateHooks';
import { useCall } from '../../providers/bindings/contexts';

export interface ScreenShareOptions {
  /** Sends the screen's sound too. */
  includeAudio?: boolean;
  /** How iOS captures the screen; "broadcast" unless given. */
  type?: 'broadcast' | 'inApp';
}

const log = () => videoLoggerSystem.getLogger('useScreenShareButton');

/** Whether iOS's broadcast extension is running. There is none here. */
export const useIsIosScreenshareBroadcastStarted = () => false;

/** What a button for sharing the screen shows and does. It has no action in a call that allows no sharing. */
export function useScreenShareButton(
  _iosPickerView?: RefObject<unknown>,
  onScreenShareStartedHandler?: () => void,
  onScreenShareStoppedHandler?: () => void,
  onMissingScreenShareStreamPermission?: () => void,
  screenShareOptions?: ScreenShareOptions,
): { hasPublishedScreenShare: boolean; onPress?: () => Promise<void> } {
  const call = useCall();
  const { useCallSettings, useLocalParticipant, useOwnCapabilities } = useCallStateHooks();
  const isOffered = useCallSettings()?.screensharing.enabled;
  const isPermitted = useOwnCapabilities()?.includes(OwnCapability.SCREENSHARE);
  const local = useLocalParticipant();
  const isSharing = local !== undefined && hasScreenShare(local);

  // The phone may ask for the user's consent for long, and the view be drawn anew meanwhile.
  const onStarted = useStableCallback(() => onScreenShareStartedHandler?.());

  async function press(from: Call) {
    if (!isPermitted) {
      log().info(
        'User does not have permissions to stream the screen share media, calling onMissingScreenShareStreamPermission handler if present',
      );
      onMissingScreenShareStreamPermission?.();
    } else if (isSharing) {
      onScreenShareStoppedHandler?.();
      await from.screenShare
        .disable(true)
        .catch((error) => log().error('Failed to stop the screen share', error));
    } else if (!isAsking(from) && (await startSharing(from, screenShareOptions))) {
      onStarted();
    }
  }

  const onPress = useStableCallback(async () => call && press(call));
  return isOffered ? { hasPublishedScreenShare: isSharing, onPress } : { hasPublishedScreenShare: false };
}

/** The phone still waits for the user's consent, and a second press is part of the first. */
const isAsking = ({ screenShare }: Call) => !screenShare.state.optimisticIsMute;

async function startSharing({ screenShare }: Call, { includeAudio = false }: ScreenShareOptions = {}) {
  if (includeAudio) {
    screenShare.enableScreenShareAudio();
  } else {
    try {
      await screenShare.disableScreenShareAudio();
    } catch (error) {
      log().warn('Failed to disable screen share audio', error);
    }
  }
  try {
    await screenShare.enable();
    return true;
  } catch (error) {
    log().info('User opted to not give permissions to start a screen share stream', error);
    return false;
  }
}
