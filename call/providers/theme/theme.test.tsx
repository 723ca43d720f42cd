/*
 * Checks how themes are merged and how they reach views. The first tests call `mergeThemes`
 * directly and compare with the default theme; the later ones mount a reader under `DravelTheme`
 * or without it. The tests share one default theme, so they also depend on a merge not writing to
 * its base.
 */
import { mount } from '../../../testing/mount';
import { type CallTheme, type CallThemeStyle, defaultTheme } from './defaultTheme';
import { mergeThemes } from './mergeThemes';
import { DravelTheme, useTheme } from './ThemeContext';

test('a merged theme is a copy, so changing it leaves the default alone', () => {
  // An empty theme counts as none, so the default becomes the base.
  const theme = mergeThemes({ theme: {} as CallTheme });
  expect(theme).toEqual(defaultTheme);
  theme.variants.insets.top = 40;
  theme.avatar.container.opacity = 0;
  expect([defaultTheme.variants.insets.top, defaultTheme.avatar.container]).toEqual([0, {}]);

  // A list is the case that a copy of records alone would miss, so `transform` is compared by
  // identity.
  const turned = mergeThemes({ style: { avatar: { image: { transform: [{ scaleX: -1 }] } } } });
  const copy = mergeThemes({ theme: turned });
  expect(copy).toEqual(turned);
  expect(copy.avatar.image.transform).not.toBe(turned.avatar.image.transform);
});

// Each row gives a style, the one top-level key it touches and the value expected there.
// `undefined` keeps the base's value, while `null` replaces it.
test.each([
  [
    'a slot member',
    { avatar: { text: { color: 'red' } } },
    'avatar',
    { container: {}, image: {}, text: { color: 'red' } },
  ],
  ['an unset value', { colors: { primary: undefined } }, 'colors', defaultTheme.colors],
  ['null', { colors: { primary: null } }, 'colors', { ...defaultTheme.colors, primary: null }],
  ['a list over a record', { avatar: [1] }, 'avatar', [1]],
  [
    'a record over a number',
    { defaults: { margin: { top: 1 } } },
    'defaults',
    { ...defaultTheme.defaults, margin: { top: 1 } },
  ],
  ['an unknown key', { own: { box: {} } }, 'own', { box: {} }],
])('a style with %s changes only that', (_, style, key, expected) => {
  expect(mergeThemes({ style: style as CallThemeStyle })).toEqual({ ...defaultTheme, [key]: expected });
});

test('readers keep their theme until an input changes, and a finished theme wins over a style', () => {
  const seen: CallTheme[] = [];
  // `void` turns the number that `push` returns into nothing to render.
  const Reader = () => void seen.push(useTheme().theme);
  // One object for the three renders, so the second finds its inputs unchanged and the memoised
  // theme is kept.
  const style = { colors: { primary: 'red' } };
  const ui = (mergedStyle?: CallTheme) => (
    <DravelTheme mergedStyle={mergedStyle} style={style}>
      <Reader />
    </DravelTheme>
  );
  const { rerender } = mount(ui());
  rerender(ui());
  rerender(ui(defaultTheme));
  expect(seen[0]!.colors.primary).toBe('red');
  expect(seen[1]).toBe(seen[0]);
  expect(seen[2]).toBe(defaultTheme);
});

test('a reader outside a provider is told what is missing', () => {
  const Reader = () => {
    try {
      // biome-ignore lint/correctness/useHookAtTopLevel: its failure is what is shown
      return useTheme().theme.colors.primary;
    } catch (error) {
      return String(error);
    }
  };
  expect(mount(<Reader />).host.textContent).toMatch(
    /configured OverlayProvider component correctly.*DravelVideo/,
  );
});
