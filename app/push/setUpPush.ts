/*
 * Connects pushes, pressed notifications and the call kit to their handlers. `setUpPush` gives
 * `takePush` and `takePress` to the platform, and hands `setUpRings` to the call kit uncalled, as
 * it needs the kit's `CallKitConfig`.
 */
import { pushService, tray } from '../../platform';
import { PUSH_NAME } from '../buildSettings';
import { type CallKit, callKit } from '../calls/callKit';
import { videoClient } from '../calls/videoClient';
import { TEXTS } from '../texts';
import { takePress } from './pressedChat';
import { takePush } from './takePush';

const texts = TEXTS.notifications;

/**
 * `registerMessagePush` registers the device's token under the same `PUSH_NAME`, so the two must
 * stay alike.
 */
const setUpRings = ({ CallKitConfig }: CallKit) =>
  CallKitConfig.setPushConfig({
    android: {
      pushProviderName: PUSH_NAME,
      incomingChannel: { id: 'vinto_incoming_calls', name: texts.incomingCalls, vibration: true },
      notificationTexts: { accepting: texts.accepting, rejecting: texts.rejecting },
      enableOngoingCalls: true,
      defaultDeviceEndpointType: 'earpiece',
    },
    ios: { supportsVideo: true, defaultDeviceEndpointType: 'earpiece' },
    createDravelVideoClient: videoClient,
  });

/** While the app loads: a push, or a press on a notification, may start it without a screen. */
export function setUpPush() {
  callKit.prepare(setUpRings);
  pushService.onPush(takePush);
  tray.onNoticePress(takePress);
}
