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

const PageSpinner = memo(function PageSpinner({ padding }: { padding: number }) {
  const { semantics } = useTheme().theme;
  return (
    <View style={{ padding, width: '100%' }}>
      <ActivityIndicator color={semantics.accentPrimary} size="small" />
    </View>
  );
});

/** Stands at the older end of the list. */
export function InlineLoadingMoreIndicator({ loadingMore }: InlineLoadingMoreIndicatorProps) {
  return loadingMore ? <PageSpinner padding={10} /> : null;
}

/** Stands at the newer end of the list. */
export function InlineLoadingMoreRecentIndicator({
  loadingMoreRecent,
}: InlineLoadingMoreRecentIndicatorProps) {
  return loadingMoreRecent ? <PageSpinner padding={primitives.spacingSm} /> : null;
}
