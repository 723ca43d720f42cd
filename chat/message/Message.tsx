/*
 * Draws the row of one message from what useMessageController makes of the props: a context,
 * dialogs, the overlay and settings. A message without content gives nothing and a blocked one
 * gives a system row; any other is wrapped in its context and in the overlay's runtime, from which
 * the parts below read. LiftedItems, the reactions sheet and the bounce question are siblings of
 * the item, so opening one leaves the item's element as it was.
 */
import { memo, useMemo } from 'react';
import { KeptRow } from '../../platform';
import { useComponentsContext } from '../root/components/ComponentsContext';
import { MessageProvider } from '../root/contexts/MessageContext';
import {
  DEFAULT_MESSAGE_OVERLAY_TARGET_ID,
  MessageOverlayRuntimeProvider,
} from '../root/contexts/MessageOverlayContexts';
import { createStyles } from '../theme/createStyles';
import { primitives } from '../theme/tokens/primitives';
import { BottomSheetModal } from '../ui/bottom-sheet/BottomSheetModal';
import { Box } from '../ui/box/Box';
import { type MessageProps, useMessageController } from './controller/useMessageController';
import { isBlockedMessage } from './helpers/messageTraits';
import { LiftedItems } from './LiftedItems';
import { MessageOverlayWrapper } from './MessageOverlayWrapper';

export type { MessageProps };

const REACTIONS_SHEET_HEIGHT = 424;

/** The controller of one message: it provides the message's context, routes its presses and lifts it. */
export const Message = memo(function Message(props: MessageProps) {
  // The hooks stand above the early returns, because React needs the same hooks in the same order
  // even when a row turns from an ordinary message into a blocked one.
  const { context, dialogs, overlay, settings } = useMessageController(props);
  const { MessageBlocked, MessageBounce, MessageItemView, MessageUserReactions } = useComponentsContext();
  const styles = useStyles();
  // The identical element, so that the item redraws only with the contexts that it reads.
  const item = useMemo(
    () => (
      <MessageOverlayWrapper targetId={DEFAULT_MESSAGE_OVERLAY_TARGET_ID}>
        <MessageItemView />
      </MessageOverlayWrapper>
    ),
    [MessageItemView],
  );

  const { message } = context;
  // Only the first group style counts. An empty list gives undefined, and then no group style is
  // added.
  const [place] = context.groupStyles;
  const isDeleted = message.type === 'deleted';
  // A deleted message is let through without content, since its wrapper still has to be drawn.
  if (!isDeleted && !context.messageContentOrder.length) return null;

  if (isBlockedMessage(message)) {
    return (
      <Box style={styles.blocked}>
        <MessageBlocked message={message} />
      </Box>
    );
  }

  // Later entries win where two set the same property, so the style from the props is the weakest.
  // False and undefined entries are ignored.
  const style = [
    props.style,
    styles.base,
    (props.isTargetedMessage || message.pinned) && !isDeleted && styles.highlighted,
    styles.wrapper,
    place && styles[place],
    settings.enableMessageGroupingByUser && context.isVeryLastMessage && styles.last,
  ];

  // Sheet and bounce question are mounted only while they are open, so closing means unmounting
  // and visible is constantly true. The sheet also goes when the message becomes deleted.
  return (
    <MessageProvider value={context}>
      <MessageOverlayRuntimeProvider value={overlay.runtime}>
        <Box style={style} testID="message-wrapper">
          {item}
          {overlay.runtime.overlayActive && <LiftedItems anchor={overlay.views.anchorRect.current} />}
          {dialogs.reactionsSheet && !isDeleted && (
            <BottomSheetModal
              accessibilityLabelKey="message.reactionList.sheet.accessibilityLabel"
              height={REACTIONS_SHEET_HEIGHT}
              lazy
              onClose={dialogs.closeReactions}
              visible
            >
              <MessageUserReactions message={message} {...dialogs.reactionsSheet} />
            </BottomSheetModal>
          )}
          {dialogs.isBounceDialogOpen && (
            <KeptRow>
              <MessageBounce setIsBounceDialogOpen={dialogs.setIsBounceDialogOpen} />
            </KeptRow>
          )}
        </Box>
      </MessageOverlayRuntimeProvider>
    </MessageProvider>
  );
});

const { spacingSm, spacingXs, spacingXxs } = primitives;

/**
 * The theme's slots are spread last in each style, so a theme can override these defaults.
 */
const useStyles = createStyles(({ messageItemView: slots, screenPadding, semantics }) => ({
  base: { paddingHorizontal: screenPadding },
  blocked: { alignItems: 'center', ...slots.blockedMessageContainer },
  highlighted: { backgroundColor: semantics.backgroundCoreHighlight, ...slots.targetedMessageContainer },
  wrapper: { ...slots.wrapper },
  single: { paddingVertical: spacingXs, ...slots.messageGroupedSingleStyles },
  top: { paddingBottom: spacingXxs, paddingTop: spacingXs, ...slots.messageGroupedTopStyles },
  middle: { paddingBottom: spacingXxs, ...slots.messageGroupedMiddleStyles },
  bottom: { paddingBottom: spacingXs, ...slots.messageGroupedBottomStyles },
  last: { marginBottom: spacingSm, ...slots.lastMessageContainer },
}));
