import { makeChat } from '../harness/familyChat';
import { annWithPush, NOTE } from './harness/annWithPush';
import { TEXT_BOX } from './harness/Phone';
import { deliverPush, pressInTray, renewToken } from './native/notifications';

test('a closed app shows who wrote what, under its newest token, and nothing after a sign-out that the server missed', async () => {
  const { server, phone, push, ben, cid, benSays, newToken, isRegistered, shows, isDone } =
    await annWithPush();
  const receiver = newToken();
  renewToken(phone, receiver.token);
  await isRegistered(receiver);
  await server.call(ben, 'updateChannel', { cid, name: '<b>Us' });
  phone.app.end();
  await benSays('Milk\nBread');
  await shows('Ben in &lt;b>Us: Milk\nBread');
  expect([...push.shown.values()][0].android.style.text).toBe('Milk<br>Bread');
  await benSays('Dinner at six');
  await shows('Ben in &lt;b>Us: Dinner at six');

  await pressInTray(phone, 'Ben in &lt;b>Us: Dinner at six');
  await phone.sees(TEXT_BOX);
  await shows();
  await phone.sees('Dinner at six');
  phone.back();
  await phone.press('Settings');
  await phone.press('Sign out');
  phone.device.line.cut();
  (await phone.until(() => phone.device.alert, 'the question')).buttons.get('Sign out')!();
  await phone.sees('Ask to join');
  expect(push.token).toBeUndefined();
  phone.app.end();
  await benSays('Are you there?');
  await phone.until(() => receiver.received.length === 2, 'the second push');
  await isDone();
  await shows();
});

test('a phone that may not notify says so, is registered all the same, and rings by itself in the background', async () => {
  const { phone, receiver, newToken, isRegistered, isOffline, isDone, benSays, annIsCalled } =
    await annWithPush();
  const { calls, push } = phone.device;
  calls.refused.add('android.permission.POST_NOTIFICATIONS');
  const next = newToken();
  phone.restart();
  await isRegistered(next);
  await phone.sees(NOTE);
  phone.app.goToBackground();
  await isOffline();
  await benSays('Dinner at six');
  await phone.until(() => next.received.length > 0, 'the push');
  await isDone();
  await annIsCalled();
  await phone.until(() => next.received.length > 1 && calls.isRinging, 'the ring');
  expect([push.texts, receiver.received]).toEqual([[], []]);

  phone.app.comeToFront();
  await phone.press('Decline call');
  await phone.press('Turn on');
  await phone.answer('Open settings');
  phone.app.goToBackground();
  calls.refused.clear();
  phone.app.comeToFront();
  await phone.seesNo(NOTE);
});

test('a phone that cannot read its secure store for a while signs nobody out, and tells later what it could not', async () => {
  const { server, ann, cleo, phone, receiver, benSays, isClosed, isDone, shows } = await annWithPush();
  phone.device.hasNoKeys = true;
  phone.app.goToBackground();
  phone.app.comeToFront();
  await phone.openChat('Family');
  await isClosed();
  await benSays('Dinner at six');
  await phone.until(() => receiver.received.length > 0, 'the push');
  await isDone();
  await shows();

  phone.device.hasNoKeys = false;
  await makeChat({ server }, 'Trip', [cleo, ann]);
  await shows('Ben in Family: Dinner at six', 'Cleo in Trip: Hello');
  phone.device.hasNoKeys = true;
  phone.restart();
  await phone.sees('Vinto cannot start');
  phone.device.hasNoKeys = false;
  await phone.press('Try again');
  await phone.isHome();
});

test('notifications come on by themselves when a phone that started without internet has it again', async () => {
  const { phone, newToken, isRegistered } = await annWithPush();
  const next = newToken();
  const { asked } = phone.device.calls;
  asked.length = 0;
  phone.device.network = 'home only';
  phone.restart();
  await phone.sees(NOTE);
  phone.setNetwork('internet');
  await isRegistered(next);
  await phone.seesNo(NOTE);
  expect(asked).toEqual(['android.permission.POST_NOTIFICATIONS']);
});

test('a closed phone that is back in reach hears of every chat and rings, though Android drops pushes while the app starts', async () => {
  const { server, ann, cleo, phone, push, receiver, benSays, isClosed, shows, annIsCalled } =
    await annWithPush();
  await isClosed();
  phone.device.power.darken();
  phone.setNetwork('none');
  await benSays('Dinner at six');
  await makeChat({ server }, 'Trip', [cleo, ann]);
  await annIsCalled();
  await phone.until(() => receiver.received.length === 3, 'the pushes');
  phone.setNetwork('internet');
  await shows('Ben in Family: Dinner at six', 'Cleo in Trip: Hello', 'Ben: Incoming video call');
  // One that is late shows nothing anew, and would else end the ringtone.
  await deliverPush(phone, { notice: JSON.stringify(receiver.received[1]) });
  expect([push.isRinging, push.sounds.length]).toEqual([true, 3]);
});

test('the next push makes up for those that Google lowered and Android then dropped: a ring that is over was missed', async () => {
  const { server, ann, cleo, phone, push, receiver, benSays, isClosed, shows, isDone, annIsCalled } =
    await annWithPush();
  await isClosed();
  push.isLowered = true;
  await benSays('Dinner at six');
  const call = await annIsCalled();
  await phone.until(() => receiver.received.length === 2, 'the pushes');
  await call.hangUp();
  await phone.until(() => receiver.received.length === 3, 'the end of the ring');
  push.isLowered = false;
  await makeChat({ server }, 'Trip', [cleo, ann]);
  await shows('Ben in Family: Dinner at six', 'Ben: Missed video call', 'Cleo in Trip: Hello');
  await isDone();
  expect(push.sounds).toHaveLength(3);
});

test('a phone that was out of reach for a lively day hears of it at once, and not when somebody next writes', async () => {
  const { phone, receiver, benSays, isClosed, shows, annIsCalled } = await annWithPush();
  await isClosed();
  phone.setNetwork('none');
  await (await annIsCalled()).hangUp();
  while (receiver.received.length < 100) {
    const count = receiver.received.length;
    await benSays('Hello');
    await phone.until(() => receiver.received.length > count, 'the push');
  }
  phone.setNetwork('internet');
  await shows('Ben: Missed video call', 'Ben in Family: Hello');
});

test('a push names who wrote by itself while the server is out of reach, or too old to be asked', async () => {
  const { phone, receiver, benSays, isClosed, shows } = await annWithPush();
  await isClosed();
  phone.device.line.cut();
  await benSays('Dinner at six');
  await shows('Ben in Family: New message');
  phone.device.line.mend();
  const fromOldServer = {
    ...receiver.received[0],
    id: undefined,
    cid: 'messaging:trip',
    title: 'Ben in Trip',
  };
  await deliverPush(phone, { notice: JSON.stringify(fromOldServer) });
  await shows('Ben in Family: New message', 'Ben in Trip: New message');
});

test('the words of a message follow without a sound when the server is slow to say them', async () => {
  const { phone, push, benSays, isClosed, isDone, shows } = await annWithPush();
  await isClosed();
  phone.device.line.stall();
  await benSays('Dinner at six');
  await shows('Ben in Family: New message');
  phone.device.line.mend();
  await shows('Ben in Family: Dinner at six');
  await isDone();
  expect(push.sounds).toEqual(['Ben in Family: New message']);

  phone.device.line.stall();
  await benSays('Never mind');
  await shows('Ben in Family: New message');
  for (const id of push.shown.keys()) push.cancel(id);
  phone.device.line.mend();
  await isDone();
  expect(push.texts).toEqual([]);
});

test('a push that comes late tells nothing that was read elsewhere meanwhile, nor anything to a phone that was signed out', async () => {
  const { server, ann, cid, phone, push, receiver, benSays, isClosed, isDone } = await annWithPush();
  const { db, circle } = server.server!.context;
  await isClosed();
  const meanwhile = [
    () => server.call(ann, 'markRead', { cid }),
    () => db.write(() => circle.signOutAdmin()),
  ];
  for (const happens of meanwhile) {
    phone.setNetwork('none');
    const count = receiver.received.length;
    await benSays('Dinner at six');
    await phone.until(() => receiver.received.length > count, 'the push');
    await happens();
    phone.setNetwork('internet');
    await isDone();
    expect(push.texts).toEqual([]);
  }
});
