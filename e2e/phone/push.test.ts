import { annWithPush, NOTE } from './harness/annWithPush';
import { TEXT_BOX } from './harness/Phone';
import { pressInTray, renewToken } from './native/notifications';

test('a closed app shows who wrote, under its newest token, and nothing after a sign-out that the server missed', async () => {
  const { server, phone, push, ben, cid, benSays, newToken, isRegistered, shows, isDone } =
    await annWithPush();
  const receiver = newToken();
  renewToken(phone, receiver.token);
  await isRegistered(receiver);
  await server.call(ben, 'updateChannel', { cid, name: '<b>Us' });
  phone.app.end();
  await benSays('Dinner at six');
  await shows('Ben in &lt;b>Us: New message');

  await pressInTray(phone, 'Ben in &lt;b>Us: New message');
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
