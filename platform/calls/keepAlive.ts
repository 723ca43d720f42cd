import pLimit from 'p-limit';
import { type Permission, PermissionsAndroid, Platform } from 'react-native';
import notifications, {
  AndroidImportance,
  type Notification,
  AndroidForegroundServiceType as Type,
} from 'react-native-notify-kit';
import type { KeepAlive } from './types';

const NOTIFICATION_ID = 'ongoing-call';

/** A permission counts as held on the API levels before the one that brought it. */
const holds = async (name: string, sinceLevel = 0) =>
  Number(Platform.Version) < sinceLevel ||
  PermissionsAndroid.check(`android.permission.${name}` as Permission);

/** Android ends an app whose service names a device that it may not use. */
async function allowedTypes() {
  const [microphone, camera] = await Promise.all([holds('RECORD_AUDIO'), holds('CAMERA')]);
  return [
    Type.FOREGROUND_SERVICE_TYPE_MEDIA_PLAYBACK,
    ...(microphone ? [Type.FOREGROUND_SERVICE_TYPE_MICROPHONE] : []),
    ...(camera ? [Type.FOREGROUND_SERVICE_TYPE_CAMERA] : []),
  ];
}

/** What the running service shows. */
let shown: Notification | undefined;

/** Nothing that takes long may start the service again after its stop. */
const inTurn = pLimit(1);

async function show(notification: Notification) {
  await notifications.displayNotification(notification);
  shown = notification;
}

/** Out of sight Android silences a device that the service doesn't name, as one that was allowed after its start. */
export const nameAllowedDevices = () =>
  inTurn(async () => {
    const foregroundServiceTypes = await allowedTypes();
    const { android } = shown ?? {};
    if (android && android.foregroundServiceTypes?.join() !== foregroundServiceTypes.join())
      await show({ ...shown, android: { ...android, foregroundServiceTypes } });
  }).catch(() => {});

/** A foreground service. Without its pending task the toolkit stops all timers in the background. */
export const keepAlive: KeepAlive = {
  logTag: 'NOTIFEE',
  outlivesScreen: true,
  isConfigured: async () =>
    (await holds('FOREGROUND_SERVICE', 28)) && holds('FOREGROUND_SERVICE_MEDIA_PLAYBACK', 34),
  mayNotify: () => holds('POST_NOTIFICATIONS', 33),

  // The library has one service with one task, so the task's name travels in the notification.
  registerTask: (name, task) =>
    notifications.registerForegroundService(async ({ data }) => {
      if (data?.taskName === name) await task({ callCid: data.callCid?.toString() });
    }),

  start: (taskName, callCid, { channel, title, body, smallIcon }) =>
    inTurn(async () => {
      const channelId = await notifications.createChannel({ ...channel, importance: AndroidImportance.LOW });
      await show({
        id: NOTIFICATION_ID,
        title,
        body,
        data: { taskName, callCid },
        android: {
          channelId,
          smallIcon: smallIcon ?? 'notification_icon',
          ongoing: true,
          autoCancel: false,
          pressAction: { id: 'default' },
          asForegroundService: true,
          foregroundServiceTypes: await allowedTypes(),
        },
      });
    }),

  stop: () =>
    inTurn(async () => {
      shown = undefined;
      await notifications.stopForegroundService();
    }),
};
