/*
 * Draws the small signs of a row: the muted and pinned icons and the unread badge. The icons don't
 * check the channel themselves, since the row draws them only when they apply. The badge does
 * decide for itself and draws nothing without unread messages.
 */
import type { ChatChannel } from '../../../clients/chat';
import { CompositeAccessibilityProbe } from '../../root/accessibility/CompositeAccessibilityProbe';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTheme } from '../../theme/ThemeContext';
import { BadgeNotification } from '../../ui/badges/BadgeNotification';

/**
 * A default for both icons: the theme's props are spread after it and can set another size.
 */
const MARK_SIZE = 20;

export function ChannelPreviewMutedStatus() {
  const { channelPreview, semantics } = useTheme().theme;
  const { icons } = useComponentsContext();
  return (
    <CompositeAccessibilityProbe label={useA11yLabel('channelPreview.muted.accessibilityLabel')}>
      <icons.Mute
        fill={semantics.textTertiary}
        size={MARK_SIZE}
        testID="channel-preview-muted-icon"
        {...channelPreview.mutedStatus}
      />
    </CompositeAccessibilityProbe>
  );
}

export function ChannelPreviewPinnedStatus() {
  const { channelPreview, semantics } = useTheme().theme;
  const { icons } = useComponentsContext();
  return (
    <CompositeAccessibilityProbe label={useA11yLabel('channelPreview.pinned.accessibilityLabel')}>
      <icons.Pin size={MARK_SIZE} stroke={semantics.textTertiary} {...channelPreview.pinnedStatus} />
    </CompositeAccessibilityProbe>
  );
}

export interface ChannelPreviewUnreadCountProps {
  /** For an app's own piece. */
  channel?: ChatChannel;
  /** Caps the number that is shown, not the one that is read out. */
  maxUnreadCount: number;
  unread?: number;
}

export function ChannelPreviewUnreadCount({ maxUnreadCount, unread }: ChannelPreviewUnreadCountProps) {
  // With nothing unread there is nothing to read out, but the hook must still run, so it gets no
  // key instead of being skipped.
  const labelKey = unread ? 'channelPreview.unreadCount.accessibilityLabel' : undefined;
  const label = useA11yLabel(labelKey, { count: unread });
  // Both 0 and a missing count end here. Beyond this line, two unread messages with a maximum of 1
  // show "1" and are read out as 2.
  if (!unread) return null;
  return (
    <BadgeNotification
      accessibilityLabel={label}
      count={Math.min(unread, maxUnreadCount)}
      testID="channel-preview-unread-count"
    />
  );
}
