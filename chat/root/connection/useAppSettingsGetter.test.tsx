/*
 * Checks how the getter shares one load of the app settings and when it starts another. The
 * client's request is replaced by promises that stay pending until a test rejects them, so the
 * number of collected rejecters is the number of requests made.
 */
import { DravelChat } from '../../../clients/chat';
import { renderHook } from '../../testing';
import { useAppSettingsGetter } from './useAppSettingsGetter';

function setUp(initialProps?: string) {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {});
  const client = new DravelChat('key');
  const failLoad: ((error: Error) => void)[] = [];
  vi.spyOn(client, 'getAppSettings').mockImplementation(
    () => new Promise((_, reject) => failLoad.push(reject)),
  );
  return {
    ...renderHook((userId?: string) => useAppSettingsGetter({ client, userId }), { initialProps }),
    failLoad,
    log,
  };
}

test('loads once the user is known, and shares that load', () => {
  const { failLoad, rerender, result } = setUp();
  expect(failLoad).toHaveLength(0);

  rerender('ann');
  expect(failLoad).toHaveLength(1);
  // Both calls must return the very same promise, not merely equal settings.
  expect(result.current()).toBe(result.current());
  expect(failLoad).toHaveLength(1);
});

test('after a failure the next call asks again', async () => {
  const { failLoad, log, result } = setUp('ann');

  failLoad[0]!(new Error('No network'));
  // The failed load is forgotten before its error is logged, so once the message appears the next
  // call is free to ask again.
  await expect
    .poll(() => log)
    .toHaveBeenCalledWith('An error occurred while getting app settings: Error: No network');
  void result.current();

  expect(failLoad).toHaveLength(2);
});

test("an earlier user's load that fails late leaves the newer one in place", async () => {
  const { failLoad, log, rerender, result } = setUp('ann');
  rerender('bo');
  const newer = result.current();

  // Only the load that is still the latest may be cleared; the first user's failure must not
  // discard the second's, or a third request would follow.
  failLoad[0]!(new Error('Too late'));
  await expect.poll(() => log).toHaveBeenCalled();

  expect(result.current()).toBe(newer);
  expect(failLoad).toHaveLength(2);
});
