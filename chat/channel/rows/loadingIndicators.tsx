/*
 * Shows a spinner at either end of the list while a page loads there. Both indicators draw the
 * same spinner with different padding, and are exported plain and memoised, so that the memoised
 * ones draw again only when their flag changes.
 */
import { memo } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';

export interface InlineLoadingMoreIndicatorProps {
  loadingMore?: boolean;
}

export interface InlineLoadingMoreRecentIndicatorProps {
  loadingMoreRecent?: boolean;
}

/**
 * The spinner takes its colour from the theme, and its caller sets only the room around it.
 */
export function PageSpinner({ padding }: { padding: number }) {
  const { semantics } = useTheme().theme;
  return (
    <View style={{ padding, width: '100%' }}>
      <ActivityIndicator color={semantics.accentPrimary} size="small" />
    </View>
  );
}

/**
 * Without the flag nothing is drawn, so the indicator takes no room at rest.
 */
export function InlineLoadingMoreIndicatorWithContext({ loadingMore }: InlineLoadingMoreIndicatorProps) {
  return loadingMore ? <PageSpinner padding={10} /> : null;
}

export function InlineLoadingMoreRecentIndicatorWithContext({
  loadingMoreRecent,
}: InlineLoadingMoreRecentIndicatorProps) {
  return loadingMoreRecent ? <PageSpinner padding={primitives.spacingSm} /> : null;
}

/** Stands at the older end of the list. */
export const InlineLoadingMoreIndicator = memo(InlineLoadingMoreIndicatorWithContext);

/** Stands at the newer end of the list. */
export const InlineLoadingMoreRecentIndicator = memo(InlineLoadingMoreRecentIndicatorWithContext);
