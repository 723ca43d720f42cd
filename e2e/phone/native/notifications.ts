import type { App } from '../harness/App';
import type { Loose, Members } from '../harness/runtime';
import type { StandIn } from './standIns';

const KEEP_ALIVE_TASK = 'app.notifee.foreground-service-headless-task';
const PRESS_TASK = 'app.notifee.notification-event';
const ACTION_PRESS = 2;
const PUSH_EVENT = 'TaskManager.executeTask';

/** What a journey sets or looks at of a phone's push service and notifications. */
export class PushHardware {
  /** None on a phone without a push service, or after the app gave it up. */
  token?: string;
  /** The task that a push runs. */
  task?: string;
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
function runTask(app: App, start: (id: number) => void) {
  const id = ++lastTaskId;
  const letSleep = app.loop.keepAwake();
  app.loop.later(() => start(id));
  return new Promise<void>((resolve) => app.device.push.running.set(id, resolve)).then(letSleep);
}

const runHeadlessTask = (app: App, name: string, data: object) =>
  runTask(app, (id) => app.runtime.global.RN$AppRegistry.startHeadlessTask(id, name, data));

/** Settles when the app is done with it. */
export async function deliverPush(app: App, data: unknown) {
  const taskName = app.device.push.task;
  await runTask(app, (eventId) =>
    app.emitFrom('ExpoTaskManager', PUSH_EVENT, { data: { data }, executionInfo: { eventId, taskName } }),
  );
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

/** The push library loads these too. */
const UNUSED = [
  'ExpoApplication',
  'ExpoBadgeModule',
  'ExpoNotificationCategoriesModule',
  'ExpoNotificationChannelGroupManager',
  'ExpoNotificationChannelManager',
  'ExpoNotificationPermissionsModule',
  'ExpoNotificationPresenter',
  'ExpoNotificationScheduler',
  'ExpoNotificationsEmitter',
  'ExpoNotificationsHandlerModule',
  'NotificationsServerRegistrationModule',
];

export const notifications: StandIn = (app) => {
  const { push } = app.device;
  const finish = (id: unknown) => push.running.get(id)?.();
  return {
    turbo: { NotifeeApiModule: tray(app), HeadlessJsTaskSupport: { notifyTaskFinished: finish } },
    expo: {
      ...Object.fromEntries(UNUSED.map((name) => [name, {}])),
      ExpoBackgroundNotificationTasksModule: {
        registerTaskAsync: async (task) => Object.assign(push, { task }),
      },
      ExpoPushTokenManager: {
        getDevicePushTokenAsync: async () => push.token ?? Promise.reject(new Error('No push service')),
        unregisterForNotificationsAsync: async () => Object.assign(push, { token: undefined }),
      },
      ExpoTaskManager: {
        EVENT_NAME: PUSH_EVENT,
        notifyTaskFinishedAsync: async (_task, { eventId }) => finish(eventId),
      },
    },
  };
};
