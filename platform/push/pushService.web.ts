import { workerRegistration } from './serviceWorker';
import type { PushService } from './types';

/** An iPhone has these only for an app on its home screen. */
const isOffered = () => 'serviceWorker' in navigator && 'PushManager' in window && 'Notification' in window;

const bytesOf = (base64url: string) =>
  Uint8Array.from(atob(base64url.replace(/-/g, '+').replace(/_/g, '/')), (sign) => sign.charCodeAt(0));

/** The next subscription must not be the one that is being given up. */
let forgetting: Promise<unknown> | undefined;

async function subscribe(applicationServerKey: Uint8Array<ArrayBuffer>) {
  await navigator.serviceWorker.register('/sw.js');
  const { pushManager } = await navigator.serviceWorker.ready;
  // One from before the server was set up anew would stand in the way.
  const held = await pushManager.getSubscription();
  const heldKey = held?.options.applicationServerKey;
  if (heldKey && new Uint8Array(heldKey).join() !== applicationServerKey.join()) await held.unsubscribe();
  return pushManager.subscribe({ userVisibleOnly: true, applicationServerKey });
}

export const pushService: PushService = {
  provider: 'webpush',
  isBarred: () => !isOffered() || Notification.permission !== 'granted',

  async askPermission({ isPressed }) {
    if (isPressed && isOffered()) await Notification.requestPermission();
  },

  async getToken(serverKey) {
    if (!serverKey) throw new Error("A browser needs the server's key.");
    if (pushService.isBarred()) throw new Error('Notifications are not allowed.');
    await forgetting;
    return JSON.stringify(await subscribe(bytesOf(await serverKey())));
  },

  // A page is not told of a new subscription. It registers the present one at every start.
  onTokenChange: () => () => {},

  forget() {
    forgetting = workerRegistration()
      .then((registration) => registration?.pushManager.getSubscription())
      .then((subscription) => subscription?.unsubscribe())
      .catch(() => {});
  },

  onPush() {},
};
