import { I18nManager, type NativeScrollEvent } from 'react-native';

/** Whether the layout runs from right to left. It holds for as long as the app runs. */
export const isRightToLeft = () => I18nManager.isRTL;

/** How far a row has scrolled from its start. A phone counts from the left in either layout. */
export const scrolledSideways = ({ contentOffset, contentSize, layoutMeasurement }: NativeScrollEvent) =>
  isRightToLeft() ? contentSize.width - layoutMeasurement.width - contentOffset.x : contentOffset.x;

/** Only a browser's toolkit must be told of the direction. */
export { Fragment as PageDirection } from 'react';
