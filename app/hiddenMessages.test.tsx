/*
 * Mounts three messages under the provider and checks which stay visible as the mocked server's
 * answer, the clock, the window's front state and `enabled` change.
 */
import { Text } from 'react-native';
import { mount } from '../testing/mount';
import { server } from './circle/circle';
import { HiddenProvider, useHiddenIds, useIsHidden } from './hiddenMessages';
import { setInFront } from './testing/browser';

function Message({ id }: { id: string }) {
  return useIsHidden(id) ? null : <Text>[{id}]</Text>;
}

function Messages({ enabled }: { enabled: boolean }) {
  return (
    <HiddenProvider value={useHiddenIds(enabled)}>
      <Message id="a" />
      <Message id="b" />
      <Message id="" />
    </HiddenProvider>
  );
}

test('hidden ids load at once, every minute and on coming to the front, and outlast a failure', async () => {
  // Only the interval functions are faked, so `advanceTimersByTime` drives the minute's reload
  // while timeouts run in real time.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  // The answer's empty id hides nothing, since `useIsHidden` is false for an empty id: the third
  // message stays.
  const hidden = vi.spyOn(server, 'hidden').mockResolvedValue(['a', '']);
  const { host, rerender } = mount(<Messages enabled />);
  await expect.poll(() => host.textContent).toBe('[b][]');

  // The interval loads in the background too, as `useHiddenIds` does not set `onlyInFront`.
  setInFront(false);
  hidden.mockResolvedValue(['b']);
  vi.advanceTimersByTime(60_000);
  await expect.poll(() => host.textContent).toBe('[a][]');

  hidden.mockRejectedValue(new Error());
  setInFront(true);
  // One load came from mounting, one from the minute, one from coming to the front.
  expect(hidden).toHaveBeenCalledTimes(3);

  rerender(<Messages enabled={false} />);
  setInFront(true);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(hidden).toHaveBeenCalledTimes(3);
  expect(host.textContent).toBe('[a][]');
});
