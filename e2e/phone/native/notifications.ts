import type { App } from '../harness/App';
import type { Loose, Members } from '../harness/runtime';
import type { StandIn } from './standIns';

const KEEP_ALIVE_TASK = 'app.notifee.foreground-service-headless-task';
const PRESS_TASK = 'app.notifee.notification-event';
const ACTION_PRESS = 2;
const PUSH_TASK = 'ReactNativeFirebaseMessagingHeadlessTask';

/** What a journey sets or looks at of a phone's push service and notifications. */
export class PushHardware {
  /** Whether the app was built with a Firebase project. Looked at when it starts. */
  isBuiltIn = false;
  /** None on a phone without a push service, or after the app gave it up. */
  token?: string;
  /** The notifications on show, by id. */
  readonly shown = new Map<string, Loose>();
  readonly channels = new Map<string, Loose>();
  /** How the running tasks are ended, by their id. */
  readonly running = new Map<unknown, () => void>();

  get texts() {
    return [...this.shown.values()].map(({ title, body }) => `${title}: ${body}`);
  }
}

let lastTaskId = 0;

/** The app's timers run for as long as a task is pending. */
function runHeadlessTask(app: App, name: string, data: object) {
  const id = ++lastTaskId;
  const letSleep = app.loop.keepAwake();
  app.loop.later(() => app.runtime.global.RN$AppRegistry.startHeadlessTask(id, name, data));
  return new Promise<void>((resolve) => app.device.push.running.set(id, resolve)).then(letSleep);
}

/** Settles when the app is done with it. */
export async function deliverPush(app: App, data: unknown) {
  if (app.state === 'active') app.emit('rnfb_messaging_message_received', { data });
  else await runHeadlessTask(app, PUSH_TASK, { data });
}

/** The push service gave the phone another token. */
export function renewToken(app: App, token: string) {
  app.device.push.token = token;
  app.emit('rnfb_messaging_token_refresh', { token });
}

/** Presses a notification's button while the app is out of sight. Settles when the app is done with it. */
export function pressInTray(app: App, title: string) {
  for (const notification of app.device.push.shown.values()) {
    const { pressAction } =
      notification.android.actions?.find((action: Loose) => action.title === title) ?? {};
    if (!pressAction) continue;
    if (pressAction.launchActivity) app.loop.later(() => app.comeToFront());
    return runHeadlessTask(app, PRESS_TASK, { type: ACTION_PRESS, detail: { notification, pressAction } });
  }
  throw new Error(`No notification has the button "${title}".`);
}

function tray(app: App): Members {
  const { calls, push } = app.device;
  return {
    createChannel: async (channel) => void push.channels.set(channel.id, channel),
    async displayNotification(notification) {
      if (!notification.android.asForegroundService)
        return void push.shown.set(notification.id, notification);
      calls.service = notification;
      void runHeadlessTask(app, KEEP_ALIVE_TASK, { notification });
    },
    stopForegroundService: async () => Object.assign(calls, { service: undefined }),
    getDisplayedNotifications: async () => [...push.shown.keys()].map((id) => ({ id })),
    cancelAllNotificationsWithIds: async ([id]) => push.shown.delete(id),
    getInitialNotification: async () => null,
  };
}

function pushService({ device: { push } }: App): Record<string, Members> {
  const apps = [{ appConfig: { name: '[DEFAULT]' }, options: {} }];
  return {
    NativeRNFBTurboApp: { NATIVE_FIREBASE_APPS: push.isBuiltIn ? apps : [] },
    NativeRNFBTurboMessaging: {
      getToken: async () => push.token ?? Promise.reject(new Error('No push service')),
      deleteToken: async () => Object.assign(push, { token: undefined }),
    },
  };
}

export const notifications: StandIn = (app) => ({
  turbo: {
    ...pushService(app),
    NotifeeApiModule: tray(app),
    HeadlessJsTaskSupport: { notifyTaskFinished: (id) => app.device.push.running.get(id)?.() },
  },
});
