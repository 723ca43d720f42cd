import { memo, useId } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Defs, LinearGradient, Rect, Stop } from 'react-native-svg';

/** Lies over the bottom edge of a scrolling area and fades its content into `backgroundColor`. */
export const ClippingFadeBottom = memo(function ClippingFadeBottom({
  backgroundColor,
}: {
  backgroundColor: string;
}) {
  // All drawings of a page share their ids, and two strips may differ in colour.
  const id = `sdk-clipping-fade-bottom${useId()}`;
  return (
    <View style={styles.strip}>
      <Svg height="100%" width="100%">
        <Defs>
          <LinearGradient id={id} x1="0" x2="0" y1="0" y2="1">
            <Stop offset="0" stopColor={backgroundColor} stopOpacity={0} />
            <Stop offset="1" stopColor={backgroundColor} stopOpacity={1} />
          </LinearGradient>
        </Defs>
        <Rect fill={`url(#${id})`} height="100%" width="100%" />
      </Svg>
    </View>
  );
});

const styles = StyleSheet.create({
  strip: { bottom: 0, height: 16, left: 0, pointerEvents: 'none', position: 'absolute', right: 0 },
});
