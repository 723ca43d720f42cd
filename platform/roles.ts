import type { AccessibilityProps, Role } from 'react-native';

/** For a button that is on or off. Without a value it stays a plain one. */
export const asToggle = (isOn: boolean | undefined): AccessibilityProps => ({ 'aria-selected': isOn });

/** Of a row of buttons that opens as part of a menu. */
export const BUTTON_BAR_ROLE: Role = 'menu';

/** For a `Modal` that another one can cover. */
export const COVERABLE_MODAL: object = {};
