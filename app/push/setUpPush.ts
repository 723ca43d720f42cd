import { CallKitConfig } from '../../call';
import type { PushNotice } from '../../clients/protocol';
import { appState, pushService, tray } from '../../platform';
import { PUSH_NAME } from '../buildSettings';
import { videoClient } from '../calls/videoClient';
import { saved } from '../circle/circle';
import { TEXTS } from '../texts';
import { takePress } from './pressedChat';

const texts = TEXTS.notifications;

const CHANNELS = {
  message: { id: 'vinto_messages', name: texts.messages },
  missed: { id: 'vinto_missed_calls', name: texts.missedCalls },
};

async function takePush(text: string) {
  const notice: PushNotice = JSON.parse(text);
  const { kind, to, cid, title, body } = notice;
  // The server may not have learnt of a sign-out, and a push may be older than one.
  const me = await saved.me();
  if (me?.id !== to || me.status !== 'member') return;
  if (kind !== 'message') await CallKitConfig.onCallPush(notice);
  if ((kind === 'message' || kind === 'missed') && !appState.isActive())
    await tray.show({ cid, title, body, channel: CHANNELS[kind] });
}

/** While the app loads: a push, or a press on a notification, may start it without a screen. */
export function setUpPush() {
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
  pushService.onPush(takePush);
  tray.onNoticePress(takePress);
}
