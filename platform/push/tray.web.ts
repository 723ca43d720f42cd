import { workerRegistration, workers } from './serviceWorker';
import type { Tray } from './types';

async function closeWhere(isMeant: (shown: Notification) => boolean) {
  const registration = await workerRegistration().catch(() => undefined);
  // Missing where a browser has service workers but no notifications.
  for (const shown of (await registration?.getNotifications?.()) ?? []) if (isMeant(shown)) shown.close();
}

const isRing = ({ data }: Notification) => data?.kind === 'ring';

const onPress = (listener: (press: { action: string; cid: string; title: string }) => void) =>
  workers()?.addEventListener('message', ({ data }) => listener(data));

/** `public/sw.js` is the other half. */
export const tray: Tray = {
  isAllowed: async () => true,
  show: async () => {},
  showRing: async () => {},
  dismissRing: (cid) => closeWhere((shown) => isRing(shown) && shown.tag === cid),
  ringing: async () => [],
  clear: (options) => closeWhere((shown) => options?.rings || !isRing(shown)),
  onNoticePress: (listener) => onPress(({ action, cid }) => action === 'read' && listener(cid)),
  onRingAnswer: (listener) =>
    onPress(({ action, cid, title }) => {
      if (action === 'accept' || action === 'decline') void listener({ action, cid, title });
    }),
};
