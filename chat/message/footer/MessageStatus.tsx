/*
 * Works out how far a message got and draws the icon for it. `useStage` weighs the props, the
 * message's state and the receipts of the other members and returns one stage, or undefined for no
 * icon. `MessageStatus` hands just that stage to the memoized `StatusMark`, so a receipt that
 * leaves the stage as it was doesn't redraw the icon. The stage also picks the label and the
 * colour.
 */
import { memo } from 'react';
import { type ChannelConfig, type Message, MessageStatusTypes } from '../../../clients/chat';
import { HiddenA11yText } from '../../root/accessibility/HiddenA11yText';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChannelContext } from '../../root/contexts/ChannelContext';
import { useMessageContext } from '../../root/contexts/MessageContext';
import { useStateStore } from '../../root/useStateStore';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { Box } from '../../ui/box/Box';
import { isErrorMessage } from '../helpers/messageTraits';
import { META_ICON_SIZE } from '../metaLine';
import { createLiftableStyles } from '../overlayStyles';
import { useIsMessageDeliveredToOthers, useIsMessageReadByOthers } from './receipts';

/** Whatever is absent is taken from the message's context and the channel's receipts. */
export interface MessageStatusProps {
  /**
   * Null is the same as absent, but false is an answer: it rules the stage out whatever the
   * receipts say.
   */
  delivered?: boolean | null;
  message?: Message | null;
  read?: boolean | null;
  /**
   * False leaves only the sending stage, since all the others depend on receipts.
   */
  readEventsEnabled?: boolean | null;
}

/**
 * `slot` names the entry of the theme's `status` whose props are spread over the icon last, so
 * they can replace its size and stroke. Delivered and read share icon and slot and differ only in
 * colour.
 */
const STAGES = {
  sending: { icon: 'Time', slot: 'timeIcon' },
  sent: { icon: 'Check', slot: 'checkIcon' },
  delivered: { icon: 'CheckAll', slot: 'checkAllIcon' },
  read: { icon: 'CheckAll', slot: 'checkAllIcon' },
} as const;

type Stage = keyof typeof STAGES;

/**
 * Receipts are on unless the config switches them off explicitly; a missing setting counts as on.
 */
const selectReadEvents = ({ readEvents }: ChannelConfig) => readEvents?.enabled !== false;

/**
 * Tests the stages from the furthest to the nearest, and the first that holds wins. All hooks run
 * before the first return, since React needs them in the same order on every render.
 */
function useStage(props: MessageStatusProps): Stage | undefined {
  const context = useMessageContext();
  const message = props.message ?? context.message;
  const isDelivered = useIsMessageDeliveredToOthers({ message });
  const isRead = useIsMessageReadByOthers({ message });
  const channelHasReceipts = useStateStore(useChannelContext().channel.configState, selectReadEvents);
  const hasReceipts = props.readEventsEnabled ?? channelHasReceipts;

  if (isErrorMessage(message) || message.type === 'deleted') return undefined;
  // Receipts go by time, and one that waited for a connection may be older than what the others have read since.
  const isSending = message.status === MessageStatusTypes.SENDING;
  // The sending check sits inside the fallback, so it holds back only the receipts: a `read` or
  // `delivered` given as a prop counts at once.
  if (hasReceipts && (props.read ?? (isRead && !isSending))) return 'read';
  if (hasReceipts && (props.delivered ?? (isDelivered && !isSending))) return 'delivered';
  // Reached without receipts too, so the clock shows even in a channel that has them switched off.
  if (isSending) return 'sending';
  // An ephemeral message gets no single check, though it may show the clock above.
  return hasReceipts && message.type !== 'ephemeral' ? 'sent' : undefined;
}

/** How far a message got: a clock, one check, two checks, two checks in the accent colour. */
export function MessageStatus(props: MessageStatusProps) {
  const stage = useStage(props);
  return stage ? <StatusMark stage={stage} /> : null;
}

MessageStatus.displayName = 'MessageStatus{messageItemView{status}}';

const StatusMark = memo(function StatusMark({ stage }: { stage: Stage }) {
  const styles = useStyles();
  const { status } = useTheme().theme.messageItemView;
  const { icon, slot } = STAGES[stage];
  const Icon = useComponentsContext().icons[icon];
  // The hidden text speaks for the icon, which is then kept from screen readers so that the stage
  // isn't announced twice. With an empty label the icon stays exposed to them.
  const label = useA11yLabel(`message.status.${stage}.accessibilityLabel`);
  const { color } = stage === 'read' ? styles.read : styles.unread;
  return (
    <>
      <HiddenA11yText label={label} />
      <Box aria-hidden={!!label} style={styles.container}>
        <Icon size={META_ICON_SIZE} stroke={color} testID={`message-status-${stage}`} {...status[slot]} />
      </Box>
    </>
  );
});

const useStyles = createLiftableStyles(({ messageItemView: { status }, semantics }, ink) => ({
  container: { alignItems: 'center', flexDirection: 'row', gap: primitives.spacingXxs, ...status.container },
  read: { color: ink(semantics.accentPrimary) },
  unread: { color: ink(semantics.chatTextTimestamp) },
}));
