/*
 * Checks that `useMarkMessagePlayed` sends its mark once playback has started, with a channel
 * whose mark is rejected.
 */
import { connectClient, renderHook } from '../../testing';
import { useMarkMessagePlayed } from './markPlayed';

test("a player of the app's own marks its message when it starts, and a failed mark is no error", async () => {
  const channel = await (await connectClient()).open();
  const mark = vi.spyOn(channel, 'markMessagePlayed').mockRejectedValue(new Error('No connection'));
  const { rerender } = renderHook(
    (hasStartedPlayback) => useMarkMessagePlayed({ channel, hasStartedPlayback, messageId: 'm1' }),
    { initialProps: false },
  );
  expect(mark).not.toHaveBeenCalled();
  rerender(true);
  // A second render with the same values must not run the effect again, so one call is expected.
  rerender(true);
  expect(mark.mock.calls).toEqual([['m1']]);
});
