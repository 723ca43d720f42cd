/*
 * Tests how the chat root opens the offline store, with a fake SQLite binding that gives every
 * statement the same answer. `useBinding` has to come before the root is drawn; `draw` then mounts
 * it with offline support on, and `sees` waits for what the user gets: `Opening`, `Chats`, or an
 * error code shown by `Boundary`. Two tests render a hook instead and look at the client's store
 * directly.
 */
import { Component, type PropsWithChildren } from 'react';
import { Text } from 'react-native';
import { page } from 'vitest/browser';
import { DravelChat } from '../../clients/chat';
import { FakeService, ME } from '../../clients/chat/testing';
import type { SqliteBinding } from '../../platform';
import { painted } from '../../testing/painted';
import { Chat, type ChatProps } from '../Chat';
import { useChatContext } from '../root/contexts/ChatContext';
import { connectClient, render, renderHook } from '../testing';
import { setBindingLoader } from './binding';
import { type OfflineDB, SqliteClient } from './store';
import { useInitializeOfflineDb } from './useInitializeOfflineDb';

/**
 * The hook throws a failure of the key or the file again while rendering, which is what lets a
 * boundary catch it. Only errors with a `code` are expected here.
 */
class Boundary extends Component<PropsWithChildren, { code?: string }> {
  override state: { code?: string } = {};
  static getDerivedStateFromError = ({ code }: { code: string }) => ({ code });
  override render() {
    return this.state.code ? <Text>{this.state.code}</Text> : this.props.children;
  }
}

const components = { ChatLoadingIndicator: () => <Text>Opening</Text> };
/**
 * Retries until the text is visible, so each call has to be awaited.
 */
const sees = (text: string) => expect.element(page.getByText(text)).toBeVisible();

const draw = (props: ChatProps) =>
  render(
    <Boundary>
      <Chat enableOfflineSupport {...props}>
        <Text>Chats</Text>
      </Chat>
    </Boundary>,
    { components },
  );

/** Every statement is answered by `answer`. */
function useBinding(answer: () => Promise<{ rows: Record<string, unknown>[] }>, canEncrypt = true) {
  const open = vi.fn<SqliteBinding['open']>(() => ({
    close() {},
    delete() {},
    execute: answer,
    executeBatch: answer,
  }));
  // `./store` sets the platform's loader when it is first evaluated. The static import above has
  // already done that, so the hook's later dynamic import does not replace this fake.
  setBindingLoader(() => ({ isSQLCipher: () => canEncrypt, open }));
  return open;
}

// React reports errors to the console even if a boundary catches them, and several tests provoke
// such errors.
beforeEach(() => {
  for (const level of ['error', 'log', 'warn'] as const)
    vi.spyOn(console, level).mockImplementation(() => {});
});

afterEach(() => {
  // Static fields outlive a test: a `preflightedKey` left here would be used for the store of the
  // next one.
  Object.assign(SqliteClient, { db: undefined, getEncryptionKey: undefined, preflightedKey: undefined });
  setBindingLoader(undefined);
  vi.restoreAllMocks();
});

// The store and the composer's offline defaults come together: here neither is set, while the next
// test finds `pendingUploadsEnabled` on.
test('with offline support off, the client gets no store and no other defaults', async () => {
  const { client } = await connectClient();
  draw({ client, enableOfflineSupport: false });

  await sees('Chats');
  expect(client.offlineDb).toBeUndefined();
  expect(client.config.getConfig('messageComposer')).toBeUndefined();
});

test('a browser has no database, and opens online', async () => {
  const { client, open } = await connectClient();
  draw({ client });

  await sees('Chats');
  const { messageComposer, messagePaginator } = await open();
  messageComposer.textComposer.handleChange({ selection: { end: 0, start: 0 }, text: 'Hello' });
  await messageComposer.send();
  expect(messagePaginator.latestMessage).toMatchObject({ status: 'received', text: 'Hello' });
  // The client gets its store object even where no database can be opened; 250 is the limit when
  // `maxSyncEventsLimit` is not given.
  expect(client.offlineDb?.syncMaxEventCount).toBe(250);
  expect(messageComposer.configState.getLatestValue().attachments.pendingUploadsEnabled).toBe(true);
});

test('the indicator stands in until the store is ready, also for a user who is not connected yet', async () => {
  // Pending until `reject` is called, so every statement hangs and the indicator has to stay.
  const { promise, reject } = Promise.withResolvers<never>();
  const open = useBinding(() => promise);
  const transport = new FakeService();
  transport.cut();
  // Set by the app, so the offline default, which turns pending uploads on, must not replace it.
  const messageComposer = { attachments: { pendingUploadsEnabled: false } };
  const client = new DravelChat('key', { client: { transport }, messageComposer });
  client.connectUser(ME, 'token').catch(() => {});
  onTestFinished(() => client.disconnectUser());
  const getKey = vi.fn(async () => 'secret');
  draw({ client, getOfflineDbEncryptionKey: getKey, maxSyncEventsLimit: false });

  await sees('Opening');
  await expect
    .poll(() => open.mock.calls)
    .toMatchObject([[{ encryptionKey: 'secret', location: 'databases' }]]);
  expect(page.getByText('Chats').query()).toBeNull();
  // Unlike an unreadable file, this error is not raised to the boundary: the chats appear all the
  // same.
  reject(new Error('disk I/O error'));

  await sees('Chats');
  // One call serves both the preflight and the opening.
  expect(getKey).toHaveBeenCalledTimes(1);
  // The result of passing `false` as the limit.
  expect(client.offlineDb?.syncMaxEventCount).toBeUndefined();
  expect(client.config.getConfig('messageComposer')).toEqual(messageComposer);
});

// The columns are the code, whether the build can encrypt, the key, and whether the client ends up
// with a store. The first two fail in the preflight, before the store is installed; the third
// fails in `init`, after it.
test.each([
  ['SQLCIPHER_BUILD_MISSING', false, 'key', false],
  ['ENCRYPTION_KEY_UNAVAILABLE', true, '', false],
  ['OFFLINE_DB_UNREADABLE', true, 'key', true],
])('the chat root raises %s', async (code, canEncrypt, key, isInstalled) => {
  useBinding(() => Promise.reject(new Error('file is not a database')), canEncrypt);
  const { client } = await connectClient();
  draw({ client, getOfflineDbEncryptionKey: async () => key });

  await sees(code);
  expect(Boolean(client.offlineDb)).toBe(isInstalled);
});

// The first root leaves its store on the client, so the second skips the preflight. The right key
// arrives only because `SqliteClient.getEncryptionKey` is replaced before that check.
test('a root that is mounted anew opens the store with its own key', async () => {
  const open = useBinding(() => Promise.reject(new Error('file is not a database')));
  const { client } = await connectClient();
  const first = draw({ client, getOfflineDbEncryptionKey: async () => 'wrong' });
  await sees('OFFLINE_DB_UNREADABLE');
  first.unmount();

  draw({ client, getOfflineDbEncryptionKey: async () => 'right' });

  await expect
    .poll(() => open.mock.calls.map(([{ encryptionKey }]) => encryptionKey))
    .toEqual(['wrong', 'right']);
});

test('a user who leaves while their key is awaited takes the store from nobody, and leaves no key behind', async () => {
  useBinding(async () => ({ rows: [{ lastSyncedAt: '', user_version: 20 }] }));
  const { client } = await connectClient();
  const slow = Promise.withResolvers<string>();
  // The first call, for `ben`, gets the slow key; the call after the switch of user is answered at
  // once and overtakes it.
  const getEncryptionKey = vi.fn(async () => 'key').mockReturnValueOnce(slow.promise);
  const { rerender } = renderHook(
    (userID: string) =>
      useInitializeOfflineDb({ client, enabled: true, options: { getEncryptionKey }, userID }),
    { initialProps: 'ben' },
  );
  await expect.poll(() => getEncryptionKey).toHaveBeenCalled();
  rerender(ME.id);
  const state = () => client.offlineDb?.state.getLatestValue();
  await expect.poll(state).toEqual({ initialized: true, userId: ME.id });

  slow.resolve('key');
  await painted();

  // The late step finds that it is no longer current, clears the key that its preflight left, and
  // returns before it touches the client.
  expect([state()?.userId, SqliteClient.preflightedKey]).toEqual([ME.id, undefined]);
});

test('the settings are stored, and stand in when the service cannot be asked', async () => {
  useBinding(async () => ({ rows: [{ lastSyncedAt: '', user_version: 20 }] }));
  const { client, service } = await connectClient();
  const options = { chat: { enableOfflineSupport: true }, client };
  const mend = service.fail('getAppSettings');
  const { result } = renderHook(useChatContext, options);
  await expect.poll(() => result.current).toBeDefined();
  const db = client.offlineDb as OfflineDB;
  const write = vi.spyOn(db, 'upsertAppSettings');
  await expect(result.current.getAppSettings()).rejects.toThrow();

  // Before this nothing was stored and the service's error came through; now the stored settings
  // take its place.
  vi.spyOn(db, 'getAppSettings').mockResolvedValue({ stored: true });
  expect(await result.current.getAppSettings()).toEqual({ stored: true });
  mend();
  const appSettings = await result.current.getAppSettings();
  // Only an answer from the service is written, under the id of the connected user.
  expect(write).toHaveBeenCalledWith({ appSettings, userId: ME.id });
});
