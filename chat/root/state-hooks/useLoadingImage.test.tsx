/*
 * Runs two pictures on one client, one failed and one not, through a loss and a return of the
 * network.
 */
import { connectClient, flushSync, renderHook, setOnline } from '../../testing';
import { useLoadingImage } from './useLoadingImage';

test('a failed picture loads again when the network is back, and the others are not redrawn', async () => {
  const { client } = await connectClient();
  const failed = renderHook(useLoadingImage, { client }).result;
  const shown = renderHook(useLoadingImage, { client }).result;

  flushSync(() => failed.current.setLoadingImageError(true));
  flushSync(() => setOnline(false));
  expect(failed.current).toMatchObject({ isLoadingImage: false, isLoadingImageError: true });

  flushSync(() => setOnline(true));
  expect(failed.current).toMatchObject({ isLoadingImage: true, isLoadingImageError: false });
  // Still the first draw: without an error `useNetworkReturn` does not subscribe for this picture.
  expect(shown.draws).toBe(1);
});
