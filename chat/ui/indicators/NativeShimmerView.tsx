import { View } from 'react-native';
import { NativeHandlers } from '../../root/native/NativeHandlers';
import type { NativeShimmerViewProps } from '../../root/native/types';

/** The shimmer view that the adapters registered, else a plain view in its place. */
export function NativeShimmerView(props: NativeShimmerViewProps) {
  const Shimmer = NativeHandlers.NativeShimmerView;
  if (Shimmer) return <Shimmer {...props} />;
  const {
    baseColor: _base,
    duration: _duration,
    enabled: _enabled,
    gradientColor: _gradient,
    ...view
  } = props;
  return <View {...view} />;
}
