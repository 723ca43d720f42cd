import { randomUUID } from 'node:crypto';
import { FakePushService, TestCallSocket } from '../server/testing';
import { expectAccessible } from './harness/accessibility';
import { READY_TO_CALL, WITH_RELAY } from './harness/callProbes';
import { familyChat } from './harness/familyChat';
import { findNoWindow } from './harness/iphone/findNoWindow';
import { setUpJourney } from './harness/journey';
import type { Person } from './harness/Person';

const NOTE = 'Notifications are off on this phone.';
const SLOWLY = { timeout: 30_000 };

const service = await FakePushService.start();
afterAll(() => service.close());
const vinto = setUpJourney({ ...WITH_RELAY, push: service.options });

/** Only subscribing is made up, since a browser does that with its maker's service. */
async function subscribeAtFake({ page }: Person) {
  const receiver = service.subscribe('webpush');
  await page.context().exposeFunction('subscribeUnder', (key: number[]) => {
    receiver.serverKey = Buffer.from(key).toString('base64url');
    return JSON.parse(receiver.token);
  });
  const script = `PushManager.prototype.subscribe = (options) => subscribeUnder([...options.applicationServerKey])`;
  await page.context().addInitScript(`if (window.PushManager) ${script}`);
  await page.evaluate(`void (${script})`);

  const { origin } = new URL(page.url());
  const devtools = await page.context().newCDPSession(page);
  const registrationId = new Promise<string>((resolve) =>
    devtools.on('ServiceWorker.workerRegistrationUpdated', ({ registrations: [first] }) => {
      if (first) resolve(first.registrationId);
    }),
  );
  await devtools.send('ServiceWorker.enable');
  await devtools.send('BackgroundService.setRecording', { service: 'notifications', shouldRecord: true });
  await devtools.send('BackgroundService.startObserving', { service: 'notifications' });
  receiver.handOver = async (data) => {
    const isShown = new Promise<void>((resolve) =>
      devtools.on('BackgroundService.backgroundServiceEventReceived', ({ backgroundServiceEvent }) => {
        if (backgroundServiceEvent.eventName === 'Notification displayed') resolve();
      }),
    );
    const push = { origin, registrationId: await registrationId, data: data as string };
    await devtools.send('ServiceWorker.deliverPushMessage', push);
    await isShown;
  };

  /** A page of the same origin that is not the app, from which the notifications can be read. */
  async function closeApp() {
    await page.goto(`${origin}/icon-192.png`);
    await devtools.send('ServiceWorker.stopAllWorkers');
  }
  return { receiver, devtools, closeApp, openApp: () => page.goto(origin) };
}

const shows = ({ page }: Person, ...texts: string[]) =>
  expect
    .poll(
      () =>
        page.evaluate(async () =>
          (await (await navigator.serviceWorker.ready).getNotifications()).map((shown) => {
            const { title, body, actions } = shown as Notification & { actions: { title: string }[] };
            return [title, body, ...actions.map((action) => action.title)].join(' | ');
          }),
        ),
      SLOWLY,
    )
    .toEqual(texts);

const workerOf = ({ page }: Person) => page.context().serviceWorkers().at(-1)!;

/** No test can reach the system's tray, so the press is made up inside the worker. */
const pressInTray = (person: Person, action: string) =>
  workerOf(person).evaluate(`registration.getNotifications().then(([notification]) => {
      const press = new NotificationEvent('notificationclick', { notification, action: '${action}' });
      dispatchEvent(Object.assign(press, { waitUntil: (work) => work.catch(() => {}) }));
    })`);

test('a browser is asked after a press, hears with the app closed, answers from a notification, and forgets', async () => {
  const { server } = vinto;
  const family = await familyChat(server);
  const ann = await vinto.signIn(family.ann, READY_TO_CALL);
  const { receiver, devtools, closeApp, openApp } = await subscribeAtFake(ann);
  const line = await TestCallSocket.connect(server, family.ben);
  const annsRing = () => line.record?.members.find(({ ring }) => ring)?.ring;
  const isOutOfSight = () =>
    expect
      .poll(() => server.server!.context.db.get('SELECT 1 FROM users WHERE online'), SLOWLY)
      .toBeUndefined();
  // Before the notifications are read: Chromium forgets one that is asked for while it is being shown.
  const gets = (kind: string) => expect.poll(() => receiver.received.at(-1)?.kind, SLOWLY).toBe(kind);
  async function benCalls() {
    const call = { cid: `default:${randomUUID()}`, session_id: randomUUID() };
    const members = [{ user_id: family.ann.id }, { user_id: family.ben.id }];
    await isOutOfSight();
    await line.ask('getOrCreate', { ...call, ring: true, data: { members } });
    await gets('ring');
    await shows(ann, 'Ben | Incoming video call | Accept | Decline');
    return () => line.ask('leave', { ...call, reject: true, reason: 'cancel' });
  }

  const { errors, manifest } = await devtools.send('Page.getAppManifest');
  expect([errors, manifest.display]).toEqual([[], 'kStandalone']);
  await expectAccessible(ann, NOTE);
  await ann.screenshot('push-note');
  await ann.page.getByText(NOTE).click();
  await ann.sees('Notifications are still off');
  await ann.screenshot('push-alert');
  await ann.answer('OK');
  await ann.page.context().grantPermissions(['notifications']);
  await ann.page.getByText(NOTE).click();
  await ann.seesNo(NOTE);

  await closeApp();
  await isOutOfSight();
  await family.benSays('Dinner at six');
  await gets('message');
  await shows(ann, 'Ben in Family | Dinner at six');
  await workerOf(ann).evaluate(findNoWindow);
  await pressInTray(ann, '');
  await openApp();
  await ann.sees(ann.textBox);
  await ann.press('Back');

  await closeApp();
  await (await benCalls())();
  await gets('missed');
  await shows(ann, 'Ben | Missed video call');
  await openApp();
  await shows(ann);

  for (const [action, outcome] of Object.entries({ decline: 'rejected', accept: 'accepted' })) {
    await ann.goToBackground();
    const hangUp = await benCalls();
    await pressInTray(ann, action);
    await expect.poll(annsRing, SLOWLY).toBe(outcome);
    await gets('settled');
    await ann.comeToFront();
    await hangUp();
    await shows(ann);
  }

  await ann.goToBackground();
  await isOutOfSight();
  await family.benSays('Pudding too');
  await gets('message');
  await shows(ann, 'Ben in Family | Pudding too');
  await workerOf(ann).evaluate(findNoWindow);
  await pressInTray(ann, '');
  await ann.comeToFront();
  await ann.sees(ann.textBox);
  await ann.press('Back');

  await ann.press('Settings');
  await ann.press('Sign out');
  await ann.answer('Sign out');
  await ann.sees('Ask to join');
  expect(server.server!.context.push.devicesWhere('1')).toEqual([]);
}, 180_000);
