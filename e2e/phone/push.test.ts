import { randomUUID } from 'node:crypto';
import { FakePushService, type PushReceiver, TestCallSocket } from '../../server/testing';
import { familyChat } from '../harness/familyChat';
import { App } from './harness/App';
import { signIn, startServer } from './harness/journey';
import { resizeWindow } from './native/calls';
import { deliverPush, PushHardware, pressInTray, renewToken } from './native/notifications';

const NOTE = 'Notifications are off on this phone.';
const SLOWLY = { timeout: 20_000 };

/** Ann's phone has a push service, and is registered with the server. */
async function annWithPush() {
  const service = await FakePushService.start();
  onTestFinished(() => service.close());
  const server = await startServer({ push: service.options });
  const family = await familyChat(server);
  const push = Object.assign(new PushHardware(), { isBuiltIn: true });
  const phone = await signIn(server, family.ann, { push });

  /** The system starts the app, without a screen, if it has ended. */
  function awake() {
    if (phone.app.ended.aborted) phone.app = new App(phone.device);
    return phone.app;
  }
  function newToken() {
    const receiver = service.subscribe('firebase');
    receiver.handOver = (data) => deliverPush(awake(), data);
    push.token = receiver.token;
    return receiver;
  }
  const isRegistered = ({ token }: PushReceiver) =>
    phone.until(() => server.server!.context.push.devicesWhere('devices.id = ?', token)[0], 'its token');
  const shows = (...texts: string[]) => expect.poll(() => push.texts, SLOWLY).toEqual(texts);
  const hasSocket = () => Boolean(server.server!.context.db.get('SELECT 1 FROM users WHERE online'));
  const isOffline = () => phone.until(() => !hasSocket(), 'its socket to close');
  async function annIsCalled(caller = family.ben) {
    const line = await TestCallSocket.connect(server, caller);
    const call = { cid: `default:${randomUUID()}`, session_id: randomUUID() };
    const members = [{ user_id: family.ann.id }, { user_id: caller.id }];
    await line.ask('getOrCreate', { ...call, ring: true, data: { members } });
    return {
      annsRing: () => line.record?.members.find(({ ring }) => ring)?.ring,
      hasEnded: () => Boolean(line.record?.ended_at),
      hangUp: () => line.ask('leave', { ...call, reject: true, reason: 'cancel' }),
    };
  }

  await phone.sees(NOTE);
  // Also without a push service: a call's keep-alive needs it.
  expect(phone.device.calls.asked).toContain('android.permission.POST_NOTIFICATIONS');
  const receiver = newToken();
  await phone.press('Turn on');
  await isRegistered(receiver);
  await phone.seesNo(NOTE);
  return {
    ...family,
    server,
    phone,
    push,
    receiver,
    awake,
    newToken,
    isRegistered,
    hasSocket,
    isOffline,
    shows,
    annIsCalled,
  };
}

test('a closed app shows who wrote, under its newest token, and nothing after a sign-out that the server missed', async () => {
  const { server, phone, push, ben, cid, benSays, newToken, isRegistered, shows } = await annWithPush();
  const receiver = newToken();
  renewToken(phone.app, receiver.token);
  await isRegistered(receiver);
  await server.call(ben, 'updateChannel', { cid, name: '<b>Us' });
  phone.app.end();
  await benSays('Dinner at six');
  await shows('Ben in &lt;b>Us: New message');

  phone.app.comeToFront();
  await shows();
  await phone.sees(/Dinner at six/);
  await phone.press('Settings');
  await phone.press('Sign out');
  phone.device.line.cut();
  (await phone.until(() => phone.device.alert, 'the question')).buttons.get('Sign out')!();
  await phone.sees('Ask to join');
  expect(push.token).toBeUndefined();
  phone.app.end();
  await benSays('Are you there?');
  await phone.until(() => receiver.received.length === 2, 'the second push');
  await shows();
});

test('a ring is declined, missed and accepted with the app closed, and accepting another ends that call', async () => {
  const { cleo, phone, push, awake, isOffline, shows, annIsCalled } = await annWithPush();
  const { calls } = phone.device;

  phone.app.end();
  const declined = await annIsCalled();
  await shows('Ben: Incoming video call');
  expect([...push.shown.values()][0].android).toMatchObject({
    channelId: 'vinto_incoming_calls',
    loopSound: true,
    timeoutAfter: 60_000,
  });
  phone.app.end();
  await pressInTray(awake(), 'Decline');
  await expect.poll(declined.annsRing, SLOWLY).toBe('rejected');
  await shows();
  expect([phone.app.screen.views.length, calls.tracks.size]).toEqual([0, 0]);

  const missed = await annIsCalled();
  await shows('Ben: Incoming video call');
  phone.app.end();
  await missed.hangUp();
  await shows('Ben: Missed video call');

  const accepted = await annIsCalled();
  await shows('Ben: Missed video call', 'Ben: Incoming video call');
  phone.app.end();
  await pressInTray(awake(), 'Accept');
  await phone.sees('Hang up');
  await expect.poll(accepted.annsRing, SLOWLY).toBe('accepted');
  await shows();
  expect(calls.isRinging).toBe(false);

  phone.app.goToBackground();
  resizeWindow(phone.app, { isInPip: true });
  await phone.seesNo('Hang up');
  resizeWindow(phone.app, { isInPip: false });
  await phone.sees('Hang up');
  await isOffline();
  const second = await annIsCalled(cleo);
  await shows('Cleo: Incoming video call');
  await pressInTray(awake(), 'Accept');
  await expect.poll(() => [accepted.hasEnded(), second.annsRing()], SLOWLY).toEqual([true, 'accepted']);
});

test('in the background only the notification rings, and a push that comes after its ring shows nothing', async () => {
  const { phone, receiver, hasSocket, isOffline, shows, annIsCalled } = await annWithPush();
  // The screen that has no chat root.
  await phone.press('People');
  phone.app.goToBackground();
  await isOffline();
  await annIsCalled();
  await shows('Ben: Incoming video call');
  await expect.poll(() => phone.device.calls.isRinging).toBe(false);
  phone.app.comeToFront();
  await phone.press('Decline call');
  await shows();
  await phone.until(hasSocket, 'its socket to open');

  phone.app.end();
  phone.app = new App(phone.device);
  await deliverPush(phone.app, { notice: JSON.stringify(receiver.received[0]) });
  await deliverPush(phone.app, { notice: JSON.stringify({ ...receiver.received[0], cid: 'default:swept' }) });
  await shows();
});

test('a phone that may not notify is registered all the same, and rings by itself in the background', async () => {
  const { phone, receiver, newToken, isRegistered, isOffline, annIsCalled } = await annWithPush();
  const { calls, push } = phone.device;
  calls.refused.add('android.permission.POST_NOTIFICATIONS');
  const next = newToken();
  phone.restart();
  await isRegistered(next);
  await phone.sees(/Family/);
  phone.app.goToBackground();
  await isOffline();
  await annIsCalled();
  await phone.until(() => next.received.length > 0 && calls.isRinging, 'the ring');
  expect([push.texts, receiver.received]).toEqual([[], []]);
});
