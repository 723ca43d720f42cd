import { registerDefaultComponents } from './root/components/ComponentsContext';
import type { ComponentTable } from './root/components/ComponentTable';
import { defaultIcons } from './ui/icons/defaultIcons';
import { uiSlots } from './ui/slots';

export const DEFAULT_COMPONENTS: ComponentTable = {
  icons: defaultIcons,
  ...uiSlots,
};

registerDefaultComponents(DEFAULT_COMPONENTS);
