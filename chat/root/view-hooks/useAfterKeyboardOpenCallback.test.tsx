/*
 * Checks when the callback runs: as the keyboard shows, at once, after the longest wait, or not at
 * all. The composer's `focus` is a mock, so calling the hook brings up no keyboard. Each test does
 * that itself, by focusing a real input on the page.
 */
import { keyboard } from '../../../platform';
import { renderHook } from '../../testing';
import { MessageInputContext, type MessageInputContextValue } from '../contexts/MessageInputContext';
import { useAfterKeyboardOpenCallback } from './useAfterKeyboardOpenCallback';

function setUp({ hasInput }: { hasInput: boolean }) {
  const input = document.body.appendChild(document.createElement('input'));
  onTestFinished(() => input.remove());
  // As on a phone, the keyboard does not come at once: a test brings it up with `input.focus()`.
  const focus = vi.fn();
  const composer = {
    inputBoxRef: { current: hasInput ? { focus } : null },
  } as unknown as MessageInputContextValue;
  const callback = vi.fn<(text: string) => void>();
  const { result, unmount } = renderHook(() => useAfterKeyboardOpenCallback(callback), {
    wrapper: ({ children }) => <MessageInputContext value={composer}>{children}</MessageInputContext>,
  });
  return { call: result.current, calls: () => callback.mock.calls.flat(), focus, input, unmount };
}

test('the last call runs once when the keyboard shows, and at once while it does', () => {
  const { call, calls, focus, input } = setUp({ hasInput: true });
  call('first');
  call('second');
  expect(focus).toHaveBeenCalled();
  expect(calls()).toEqual([]);
  input.focus();
  // Showing the keyboard a second time must not run 'second' again, as its listener went with the
  // first run. It also leaves the keyboard up, so that 'third' has nothing to wait for.
  keyboard.dismiss();
  input.focus();
  call('third');
  expect(calls()).toEqual(['second', 'third']);
});

test('where no keyboard shows, as with one that is plugged in, the call runs all the same, and once', () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const { call, calls, input } = setUp({ hasInput: true });
  call('edit');
  vi.advanceTimersByTime(500);
  expect(calls()).toEqual([]);
  vi.advanceTimersByTime(500);
  // The wait of 1000 ms is over and 'edit' has run. A keyboard that shows this late must not run
  // it again.
  input.focus();
  expect(calls()).toEqual(['edit']);
});

test('without a composer nothing is waited for', () => {
  const { call, calls } = setUp({ hasInput: false });
  call('now');
  expect(calls()).toEqual(['now']);
});

test('the wait ends with the view', () => {
  const { call, calls, input, unmount } = setUp({ hasInput: true });
  call('never');
  unmount();
  // Would run the callback if the unmount had left the listener in place.
  input.focus();
  expect(calls()).toEqual([]);
});
