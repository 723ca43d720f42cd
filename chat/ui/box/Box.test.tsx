import { StyleSheet, View, type ViewProps } from 'react-native';
import { onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { mount } from '../../../testing/mount';
import { Box } from './Box';

const sheet = StyleSheet.create({
  row: {
    borderTopStartRadius: 8,
    borderWidth: 2,
    flexDirection: 'row',
    marginStart: 12,
    paddingHorizontal: 4,
  },
  wide: { flexShrink: 1, paddingHorizontal: 20 },
});

const STYLES: Record<string, ViewProps['style']> = {
  'no style': undefined,
  'sheets that override each other': [sheet.row, false, [sheet.wide]],
  'a plain record over a sheet': [
    sheet.row,
    { marginEnd: 3, paddingHorizontal: 9, transform: [{ scale: 2 }] },
  ],
};

// What a box leaves out on purpose, and what only resets the elements that a view may stand for.
const NOT_SHARED = /^(position|z-index|top|right|bottom|left|inset-.*|list-style-type)$/;

function computedStyleOf(testID: string) {
  const style = getComputedStyle(page.getByTestId(testID).element());
  const shared = [...style].filter((name) => !NOT_SHARED.test(name));
  return Object.fromEntries(shared.map((name) => [name, style.getPropertyValue(name)]));
}

describe.each(['ltr', 'rtl'])('under %s', (dir) => {
  test.each(Object.entries(STYLES))("a box with %s is drawn as the toolkit's view is", (_, style) => {
    document.dir = dir;
    onTestFinished(() => document.documentElement.removeAttribute('dir'));
    mount(
      <View {...{ dir }}>
        <Box style={style} testID="box" />
        <View style={style} testID="view" />
      </View>,
    );
    expect(computedStyleOf('box')).toEqual(computedStyleOf('view'));
  });
});
