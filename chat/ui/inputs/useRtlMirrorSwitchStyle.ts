import type { ViewStyle } from 'react-native';

const NO_STYLE: ViewStyle = {};

/** The style that makes a switch follow a right-to-left layout. Every switch that the kit runs on does so by itself. */
export const useRtlMirrorSwitchStyle = (): ViewStyle => NO_STYLE;
