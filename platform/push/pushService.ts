import {
  addPushTokenListener,
  getDevicePushTokenAsync,
  registerTaskAsync,
  unregisterForNotificationsAsync,
} from 'expo-notifications';
import { defineTask } from 'expo-task-manager';
import { PermissionsAndroid, Platform } from 'react-native';
import type { PushService } from './types';

const TASK = 'VintoPush';

/** The next token must not be the one that is being given up. */
let forgetting: Promise<unknown> | undefined;

export const pushService: PushService = {
  provider: 'firebase',

  async askPermission() {
    if (Number(Platform.Version) >= 33)
      await PermissionsAndroid.request('android.permission.POST_NOTIFICATIONS');
  },

  async getToken() {
    await forgetting;
    const { data } = await getDevicePushTokenAsync();
    await registerTaskAsync(TASK);
    return data;
  },

  onTokenChange(listener) {
    const subscription = addPushTokenListener(({ data }) => listener(data));
    return () => subscription.remove();
  },

  forget() {
    forgetting = unregisterForNotificationsAsync().catch(() => {});
  },

  onPush: (listener) =>
    defineTask<{ data?: { notice?: string } }>(TASK, async ({ data: push }) => {
      if (push?.data?.notice) await listener(push.data.notice);
    }),
};
