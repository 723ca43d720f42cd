import type { GestureResponderEvent } from 'react-native';
import { type MessageContextValue, useMessageContext } from '../../root/contexts/MessageContext';
import { type MessagesContextValue, useMessagesContext } from '../../root/contexts/MessagesContext';

/** How many reaction types a single row shows. */
export const MAX_SHOWN_TYPES = 4;

export type PillPressProps = Partial<
  Pick<MessageContextValue, 'onLongPress' | 'onPress' | 'onPressIn' | 'preventPress' | 'showReactionsOverlay'>
>;

export type SupportedReactionsProps = Partial<Pick<MessagesContextValue, 'supportedReactions'>>;

/** Whatever is not given, or is false, is taken from the contexts. */
export interface ReactionListProps
  extends PillPressProps,
    SupportedReactionsProps,
    Partial<Pick<MessageContextValue, 'alignment' | 'hasReactions' | 'reactions'>> {
  /** Whether each pill of a segmented list shows its count; by default it does. */
  showCount?: boolean;
  /** One pill for all reactions, or one for each type. */
  type?: 'clustered' | 'segmented';
}

export function useReactionList(props: ReactionListProps) {
  const context = useMessageContext();
  const messages = useMessagesContext();
  return {
    alignment: props.alignment || context.alignment,
    hasReactions: props.hasReactions || context.hasReactions,
    presses: {
      onLongPress: props.onLongPress || context.onLongPress,
      onPress: props.onPress || context.onPress,
      onPressIn: props.onPressIn || context.onPressIn,
      preventPress: props.preventPress || context.preventPress,
      showReactionsOverlay: props.showReactionsOverlay || context.showReactionsOverlay,
    },
    reactions: props.reactions || context.reactions,
    showCount: props.showCount ?? true,
    supportedReactions: props.supportedReactions || messages.supportedReactions,
  };
}

export const hasShownReactions = ({ hasReactions, reactions, supportedReactions }: ReactionListProps) =>
  hasReactions &&
  reactions?.some(({ type }) => supportedReactions?.some((supported) => supported.type === type));

/** A pill's handlers. By default they open the sheet of who reacted, on `reactionType` or on all types. */
export function getPillHandlers(presses: PillPressProps, reactionType?: string) {
  const toPress = (event: GestureResponderEvent) => ({
    ...(reactionType && { additionalInfo: { reactionType } }),
    defaultHandler: () => presses.showReactionsOverlay?.(reactionType),
    emitter: 'reactionList',
    event,
  });
  return {
    disabled: presses.preventPress,
    onLongPress: (event: GestureResponderEvent) => presses.onLongPress?.(toPress(event)),
    onPress: (event: GestureResponderEvent) => presses.onPress?.(toPress(event)),
    onPressIn: (event: GestureResponderEvent) => presses.onPressIn?.(toPress(event)),
  };
}
