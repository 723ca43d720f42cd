import { DravelChat } from '../../../clients/chat';
import { FakeService, ME } from '../../../clients/chat/testing';
import { renderHook } from '../../testing';
import { type CreateChatClientOptions, useCreateChatClient } from './useCreateChatClient';

const createOn = (
  transport: FakeService,
  tokenOrProvider: CreateChatClientOptions['tokenOrProvider'] = 'token',
) =>
  renderHook(
    (id: string) =>
      useCreateChatClient({
        apiKey: 'key',
        options: { client: { transport } },
        tokenOrProvider,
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
  expect(result.current).toBe(first);

  rerender('another');
  expect(result.current).toBeUndefined();
  expect(first.userId).toBeUndefined();
  await expect.poll(() => result.current?.wsConnection.isHealthy).toBe(true);
  expect(log).toHaveBeenCalledExactlyOnceWith(`Connection for user "${ME.id}" has been closed`);
  unmount();
});

test('a client that is still waiting for a network stops trying when the view goes', async () => {
  const connect = vi.spyOn(DravelChat.prototype, 'connectUser');
  const service = new FakeService();
  service.cut();

  createOn(service).unmount();

  await expect(connect.mock.results[0]!.value).rejects.toThrow();
});

test('a refused connection gives no client', async () => {
  const connect = vi.spyOn(DravelChat.prototype, 'connectUser');
  const { result } = createOn(new FakeService(), () =>
    Promise.reject(new Error('You have not been let in.')),
  );

  await expect(connect.mock.results[0]!.value).rejects.toThrow('You have not been let in.');
  expect(result.current).toBeUndefined();
});
