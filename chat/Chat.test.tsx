/*
 * Mounts the chat root over a connected test client and checks what it passes down and how it
 * treats the connection. A typical test calls `connectClient`, mounts through `render` or
 * `renderHook`, then emits client events or moves the app with `setInFront`, and reads the result
 * from the client or the hook. State changes that must be drawn before the next line go through
 * `flushSync`; what depends on the socket or the service is polled for instead.
 */
import { page } from 'vitest/browser';
import type { ChatUser, DravelChat, ReminderRecord } from '../clients/chat';
import { FAMILY_CID, ME, makeMessage } from '../clients/chat/testing';
import { Chat } from './Chat';
import { useConnectionLifecycle } from './root/connection/useConnectionLifecycle';
import { useChatContext } from './root/contexts/ChatContext';
import { Draveli18n } from './root/i18n/Draveli18n';
import { useTranslationContext } from './root/i18n/TranslationContext';
import { NativeHandlers } from './root/native/NativeHandlers';
import { useMessageReminder } from './root/state-hooks/useMessageReminder';
import {
  connectClient,
  createDrawCounter,
  flushSync,
  givePhone,
  type RenderOptions,
  render,
  renderHook,
  renderMessage,
  setInFront,
} from './testing';
import { useTheme } from './theme/ThemeContext';

/**
 * `NativeHandlers` is shared by the whole module, so the name found at load is put back after each
 * test. Otherwise a name set below would leak into later tests.
 */
const { SDK } = NativeHandlers;
afterEach(() => {
  NativeHandlers.SDK = SDK;
});

test.each([
  ['', 'core'],
  ['dravel-chat-phone', 'phone'],
])('with the adapters %j the kit calls itself %j', async (registered, name) => {
  const { client } = await connectClient();
  // Set before the mount, because the identifier is read straight after `render` with no waiting.
  // The registered name is shortened on the way: 'dravel-chat-phone' is reported as 'phone'.
  NativeHandlers.SDK = registered;
  render(null, { client });

  expect(client.sdkIdentifier).toEqual({ name, version: '10.4.0' });
});

test('files go through the phone’s own uploader where the app asks for it', async () => {
  // The uploader answers with a JSON string, while the request below must resolve to the parsed
  // object, so the test covers the decoding as well as the routing.
  const multipartUpload = vi.fn(async () => ({ body: '{"file":"/files/1"}', headers: {}, status: 200 }));
  givePhone({ multipartUpload });
  const { client } = await connectClient();
  render(null, { chat: { useNativeMultipartUpload: true }, client });
  // The form of a phone.
  const data = { _parts: [['file', { name: 'a.jpg', type: 'image/jpeg', uri: 'file:///a.jpg' }]] } as never;
  expect(await client.http.request({ data, method: 'POST', url: '/upload' })).toEqual({ file: '/files/1' });
  expect(multipartUpload).toHaveBeenCalledWith(
    expect.objectContaining({ parts: [expect.objectContaining({ uri: 'file:///a.jpg' })] }),
  );
});

test("the language follows the own user's record and nobody else's", async () => {
  const { client } = await connectClient();
  const { result } = renderHook(useTranslationContext, { client });
  // Spying on the getter lets a test swap the own user's record without a server. Until
  // `mockReturnValue` is called, the real record is still returned.
  const ownRecord = vi.spyOn(client, 'user', 'get');
  const update = (user: ChatUser) => {
    // The record changes before the event goes out, so whoever reads `client.user` on hearing the
    // event finds the new language.
    if (user.id === ME.id) ownRecord.mockReturnValue(user);
    flushSync(() => client.emit({ type: 'user.updated', user }));
  };

  update({ id: 'somebody', language: 'de' });
  // One draw means that the other user's 'de' was not merely ignored in the result: it caused no
  // redraw either.
  expect(result).toMatchObject({ current: { userLanguage: 'en' }, draws: 1 });

  update({ id: ME.id, language: 'fr' });
  expect(result.current.userLanguage).toBe('fr');

  update({ id: ME.id, language: '' });
  expect(result.current.userLanguage).toBe('en');
});

test('a date is spoken in the language of the app where the user has none', async () => {
  const { client } = await connectClient();
  // `Chat` passes the instance's language to `useUserLanguage` as the fallback, which is where
  // 'de' comes from here.
  const chat = { i18nInstance: new Draveli18n({ language: 'de' }) };
  expect(renderHook(useTranslationContext, { chat, client }).result.current.userLanguage).toBe('de');
});

test("without a style of its own it hands on the overlay root's theme", async () => {
  const { client } = await connectClient();
  const overlay = { value: { style: { screenPadding: 1 } } };
  // With no style, `Chat` hands on the merged theme it read from above, giving 1. With a style it
  // passes no merged theme and lets the override apply, giving 2.
  const paddingWith = (style?: { screenPadding: number }) =>
    renderHook(useTheme, { chat: { style }, client, overlay }).result.current.theme.screenPadding;

  expect([paddingWith(), paddingWith({ screenPadding: 2 })]).toEqual([1, 2]);
});

// Default parameters fill in only for undefined, so a null gets past them and has to be caught
// where the value is used.
test.each<RenderOptions>([
  { chat: { isMessageAIGenerated: null, style: null }, components: { icons: null } },
  { overlay: { accessibility: null, value: null } },
  { overlay: { value: { style: null } } },
])('where an app gives null, as in %j, the kit has its own', async (options) => {
  await renderMessage({ message: makeMessage({ text: 'Hello' }) }, options);
  await expect.element(page.getByText('Hello')).toBeVisible();
});

/**
 * Takes the hook as a prop. Each reader keeps the same hook for its whole life, so the order of
 * hooks never changes between draws.
 */
function Reader({ useValue }: { useValue: () => unknown }) {
  useValue();
  return null;
}

test('readers of its contexts are not redrawn by the roots, the connection or a new message', async () => {
  const { client, open, service } = await connectClient();
  const channel = await open();
  const { Counted, takeDraws } = createDrawCounter();
  // The elements are made once and reused in the `rerender` below. React skips an element that is
  // identical to the last one, so a second draw could come only from a changed context value.
  const readers = Object.entries({ useChatContext, useTheme, useTranslationContext }).map(
    ([id, useValue]) => (
      <Counted id={id} key={id}>
        <Reader useValue={useValue} />
      </Counted>
    ),
  );
  // Kept in a variable so that both draws get the same object; a new style each time could change
  // the theme by itself.
  const style = { screenPadding: 1 };
  const view = render(<Chat client={client}>{readers}</Chat>, { overlay: { value: { style } } });

  view.rerender(<Chat client={client}>{readers}</Chat>);
  flushSync(() => void client.closeConnection());
  await client.openConnection();
  const { id } = service.say(FAMILY_CID, ME.id, 'Hello');
  // The counts are taken only after the message has reached the channel; taken earlier, they would
  // miss a redraw that it caused.
  await expect.poll(() => channel.messagePaginator.latestMessage?.id).toBe(id);

  expect(takeDraws()).toEqual({ useChatContext: 1, useTheme: 1, useTranslationContext: 1 });
});

test('a screen goes on following the client when another with a root of its own has gone', async () => {
  const { client } = await connectClient();
  // The spy still calls the real method, so the subscriptions truly end if a root releases them.
  const stop = vi.spyOn(client.polls, 'unregisterSubscriptions');
  const { result, unmount } = renderHook(() => useMessageReminder('a'), { client });

  // A second root on the same client comes and goes while the first stays mounted. The
  // subscriptions belong to the client, so this unmount must leave them running; the last one,
  // further down, ends them once.
  render(null, { client }).unmount();
  const reminder = { message_id: 'a' } as ReminderRecord;
  flushSync(() => client.emit({ type: 'reminder.created', reminder }));
  expect(result.current).toBeDefined();
  expect(stop).not.toHaveBeenCalled();

  unmount();
  expect(stop).toHaveBeenCalledOnce();
});

describe('the connection', () => {
  test('closes in the background and opens again in front', async () => {
    const { client } = await connectClient();
    render(null, { client });

    setInFront(false);
    // Read without waiting, as closing must show at once. Opening needs a round trip, hence the
    // poll after the return.
    expect(client.wsConnection.isHealthy).toBe(false);

    setInFront(true);
    await expect.poll(() => client.wsConnection.isHealthy).toBe(true);
  });

  test('stays open when asked to, and is still checked on return', async () => {
    const { client } = await connectClient();
    // Spied on after the client has connected, so the one expected call is the check on return,
    // made although the connection never closed.
    const open = vi.spyOn(client, 'openConnection');
    render(null, { chat: { closeConnectionOnBackground: false }, client });

    setInFront(false);
    expect(client.wsConnection.isHealthy).toBe(true);

    setInFront(true);
    expect(open).toHaveBeenCalledOnce();
  });

  test('is opened by a root that finds it closed', async () => {
    const { client } = await connectClient();
    // Closed before the mount and with no move to the background, so only the mounting itself can
    // open it again.
    await client.closeConnection();

    render(null, { client });

    await expect.poll(() => client.wsConnection.isHealthy).toBe(true);
  });

  test('is left alone once the user signed out', async () => {
    const { client } = await connectClient();
    const open = vi.spyOn(client, 'openConnection');
    render(null, { client });

    setInFront(false);
    // Signing out while in the background leaves the return to the front as the moment when a
    // reconnect could wrongly happen.
    await client.disconnectUser();
    setInFront(true);

    expect(open).not.toHaveBeenCalled();
  });

  test('is followed from the moment when an app has a client', async () => {
    const { client } = await connectClient();
    // Starts with no client, so the first trip to the background and back must pass without one.
    // The client given by `rerender` must then be followed without a new mount.
    const { rerender } = renderHook((made?: DravelChat) => useConnectionLifecycle(made));
    setInFront(false);
    setInFront(true);

    rerender(client);
    setInFront(false);
    expect(client.wsConnection.isHealthy).toBe(false);
    setInFront(true);
    await expect.poll(() => client.wsConnection.isHealthy).toBe(true);
  });

  test("keeps the app's own network reporter", async () => {
    const { client } = await connectClient();
    const statusReporter = () => () => {};
    client.config.set({ client: { networkConnection: { statusReporter } } });

    render(null, { client });

    // `toBe` compares identity, so even a wrapper around the app's reporter would fail here.
    expect(client.config.getConfig('client')?.networkConnection?.statusReporter).toBe(statusReporter);
  });
});
