import { workerRegistration, workers } from './serviceWorker';
import type { Tray } from './types';

async function closeWhere(isMeant: (shown: Notification) => boolean) {
  const registration = await workerRegistration().catch(() => undefined);
  // Missing where a browser has service workers but no notifications.
  for (const shown of (await registration?.getNotifications?.()) ?? []) if (isMeant(shown)) shown.close();
}

const isRing = ({ data }: Notification) => data?.kind === 'ring';

/** `public/sw.js` is the other half. */
export const tray: Tray = {
  show: async () => {},
  showRing: async () => {},
  dismissRing: (cid) => closeWhere((shown) => isRing(shown) && shown.tag === cid),
  ringing: async () => [],
  clear: (options) => closeWhere((shown) => options?.rings || !isRing(shown)),
  onRingAnswer: (listener) => workers()?.addEventListener('message', ({ data }) => void listener(data)),
};
