import { setTimeout as sleep } from 'node:timers/promises';
import type { App } from '../harness/App';
import type { Phone } from '../harness/Phone';
import type { Loose, Members } from '../harness/runtime';
import { runService } from './calls';
import { hasInternet } from './network';
import type { StandIn } from './standIns';

const PUSH_TASK = 'ReactNativeFirebaseMessagingHeadlessTask';
const EVENT = 'app.notifee.notification-event';
const PRESS = 1;
const BUTTON_PRESS = 2;
const DELIVERED = 3;
const LONGEST_TASK_MS = 60_000;
/** React Native makes its instance for so long, and drops every other task that comes meanwhile. */
const STARTING_MS = 300;
/** Once so many pushes wait for a phone, all are thrown away for a message that the push library ignores. */
const MAX_WAITING = 100;
/** The notification library lets a new process wait before its first task. */
const FIRST_EVENT_MS = 500;
/** An importance below it makes no sound. */
const DEFAULT_IMPORTANCE = 3;
/** Only the summary of the notification's group sounds. */
const SUMMARY_ALERTS = 1;

const textOf = ({ title, body }: Loose) => `${title}: ${body}`;

/** What a journey sets or looks at of a phone's push service and notifications. */
export class PushHardware {
  /** Whether the app was built with a Firebase project. Looked at when it starts. */
  isBuiltIn = false;
  /** None on a phone without a push service, or after the app gave it up. */
  token?: string;
  /** The one that the phone remembers. Only another one needs the internet. */
  heldToken?: string;
  /** Google hands pushes over at normal priority. The push library may start no service then, and only logs it. */
  isLowered = false;
  isStartingApp = false;
  /** What the push service keeps while the phone has no internet. */
  private waiting: { collapseKey?: string; handOver(isKept: boolean): void }[] = [];
  /** The notifications on show, by id. */
  readonly shown = new Map<string, Loose>();
  readonly channels = new Map<string, Loose>();
  /** The texts of those that made a sound. */
  readonly sounds: string[] = [];
  /** The press that started the running app, until that asks. */
  starter?: object;
  private ringingId?: string;

  get texts() {
    return [...this.shown.values()].map(textOf);
  }

  /** A notification goes on sounding. */
  get isRinging() {
    return this.ringingId !== undefined;
  }

  /** On a channel with a sound only an update, or one of a group, may be silent. Each sound ends the one before it. */
  show(notification: Loose) {
    const { id, android } = notification;
    const { sound, importance } = this.channels.get(android.channelId);
    const isLoud = sound && importance >= DEFAULT_IMPORTANCE;
    const isMuted =
      (android.onlyAlertOnce && this.shown.has(id)) ||
      (android.groupId && android.groupAlertBehavior === SUMMARY_ALERTS);
    const sounds = isLoud && !isMuted;
    if (sounds) this.sounds.push(textOf(notification));
    if (sounds) this.ringingId = android.loopSound ? id : undefined;
    else if (!isLoud && this.ringingId === id) this.ringingId = undefined;
    this.shown.set(id, notification);
  }

  cancel(id: string) {
    this.shown.delete(id);
    if (this.ringingId === id) this.ringingId = undefined;
  }

  /** Settles once the phone has internet, or with false when the push service has thrown it away. */
  waitForInternet(collapseKey?: string): Promise<boolean> {
    const isReplaced = (other: { collapseKey?: string }) =>
      collapseKey !== undefined && other.collapseKey === collapseKey;
    for (const { handOver } of this.waiting.filter(isReplaced)) handOver(false);
    this.waiting = this.waiting.filter((other) => !isReplaced(other));
    return new Promise((handOver) => {
      this.waiting.push({ collapseKey, handOver });
      if (this.waiting.length >= MAX_WAITING) this.endWaiting(false);
    });
  }

  endWaiting(isKept: boolean) {
    for (const { handOver } of this.waiting.splice(0)) handOver(isKept);
  }
}

/** Wakes the phone, and the app, until the app is done with it. An app in front just gets it. */
export async function deliverPush(phone: Phone, data: unknown, collapseKey?: string) {
  const { power, push } = phone.device;
  if (!hasInternet(phone.device) && !(await push.waitForInternet(collapseKey))) return;
  if (phone.app.state === 'active') return phone.app.emit('rnfb_messaging_message_received', { data });
  if (push.isLowered || push.isStartingApp) return;
  const letSleep = power.keepOn();
  if (phone.app.ended.aborted) {
    push.isStartingApp = true;
    await sleep(STARTING_MS);
    push.isStartingApp = false;
  }
  await phone.awake().runTask(PUSH_TASK, { data }, { limit: LONGEST_TASK_MS });
  letSleep();
}

/** The push service gave the phone another token. */
export function renewToken({ app, device: { push } }: Phone, token: string) {
  push.token = token;
  push.heldToken = token;
  app.emit('rnfb_messaging_token_refresh', { token });
}

const told = new WeakSet<App>();

function tell(app: App, type: number, detail: object) {
  if (app.state === 'active') return app.emit(EVENT, { type, detail, headless: false });
  const after = told.has(app) ? 0 : FIRST_EVENT_MS;
  told.add(app);
  return app.runTask(EVENT, { type, detail, headless: true }, { after, limit: LONGEST_TASK_MS });
}

/** Presses a notification's button, or the notification of that text. Settles when the app is done with it. */
export async function pressInTray(phone: Phone, name: string) {
  const { power, push } = phone.device;
  for (const notification of push.shown.values()) {
    const { actions = [], autoCancel, pressAction: ownAction } = notification.android;
    const button = actions.find(({ title }: Loose) => title === name);
    if (!button && textOf(notification) !== name) continue;
    const pressAction = button?.pressAction ?? ownAction;
    const detail = { notification, pressAction };
    if (pressAction.launchActivity) push.starter = detail;
    const app = phone.awake();
    const event = tell(app, button ? BUTTON_PRESS : PRESS, detail);
    if (pressAction.launchActivity) {
      power.light();
      app.loop.later(() => app.comeToFront());
    }
    if (autoCancel) push.cancel(notification.id);
    return event;
  }
  throw new Error(`No notification has "${name}".`);
}

function tray(app: App): Members {
  const { calls, push } = app.device;
  return {
    // The first sound of a channel is for good.
    createChannel: async (channel) =>
      void (push.channels.has(channel.id) || push.channels.set(channel.id, channel)),
    async displayNotification(notification) {
      if (notification.android.asForegroundService) runService(app, notification);
      else if (calls.holds('android.permission.POST_NOTIFICATIONS')) push.show(notification);
      else throw new Error('POST_NOTIFICATIONS permission is not granted.');
      void tell(app, DELIVERED, { notification });
    },
    getNotificationSettings: async () => ({
      authorizationStatus: Number(calls.holds('android.permission.POST_NOTIFICATIONS')),
    }),
    stopForegroundService: async () => Object.assign(calls, { service: undefined }),
    getDisplayedNotifications: async () =>
      [...push.shown].map(([id, notification]) => ({ id, notification })),
    cancelAllNotificationsWithIds: async ([id]) => push.cancel(id),
    async getInitialNotification() {
      const { starter = null } = push;
      push.starter = undefined;
      return starter;
    },
  };
}

function pushService(app: App): Record<string, Members> {
  const { push } = app.device;
  const needInternet = () => {
    if (hasInternet(app.device)) return;
    throw new Error('java.io.IOException: SERVICE_NOT_AVAILABLE');
  };
  return {
    NativeRNFBTurboApp: {
      NATIVE_FIREBASE_APPS: push.isBuiltIn ? [{ appConfig: { name: '[DEFAULT]' }, options: {} }] : [],
    },
    NativeRNFBTurboMessaging: {
      async getToken() {
        const { token, heldToken } = push;
        if (!token) throw new Error('java.io.IOException: MISSING_INSTANCEID_SERVICE');
        if (token === heldToken) return token;
        needInternet();
        push.heldToken = token;
        app.emit('rnfb_messaging_token_refresh', { token });
        return token;
      },
      async deleteToken() {
        needInternet();
        Object.assign(push, { token: undefined, heldToken: undefined });
      },
    },
  };
}

export const notifications: StandIn = (app) => {
  app.ended.addEventListener('abort', () => Object.assign(app.device.push, { starter: undefined }));
  return {
    turbo: {
      ...pushService(app),
      NotifeeApiModule: tray(app),
      HeadlessJsTaskSupport: { notifyTaskFinished: (id) => app.finishTask(id as number) },
    },
  };
};
