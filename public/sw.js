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
  // Safari does not replace by the tag.
  await close(cid);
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
  for (const shown of await self.registration.getNotifications({ tag })) shown.close();
}

/** The answer goes as a message, never in the address: a link must not be able to accept a call. */
async function openApp({ action: button, notification }) {
  const action = button || (notification.data.kind === 'message' && 'read');
  const [open] = await appWindows();
  const app = open ?? (await self.clients.openWindow('/'));
  if (action) app?.postMessage({ action, cid: notification.tag, title: notification.title });
  if (action !== 'decline') await open?.focus();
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
