import type { Icons } from '../../ui/icons/defaultIcons';
import type { UiSlots } from '../../ui/slots';

/** Every replaceable piece of the kit. A folder adds its slots here, and its defaults in `chat/defaultComponents.ts`. */
export interface ComponentTable extends UiSlots {
  icons: Icons;
}
