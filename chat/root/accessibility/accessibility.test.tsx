/*
 * Exercises the accessibility settings and the hooks and helpers built on them. One helper renders
 * a hook under given settings and lets a test change them midway; the other stops the clock and
 * collects what is spoken. Tests of speech therefore advance time by hand and compare the texts
 * gathered so far.
 */
import { type AccessibilityActionEvent, Text } from 'react-native';
import { page } from 'vitest/browser';
import type { Message } from '../../../clients/chat';
import { screenReader } from '../../../platform';
import { render, renderHook } from '../../testing';
import { useAccessibilityAnnouncer } from './AccessibilityAnnouncer';
import { type AccessibilitySettings, useAccessibilityContext } from './AccessibilityContext';
import { composeAccessibilityLabel, formatAccessibilityValue, mergeAccessibilityActions } from './a11yUtils';
import { CompositeAccessibilityProbe } from './CompositeAccessibilityProbe';
import { useScreenReaderEnabled } from './ScreenReaderContext';
import { useAccessibilityActivateAction } from './useAccessibilityActivateAction';
import { useAnnounceOnShow } from './useAnnounceOnShow';
import { useAnnounceOnStateChange } from './useAnnounceOnStateChange';

function renderWithSettings<Value>(useValue: () => Value, accessibility: AccessibilitySettings) {
  // One object serves the whole test and has its field replaced, so that a rerender picks up the
  // new settings.
  const overlay = { accessibility };
  const { rerender, result } = renderHook(useValue, { overlay });
  const changeSettings = (next: AccessibilitySettings) => {
    overlay.accessibility = next;
    rerender();
  };
  return { changeSettings, result };
}

/**
 * Call it before a hook sets its timer, or that timer runs on the real clock. The returned
 * function gives the texts since the start, not just those of the last step.
 */
function listen() {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const speak = vi.spyOn(screenReader, 'speak').mockImplementation(() => {});
  return (afterMs: number) => {
    vi.advanceTimersByTime(afterMs);
    return speak.mock.calls.flat();
  };
}

test('settings that are left out keep their defaults, in a record that stays while they do', () => {
  const hook = renderWithSettings(useAccessibilityContext, { announceNewMessages: undefined, enabled: true });
  const first = hook.result.current;
  expect(first).toMatchObject({ announceNewMessages: true, announceTypingIndicator: false, enabled: true });
  // A new object with equal values: `toBe` holds because the record is memoised on the single
  // settings, not on the object.
  hook.changeSettings({ announceNewMessages: undefined, enabled: true });
  expect(hook.result.current).toBe(first);
});

test("the app's test for interactive content is told the kit's answer", () => {
  const contrary = (_: Message, answer: boolean) => !answer;
  const hook = renderWithSettings(useAccessibilityContext, { hasInteractiveAccessibilityContent: contrary });
  const ask = (message: Partial<Message>) =>
    hook.result.current.hasInteractiveAccessibilityContent(message as Message);
  // An empty list has length 0, so the kit's answer is false and the app's contrary one true.
  expect(ask({ attachments: [], text: 'Hi' })).toBe(true);
  expect(ask({ shared_location: { latitude: 0, longitude: 0 } })).toBe(false);
});

test('of a burst, the last text of each politeness is spoken', () => {
  const spoken = listen();
  const announce = renderHook(useAccessibilityAnnouncer).result.current;
  announce('first');
  announce('urgent', 'assertive');
  spoken(20);
  // Restarts the polite wait at 20 ms, so it ends at 70, while the assertive one ends at 50. The
  // empty text is dropped without cancelling anything, and 20 + 49 = 69 is just too early for
  // 'second'.
  announce('second');
  announce('');
  expect(spoken(49)).toEqual(['urgent']);
  expect(spoken(1)).toEqual(['urgent', 'second']);
});

test('nothing is spoken once accessibility is switched off', () => {
  const spoken = listen();
  const hook = renderWithSettings(useAccessibilityAnnouncer, { enabled: true });
  const announce = hook.result.current;
  announce('pending');
  // Clears the waiting timer and closes the old announcer, so the function kept from before stays
  // mute; the newly returned one is the silent default.
  hook.changeSettings({ enabled: false });
  announce('late');
  hook.result.current('off');
  expect(spoken(1000)).toEqual([]);
});

test('a state is spoken once it has settled, and not twice in a row', () => {
  const spoken = listen();
  const hook = renderHook((text: string) => useAnnounceOnStateChange(text), { initialProps: 'Thinking' });
  spoken(249);
  // 'Thinking' gives way after 249 ms and must not be heard. The empty text in between does not
  // make the second 'Generating' a new state.
  for (const text of ['Generating', '', 'Generating']) {
    hook.rerender(text);
    expect(spoken(300)).toEqual(['Generating']);
  }
});

test('a text is spoken once for each showing that outlasts the delay', () => {
  const spoken = listen();
  const hook = renderHook((text: string) => useAnnounceOnShow(!!text, text, { delayMs: 800 }), {
    initialProps: 'Too brief',
  });
  spoken(799);
  // Each step lasts 850 ms: the 800 ms delay plus the announcer's 50 ms burst wait. 'Changed'
  // falls within a showing already spoken; the empty text ends that showing, so the second
  // 'Opened' counts.
  for (const text of ['', 'Opened', 'Changed', '', 'Opened']) {
    hook.rerender(text);
    spoken(850);
  }
  expect(spoken(0)).toEqual(['Opened', 'Opened']);
});

test('a screen reader is followed only while accessibility is on', async () => {
  vi.spyOn(screenReader, 'isRunning').mockResolvedValue(true);
  const unsubscribe = vi.fn();
  const onChange = vi.spyOn(screenReader, 'onChange').mockReturnValue(unsubscribe);
  const hook = renderWithSettings(useScreenReaderEnabled, { enabled: true });
  await expect.poll(() => hook.result.current).toBe(true);
  onChange.mock.lastCall![0](false);
  await expect.poll(() => hook.result.current).toBe(false);

  hook.changeSettings({ enabled: true, forceScreenReaderMode: true });
  expect(hook.result.current).toBe(true);
  // The master switch outranks forcing. It also ends the one watch, which outlived the change
  // before because it depends on `enabled` alone.
  hook.changeSettings({ enabled: false, forceScreenReaderMode: true });
  expect(hook.result.current).toBe(false);
  expect(unsubscribe).toHaveBeenCalledOnce();
});

test('only the activate action presses, and only while accessibility is on', () => {
  const onPress = vi.fn();
  const hook = renderWithSettings(
    () => useAccessibilityActivateAction({ onPress, shouldHandleActivate: true }),
    { enabled: true },
  );
  for (const actionName of ['longpress', 'activate']) {
    hook.result.current!.onAccessibilityAction!({ nativeEvent: { actionName } } as AccessibilityActionEvent);
  }
  expect(onPress).toHaveBeenCalledOnce();
  hook.changeSettings({ enabled: false });
  expect(hook.result.current).toBeUndefined();
});

test.each([
  ['Muted', 0],
  ['', 1],
])('under the label "%s" a screen reader meets %i children', (label, met) => {
  const { host } = render(
    <CompositeAccessibilityProbe label={label}>
      <Text role="img">Bell</Text>
    </CompositeAccessibilityProbe>,
  );
  // With a label the children are `aria-hidden`, which role queries skip, yet they stay drawn: the
  // text is 'MutedBell'.
  expect(page.getByRole('img').elements()).toHaveLength(met);
  expect(host.textContent).toBe(`${label}Bell`);
});

test('labels, actions and values are put together', () => {
  expect(composeAccessibilityLabel('Ana', undefined, '', false, 3, 'muted')).toBe('Ana, muted');
  const [a, b, c, laterA] = [{ name: 'a' }, { name: 'b' }, { name: 'c' }, { label: 'Later', name: 'a' }];
  // A `Map` keeps the place of a key's first entry but the value of its last, so `laterA` stands
  // before b and c.
  expect(mergeAccessibilityActions([a, b], undefined, [c, laterA])).toEqual([laterA, b, c]);
  expect(formatAccessibilityValue({ max: 10, now: 12, text: '' })).toStrictEqual({
    max: 10,
    min: 0,
    now: 10,
  });
});
