import { pending } from '../../testing/pending';
import { ServerError } from '../circle/ServerError';
import { createSaved } from '../circle/saved';
import { createTestStorage } from '../testing/storage';
import { connectChat, patiently } from './connectChat';

const settle = () => new Promise((resolve) => setImmediate(resolve));

type Config = Promise<{ dravelKey?: string }>;

function start(config: Config | (() => Config), stored: Record<string, string> = {}) {
  const { storage, entries } = createTestStorage(stored);
  const connection = pending();
  const client = { connectUser: () => connection.promise, disconnectUser: vi.fn(async () => {}) };
  const run = { createClient: vi.fn(() => client), onConnected: vi.fn(), onFailed: vi.fn() };
  const end = connectChat({
    ...run,
    user: { id: 'ben' },
    server: { config: typeof config === 'function' ? config : () => config },
    saved: createSaved(storage),
    tokenProvider: async () => 'token',
  });
  return { ...run, end, client, connection, entries };
}

const FRESH = Promise.resolve({ dravelKey: 'fresh' });

test("connects with the server's key, keeps it, and disconnects at the end", async () => {
  const run = start(FRESH, { 'vinto.dravelKey': 'old' });
  run.connection.resolve();
  await settle();
  expect(run.createClient).toHaveBeenCalledWith('fresh');
  expect(run.entries['vinto.dravelKey']).toBe('fresh');
  expect(run.onConnected).toHaveBeenCalledWith(run.client);
  expect(run.client.disconnectUser).not.toHaveBeenCalled();
  run.end();
  expect(run.client.disconnectUser).toHaveBeenCalled();
});

test('without the server the stored key serves, and a server without a key fails the run', async () => {
  const withKey = start(Promise.reject(new Error()), { 'vinto.dravelKey': 'old' });
  const withoutKey = start(Promise.resolve({}));
  await settle();
  expect(withKey.createClient).toHaveBeenCalledWith('old');
  expect(withoutKey.onFailed).toHaveBeenCalledWith('Messages are not connected yet.');
});

test('a first request for the key that fails is told of, and tried again', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const run = start(vi.fn(() => FRESH).mockRejectedValueOnce(new ServerError(0, 'No connection.')));
  run.connection.resolve();
  await settle();
  expect(run.onFailed).toHaveBeenCalledExactlyOnceWith('No connection.');
  await vi.runOnlyPendingTimersAsync();
  await settle();
  expect(run.onConnected).toHaveBeenCalledWith(run.client);
});

test('a run that ends while it asks for the key makes no client', async () => {
  const run = start(FRESH);
  run.end();
  await settle();
  expect(run.createClient).not.toHaveBeenCalled();
});

test.each(['resolve', 'reject'] as const)(
  'a run that ends while connecting reports no later %s',
  async (outcome) => {
    const run = start(FRESH);
    await settle();
    run.end();
    run.connection[outcome](undefined);
    await settle();
    expect(run.client.disconnectUser).toHaveBeenCalled();
    expect(run.onConnected).not.toHaveBeenCalled();
    expect(run.onFailed).not.toHaveBeenCalled();
  },
);

test.each([
  { answer: 'a proxy whose server restarts', status: 502, told: 0 },
  { answer: "a hotel's login page", status: 200, told: 0 },
  { answer: 'an ended session', status: 401, told: 401 },
  { answer: 'someone who was not let in', status: 403, told: 403 },
])('for $answer the client is told status $told', async ({ status, told }) => {
  const provider = patiently(() => Promise.reject(new ServerError(status, 'No.')));
  await expect(provider()).rejects.toMatchObject({ status: told });
});
