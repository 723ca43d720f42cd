// Shows notifications and opens the app. It holds no session and answers no request.

const RING = {
  requireInteraction: true,
  vibrate: [1000, 1000, 1000, 1000, 1000],
  actions: [
    { action: 'accept', title: 'Accept' },
    { action: 'decline', title: 'Decline' },
  ],
};

const appWindows = () => self.clients.matchAll({ type: 'window', includeUncontrolled: true });

/** Every push has to show something, or the browser ends the subscription: so does the end of a ring. */
async function show({ kind, cid, title, body }) {
  const isNews = kind !== 'settled';
  // Safari does not replace by the tag. Should that fail, the push still has to show something.
  await close(cid).catch(() => {});
  await self.registration.showNotification(title, {
    body,
    tag: cid,
    data: { kind },
    icon: '/icon-192.png',
    badge: '/badge.png',
    ...(isNews ? { renotify: true } : { silent: true }),
    ...(kind === 'ring' && RING),
  });
  if (!isNews && (await appWindows()).some(({ visibilityState }) => visibilityState === 'visible'))
    await close(cid);
}

async function close(tag) {
  // Some versions of iOS give those of other tags as well.
  for (const shown of await self.registration.getNotifications({ tag })) if (shown.tag === tag) shown.close();
}

/**
 * Leaves the press where the app looks for it: an iPhone's worker neither finds nor reaches an app that rests in the
 * background. It never goes in the address, or a link could accept a call. `platform/push/presses.ts` is the other half.
 */
async function leavePress({ action, ...press }) {
  const presses = await self.caches.open('vinto-presses');
  await presses.put(`/${action}`, new Response(JSON.stringify({ ...press, at: Date.now() })));
}

async function openApp({ action: button, notification }) {
  const action = button || (notification.data.kind === 'message' && 'read');
  const press = { action, cid: notification.tag, title: notification.title };
  const left = action && leavePress(press);
  // Without waiting for that: only for a moment after the press may a worker open anything.
  const [open] = await appWindows();
  const app = open ?? (await self.clients.openWindow('/').catch(() => null));
  await Promise.allSettled([left, action !== 'decline' && open?.focus()]);
  app?.postMessage(press);
}

/** Pushes that waited for the device arrive together, and the end of a ring must not overtake it. */
let showing = Promise.resolve();

self.addEventListener('install', () => self.skipWaiting());
self.addEventListener('push', (event) => {
  const showIt = () => show(event.data.json());
  showing = showing.then(showIt, showIt);
  event.waitUntil(showing);
});
self.addEventListener('notificationclick', (event) => {
  event.notification.close();
  event.waitUntil(openApp(event));
});
