import type { Role } from 'react-native';

// A browser's button cannot be "selected", and its menu holds nothing but menu items.
export const asToggle = (isOn: boolean | undefined) => ({ 'aria-pressed': isOn });

export const BUTTON_BAR_ROLE: Role = 'toolbar';

// A covered modal loses its `role` but stays `aria-modal`, which only a dialog may be. The older property fills in.
export const COVERABLE_MODAL = { accessibilityRole: 'dialog' };
