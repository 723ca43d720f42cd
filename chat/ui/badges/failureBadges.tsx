/*
 * Draws two round badges in the error colour, one with an exclamation mark and one with a reload
 * icon. They share a style but have separate size tables, so "lg" exists only for retry and "sm"
 * and "xs" only for errors. Other view props pass through to the outer view.
 */
import { View, type ViewProps } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { round, square } from '../shapes';

const ERROR_SIDES = { md: 24, sm: 20, xs: 16 };
const RETRY_SIDES = { lg: 32, md: 24 };

export interface ErrorBadgeProps extends ViewProps {
  size?: keyof typeof ERROR_SIDES;
}

export function ErrorBadge({ size = 'md', style, ...props }: ErrorBadgeProps) {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  const { icons } = useComponentsContext();
  // `style` is taken out of the props and put last in the list, so a caller can add to or override
  // the badge's look without losing the rest.
  return (
    <View {...props} style={[styles.badge, square(ERROR_SIDES[size]), style]}>
      <icons.Exclamation fill={semantics.textOnAccent} size={ERROR_SIDES[size]} />
    </View>
  );
}

export interface RetryBadgeProps extends ViewProps {
  size?: keyof typeof RETRY_SIDES;
}

export function RetryBadge({ size = 'md', style, ...props }: RetryBadgeProps) {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  const { icons } = useComponentsContext();
  // The icon takes half the side, 16 of 32 for "lg", while the exclamation mark is given the full
  // side.
  return (
    <View {...props} style={[styles.badge, square(RETRY_SIDES[size]), style]}>
      <icons.Reload size={RETRY_SIDES[size] / 2} stroke={semantics.textOnAccent} />
    </View>
  );
}

const useStyles = createStyles(({ semantics }) => ({
  badge: { ...round, backgroundColor: semantics.badgeBgError },
}));
