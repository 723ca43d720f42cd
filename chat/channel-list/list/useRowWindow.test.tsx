/*
 * Pins down when the list may calculate where its rows are and when it has to measure them. The
 * hook shows its choice by returning `getItemLayout` or leaving it out, so the tests read a
 * missing one as "measured".
 */
import { zoomPage } from '../../../testing/resize';
import { WithComponents } from '../../root/components/ComponentsContext';
import { renderHook } from '../../testing';
import type { ThemeStyle } from '../../theme/defaultTheme';
import { ThemeProvider } from '../../theme/ThemeContext';
import { useRowWindow } from './useRowWindow';

// Colours change no height, and padding under the last row moves no row. A gap does: with 8
// between rows, row 10 would sit 80 lower than calculated.
test.each<[ThemeStyle, boolean]>([
  [{}, false],
  [{ channelPreview: { title: { color: 'red' }, wrapper: { backgroundColor: 'red' } } }, false],
  [{ channelPreview: { title: { fontSize: 30, lineHeight: 40 } } }, true],
  [{ channelPreview: { message: { subtitle: { lineHeight: 40 } } } }, true],
  [{ channelPreview: { contentContainer: { paddingVertical: 20 } } }, true],
  [{ channelListView: { flatListContent: { paddingBottom: 80 } } }, false],
  [{ channelListView: { flatListContent: { gap: 8 } } }, true],
])('with the theme %j, rows are measured: %s', (style, isMeasured) => {
  const { result } = renderHook(() => useRowWindow({}), {
    wrapper: ({ children }) => <ThemeProvider style={style}>{children}</ThemeProvider>,
  });
  expect(!result.current.getItemLayout).toBe(isMeasured);
});

// The hook compares components by identity and draws none of them, so one that returns null will
// do as an override.
test.each([
  ['ChannelPreviewAvatar', true],
  ['ChannelPreviewLastMessage', true],
  ['ListHeaderComponent', true],
  ['ChannelPreviewMessage', false],
  ['Skeleton', false],
])("with an app's own %s, rows are measured: %s", (name, isMeasured) => {
  const { result } = renderHook(() => useRowWindow({}), {
    wrapper: ({ children }) => <WithComponents overrides={{ [name]: () => null }}>{children}</WithComponents>,
  });
  expect(!result.current.getItemLayout).toBe(isMeasured);
});

// No theme or component is overridden here, so only the window's width or font scale can be the
// cause.
test('on a zoomed page, where the time goes under the name, rows are measured', async () => {
  await zoomPage();
  expect(renderHook(() => useRowWindow({})).result.current.getItemLayout).toBeUndefined();
});
