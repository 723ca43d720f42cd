import { randomUUID } from 'node:crypto';
import { writeFileSync } from 'node:fs';
import type { MessageContent, PushProvider } from '../../clients/protocol';
import { isPublicAddress, publicPost } from '../links/publicFetch';
import {
  connect,
  FakePushService,
  PushReceiver,
  startTestServer,
  TestCallSocket,
  type TestPerson,
} from '../testing';
import { startFamily } from '../testing/family';

const SLOWLY = { timeout: 15_000 };

let service: FakePushService;
beforeAll(async () => {
  service = await FakePushService.start();
  return () => service.close();
});

async function startPushing() {
  const family = await startFamily({ push: service.options });
  const { server, clock, ann, ben, cid } = family;
  await server.call(ann, 'updateChannel', { cid, name: 'Family' });
  const context = () => server.server!.context;

  async function register(person: TestPerson, provider: PushProvider = 'webpush') {
    const { pushKey } = await server.api('config', person.session);
    const receiver = service.subscribe(provider, pushKey);
    await server.call(person, 'createDevice', receiver.device);
    return receiver;
  }
  /** Whatever is sent at once to a device without a socket has been answered afterwards. */
  async function settle() {
    await new Promise(setImmediate);
    await context().push.outbox.atRest();
  }
  async function say(...said: Parameters<typeof family.say>) {
    const message = await family.say(...said);
    await settle();
    return message;
  }
  async function wait(seconds: number) {
    await clock.advance(seconds * 1000);
    await settle();
  }
  async function annRingsBen() {
    const line = await TestCallSocket.connect(server, ann);
    const call = { cid: `default:${randomUUID()}`, session_id: 'ann' };
    const members = [{ user_id: ann.id }, { user_id: ben.id }];
    await line.ask('getOrCreate', { ...call, ring: true, data: { members } });
    return { call, cancel: () => line.ask('leave', { ...call, reject: true, reason: 'cancel' }) };
  }
  const countDevices = () => context().push.devicesWhere('1').length;
  return { ...family, sayOnly: family.say, say, register, settle, wait, annRingsBen, countDevices };
}

describe('a message', () => {
  test('has its words only where they travel encrypted, and says what it is where it has none', async () => {
    const { server, ann, ben, say, ask, settle, startChat, register } = await startPushing();
    const browser = await register(ben);
    const phone = await register(await server.secondPhone(ben), 'firebase');
    const asset_url = await server.upload(ann);
    const cases: [MessageContent, string][] = [
      [{ text: 'Dinner at six' }, 'Dinner at six'],
      [{ text: '\u0001😀'.repeat(1000) }, `${'\u0001😀'.repeat(120)}…`],
      [{ attachments: [{ type: 'voiceRecording', asset_url }] }, 'Voice message'],
      [{ attachments: [{ type: 'file', title: 'list.txt', asset_url }] }, 'list.txt'],
      [{ attachments: Array(3).fill({ type: 'image', image_url: asset_url }) }, 'Photo and 2 more'],
    ];
    for (const [content] of cases) await say(ann, content);
    await ask(ann);
    await settle();
    await say(ann, 'Only you', await startChat([ann, ben]));

    const words = [...cases.map(([, body]) => body), 'Poll: Where to?'];
    expect(browser.texts).toEqual([...words.map((body) => `Ann in Family: ${body}`), 'Ann: Only you']);
    expect(phone.texts).toEqual([...words.map(() => 'Ann in Family: New message'), 'Ann: New message']);
  });

  test('is not told to its sender, across a mute or a block, twice, or when it is edited or reacted to', async () => {
    const { server, ann, ben, cleo, cid, say, register } = await startPushing();
    const [own, bens] = [await register(ann), await register(ben)];
    const silencers = [
      (muted: boolean) => server.call(ben, 'updateMembership', { cid, muted }),
      (muted: boolean) => server.call(ben, 'setUserMuted', { user_id: ann.id, muted }),
      (blocked: boolean) => server.call(ben, 'setBlocked', { user_id: ann.id, blocked }),
    ];
    for (const silence of silencers) {
      await silence(true);
      await say(ann, 'Unheard');
      await silence(false);
    }
    const { id } = await say(ann, 'Heard');
    await server.call(ann, 'sendMessage', { cid, id, content: { text: 'Heard' } });
    await server.call(ann, 'updateMessage', { message_id: id, content: { text: 'Edited' } });
    await server.call(cleo, 'addReaction', { message_id: id, type: 'love', enforce_unique: false });
    await say(cleo, { text: 'In a thread', parent_id: id });

    expect(bens.texts).toEqual(['Ann in Family: Heard']);
    expect(own.texts).toEqual(['Cleo in Family: In a thread']);
  });

  test('passes over the device that shows the app, but not one whose socket only looks open', async () => {
    const { server, ann, ben, cleo, say, register } = await startPushing();
    const [showing, closed] = [await register(ben), await register(await server.secondPhone(ben))];
    const outOfReach = await register(cleo);
    await connect(server, ben);
    const { socket } = await connect(server, cleo);
    socket.pause();
    onTestFinished(() => socket.terminate());
    await say(ann, 'Hello');
    await expect.poll(() => outOfReach.texts, SLOWLY).toHaveLength(1);
    expect([showing.texts.length, closed.texts.length]).toEqual([0, 1]);
  }, 30_000);
});

test('a device hears no more, not even what waited for it, once it is signed out or its token changes hands', async () => {
  const { server, ann, ben, cleo, say, wait, register, startChat } = await startPushing();
  const tablet = await server.secondPhone(ben);
  const devices = [await register(ben), await register(cleo), await register(tablet)];
  for (const device of devices) device.answers.push(503);
  await say(ann, 'Late');
  await server.api('signout', ben.session, {});
  await server.remove(cleo);
  await server.call(await server.admit('Dan'), 'createDevice', devices[2]!.device);
  await wait(10);
  await say(ann, 'For Ben', await startChat([ann, ben]));
  expect(devices.map(({ attempts }) => attempts)).toEqual([1, 1, 1]);
});

describe.each(['webpush', 'firebase'] as const)('over %s', (provider) => {
  test('a passing failure is tried again for a while, a refusal or redirect is not, and a gone device is dropped', async () => {
    const { ann, ben, say, wait, register, countDevices } = await startPushing();
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    onTestFinished(() => warn.mockRestore());
    const device = await register(ben, provider);
    async function attemptsWith(answers: number[]) {
      device.attempts = 0;
      device.answers.splice(0, Infinity, ...answers);
      await say(ann, 'Hello');
      for (let round = 0; round < 6; round++) await wait(100);
      return device.attempts;
    }
    expect(await attemptsWith([503, 429])).toBe(3);
    expect(await attemptsWith([400])).toBe(1);
    expect(await attemptsWith([307])).toBe(1);
    await attemptsWith(Array(50).fill(500));
    await wait(300);
    const { attempts } = device;
    await wait(300);
    expect([device.attempts, device.received.length, countDevices()]).toEqual([attempts, 1, 1]);
    expect(warn).toHaveBeenCalledTimes(3);
    await attemptsWith([404]);
    expect(countDevices()).toBe(0);
  });
});

test('a silent service holds up neither messages nor stopping, and gets only the newest that waited', async () => {
  const { server, ann, ben, sayOnly, settle, register } = await startPushing();
  const device = await register(ben);
  let answer = (_status: number) => {};
  device.answers.push(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  for (const text of ['One', 'Two', 'Three']) await sayOnly(ann, text);
  await new Promise(setImmediate);
  answer(200);
  await settle();
  expect(device.received.map(({ body }) => body)).toEqual(['One', 'Three']);

  device.answers.push(new Promise(() => {}));
  await sayOnly(ann, 'Four');
  await expect.poll(() => device.attempts, SLOWLY).toBe(3);
  await server.restart();
  await sayOnly(ann, 'Under the same key');
  await settle();
  expect(device.received.at(-1)?.body).toBe('Under the same key');
});

test('what was deleted or read while it waited is not sent', async () => {
  const { server, ann, ben, cid, say, wait, register } = await startPushing();
  const device = await register(ben);
  device.answers.push(503, 503);
  await server.call(ann, 'deleteMessage', { message_id: (await say(ann, 'Oops')).id, mode: 'soft' });
  await wait(10);
  await say(ann, 'Seen elsewhere');
  await server.call(ben, 'markRead', { cid });
  await wait(10);
  expect([device.attempts, device.received]).toEqual([2, []]);
});

test('what waited is not sent to someone who has been taken out of the chat, or has muted it', async () => {
  const { server, ann, ben, cleo, cid, say, wait, register } = await startPushing();
  const devices = [await register(ben), await register(cleo)];
  for (const device of devices) device.answers.push(503);
  const { id } = await say(ann, 'For all');
  await server.call(ann, 'removeMembers', { cid, user_ids: [ben.id] });
  await server.call(cleo, 'updateMembership', { cid, muted: true });
  await server.call(ann, 'updateMessage', { message_id: id, content: { text: 'Not for Ben' } });
  await wait(10);
  expect(devices.map(({ attempts }) => attempts)).toEqual([1, 1]);
});

describe('what an Android phone did not confirm', () => {
  async function startLosing() {
    const family = await startPushing();
    const { server, ann, ben, say, startChat, register } = family;
    const phone = await register(ben, 'firebase');
    const heard = async (arrived: string[] = [], person = ben) =>
      (await server.api('pushes', person.session, { arrived })).notices.map(({ body }) => body);
    await say(ann, 'One');
    const { id: second } = await say(ann, 'Two', await startChat([ann, ben]));
    const [one = '', two = ''] = phone.received.map(({ id }) => id);
    return { ...family, phone, heard, second, one, two };
  }

  test('is told in full to that phone alone, until it arrives, and also after a restart', async () => {
    const { server, ann, ben, say, heard, register, one, two } = await startLosing();
    const tablet = await server.secondPhone(ben);
    await register(tablet, 'firebase');
    await say(ann, 'Three');
    await server.restart();
    expect(await heard([one, two], ann)).toEqual([]);
    expect(await heard([one, two], tablet)).toEqual(['Three']);
    // Of a chat only the newest push counts.
    expect(await heard([one])).toEqual(['Two', 'Three']);
    expect(await heard([two])).toEqual(['Three']);
    await server.api('signout', ben.session, {});
    await expect(heard()).rejects.toMatchObject({ status: 401 });
  });

  test.each<[string, (family: Awaited<ReturnType<typeof startLosing>>) => Promise<unknown>, string[]]>([
    ['its chat was read', ({ server, ben, cid }) => server.call(ben, 'markRead', { cid }), ['Two']],
    [
      'it was deleted',
      ({ server, ann, second }) => server.call(ann, 'deleteMessage', { message_id: second, mode: 'hard' }),
      ['One'],
    ],
    [
      'its reader left the chat',
      ({ server, ann, ben, cid }) => server.call(ann, 'removeMembers', { cid, user_ids: [ben.id] }),
      ['Two'],
    ],
    ['the app was opened', async ({ server, ben }) => (await connect(server, ben)).close(), []],
  ])('is no news once %s', async (_, happens, expected) => {
    const family = await startLosing();
    await happens(family);
    expect(await family.heard()).toEqual(expected);
  });

  test.each(['soft', 'hard'] as const)(
    'is told of although a later message was deleted (%s)',
    async (mode) => {
      const { server, ann, say, phone, heard } = await startLosing();
      const takeBack = async () =>
        server.call(ann, 'deleteMessage', { message_id: (await say(ann, 'Oops')).id, mode });
      await takeBack();
      expect(await heard()).toEqual(['One', 'Two']);
      await heard([phone.received.at(-1)!.id!]);
      await takeBack();
      expect(await heard()).toEqual(['Two']);
    },
  );

  test('rings while the call does, and was missed afterwards', async () => {
    const { heard, settle, wait, annRingsBen, one, two } = await startLosing();
    await annRingsBen();
    await settle();
    expect(await heard([one, two])).toEqual(['Incoming video call']);
    await wait(61);
    expect(await heard()).toEqual(['Missed video call']);
  });
});

test('Firebase is signed in to once, and again when it no longer takes the pass', async () => {
  const { ann, ben, cleo, say, wait, register } = await startPushing();
  const phones = [await register(ben, 'firebase'), await register(cleo, 'firebase')];
  const before = service.signIns;
  await say(ann, 'One');
  await say(ann, 'Two');
  expect(service.signIns++).toBe(before + 1);
  await say(ann, 'Three');
  await wait(3);
  expect(phones.map(({ received }) => received.length)).toEqual([3, 3]);
});

describe('a ring', () => {
  test.each([
    ['accepted', 'settled', 'Call answered'],
    ['declined', 'settled', 'Call declined'],
    ['merged with his own call', 'settled', 'Call answered'],
    ['cancelled', 'missed', 'Missed video call'],
    ['over', 'missed', 'Missed video call'],
    ['over during a restart', 'missed', 'Missed video call'],
  ])('stops on every device when it is %s', async (how, kind, body) => {
    const { server, clock, ann, ben, settle, wait, register, annRingsBen } = await startPushing();
    const devices = [await register(ben), await register(await server.secondPhone(ben), 'firebase')];
    const line = await TestCallSocket.connect(server, ben);
    const isCrossed = how.startsWith('merged');
    if (isCrossed) {
      const data = { members: [{ user_id: ann.id }, { user_id: ben.id }] };
      await line.ask('getOrCreate', { cid: 'default:earlier', session_id: 'ben', ring: true, data });
    }
    const { call, cancel } = await annRingsBen();
    await settle();
    if (how === 'accepted') await line.ask('join', { ...call, session_id: 'ben' });
    else if (how === 'declined') await line.ask('leave', { ...call, session_id: 'ben', reject: true });
    else if (how === 'cancelled' || isCrossed) await cancel();
    else if (how === 'over') await wait(61);
    else {
      await server.stop();
      await clock.advance(61_000);
      await server.start();
    }
    await settle();
    for (const { received } of devices) {
      expect(received).toMatchObject([
        { kind: 'ring', to: ben.id, cid: call.cid, title: 'Ann', body: 'Incoming video call' },
        { kind, cid: call.cid, body },
      ]);
    }
  });

  test('reaches a phone that registered with the call service alone, until it is signed out', async () => {
    const { server, ben, settle, annRingsBen, countDevices } = await startPushing();
    const phone = service.subscribe('firebase');
    await (await TestCallSocket.connect(server, ben)).ask('addDevice', phone.device);
    await annRingsBen();
    await settle();
    expect(phone.texts).toEqual(['Ann: Incoming video call']);
    await server.api('signout', ben.session, {});
    expect(countDevices()).toBe(0);
  });

  test('is kept only for as long as it lasts, and is not sent after its end', async () => {
    const { server, ben, settle, wait, register, annRingsBen } = await startPushing();
    const [late, tooLate] = [await register(ben), await register(await server.secondPhone(ben))];
    late.answers.push(503);
    tooLate.answers.push(503, 503);
    const { cancel } = await annRingsBen();
    await settle();
    await wait(20);
    await cancel();
    await wait(20);
    expect(late.received[0]!.keepSeconds).toBeLessThanOrEqual(40);
    expect(tooLate.received.map(({ kind }) => kind)).toEqual(['missed']);
  });
});

test('only a subscription at a known push service is taken, and a phone only where Firebase is set up', async () => {
  const { server, ben } = await startFamily({ push: { hosts: ['push.example'] } });
  const { device, token } = new PushReceiver('webpush');
  const { keys } = JSON.parse(token);
  const register = (endpoint: string, given = keys) =>
    server.call(ben, 'createDevice', { ...device, id: JSON.stringify({ endpoint, keys: given }) });

  for (const good of ['https://fcm.googleapis.com/fcm/send/x', 'https://eu.push.example/x'])
    await register(good);
  for (const bad of [
    'http://fcm.googleapis.com/x',
    'https://fcm.googleapis.com:8080/x',
    'https://fcm.googleapis.com@127.0.0.1/',
    'https://ben@fcm.googleapis.com/',
    'https://fcm.googleapis.com.example.org/',
    'https://notpush.apple.com/',
    'https://127.0.0.1\\.push.apple.com/',
    'nonsense',
  ])
    await expect(register(bad), bad).rejects.toMatchObject({ status: 400 });
  const noPoint = { ...keys, p256dh: Buffer.alloc(65, 4).toString('base64url') };
  await expect(register('https://push.example/x', noPoint)).rejects.toMatchObject({ status: 400 });
  await expect(server.call(ben, 'createDevice', new PushReceiver('firebase').device)).rejects.toThrow(
    'not set up',
  );
});

test('a name that leads into our own network is not posted to', async () => {
  const limits = { maxBytes: 1, signal: AbortSignal.timeout(10_000), isAllowed: isPublicAddress };
  await expect(
    publicPost(new URL('https://localhost/'), { headers: {}, body: '' }, limits),
  ).rejects.toMatchObject({
    cause: { message: 'Private address' },
  });
});

test('a broken account file stops the start without showing its content', async () => {
  const firebaseAccountFile = `${service.options.firebaseAccountFile}.broken`;
  writeFileSync(firebaseAccountFile, '{ "private_key": secret }');
  const dataFolder = `${firebaseAccountFile}.data`;
  await expect(startTestServer({ dataFolder, push: { firebaseAccountFile } })).rejects.toThrow(
    /broken cannot be read as the key file of a Firebase service account\.$/,
  );
});
