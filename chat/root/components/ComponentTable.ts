/*
 * Joins the slots of the feature folders into one table type, against which both the default
 * pieces and an app's overrides are typed. Because it is an interface that extends them all, two
 * folders that declare one slot with different types fail to compile here.
 */
import type { PickerSlots } from '../../adapters/slots';
import type { AttachmentSlots } from '../../attachments/slots';
import type { ChannelSlots } from '../../channel/slots';
import type { ChannelDetailsSlots } from '../../channel-details/slots';
import type { ChannelListSlots } from '../../channel-list/slots';
import type { ComposerSlots } from '../../composer/slots';
import type { MessagePartSlots } from '../../message/partSlots';
import type { MessageSlots } from '../../message/slots';
import type { OfflineSlots } from '../../offline/slots';
import type { OverlaySlots } from '../../overlay/slots';
import type { PollSlots } from '../../polls/slots';
import type { Icons } from '../../ui/icons/defaultIcons';
import type { UiSlots } from '../../ui/slots';

/** Every replaceable piece of the kit. A folder adds its slots here, and its defaults in `chat/defaultComponents.ts`. */
export interface ComponentTable
  extends AttachmentSlots,
    ChannelDetailsSlots,
    ChannelListSlots,
    ChannelSlots,
    ComposerSlots,
    MessagePartSlots,
    MessageSlots,
    OfflineSlots,
    OverlaySlots,
    PickerSlots,
    PollSlots,
    UiSlots {
  /**
   * Nested, unlike the slots, because `WithComponents` merges icons one by one: overriding one
   * icon keeps the others.
   */
  icons: Icons;
}
