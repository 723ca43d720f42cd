import { registerDefaultComponents } from './root/components/ComponentsContext';
import type { ComponentTable } from './root/components/ComponentTable';
import { defaultIcons } from './ui/icons/defaultIcons';

export const DEFAULT_COMPONENTS: ComponentTable = {
  icons: defaultIcons,
};

registerDefaultComponents(DEFAULT_COMPONENTS);
