import type { CSSProperties } from 'react';
import { StyleSheet } from 'react-native';
import { isRightToLeft } from '../../../platform';
import type { BoxProps } from './types';

// In a browser the toolkit's style sheet is also the function that turns styles into classes. That is not
// documented, so the toolkit's version is pinned, and Box.test.tsx tells whether another one still does it.
const resolveStyles = StyleSheet as unknown as (
  styles: unknown[],
  options: { writingDirection: 'ltr' | 'rtl' },
) => [className: string, inline: CSSProperties | null];

/** The toolkit's view costs a dozen hooks, three effects and a paint layer, whether or not it is interactive. */
export function Box(props: BoxProps) {
  // The first three mean nothing to a browser.
  const { accessibilityRole, accessible, collapsable, style, testID, ...rest } = props;
  const [className, inline] = resolveStyles([styles.box$raw, style], {
    writingDirection: isRightToLeft() ? 'rtl' : 'ltr',
  });
  return <div {...(rest as object)} className={className} data-testid={testID} style={inline ?? undefined} />;
}

const styles = StyleSheet.create({
  // The ending makes it one class of low rank, in place of a class for each property.
  box$raw: {
    alignContent: 'flex-start',
    alignItems: 'stretch',
    borderStyle: 'solid',
    borderWidth: 0,
    boxSizing: 'border-box',
    display: 'flex',
    flexDirection: 'column',
    flexShrink: 0,
    minHeight: 0,
    minWidth: 0,
  },
});
