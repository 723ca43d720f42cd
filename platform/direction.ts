import { I18nManager } from 'react-native';

/** Whether the layout runs from right to left. It holds for as long as the app runs. */
export const isRightToLeft = () => I18nManager.isRTL;
