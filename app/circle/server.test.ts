import { pending } from '../../testing/pending';
import { BEN } from '../testing/records';
import { createTestStorage } from '../testing/storage';
import { createSaved } from './saved';
import { chatTokenFrom, createServer, type Server } from './server';

const NO_CONNECTION = { status: 0, message: 'No connection. Check your internet and try again.' };
const UNKNOWN = 'Something went wrong.';

function setUp({ body = '{}', status = 200, session = '', address = 'https://vinto.test/api' } = {}) {
  const { storage, entries } = createTestStorage({ 'vinto.session': session });
  const fetch = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response(body, { status }));
  return {
    fetch,
    entries,
    server: createServer({ address, device: 'android 34', saved: createSaved(storage) }),
  };
}

afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

test('an admission goes out as typed and without a bearer, and later requests carry its session', async () => {
  const { server, fetch } = setUp({ body: '{"session":"s1"}' });
  await server.setup('key', ' Ann ');
  await server.people();
  await server.signOut();

  const json = { 'content-type': 'application/json' };
  const signedIn = { ...json, authorization: 'Bearer s1' };
  expect(fetch.mock.calls.map(([url, init]) => [init?.method, url, init?.headers, init?.body])).toEqual([
    ['POST', 'https://vinto.test/api/setup', json, '{"key":"key","name":" Ann ","device":"android 34"}'],
    ['GET', 'https://vinto.test/api/people', signedIn, undefined],
    ['POST', 'https://vinto.test/api/signout', signedIn, '{}'],
  ]);
});

test('without an address nothing is sent', async () => {
  const { server, fetch } = setUp({ address: '' });
  await expect(server.me()).rejects.toMatchObject({
    status: 0,
    message: 'Vinto is not connected to its server yet.',
  });
  expect(fetch).not.toHaveBeenCalled();
});

test('a refusal says whether the person was removed', async () => {
  const ended = setUp({ status: 401, body: '{"error":"No.","was_removed":true}' });
  await expect(ended.server.me()).rejects.toMatchObject({ wasRemoved: true });
});

test.each([
  [403, '{"error":"That code is wrong."}', 'That code is wrong.'],
  [502, '<html>Bad gateway</html>', UNKNOWN],
  [500, '{"error":null}', UNKNOWN],
  [400, 'null', UNKNOWN],
])('a refusal %i with %s says: %s', async (status, body, message) => {
  await expect(setUp({ status, body }).server.recover('x')).rejects.toMatchObject({
    name: 'ServerError',
    status,
    message,
  });
});

describe.each(['', '<html>Sign in to the Wi-Fi</html>', 'null', '{}', '{"id":"ben","session":7,"code":""}'])(
  'a success with the body "%s"',
  (body) => {
    test.each<[string, (server: Server) => Promise<unknown>]>([
      ['me', (server) => server.me()],
      ['join', (server) => server.join('Ben')],
      ['setup', (server) => server.setup('key', 'Ben')],
      ['recover', (server) => server.recover('code')],
      ['code', (server) => server.code('ben')],
    ])('fails %s and stores nothing', async (_name, operation) => {
      const { server, entries } = setUp({ body, session: 'old' });
      await expect(operation(server)).rejects.toMatchObject({ name: 'ServerError', message: UNKNOWN });
      expect(entries).toEqual({ 'vinto.session': 'old' });
    });
  },
);

test('a record without the list is an empty list, but a page that is no record is a failure', async () => {
  expect(await setUp().server.hidden()).toEqual([]);
  expect(await setUp().server.people()).toEqual([]);
  const { server } = setUp({ body: '<html></html>' });
  await expect(server.hidden()).rejects.toThrow(UNKNOWN);
  await expect(server.remove('ben')).rejects.toThrow(UNKNOWN);
});

test('the head of an answer has 12 seconds', async () => {
  vi.useFakeTimers();
  const { server, fetch } = setUp();
  fetch.mockImplementation(
    (_url, init) => new Promise((_, reject) => init?.signal?.addEventListener('abort', reject)),
  );
  const failed = vi.fn();
  server.me().catch(failed);
  await vi.advanceTimersByTimeAsync(11_999);
  expect(failed).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(failed).toHaveBeenCalledWith(expect.objectContaining(NO_CONNECTION));
});

test('its body may take longer', async () => {
  vi.useFakeTimers();
  const { server, fetch } = setUp();
  const body = pending<string>();
  fetch.mockResolvedValue(Object.assign(new Response(), { text: () => body.promise }));
  const me = server.me();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(fetch.mock.lastCall?.[1]?.signal?.aborted).toBe(false);
  body.resolve(JSON.stringify(BEN));
  expect(await me).toEqual(BEN);
});

test('a body that breaks off is a lost connection, which the chat client outlasts', async () => {
  const { server, fetch } = setUp();
  fetch.mockResolvedValue(Object.assign(new Response(), { text: () => Promise.reject(new TypeError()) }));
  await expect(chatTokenFrom(server, BEN.id)).rejects.toMatchObject(NO_CONNECTION);
});

test('only a member is given a chat token', async () => {
  const tokenFor = (chatToken: string) =>
    chatTokenFrom(setUp({ body: JSON.stringify({ ...BEN, chatToken }) }).server, BEN.id);
  expect(await tokenFor('t1')).toBe('t1');
  await expect(tokenFor('')).rejects.toMatchObject({ status: 403, message: 'You have not been let in.' });
});

test("a proxy's answer in place of a token is a lost connection too", async () => {
  await expect(chatTokenFrom(setUp({ status: 503 }).server, BEN.id)).rejects.toMatchObject(NO_CONNECTION);
});

test('the hidden ids are asked for with their tag, and kept when they are unchanged', async () => {
  const { server, fetch } = setUp();
  fetch.mockResolvedValueOnce(new Response('{"ids":["a"]}', { headers: { etag: '"one"' } }));
  fetch.mockResolvedValueOnce(new Response(null, { status: 304 }));
  expect([await server.hidden(), await server.hidden()]).toEqual([['a'], ['a']]);
  expect(fetch.mock.lastCall?.[1]?.headers).toMatchObject({ 'if-none-match': '"one"' });
});
