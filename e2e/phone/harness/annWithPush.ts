import { randomUUID } from 'node:crypto';
import { onTestFinished } from 'vitest';
import { FakePushService, type PushReceiver, TestCallSocket } from '../../../server/testing';
import { familyChat } from '../../harness/familyChat';
import { deliverPush, PushHardware } from '../native/notifications';
import { signIn, startServer } from './journey';

export const NOTE = 'Notifications are off on this phone.';
export const SLOWLY = { timeout: 20_000 };

/** Ann's phone has a push service, and is registered with the server. */
export async function annWithPush() {
  const service = await FakePushService.start();
  onTestFinished(() => service.close());
  const server = await startServer({ push: service.options });
  const family = await familyChat(server);
  const push = Object.assign(new PushHardware(), { isBuiltIn: true });
  const phone = await signIn(server, family.ann, { push });
  const deliveries: Promise<void>[] = [];

  function newToken() {
    const receiver = service.subscribe('firebase');
    receiver.handOver = (data, key) => void deliveries.push(deliverPush(phone, data, key));
    push.token = receiver.token;
    return receiver;
  }
  const isRegistered = ({ token }: PushReceiver) =>
    phone.until(() => server.server!.context.push.devicesWhere('devices.id = ?', token)[0], 'its token');
  const shows = (...texts: string[]) => expect.poll(() => push.texts, SLOWLY).toEqual(texts);
  const hasSocket = () => Boolean(server.server!.context.db.get('SELECT 1 FROM users WHERE online'));
  const isOffline = () => phone.until(() => !hasSocket(), 'its socket to close');
  const isClosed = () => {
    phone.app.end();
    return isOffline();
  };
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
    newToken,
    isRegistered,
    hasSocket,
    isOffline,
    isClosed,
    shows,
    annIsCalled,
    /** Settles when the app is done with each push so far. */
    isDone: () => Promise.all(deliveries),
  };
}
