import { type Call, DravelVideoClient, type PushNotice } from '../../clients/call';
import { pushService, tones, tray } from '../../platform';
import { followTray, takeCallPush } from './push/incomingCalls';

type EndpointType = 'earpiece' | 'speaker';

export interface PushConfig {
  android: {
    pushProviderName: string;
    incomingChannel: { id: string; name: string; vibration: boolean };
    notificationTexts: { accepting: string; rejecting: string };
    /** The calling library, where there is one, then also keeps alive the calls that did not ring. */
    enableOngoingCalls: boolean;
    /** For a call whose settings are not known. */
    defaultDeviceEndpointType: EndpointType;
    /** The name of a drawable resource. */
    smallIcon?: string;
  };
  ios: { supportsVideo: boolean; defaultDeviceEndpointType: EndpointType };
  createDravelVideoClient: () => Promise<DravelVideoClient | undefined>;
}

export interface CallKitSettings {
  foregroundService: {
    android: {
      /** Runs beside the keep-alive; the call is kept alive also after it has finished. */
      taskToRun: (call: Call) => Promise<void>;
      notificationTexts: { title: string; body: string };
      channel: { id: string; name: string };
    };
  };
  push: Partial<Omit<PushConfig, 'android'>> & { android: Partial<PushConfig['android']> };
}

const foregroundService: CallKitSettings['foregroundService'] = {
  android: {
    taskToRun: async () => {},
    notificationTexts: { title: 'Call in progress', body: 'Tap to return to the call' },
    channel: { id: 'vinto_ongoing_call', name: 'Ongoing call' },
  },
};

let pushConfig: PushConfig | undefined;

/** The kit's configuration, one for the process. */
export const CallKitConfig = {
  /** Once, while the app loads. */
  setPushConfig(push: PushConfig) {
    pushConfig = push;
    followTray(push);
  },

  /** Starts or ends the ring of an app that is out of sight. Pushes reach the app first, since it has others too. */
  onCallPush: async (notice: PushNotice): Promise<void> => pushConfig && takeCallPush(pushConfig, notice),

  getConfig: (): CallKitSettings => ({ foregroundService, push: pushConfig ?? { android: {} } }),

  /** The first step of signing out: ends the user's pushes and notifications, their client and their calls. */
  async onPushLogout(): Promise<void> {
    pushService.forget();
    await Promise.all([DravelVideoClient.sharedInstance?.disconnectUser(), tray.clear({ rings: true })]);
  },

  playBusyTone: () => tones.play('busy'),
  stopBusyTone: async () => tones.stop('busy'),
};
