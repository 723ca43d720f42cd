import { memo } from 'react';
import { type StyleProp, StyleSheet, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { getDurationLabelFromDuration } from '../../../clients/chat';
import { framedText } from '../textStyles';

/** "00:07", "12:05" or "01:02:03", from milliseconds. */
export const formatPlaybackTime = (ms = 0) => getDurationLabelFromDuration(ms).replace(/^\d:/, '0$&');

export interface StableDurationLabelProps {
  accessibilityLabel?: string;
  containerStyle?: StyleProp<ViewStyle>;
  label: string;
  /** The widest text that the label will show. */
  reserveLabel: string;
  /** Of both texts. */
  style?: StyleProp<TextStyle>;
  visibleStyle?: StyleProp<TextStyle>;
}

/** A running time that does not move the row around it. */
export const StableDurationLabel = memo(function StableDurationLabel({
  accessibilityLabel,
  containerStyle,
  label,
  reserveLabel,
  style,
  visibleStyle,
}: StableDurationLabelProps) {
  return (
    <View style={containerStyle}>
      <Text {...framedText} aria-hidden style={[style, styles.reserve]}>
        {reserveLabel}
      </Text>
      <Text {...framedText} aria-label={accessibilityLabel} style={[style, visibleStyle, styles.shown]}>
        {label}
      </Text>
    </View>
  );
});

StableDurationLabel.displayName = 'StableDurationLabel';

const styles = StyleSheet.create({
  reserve: { opacity: 0 },
  shown: { position: 'absolute', start: 0, top: 0 },
});
