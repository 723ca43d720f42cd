/*
 * Feeds made-up touches to the phone's responder handler under a mocked clock; true means that the
 * press was taken away from the views below.
 */
import type { GestureResponderEvent } from 'react-native';
import { expect, test, vi } from 'vitest';
import { aim, aimedPresses } from './presses';

test('on the phone the view that holds the app takes a second tap from what has come meanwhile', () => {
  const clock = vi.spyOn(performance, 'now');
  const takes = (at: number, pageX: number) => {
    clock.mockReturnValue(at);
    const event = { nativeEvent: { pageX, pageY: 300 } } as GestureResponderEvent;
    // A kit's view lies in the app's, and hears of the same press.
    const [byApp, byKit] = [1, 2].map(() => aimedPresses.onStartShouldSetResponderCapture?.(event));
    // Asking twice must not change the answer: a press that counts clears the renewal, and a
    // refused one leaves everything as it was.
    expect(byKit).toBe(byApp);
    return byApp;
  };
  expect(takes(0, 100)).toBe(false);
  expect(takes(300, 100)).toBe(false);
  aim.renew();
  // Measured from the press at 300: 300 and 900 ms are too soon, 1000 ms is enough.
  expect([takes(600, 110), takes(1200, 90), takes(1300, 90)]).toEqual([true, true, false]);
  aim.renew();
  expect(takes(1400, 200)).toBe(false);
});
