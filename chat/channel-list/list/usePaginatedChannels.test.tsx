/*
 * Counts the queries that reach the test service while the hook is mounted and after it is gone.
 */
import { StrictMode } from 'react';
import { ChannelPaginator } from '../../../clients/chat';
import { connectClient, renderHook } from '../../testing';
import { usePaginatedChannels } from './usePaginatedChannels';

test('a list reloads while it is there, and asks for nothing once it is gone', async () => {
  const { client, service } = await connectClient();
  const paginator = new ChannelPaginator({ client, id: 'test' });
  const { result, unmount } = renderHook(() => usePaginatedChannels({ paginator }), {
    client,
    wrapper: StrictMode,
  });
  await expect.poll(() => result.current.channelListInitialized).toBe(true);
  await result.current.reloadList();
  // The first load and the reload make two. `StrictMode` runs effects twice on mounting, and this
  // also shows that the first page was still queried once.
  expect(service.callsOf('queryChannels')).toHaveLength(2);

  unmount();
  await result.current.reloadList();
  expect(service.callsOf('queryChannels')).toHaveLength(2);
});
