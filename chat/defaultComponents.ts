/*
 * Merges the slot tables of the feature folders and the icon table into one table of default
 * pieces, and registers it while the module loads, so importing the entry is enough.
 */
import { pickerSlots } from './adapters/slots';
import { attachmentSlots } from './attachments/slots';
import { channelSlots } from './channel/slots';
import { channelDetailsSlots } from './channel-details/slots';
import { channelListSlots } from './channel-list/slots';
import { composerSlots } from './composer/slots';
import { messagePartSlots } from './message/partSlots';
import { messageSlots } from './message/slots';
import { overlaySlots } from './overlay/slots';
import { pollSlots } from './polls/slots';
import { registerDefaultComponents } from './root/components/ComponentsContext';
import type { ComponentTable } from './root/components/ComponentTable';
import { defaultIcons } from './ui/icons/defaultIcons';
import { uiSlots } from './ui/slots';

/**
 * Where two tables share a key the later spread wins, so the order of these lines can decide which
 * piece fills a slot.
 */
export const DEFAULT_COMPONENTS: ComponentTable = {
  icons: defaultIcons,
  ...uiSlots,
  ...channelListSlots,
  ...channelSlots,
  ...messageSlots,
  ...messagePartSlots,
  ...composerSlots,
  ...pickerSlots,
  ...attachmentSlots,
  ...overlaySlots,
  ...pollSlots,
  ...channelDetailsSlots,
};

// Runs once, on the first import, after the table is complete.
registerDefaultComponents(DEFAULT_COMPONENTS);
