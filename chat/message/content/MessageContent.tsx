/*
 * Draws a message's bubble as one pressable area around a column of content blocks. The message
 * context and the props are merged first, and that single object then feeds the accessibility
 * texts, the bubble's style, the press handlers and the body. The body turns the content order
 * into blocks and drops the padding wherever a block should reach the edge. Views supplied through
 * the components context can stand above, below and at either side of the column.
 */
import { type AccessibilityProps, type ColorValue, Pressable } from 'react-native';
import { useMessageListItemContext } from '../../channel/list/MessageListItemContext';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { type MessageContextValue, useMessageContext } from '../../root/contexts/MessageContext';
import { type MessagesContextValue, useMessagesContext } from '../../root/contexts/MessagesContext';
import { withInputs } from '../../root/contexts/withInputs';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { getTranslatedMessage } from '../../root/i18n/translatedMessage';
import { Box } from '../../ui/box/Box';
import { ContentBlock } from './ContentBlock';
import { getContentPressProps } from './contentPressProps';
import { fillWith, useContentStyles } from './contentStyles';
import { getHiddenInsets, type HiddenInsets } from './insets';

/** A field of a context that is given here replaces the context's. */
export interface MessageContentProps
  extends Partial<MessageContextValue & HiddenInsets>,
    Partial<Pick<MessagesContextValue, 'additionalPressableProps' | 'enableMessageGroupingByUser'>> {
  /**
   * Painted through `fillWith`, so bubbles of one colour share a style object.
   */
  backgroundColor?: ColorValue;
  /**
   * Chooses the theme's container style for the end of a run; left out, the bubble is styled as
   * one within a run.
   */
  messageGroupedSingleOrBottom?: boolean;
  /**
   * Sets the border width to 0, though the theme's inner container style comes later and can set
   * it again.
   */
  noBorder?: boolean;
}

/**
 * The merged form that the helpers below take, so that they need not know whether a value came
 * from the context or from a prop.
 */
type Content = MessageContextValue & MessageContentProps;

/**
 * A bubble with interactive parts is not marked accessible itself, since an accessible parent
 * would hide those parts from a screen reader. Its label then leaves out the message text.
 */
function useBubbleAccessibility(content: Content): AccessibilityProps {
  const { hasInteractiveAccessibilityContent: hasParts, isMyMessage, message } = content;
  const { userLanguage } = useTranslationContext();
  const hint = useA11yLabel('message.content.contextMenuHint.accessibilityLabel');
  // The sender falls back from name to id to an empty string, so a message without a user still
  // yields a string.
  const from = useA11yLabel(`message.content.${isMyMessage ? 'fromYou' : 'fromSender'}.accessibilityLabel`, {
    sender: message.user?.name || message.user?.id || '',
  });
  // The text joins the label only when there is a `from` label, some text and no interactive part:
  // "Ann" and "Hi" become "Ann. Hi". Otherwise the label is `from` alone.
  const isReadOut = from && message.text && !hasParts;
  return {
    accessibilityHint: hint,
    accessibilityLabel: isReadOut ? `${from}. ${getTranslatedMessage(message, userLanguage).text}` : from,
    accessible: !hasParts,
  };
}

/** The blocks, between the views that an app may put beside them. */
function Body({ content }: { content: Content }) {
  const { MessageContentLeadingView: Leading, MessageContentTrailingView: Trailing } = useComponentsContext();
  const styles = useContentStyles();
  // These are only the defaults. `??` lets an explicit false from the caller restore an inset that
  // would be hidden here.
  const hidden = getHiddenInsets(content);
  // Later styles win, so the theme's `columnSlot` can override the gap and the insets. For an
  // order of just `text`, without an animated card, top and bottom insets are hidden and only
  // `sideInsets` applies.
  const style = [
    styles.column,
    !(content.hidePaddingTop ?? hidden.hidePaddingTop) && styles.topInset,
    !(content.hidePaddingHorizontal ?? hidden.hidePaddingHorizontal) && styles.sideInsets,
    !(content.hidePaddingBottom ?? hidden.hidePaddingBottom) && styles.bottomInset,
    styles.columnSlot,
  ];
  // Blocks are keyed by name, so a name may occur only once in the order. The first block is told
  // so because text below another block takes back part of the gap.
  const column = (
    <Box style={style}>
      {content.messageContentOrder.map((name, index) => (
        <ContentBlock content={content} isFirst={index === 0} key={name} name={name} />
      ))}
    </Box>
  );
  // With no side views the column is returned bare, which spares the row and its wrapper for each
  // such message.
  if (!Leading && !Trailing) return column;

  // A right-aligned message reverses the row, so the leading view, first among the children, lands
  // at the right end in a left-to-right layout.
  return (
    <Box
      style={content.alignment === 'right' ? styles.rowFromEnd : styles.rowFromStart}
      testID="message-content-row"
    >
      {Leading && <Leading />}
      <Box style={styles.body}>{column}</Box>
      {Trailing && <Trailing />}
    </Box>
  );
}

/**
 * Puts together corners, fill, border and theme styles, in that order, so that the theme's part
 * for the bubble's place in its run has the last word.
 */
function useBubbleStyle(content: Content) {
  const styles = useContentStyles();
  const { enableMessageGroupingByUser: groupsByUser } = useMessagesContext();
  // A grouping flag on the merged content wins; the messages context only fills in when it is
  // undefined.
  const { alignment, backgroundColor, enableMessageGroupingByUser = groupsByUser, groupStyles } = content;
  // Only the first group style counts. With an empty list there is no tail, and the bubble gets
  // round corners.
  const hasTail = groupStyles[0] === 'single' || groupStyles[0] === 'bottom';
  const withTail = alignment === 'right' ? styles.tailAtEnd : styles.tailAtStart;
  // The newest message has its own style only while grouping by user is on; else it looks like any
  // other end of a run.
  const atEndOfRun =
    content.isVeryLastMessage && enableMessageGroupingByUser ? styles.newest : styles.endOfRun;
  return [
    hasTail ? withTail : styles.round,
    fillWith(backgroundColor),
    content.noBorder && styles.noBorder,
    styles.inner,
    content.messageGroupedSingleOrBottom ? atEndOfRun : styles.withinRun,
  ];
}

/** The bubble of a message, with its blocks one under the other. */
export function MessageContent(props: MessageContentProps) {
  const content = withInputs(useMessageContext(), props);
  const settings = useMessagesContext();
  const { setNativeScrollability } = useMessageListItemContext();
  const { MessageContentBottomView, MessageContentTopView } = useComponentsContext();
  const accessibility = useBubbleAccessibility(content);
  const bubbleStyle = useBubbleStyle(content);
  const styles = useContentStyles();
  // An undefined prop falls back to the messages context. A given object replaces the context's as
  // a whole; the two are not merged.
  const { additionalPressableProps = settings.additionalPressableProps } = props;

  // The extra props are spread after the built-in ones, so they can replace the handlers,
  // `disabled` or the style. `onPressOut` stands after that spread because the scroll reset must
  // run even when the extra props bring their own.
  return (
    <Pressable
      {...accessibility}
      {...getContentPressProps(content)}
      disabled={content.preventPress}
      style={styles.area}
      {...additionalPressableProps}
      onPressOut={(event) => {
        // Native scrolling is switched back on before the caller's handler, so an error thrown
        // there cannot leave this step undone.
        setNativeScrollability(true);
        additionalPressableProps?.onPressOut?.(event);
      }}
    >
      <Box style={bubbleStyle} testID="message-content-wrapper">
        {MessageContentTopView && <MessageContentTopView />}
        <Body content={content} />
        {MessageContentBottomView && <MessageContentBottomView />}
      </Box>
    </Pressable>
  );
}

MessageContent.displayName = 'MessageContent{messageItemView{content}}';
