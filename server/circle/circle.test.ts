import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import type { MeRecord } from '../../clients/protocol';
import { connect, startTestServer } from '../testing';
import { startFamily } from '../testing/family';

const device = 'test';

test('a newcomer waits, and only a member gets a token', async () => {
  const { server, ann } = await startFamily();
  const [dan, eve] = [await server.join('  Dan '), await server.join('Eve')];
  const me = (session: string) => server.api<MeRecord>('/me', session);
  expect(await me(dan.session)).toEqual({ id: dan.id, name: 'Dan', status: 'waiting', admin: false });

  await server.api('/accept', ann.session, { id: dan.id });
  await server.api('/decline', ann.session, { id: eve.id });
  expect(await me(dan.session)).toMatchObject({ status: 'member', chatToken: expect.any(String) });
  expect(await me(eve.session)).toEqual({ id: eve.id, name: 'Eve', status: 'declined', admin: false });
  const { people } = await server.api<{ people: MeRecord[] }>('/people', ann.session);
  expect(people.map(({ name }) => name)).toEqual(['Ann', 'Ben', 'Cleo', 'Dan']);
});

test('the admin signs in again as the same person, and only with the key', async () => {
  const { server, ann } = await startFamily();
  const setup = (key: string) => server.api<{ session: string }>('/setup', '', { key, name: 'Anna', device });
  await expect(setup('a guess')).rejects.toMatchObject({ status: 403 });
  const { session } = await setup(server.setupKey);
  expect(await server.api('/me', session)).toMatchObject({ id: ann.id, name: 'Anna', admin: true });
});

test('a code works once and for a day, however it is typed, and no secret is stored', async () => {
  const { server, ann, ben, pass } = await startFamily();
  const makeCode = async () =>
    (await server.api<{ code: string }>('/code', ann.session, { id: ben.id })).code;
  const recover = (code: string) => server.api<{ session: string }>('/recover', '', { code, device });

  const code = await makeCode();
  for (const name of readdirSync(server.dataFolder).filter((name) => name.startsWith('vinto.db'))) {
    const stored = readFileSync(path.join(server.dataFolder, name));
    for (const secret of [code, code.replaceAll('-', ''), ben.session])
      expect(stored.includes(secret)).toBe(false);
  }
  await pass(23);
  const { session } = await recover(` ${code.toLowerCase().replaceAll('-', ' ')}`);
  expect(await server.api('/me', session)).toMatchObject({ id: ben.id });
  await expect(recover(code)).rejects.toMatchObject({ status: 403 });

  const late = await makeCode();
  await pass(24.1);
  await expect(recover(late)).rejects.toMatchObject({ status: 403 });
});

test('signing out ends one phone and removal all: sessions, codes, tokens, sockets and push devices', async () => {
  const { server, ann, ben } = await startFamily();
  const tablet = await server.secondPhone(ben);
  const { code } = await server.api<{ code: string }>('/code', ann.session, { id: ben.id });
  const sockets = [await connect(server, ben), await connect(server, tablet)];
  for (const [id, person] of Object.entries({ old: ben, phone: ben, tablet })) {
    await server.call(person, 'createDevice', {
      id,
      push_provider: 'firebase',
      push_provider_name: 'vinto-android',
    });
  }
  const devices = () => server.server!.context.db.column('SELECT id FROM devices ORDER BY id');
  expect(devices()).toEqual(['phone', 'tablet']);

  await server.api('/signout', ben.session, {});
  await sockets[0]!.closed;
  await expect(server.call(ben, 'getAppSettings', {})).rejects.toMatchObject({ status: 401 });
  await sockets[1]!.drain();
  expect(devices()).toEqual(['tablet']);

  await server.remove(ben);
  await sockets[1]!.closed;
  expect(sockets[1]!.frames.at(-1)).toEqual({ type: 'refused', error: expect.any(String) });
  await expect(server.api('/me', tablet.session)).rejects.toMatchObject({ status: 401 });
  await expect(server.api('/recover', '', { code, device })).rejects.toMatchObject({ status: 403 });
  expect(devices()).toEqual([]);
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

test.each(['/join', '/setup', '/recover'])(
  'tries at %s are limited per address and over all',
  async (operation) => {
    const server = await startTestServer({ tryLimits: { perAddress: 2, overall: 3 } });
    onTestFinished(() => server.close());
    const limited = [];
    for (const host of [1, 1, 1, 1, 2, 3]) {
      const payload = { name: 'Eve', key: 'guess', code: 'guess', device };
      const request = {
        url: `/api${operation}`,
        method: 'POST',
        payload,
        remoteAddress: `10.0.0.${host}`,
      } as const;
      limited.push((await server.server!.app.inject(request)).statusCode === 429);
    }
    expect(limited).toEqual([false, false, true, true, false, true]);
  },
);
