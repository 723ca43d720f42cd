import type { ViewStyle } from 'react-native';

/** The style of the list's content while it has rows. A phone needs none. */
export const stackedRows: ViewStyle = {};
