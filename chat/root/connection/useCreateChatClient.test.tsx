/*
 * Follows a client made by the hook from connecting to closing, against a fake service. A helper
 * mounts the hook with a changeable user id; the token tests mount it themselves so that the token
 * can change between draws. They establish which changes replace the client, which leave it alone,
 * and how refusals reach the app.
 */
import { DravelChat } from '../../../clients/chat';
import { FakeService, ME } from '../../../clients/chat/testing';
import { renderHook } from '../../testing';
import { type CreateChatClientOptions, useCreateChatClient } from './useCreateChatClient';

const createOn = (
  transport: FakeService,
  { onRefused, tokenOrProvider }: Partial<CreateChatClientOptions> = {},
) =>
  renderHook(
    (id: string) =>
      useCreateChatClient({
        apiKey: 'key',
        onRefused,
        options: { client: { transport } },
        // Most apps write it in place.
        tokenOrProvider: tokenOrProvider ?? (async () => 'token'),
        userData: { id },
      }),
    { initialProps: ME.id },
  );

test('keeps its client for the same id, and replaces it for another', async () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {});
  const { rerender, result, unmount } = createOn(new FakeService());
  expect(result.current).toBeUndefined();
  await expect.poll(() => result.current?.userId).toBe(ME.id);
  const first = result.current!;

  rerender(ME.id);
  // The redraw passes a new `userData` object and a new token function, so the client must be kept
  // by the id's value and not by the identity of its options.
  expect(result.current).toBe(first);

  rerender('another');
  // The old client is withdrawn in the same draw that brings the new id, so no view sees one
  // user's client under another's id.
  expect(result.current).toBeUndefined();
  expect(first.userId).toBeUndefined();
  await expect.poll(() => result.current?.wsConnection.isHealthy).toBe(true);
  // Checked before `unmount`, which ends the second client's connection as well.
  expect(log).toHaveBeenCalledExactlyOnceWith(`Connection for user "${ME.id}" has been closed`);
  unmount();
});

test('a client that is still waiting for a network stops trying when the view goes', async () => {
  // The spy calls through to the real method; it is there to give the test the promise of an
  // attempt that the hook keeps to itself.
  const connect = vi.spyOn(DravelChat.prototype, 'connectUser');
  const service = new FakeService();
  // Cut before the hook mounts, so the attempt is still pending when the view goes.
  service.cut();

  createOn(service).unmount();

  await expect(connect.mock.results[0]!.value).rejects.toThrow();
});

test('a refused connection gives no client, and tells the app why', async () => {
  const refusal = new Error('You have not been let in.');
  const onRefused = vi.fn();
  const { result } = createOn(new FakeService(), {
    onRefused,
    tokenOrProvider: () => Promise.reject(refusal),
  });

  await expect.poll(() => onRefused).toHaveBeenCalledExactlyOnceWith(refusal);
  expect(result.current).toBeUndefined();
});

test('a new token connects after one that was refused, and later ones leave the client alone', async () => {
  const onRefused = vi.fn();
  const options = { client: { transport: new FakeService() } };
  const { rerender, result } = renderHook(
    (tokenOrProvider: string) =>
      useCreateChatClient({ apiKey: 'key', onRefused, options, tokenOrProvider, userData: { id: ME.id } }),
    { initialProps: '' },
  );
  await expect.poll(() => onRefused).toHaveBeenCalledOnce();
  rerender('token');
  await expect.poll(() => result.current?.userId).toBe(ME.id);
  const client = result.current;
  rerender('renewed token');
  // Once connected, a changed token is no reason to build a new client.
  expect(result.current).toBe(client);
});

test('a token that ran out while its user was connected is told to the app, and made good by the next', async () => {
  const onRefused = vi.fn();
  const service = new FakeService();
  const options = { client: { transport: service } };
  const { rerender, result } = renderHook(
    (tokenOrProvider: string) =>
      useCreateChatClient({ apiKey: 'key', onRefused, options, tokenOrProvider, userData: { id: ME.id } }),
    { initialProps: 'token' },
  );
  await expect.poll(() => result.current?.userId).toBe(ME.id);
  // Held from the first client, so that the last check proves this same connection recovers, not a
  // replacement.
  const { wsConnection } = result.current!;

  const open = vi.spyOn(service, 'openSocket').mockImplementation(({ onFrame }) => {
    // The refusal arrives in a microtask, after `openSocket` has returned, so the caller already
    // holds the socket when the frame comes.
    queueMicrotask(() => onFrame({ type: 'refused', error: 'Sign in again.', expired: true }));
    return { close() {}, send() {} };
  });
  // Losing and regaining the network makes the client open a new socket, which now meets the
  // refusal; the spy therefore has to be in place first.
  service.cut();
  service.restore();
  await expect.poll(() => onRefused).toHaveBeenCalledExactlyOnceWith(new Error('Sign in again.'));
  // Must come before the new token, or the next attempt would be refused as well.
  open.mockRestore();
  rerender('renewed token');
  await expect.poll(() => wsConnection.isHealthy).toBe(true);
});
