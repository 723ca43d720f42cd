import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { connect, startTestServer, type TestServer, TestSocket } from '../testing';
import { PushReceiver } from '../testing/FakePushService';
import { startFamily } from '../testing/family';

const device = 'test';

test('a newcomer waits, and only a member gets a token', async () => {
  const { server, ann } = await startFamily();
  const [dan, eve] = [await server.join('  Dan '), await server.join('Eve')];
  const me = (session: string) => server.api('me', session);
  expect(await me(dan.session)).toEqual({ id: dan.id, name: 'Dan', status: 'waiting', admin: false });

  await server.api('accept', ann.session, { id: dan.id });
  await server.api('decline', ann.session, { id: eve.id });
  expect(await me(dan.session)).toMatchObject({ status: 'member', chatToken: expect.any(String) });
  expect(await me(eve.session)).toEqual({ id: eve.id, name: 'Eve', status: 'declined', admin: false });
  const { people } = await server.api('people', ann.session);
  expect(people.map(({ name }) => name)).toEqual(['Ann', 'Ben', 'Cleo', 'Dan']);
});

test('whoever asks again because the answer was lost waits once, but a namesake waits beside them', async () => {
  const { server, ann } = await startFamily();
  const ask = () => server.api('join', '', { name: 'Dan', device });
  const waiting = async () =>
    (await server.api('people', ann.session)).people.filter(({ status }) => status === 'waiting');
  const lost = await ask();
  const dan = await server.api('me', (await ask()).session);
  expect(await waiting()).toEqual([dan]);
  await expect(server.api('me', lost.session)).rejects.toMatchObject({ status: 401 });

  const namesake = await server.api('me', (await ask()).session);
  expect(await waiting()).toEqual([dan, namesake]);
});

test('the admin signs in again as the same person, and only with the key', async () => {
  const { server, ann } = await startFamily();
  const setup = (key: string) => server.api('setup', '', { key, name: 'Anna', device });
  await expect(setup('a guess')).rejects.toMatchObject({ status: 403 });
  const { session } = await setup(server.setupKey);
  expect(await server.api('me', session)).toMatchObject({ id: ann.id, name: 'Anna', admin: true });
});

test('a code works once and for a day, however it is typed, and no secret is stored', async () => {
  const { server, ann, ben, pass } = await startFamily();
  const makeCode = async () => (await server.api('code', ann.session, { id: ben.id })).code;
  const recover = (code: string) => server.api('recover', '', { code, device });

  const code = await makeCode();
  for (const name of readdirSync(server.dataFolder).filter((name) => name.startsWith('vinto.db'))) {
    const stored = readFileSync(path.join(server.dataFolder, name));
    for (const secret of [code, code.replaceAll('-', ''), ben.session])
      expect(stored.includes(secret)).toBe(false);
  }
  await pass(23);
  const forTablet = await makeCode();
  const { session } = await recover(` ${code.toLowerCase().replaceAll('-', ' ')}`);
  expect(await server.api('me', session)).toMatchObject({ id: ben.id });
  await expect(recover(code)).rejects.toMatchObject({ status: 403 });
  await recover(forTablet);

  const late = await makeCode();
  await pass(24.1);
  await expect(recover(late)).rejects.toMatchObject({ status: 403 });
});

test('a code whose answer was lost works again, until a phone is signed in with it', async () => {
  const { server, ann, ben } = await startFamily();
  const { code } = await server.api('code', ann.session, { id: ben.id });
  const recover = () => server.api('recover', '', { code, device });
  const lost = await recover();
  const { session } = await recover();
  expect(await server.api('me', session)).toMatchObject({ id: ben.id });
  await expect(server.api('me', lost.session)).rejects.toMatchObject({ status: 401 });
  await expect(recover()).rejects.toMatchObject({ status: 403 });

  const unused = await server.api('code', ann.session, { id: ben.id });
  await server.api('recover', '', { ...unused, device });
  await server.remove(ben);
  await expect(server.api('recover', '', { ...unused, device })).rejects.toMatchObject({ status: 403 });
});

test('signing out ends one phone and removal all: sessions, codes, tokens, sockets and push devices', async () => {
  const { server, ann, ben } = await startFamily();
  const tablet = await server.secondPhone(ben);
  const { code } = await server.api('code', ann.session, { id: ben.id });
  const sockets = [await connect(server, ben), await connect(server, tablet)];
  for (const [name, person] of Object.entries({ old: ben, phone: ben, tablet })) {
    const { device } = new PushReceiver('webpush');
    await server.call(person, 'createDevice', { ...device, push_provider_name: name });
  }
  const devices = () => server.server!.context.db.column('SELECT push_provider_name FROM devices ORDER BY 1');
  expect(devices()).toEqual(['phone', 'tablet']);

  await server.api('signout', ben.session, {});
  await sockets[0]!.closed;
  await expect(server.call(ben, 'getAppSettings', {})).rejects.toMatchObject({ status: 401 });
  await sockets[1]!.drain();
  expect(devices()).toEqual(['tablet']);

  await server.remove(ben);
  await sockets[1]!.closed;
  expect(sockets[1]!.frames.at(-1)).toEqual({ type: 'refused', error: expect.any(String) });
  await expect(server.api('me', tablet.session)).rejects.toMatchObject({ status: 401 });
  await expect(server.api('recover', '', { code, device })).rejects.toMatchObject({ status: 403 });
  expect(devices()).toEqual([]);
});

test('only a removed person hears that they were removed, not one whose sign-in a restored backup lacks', async () => {
  const { server, ben, cleo } = await startFamily();
  await server.stop();
  const backup = readFileSync(server.databaseFile);
  await server.start();
  const tablet = await server.secondPhone(ben);
  await server.stop();
  writeFileSync(server.databaseFile, backup);
  await server.start();
  await server.remove(cleo);

  const answers = [tablet, cleo].map(({ session }) => server.request('/api/me', session));
  expect(await Promise.all(answers)).toMatchObject([
    { status: 401, body: { was_removed: false } },
    { status: 401, body: { was_removed: true } },
  ]);
});

test('each operation refuses the wrong person, with 401 only for a session that is not valid', async () => {
  const { server, ann, ben, cleo } = await startFamily();
  const waiting = await server.join('Dan');
  await server.remove(cleo);
  const status = async (operation: string, session: string, id?: string) =>
    (await server.request(`/api${operation}`, session, id && { id })).status;

  for (const operation of ['/people', '/accept', '/decline', '/remove', '/code']) {
    const id = operation === '/people' ? undefined : waiting.id;
    const sessions = ['', ann.chatToken, cleo.session, waiting.session, ben.session];
    expect(await Promise.all(sessions.map((session) => status(operation, session, id)))).toEqual([
      401, 401, 401, 403, 403,
    ]);
  }
  for (const operation of ['/config', '/hidden']) {
    const sessions = ['', waiting.session, ben.session];
    expect(await Promise.all(sessions.map((session) => status(operation, session)))).toEqual([401, 403, 200]);
  }
  expect(await status('/remove', ann.session, ann.id)).toBe(403);
  expect(await status('/decline', ann.session, ben.id)).toBe(404);
  expect(await status('/accept', ann.session, cleo.id)).toBe(404);
  expect(await status('/code', ann.session, waiting.id)).toBe(404);
});

/** Gives the status of a try that arrives from `remoteAddress`, perhaps in another's name. */
async function tryAt(
  server: TestServer,
  url: string,
  body: object,
  remoteAddress: string,
  forwarded?: string,
) {
  const headers = forwarded ? { 'x-forwarded-for': forwarded } : {};
  const payload = { name: 'Eve', device, ...body };
  const request = { url: `/api${url}`, method: 'POST', payload, remoteAddress, headers } as const;
  return (await server.server!.app.inject(request)).statusCode;
}

test.each(['/setup', '/recover'])(
  'only failures at %s count, and only for their own address',
  async (url) => {
    const { server, ann, ben, pass } = await startFamily({ tryLimits: { tries: 2, waiting: 10 } });
    const wrong = (from: string) => tryAt(server, url, { key: 'guess', code: 'guess' }, from);
    const right = async (from: string) => {
      const { code } = await server.api('code', ann.session, { id: ben.id });
      return tryAt(server, url, { key: server.setupKey, code }, from);
    };
    for (const from of ['10.0.0.1', '10.0.0.2', '2001:db8::1']) {
      expect(await Promise.all([wrong(from), wrong(from), wrong(from)])).toEqual([403, 403, 429]);
    }
    expect([await right('::ffff:10.0.0.1'), await right('2001:db8::2')]).toEqual([429, 429]);
    for (let count = 0; count < 3; count++) expect(await right('10.0.0.3')).toBe(200);
    await pass(0.2);
    expect(await right('10.0.0.1')).toBe(200);
  },
);

test('only a trusted proxy may say whose try it carries', async () => {
  const { server } = await startFamily({
    tryLimits: { tries: 1, waiting: 10 },
    trustedProxies: ['10.0.0.0/8'],
  });
  const tries: [from: string, forwarded: string, status: number][] = [
    ['10.0.0.1', '192.0.2.1', 403],
    ['10.0.0.1', '192.0.2.2', 403],
    ['10.0.0.1', '192.0.2.3, 192.0.2.1', 429],
    ['192.0.2.1', '192.0.2.4', 429],
  ];
  for (const [from, forwarded, status] of tries)
    expect(await tryAt(server, '/setup', { key: 'guess' }, from, forwarded)).toBe(status);
});

test('junk cannot keep a newcomer off the waiting list', async () => {
  const { server, ann } = await startFamily({ tryLimits: { tries: 30, waiting: 2 } });
  const join = (from: string, name = 'Junk') => tryAt(server, '/join', { name }, from);
  const three = ['Junk', 'More junk', 'Still more'].map((name) => join('10.0.0.1', name));
  expect(await Promise.all(three)).toEqual([200, 200, 429]);
  await Promise.all(Array.from({ length: 100 }, (_, host) => join(`10.0.1.${host}`)));
  expect(await join('10.0.0.2', 'Dan')).toBe(200);
  const { people } = await server.api('people', ann.session);
  expect([people.length, people.at(-1)?.name]).toEqual([103, 'Dan']);
});

test('a start on an empty folder signs nobody out', async () => {
  const { ben } = await startFamily();
  const empty = await startTestServer();
  onTestFinished(() => empty.close());
  await expect(empty.api('me', ben.session)).rejects.toMatchObject({ status: 503 });
  await expect(empty.call(ben, 'getAppSettings', {})).rejects.toMatchObject({ status: 503 });
  const client = new TestSocket(empty);
  await client.closed;
  expect(client.frames).toEqual([]);

  await empty.admin();
  await expect(empty.api('me', ben.session)).rejects.toMatchObject({ status: 401 });
});

test("a new setup key ends the admin's sessions and all codes, and a short one is refused", async () => {
  const { server, ann, ben } = await startFamily();
  const { code } = await server.api('code', ann.session, { id: ann.id });
  const statuses = () =>
    Promise.all([ann, ben].map(async ({ session }) => (await server.request('/api/me', session)).status));
  await server.restart();
  expect(await statuses()).toEqual([200, 200]);

  server.setupKey = 'elevenchars';
  await expect(server.restart()).rejects.toThrow('12 characters');
  server.setupKey = 'twelve chars';
  await server.start();
  expect(await statuses()).toEqual([401, 200]);
  await expect(server.api('recover', '', { code, device })).rejects.toMatchObject({ status: 403 });
});
