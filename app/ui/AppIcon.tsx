import { StyleSheet, View } from 'react-native';
import Svg, { Path, Rect } from 'react-native-svg';
import { TEXTS } from '../texts';
import { C } from './palette';

const SIZE = 112;

/** The picture of `public/icon.svg`, drawn in place so that it is there with the first frame. */
export function AppIcon() {
  return (
    <View accessible role="img" aria-label={TEXTS.appName} style={styles.icon}>
      <Svg width={SIZE} height={SIZE}>
        <Rect width={SIZE} height={SIZE} rx={26} fill={C.maroon} />
        <Path
          d="M56 25c18.2 0 32 12.5 32 29S74.2 83 56 83c-3.6 0-7-.5-10.2-1.4L31.5 88.3c-1.7.8-3.4-.8-2.8-2.5L32.6 74C27.2 68.8 24 61.8 24 54c0-16.5 13.8-29 32-29z"
          fill={C.cream}
        />
        <Path
          d="M44 44l12 22 12-22"
          fill="none"
          stroke={C.maroon}
          strokeWidth={7}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      </Svg>
    </View>
  );
}

const styles = StyleSheet.create({ icon: { alignSelf: 'center' } });
