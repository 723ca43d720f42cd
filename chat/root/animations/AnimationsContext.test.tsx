/*
 * Checks how nested animation overrides combine, by reading the context below two providers. The
 * cases cover one area switched off, one switched on again below a full switch-off, and the
 * identity of the merged value.
 */
import { renderHook } from '../../testing';
import {
  type AnimationOverrides,
  DEFAULT_ANIMATIONS,
  noTransitions,
  useAnimationsContext,
  WithAnimations,
} from './AnimationsContext';
import { transitions } from './transitions';

const readUnder = (outer: AnimationOverrides, inner: AnimationOverrides) =>
  renderHook(useAnimationsContext, {
    wrapper: ({ children }) => (
      <WithAnimations overrides={outer}>
        <WithAnimations overrides={inner}>{children}</WithAnimations>
      </WithAnimations>
    ),
  }).result.current;

// Both ways to give an area nothing are tried, the second being a bare undefined that the merge
// turns into an empty record.
test.each([{ layout: undefined }, undefined])(
  'an area given %j is switched off, and no other',
  (messageList) => {
    const value = readUnder({}, { transitions: { messageList } });

    expect(value.transitions).toEqual({
      ...DEFAULT_ANIMATIONS.transitions,
      messageList: { layout: undefined },
    });
  },
);

test('below noTransitions only the area that is switched on again animates', () => {
  const value = readUnder(noTransitions, { transitions: { composer: { layout: transitions.layout200 } } });

  const animated = Object.entries(value.transitions).filter(([, { layout }]) => layout);
  expect(animated.map(([area]) => area)).toEqual(['composer']);
});

test('the same overrides below the same value give the identical value', () => {
  const outer = {};

  // Each call mounts a new tree, so only the cache outside the components can make the results
  // identical. It goes by object, hence the shared `outer`.
  expect(readUnder(outer, noTransitions)).toBe(readUnder(outer, noTransitions));
});
