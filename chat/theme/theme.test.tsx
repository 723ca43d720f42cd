/*
 * Tests how a theme is merged, provided and turned into styles. The merge is checked with plain
 * calls. The provider and the style hook are mounted around a small component that records what
 * its hook returns, which lets the tests compare the identity of themes as well as their content.
 */
import { Appearance, type ColorSchemeName } from 'react-native';
import { mount } from '../../testing/mount';
import { createStyles } from './createStyles';
import { type ChatTheme, defaultTheme } from './defaultTheme';
import { mergeThemes } from './mergeThemes';
import { ThemeProvider, type ThemeProviderProps, useTheme } from './ThemeContext';

const useCurrentTheme = () => useTheme().theme;

function Reader<Value>({ seen, useValue }: { seen: Value[]; useValue: () => Value }) {
  // Pushes while rendering, so one entry stands for one render.
  seen.push(useValue());
  return null;
}

describe('mergeThemes', () => {
  test.each([
    ['dark', '#000000'],
    ['light', '#ffffff'],
    ['unspecified', '#ffffff'],
    [null, '#ffffff'],
  ])('the scheme %s has the ground %s', (scheme, ground) => {
    expect(mergeThemes({ scheme }).semantics.backgroundCoreApp).toBe(ground);
  });

  test('a colour of the style is final, one of the base theme reaches what refers to it', () => {
    const semantics = { accentPrimary: 'red', textLink: '$brand400' };
    // The style is laid over colours that are already resolved: buttonPrimaryBg keeps its blue,
    // and '$brand400' stays a literal string.
    expect(mergeThemes({ style: { semantics } }).semantics).toMatchObject({
      ...semantics,
      buttonPrimaryBg: '#005fff',
    });
    // The same two entries in the base go through the resolver, so red reaches buttonPrimaryBg and
    // '$brand400' becomes a colour.
    expect(mergeThemes({ theme: { ...defaultTheme, semantics } }).semantics).toMatchObject({
      buttonPrimaryBg: 'red',
      textLink: '#4586ff',
    });
  });

  test('a style keeps what it leaves unset, and changes nothing but the result', () => {
    const before = structuredClone(defaultTheme);
    const merged = mergeThemes({
      style: {
        channelListSkeleton: { animationTime: undefined },
        memberListSkeleton: { animationTime: 5 },
        messageItemView: { content: { errorContainer: { paddingRight: 8 } } },
      },
    });
    expect(merged.channelListSkeleton.animationTime).toBe(1000);
    // The style set memberListSkeleton to 5. That would show here if the merge wrote into a record
    // that several sections share.
    expect(merged.userListSkeleton.animationTime).toBe(1000);
    expect(merged.messageItemView.content.errorContainer).toEqual({ paddingRight: 8, paddingTop: 0 });
    expect(merged.messageItemView.gallery).not.toHaveProperty('imageBorderRadius');
    // Parts that the style does not mention must be copied too.
    expect(merged.avatar.image).not.toBe(defaultTheme.avatar.image);
    expect(defaultTheme).toEqual(before);
  });

  test('a merged theme keeps its colours as a base, and an empty base counts as none', () => {
    const dark = mergeThemes({ scheme: 'dark' });
    // The dark base already names every colour, which leaves none for the light scheme to fill in.
    expect(mergeThemes({ scheme: 'light', theme: dark })).toEqual(dark);
    expect(mergeThemes({ scheme: 'dark', theme: {} as ChatTheme })).toEqual(dark);
  });
});

describe('ThemeProvider', () => {
  function provide(props: ThemeProviderProps) {
    // The spy still calls the real method, so the provider subscribes as usual while the test gets
    // hold of the listener.
    const listen = vi.spyOn(Appearance, 'addChangeListener');
    const seen: ChatTheme[] = [];
    // Makes a new element for each draw, since React skips the render when it is handed the very
    // same element again.
    const ui = () => (
      <ThemeProvider {...props}>
        <Reader seen={seen} useValue={useCurrentTheme} />
      </ThemeProvider>
    );
    const { rerender } = mount(ui());
    const changeScheme = (colorScheme: ColorSchemeName) => listen.mock.lastCall![0]({ colorScheme });
    return { seen, changeScheme, redraw: () => rerender(ui()) };
  }

  test('keeps one record until the system changes its scheme', async () => {
    const { seen, changeScheme, redraw } = provide({ style: { screenPadding: 4 } });
    redraw();
    expect(seen[1]).toBe(seen[0]);

    changeScheme('dark');
    // Polled, because the render may come later than the call that reports the new scheme.
    await expect.poll(() => seen.at(-1)!.semantics.backgroundCoreApp).toBe('#000000');
    expect(seen.at(-1)!.screenPadding).toBe(4);
  });

  test('hands a finished theme on unchanged', () => {
    const mergedStyle = mergeThemes({ scheme: 'dark' });
    // Compares identity: neither a copy nor the padding of the style may come through.
    expect(provide({ mergedStyle, style: { screenPadding: 4 } }).seen[0]).toBe(mergedStyle);
  });
});

test('styles are built once for each theme, however many views use them', () => {
  const build = vi.fn(({ screenPadding }: ChatTheme) => ({ row: { padding: screenPadding } }));
  const useStyles = createStyles(build);
  const seen: unknown[] = [];
  const row = <Reader seen={seen} useValue={useStyles} />;
  mount(
    <ThemeProvider>
      {row}
      {row}
      <ThemeProvider style={{ screenPadding: 4 }}>{row}</ThemeProvider>
    </ThemeProvider>,
  );
  // The two outer rows read the default padding of 16, the nested one its own 4.
  expect(seen).toEqual([16, 16, 4].map((padding) => ({ row: { padding } })));
  // Three views stand under two themes, so there are two builds.
  expect(build).toHaveBeenCalledTimes(2);
});
