/*
 * Merges the message and its settings with the props at the top and hands both down, so that the
 * column and the bubble see the same overrides. The row holds the author, the content and a
 * spacer. A deleted message gets a placeholder instead of its content and is never swipable; the
 * others are wrapped for swiping when that is enabled. Smaller parts, such as header and footer,
 * come from the components context.
 */
import { useMemo } from 'react';
import { Pressable } from 'react-native';
import { textBox } from '../../../platform';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { type MessageContextValue, useMessageContext } from '../../root/contexts/MessageContext';
import { type MessagesContextValue, useMessagesContext } from '../../root/contexts/MessagesContext';
import { type ThreadContextValue, useThreadContext } from '../../root/contexts/ThreadContext';
import { withInputs } from '../../root/contexts/withInputs';
import { convertTimestampToDate } from '../../root/i18n/dates';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { Box } from '../../ui/box/Box';
import { contextMenuProps } from '../../ui/contextMenuProps';
import { getContentPressProps } from '../content/contentPressProps';
import { ReactionListTop as KitReactionListTop } from '../reactions/ReactionListTop';
import { SwipableMessageWrapper } from '../swipe/SwipableMessageWrapper';
import { getBubbleLook } from './bubbleLook';
import { useMessageData } from './useMessageData';

/**
 * MessageItemView fills these from the messages context and the props. The thread is listed apart,
 * since ContentColumn completes it from the thread context.
 */
type Settings = Pick<
  MessagesContextValue,
  | 'customMessageSwipeAction'
  | 'enableSwipeToReply'
  | 'messageSwipeToReplyHitSlop'
  | 'reactionListPosition'
  | 'reactionListType'
> &
  Pick<ThreadContextValue, 'thread'>;

/** Each replaces the field of its name in the contexts. */
export type MessageItemViewProps = Partial<MessageContextValue & Settings>;

interface PartProps {
  /**
   * Already merged with the props. A part that read the message context directly would miss the
   * overrides.
   */
  item: MessageContextValue;
  settings: Settings;
}

/** The bubble with what overlaps it: the reactions on top and the error badge. */
function Bubble({ item, settings }: PartProps) {
  const { MessageContent, MessageError, ReactionListTop } = useComponentsContext();
  const { isMessageErrorType, isVeryLastMessage, messageGroupedSingleOrBottom } = useMessageData(item);
  const { theme } = useTheme();
  const styles = useStyles();
  const isLeft = item.alignment === 'left';
  // Most messages have no reactions, and the kit's list would draw nothing there. An app's own may.
  const hasTopList = item.hasReactions || ReactionListTop !== KitReactionListTop;
  // `preventPress` is asked when the event arrives, so the box gets these props in either case.
  const contextMenu = contextMenuProps((event) => {
    if (!item.preventPress) item.onLongPress({ emitter: 'messageContent', event });
  });

  // The reactions take the side opposite to the bubble's: a left message has its bubble at the
  // start and its reactions at the end. They stand outside the box with the anchor ref, which so
  // holds the bubble and its badge alone. `collapsable` keeps Android from flattening that box,
  // which would leave the ref no native view. The badge stays out of the tab order.
  return (
    <Box style={styles.bubbleWrapper}>
      {settings.reactionListPosition === 'top' && ReactionListTop && hasTopList && (
        <Box style={isLeft ? styles.reactionsAtEnd : styles.reactionsAtStart}>
          <ReactionListTop type={settings.reactionListType} />
        </Box>
      )}
      <Box
        {...contextMenu}
        collapsable={false}
        ref={item.contextMenuAnchorRef}
        style={isLeft ? styles.bubbleAtStart : styles.bubbleAtEnd}
      >
        <MessageContent
          {...getBubbleLook(item, theme)}
          isVeryLastMessage={isVeryLastMessage}
          message={item.message}
          messageGroupedSingleOrBottom={messageGroupedSingleOrBottom}
        />
        {isMessageErrorType && (
          <Pressable
            {...getContentPressProps(item)}
            accessible={false}
            disabled={item.preventPress}
            style={styles.errorBadge}
            tabIndex={-1}
          >
            <MessageError />
          </Pressable>
        )}
      </Box>
    </Box>
  );
}

function ContentColumn({ date, item, settings }: PartProps & { date: Date }) {
  const { MessageFooter, MessageHeader, MessageReplies, ReactionListBottom } = useComponentsContext();
  const { hasThreadReplies, isMessageErrorType } = useMessageData(item);
  // A thread given as a prop goes before the one in the context. Inside a thread the replies link
  // is left out.
  const { thread } = withInputs(useThreadContext(), { thread: settings.thread });
  const styles = useStyles();
  const style = [
    styles.column,
    item.alignment === 'right' ? styles.itemsAtEnd : styles.itemsAtStart,
    isMessageErrorType && styles.roomForErrorBadge,
  ];

  // Bubble draws the reactions when their position is 'top', and this column when it is 'bottom',
  // so there is one list at most.
  return (
    <Box style={style} testID="message-components">
      <MessageHeader />
      <Bubble item={item} settings={settings} />
      {hasThreadReplies && !thread && (
        <Box style={styles.replies}>
          <MessageReplies />
        </Box>
      )}
      {settings.reactionListPosition === 'bottom' && ReactionListBottom && (
        <ReactionListBottom type={settings.reactionListType} />
      )}
      <MessageFooter alignment={item.alignment} date={date} message={item.message} />
    </Box>
  );
}

/** Lays out one message: its author, header rows, reactions, bubble, replies link and footer. */
export function MessageItemView(props: MessageItemViewProps) {
  const item = withInputs(useMessageContext(), props);
  const settings = withInputs(useMessagesContext(), props);
  const { MessageAuthor, MessageDeleted, MessageSpacer } = useComponentsContext();
  const styles = useStyles();
  const { alignment, channel, groupStyles, message } = item;
  // Keeps one Date object until `created_at` changes, so that re-renders hand the parts the same
  // one.
  const date = useMemo(() => convertTimestampToDate(message.created_at), [message.created_at]);
  const isDeleted = message.type === 'deleted';

  // The children keep their order and the style turns it: for a right message `row-reverse` puts
  // the content at the right and the spacer to its left. The placeholder learns its place from the
  // first group style alone: 'left' with ['bottom'] gives 'left_bottom'.
  const row = (
    <Box
      style={alignment === 'right' ? styles.rowFromEnd : styles.rowFromStart}
      testID="message-item-view-wrapper"
    >
      {alignment === 'left' && <MessageAuthor />}
      {isDeleted ? (
        <MessageDeleted date={date} groupStyle={`${alignment}_${groupStyles[0]}`} />
      ) : (
        <ContentColumn date={date} item={item} settings={settings} />
      )}
      {MessageSpacer && <MessageSpacer />}
    </Box>
  );
  // No hook may follow this return. Deleting a swipable message changes the root element, so React
  // mounts its row anew.
  if (isDeleted || !settings.enableSwipeToReply) return row;

  const { customMessageSwipeAction, messageSwipeToReplyHitSlop } = settings;
  // A custom action replaces the quoting altogether, and has to set the quoted message itself if
  // it wants that too.
  const onSwipe = () =>
    customMessageSwipeAction
      ? customMessageSwipeAction({ channel, message })
      : item.setQuotedMessage(message);
  return (
    <SwipableMessageWrapper messageSwipeToReplyHitSlop={messageSwipeToReplyHitSlop} onSwipe={onSwipe}>
      {row}
    </SwipableMessageWrapper>
  );
}

MessageItemView.displayName = 'MessageItemView{messageItemView{container}}';

/**
 * The theme's slots are spread last in each style, so they win over the defaults.
 */
const useStyles = createStyles(({ messageItemView: slots }) => {
  // With 'box-none' the row's own empty space takes no touches, while its children still do.
  const row = {
    alignItems: 'flex-end',
    gap: primitives.spacingXs,
    pointerEvents: 'box-none',
    // A browser would otherwise select words under a finger's long press or swipe. The menu copies the text.
    userSelect: textBox.hasHardwareKeyboard() ? 'auto' : 'none',
    width: '100%',
  } as const;
  // On a narrow screen the bubble gives way rather than leave it.
  const fitting = { maxWidth: '100%' } as const;
  const bubble = { ...fitting, position: 'relative' } as const;
  // By default the badge hangs 12 beyond the bubble's end edge and 8 below its top. The negative
  // margin of the replies cancels the column's gap, so their link touches the bubble, and the
  // lower zIndex keeps it beneath.
  return {
    rowFromStart: { ...row, flexDirection: 'row', ...slots.container },
    rowFromEnd: { ...row, flexDirection: 'row-reverse', ...slots.container },
    column: { flexShrink: 1, gap: primitives.spacingXxs, ...slots.contentContainer },
    itemsAtStart: { alignItems: 'flex-start', ...slots.leftAlignItems },
    itemsAtEnd: { alignItems: 'flex-end', ...slots.rightAlignItems },
    roomForErrorBadge: { ...slots.content.errorContainer },
    bubbleWrapper: { ...fitting, zIndex: 1, ...slots.bubbleWrapper },
    reactionsAtStart: { alignSelf: 'flex-start', zIndex: 1, ...slots.bubbleReactionListTopContainer },
    reactionsAtEnd: { alignSelf: 'flex-end', zIndex: 1, ...slots.bubbleReactionListTopContainer },
    bubbleAtStart: { ...bubble, alignSelf: 'flex-start', ...slots.bubbleContentContainer },
    bubbleAtEnd: { ...bubble, alignSelf: 'flex-end', ...slots.bubbleContentContainer },
    errorBadge: { end: -12, position: 'absolute', top: 8, ...slots.bubbleErrorContainer },
    replies: { marginTop: -primitives.spacingXxs, zIndex: 0, ...slots.repliesContainer },
  };
});
