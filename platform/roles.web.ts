import type { Role } from 'react-native';

// A browser's button cannot be "selected", and its menu holds nothing but menu items.
export const asToggle = (isOn: boolean | undefined) => ({ 'aria-pressed': isOn });

export const BUTTON_BAR_ROLE: Role = 'toolbar';
