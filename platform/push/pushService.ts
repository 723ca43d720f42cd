import { getApps } from '@react-native-firebase/app';
import {
  deleteToken,
  getMessaging,
  getToken,
  onMessage,
  onTokenRefresh,
  type RemoteMessage,
  setBackgroundMessageHandler,
} from '@react-native-firebase/messaging';
import { PermissionsAndroid, Platform } from 'react-native';
import type { PushService } from './types';

let hasAsked = false;

/** The next token must not be the one that is being given up. */
let forgetting: Promise<unknown> | undefined;

/** Nothing in a build without the family's own Firebase project. */
const findMessaging = () => (getApps().length > 0 ? getMessaging() : undefined);

export const pushService: PushService = {
  provider: 'firebase',
  isBarred: () => false,

  async askPermission({ isPressed }) {
    if (Number(Platform.Version) < 33 || (hasAsked && !isPressed)) return;
    hasAsked = true;
    await PermissionsAndroid.request('android.permission.POST_NOTIFICATIONS');
  },

  async getToken() {
    const messaging = findMessaging();
    if (!messaging) throw new Error('This app was built without a push service.');
    await forgetting;
    return getToken(messaging);
  },

  onTokenChange(listener) {
    const messaging = findMessaging();
    return messaging ? onTokenRefresh(messaging, listener) : () => {};
  },

  forget() {
    const messaging = findMessaging();
    if (messaging) forgetting = deleteToken(messaging).catch(() => {});
  },

  onPush(listener) {
    const messaging = findMessaging();
    if (!messaging) return;
    const take = async ({ data }: RemoteMessage) => {
      // The toolkit takes a task that failed for one that goes on, and keeps the phone awake.
      if (typeof data?.notice === 'string') await listener(data.notice).catch(console.warn);
    };
    // Out of sight the phone stays awake until this has settled, for a minute at most.
    setBackgroundMessageHandler(messaging, take);
    onMessage(messaging, take);
  },
};
