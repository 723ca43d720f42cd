import { WithComponents } from '../../root/components/ComponentsContext';
import { renderHook } from '../../testing';
import type { ThemeStyle } from '../../theme/defaultTheme';
import { ThemeProvider } from '../../theme/ThemeContext';
import { useRowWindow } from './useRowWindow';

test.each<[ThemeStyle['channelPreview'], boolean]>([
  [{}, false],
  [{ title: { color: 'red' }, wrapper: { backgroundColor: 'red' } }, false],
  [{ title: { fontSize: 30, lineHeight: 40 } }, true],
  [{ message: { subtitle: { lineHeight: 40 } } }, true],
  [{ contentContainer: { paddingVertical: 20 } }, true],
])('with the theme %j, rows are measured: %s', (channelPreview, isMeasured) => {
  const { result } = renderHook(useRowWindow, {
    wrapper: ({ children }) => <ThemeProvider style={{ channelPreview }}>{children}</ThemeProvider>,
  });
  expect(!result.current.getItemLayout).toBe(isMeasured);
});

test.each([
  ['ChannelPreviewAvatar', true],
  ['ChannelPreviewLastMessage', true],
  ['ListHeaderComponent', true],
  ['ChannelPreviewMessage', false],
  ['Skeleton', false],
])("with an app's own %s, rows are measured: %s", (name, isMeasured) => {
  const { result } = renderHook(useRowWindow, {
    wrapper: ({ children }) => <WithComponents overrides={{ [name]: () => null }}>{children}</WithComponents>,
  });
  expect(!result.current.getItemLayout).toBe(isMeasured);
});
