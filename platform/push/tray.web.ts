import { onPress } from './presses';
import { workerRegistration } from './serviceWorker';
import type { Tray } from './types';

async function closeWhere(isMeant: (shown: Notification) => boolean) {
  const registration = await workerRegistration().catch(() => undefined);
  // Missing where a browser has service workers but no notifications.
  for (const shown of (await registration?.getNotifications?.()) ?? []) if (isMeant(shown)) shown.close();
}

const isRing = ({ data }: Notification) => data?.kind === 'ring';

/** `public/sw.js` is the other half. */
export const tray: Tray = {
  isAllowed: async () => true,
  show: async () => {},
  showRing: async () => {},
  dismissRing: (cid) => closeWhere((shown) => isRing(shown) && shown.tag === cid),
  ringing: async () => [],
  clear: (options) => closeWhere((shown) => options?.rings || !isRing(shown)),
  onNoticePress: (listener) => onPress('read', ({ cid }) => listener(cid)),
  onRingAnswer(listener) {
    for (const action of ['accept', 'decline'] as const)
      onPress(action, (press) => void listener({ action, ...press }));
  },
};
