/*
 * Checks the small view hooks: app state, sizes, SVG addresses, component names and work put off
 * by frames. What the device would report is replaced by spies or by fake frames, so each test
 * decides when something changes. The spies stand on the shared `appState` and `Dimensions`
 * objects, which the hooks read at the time of the call.
 */
import { memo } from 'react';
import { Dimensions } from 'react-native';
import { type AppStateStatus, appState } from '../../../platform';
import { flushSync, renderHook } from '../../testing';
import { useScreenDimensions, useScreenOrientation, useViewport } from './dimensions';
import { getDisplayName } from './getDisplayName';
import { useAppStateListener } from './useAppStateListener';
import { isSvgUri } from './useIsSvg';
import { usePortalSettledCallback } from './usePortalSettledCallback';
import { useRAFCoalescedValue } from './useRAFCoalescedValue';

// Each row holds the state at mount, the states that follow and the calls expected. In the first,
// 'inactive' and the second 'background' are passed over because the app already counts as in the
// background, and the last 'active' because it is already back.
test.each<[AppStateStatus, AppStateStatus[], string[]]>([
  ['active', ['background', 'inactive', 'background', 'active', 'active'], ['back', 'front']],
  ['active', ['inactive', 'active'], []],
  ['background', ['background', 'active'], ['front']],
])('an app that is %s and becomes %j is reported as %j', (initial, changes, expected) => {
  vi.spyOn(appState, 'current').mockReturnValue(initial);
  const onChange = vi.spyOn(appState, 'onChange');
  const calls: string[] = [];
  renderHook(() =>
    useAppStateListener(
      () => calls.push('front'),
      () => calls.push('back'),
    ),
  );
  // Calls the handler that the hook registered last, as the platform would.
  for (const state of changes) onChange.mock.lastCall![0](state);
  expect(calls).toEqual(expected);
});

test('window percentages are rounded on request and keep their identity', () => {
  const hook = renderHook((rounded) => ({ ...useViewport(rounded), turn: useScreenOrientation() }), {
    initialProps: false,
  });
  const { vw, turn } = hook.result.current;
  expect([vw(25), turn]).toEqual([97.5, 'portrait']);
  hook.rerender(false);
  expect(hook.result.current.vw).toBe(vw);
  hook.rerender(true);
  // A quarter of the same width was 97.5 before, and is 98 when rounded.
  expect([hook.result.current.vw(25), hook.result.current.vh(50)]).toEqual([98, 422]);
});

test('percentages of the screen follow a phone that is turned', () => {
  const upright = { fontScale: 1, height: 900, scale: 1, width: 400 };
  const screen = vi.spyOn(Dimensions, 'get').mockReturnValue(upright);
  const listen = vi.spyOn(Dimensions, 'addEventListener');
  const { result } = renderHook(() => useScreenDimensions());
  expect([result.current.vw(50), result.current.vh(50)]).toEqual([200, 450]);
  const turned = { ...upright, height: 400, width: 900 };
  screen.mockReturnValue(turned);
  // The hook subscribes separately for the height and for the width, so every registered handler
  // has to be told.
  flushSync(() => {
    for (const [, onChange] of listen.mock.calls) onChange({ screen: turned, window: turned });
  });
  expect([result.current.vw(50), result.current.vh(50)]).toEqual([450, 200]);
});

// The ending counts only before the first `?` or `#`, which is why '/a.png#b.svg' is refused and
// '/a.svg#part' is not.
test.each([
  ['HTTPS://HOME.TEST/A.SVG?w=1', true],
  ['/a.svg#part', true],
  ['data:image/svg+xml;utf8,<svg/>', true],
  ['/a.png#b.svg', false],
  ['/a.png?b.svg', false],
  ['/a.svgz', false],
  ['', false],
  [7, false],
])('%s is a vector picture: %s', (uri, expected) => {
  expect(isSvgUri(uri)).toBe(expected);
});

test('any kind of component has a name to show', () => {
  const Clock = (_: { at: Date }) => null;
  const WallClock = Object.assign(memo(Clock), { displayName: 'Wall clock' });
  // An arrow function written straight into a list gets no name, so the last one falls back to
  // 'Component'.
  const names = [Clock, WallClock, () => null].map((component) => getDisplayName(component));
  expect(names).toEqual(['Clock', 'Wall clock', 'Component']);
});

describe('frames', () => {
  // Only the frame functions are faked. Other timers stay real, and `expect.poll` below can wait
  // with them.
  beforeEach(() => void vi.useFakeTimers({ toFake: ['requestAnimationFrame', 'cancelAnimationFrame'] }));

  test('a settled callback runs two frames after its last call, and not once its view is gone', () => {
    const callback = vi.fn<(text: string) => void>();
    const hook = renderHook(() => usePortalSettledCallback(callback));
    hook.result.current('first');
    vi.advanceTimersToNextFrame();
    // By now 'first' has one of its two frames behind it. This call cancels the rest and starts
    // again, so 'second' runs at the third frame of the test, not at the second.
    hook.result.current('second');
    vi.advanceTimersToNextFrame();
    expect(callback).not.toHaveBeenCalled();
    vi.advanceTimersToNextFrame();
    hook.result.current('third');
    hook.unmount();
    vi.runAllTimers();
    expect(callback.mock.calls).toEqual([['second']]);
  });

  test('of the values of one frame only the last is shown, and every one while switched off', async () => {
    const hook = renderHook(({ on, value }) => useRAFCoalescedValue(value, on), {
      initialProps: { on: true, value: 0 },
    });
    // The three values share one requested frame. Until it comes, the value of the first draw
    // stays on show.
    for (const value of [1, 2, 3]) hook.rerender({ on: true, value });
    expect(hook.result.current).toBe(0);
    vi.advanceTimersToNextFrame();
    // The frame asks for a redraw outside `flushSync`, so React may draw a little later.
    await expect.poll(() => hook.result.current).toBe(3);
    hook.rerender({ on: false, value: 4 });
    expect(hook.result.current).toBe(4);
    // Switching it on again must not bring back the 3 that the last frame showed.
    hook.rerender({ on: true, value: 4 });
    expect(hook.result.current).toBe(4);
  });
});
