import { setTimeout as sleep } from 'node:timers/promises';
import { annWithPush, SLOWLY } from './harness/annWithPush';
import type { Phone } from './harness/Phone';
import { resizeWindow } from './native/calls';
import { deliverPush, pressInTray } from './native/notifications';

const RING = 'Ben: Incoming video call';

test.each([
  ['closed', ({ app }: Phone) => app.end()],
  ['in the background', ({ app }: Phone) => app.goToBackground()],
])(
  'a sleeping phone with the app %s rings, hears that the caller gave up, and declines',
  async (_, leave) => {
    const { phone, push, receiver, isOffline, shows, annIsCalled } = await annWithPush();
    leave(phone);
    await isOffline();
    phone.device.power.darken();
    const missed = await annIsCalled();
    await shows(RING);
    expect(push.isRinging).toBe(true);
    // The push that tells of it is late.
    let arrive = (_status: number) => {};
    receiver.answers.push(new Promise((resolve) => (arrive = resolve)));
    await missed.hangUp();
    await shows();
    arrive(200);
    await shows('Ben: Missed video call');

    const declined = await annIsCalled();
    await shows('Ben: Missed video call', RING);
    const isDone = pressInTray(phone, 'Decline');
    expect(push.isRinging).toBe(false);
    await isDone;
    await expect.poll(declined.annsRing, SLOWLY).toBe('rejected');
    await shows('Ben: Missed video call');
    expect(push.sounds).toEqual([RING, 'Ben: Missed video call', RING]);
  },
);

test('an app that is opened while its notification rings leaves that to it, and takes over when it is pressed', async () => {
  const { phone, push, shows, annIsCalled } = await annWithPush();
  const { calls } = phone.device;
  phone.app.end();
  const call = await annIsCalled();
  await shows(RING);
  phone.app.end();
  phone.awake().comeToFront();
  await phone.sees('Accept call');
  await phone.reach('Accept call');
  expect([push.isRinging, calls.isRinging]).toEqual([true, false]);
  phone.app.goToBackground();
  await pressInTray(phone, RING);
  await expect.poll(() => [push.isRinging, calls.isRinging]).toEqual([false, true]);
  await phone.press('Decline call');
  await expect.poll(call.annsRing, SLOWLY).toBe('rejected');
  expect(calls.isRinging).toBe(false);
});

test('a ring is declined, missed and accepted with the app closed, and accepting another ends that call', async () => {
  const { cleo, phone, push, isOffline, shows, annIsCalled } = await annWithPush();
  const { calls } = phone.device;

  phone.app.end();
  const declined = await annIsCalled();
  await shows('Ben: Incoming video call');
  expect([...push.shown.values()][0].android).toMatchObject({
    channelId: 'vinto_incoming_calls',
    loopSound: true,
    timeoutAfter: expect.closeTo(60_000, -3),
  });
  phone.app.end();
  await pressInTray(phone, 'Decline');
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
  push.sounds.length = 0;
  await pressInTray(phone, 'Accept');
  await phone.sees('Hang up');
  await expect.poll(accepted.annsRing, SLOWLY).toBe('accepted');
  await shows();
  expect([push.isRinging, push.sounds, calls.rings]).toEqual([false, [], 0]);

  phone.app.goToBackground();
  resizeWindow(phone.app, { isInPip: true });
  await phone.seesNo('Hang up');
  resizeWindow(phone.app, { isInPip: false });
  await phone.sees('Hang up');
  await isOffline();
  const second = await annIsCalled(cleo);
  await shows('Cleo: Incoming video call');
  await pressInTray(phone, 'Accept');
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
  await deliverPush(phone, { notice: JSON.stringify(receiver.received[0]) });
  await deliverPush(phone, { notice: JSON.stringify({ ...receiver.received[0], cid: 'default:swept' }) });
  await shows();
});

test.each([
  // Longer than the app waits for a connection.
  ['closed', ({ app }: Phone) => app.end(), 12_000],
  ['in the background', ({ app }: Phone) => app.goToBackground(), 0],
])(
  'a ring that is declined without a network, with the app %s, is silent at once, and the caller hears of it later',
  async (_, leave, outage) => {
    const { phone, push, isOffline, shows, annIsCalled } = await annWithPush();
    const { calls } = phone.device;
    leave(phone);
    await isOffline();
    const call = await annIsCalled();
    await shows(RING);
    await expect.poll(() => calls.isRinging).toBe(false);
    calls.rings = 0;
    phone.setNetwork('none');
    const isDone = pressInTray(phone, 'Decline');
    expect(push.isRinging).toBe(false);
    await shows();
    await sleep(outage);
    expect(call.annsRing()).toBe('ringing');
    phone.setNetwork('internet');
    await expect.poll(call.annsRing, SLOWLY).toBe('rejected');
    await isDone;
    expect([calls.rings, push.isRinging]).toEqual([0, false]);
  },
);

test('a phone rings on for a caller while others write, or call and give up', async () => {
  const { cleo, phone, push, benSays, isOffline, shows, annIsCalled } = await annWithPush();
  phone.app.end();
  await isOffline();
  const call = await annIsCalled();
  await shows(RING);
  await benSays('Pick up!');
  await shows(RING, 'Ben in Family: Pick up!');
  expect([push.isRinging, push.sounds]).toEqual([true, [RING]]);

  const second = await annIsCalled(cleo);
  await shows(RING, 'Ben in Family: Pick up!', 'Cleo: Incoming video call');
  await second.hangUp();
  await shows(RING, 'Ben in Family: Pick up!', 'Cleo: Missed video call');
  await expect.poll(() => push.isRinging).toBe(true);
  await call.hangUp();
  await shows('Ben in Family: Pick up!', 'Cleo: Missed video call', 'Ben: Missed video call');
  expect(push.isRinging).toBe(false);
});
