import { StyleSheet, View, type ViewProps } from 'react-native';
import { useTheme } from '../../theme/ThemeContext';
import { NativeShimmerView } from './NativeShimmerView';

/** One shimmering shape of a placeholder. Its `style` gives it a size and clips it. */
export function SkeletonBlock({ duration, style }: Pick<ViewProps, 'style'> & { duration: number }) {
  const { semantics } = useTheme().theme;
  return (
    <View style={style}>
      <NativeShimmerView
        baseColor={semantics.backgroundCoreSurfaceDefault}
        duration={duration}
        gradientColor={semantics.skeletonLoadingHighlight}
        style={StyleSheet.absoluteFill}
      />
    </View>
  );
}
