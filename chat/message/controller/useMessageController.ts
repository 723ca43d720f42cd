import { useCallback, useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { type ChatChannel, type Message, MessageStatusTypes } from '../../../clients/chat';
import type { MessageGroupStyle } from '../../channel/list/groupStyles';
import { useChannelContext } from '../../root/contexts/ChannelContext';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useKeyboardContext } from '../../root/contexts/KeyboardContext';
import {
  type MessageComposerAPIContextValue,
  useMessageComposerAPIContext,
} from '../../root/contexts/MessageComposerContext';
import type { Alignment, MessageContextValue } from '../../root/contexts/MessageContext';
import { DEFAULT_MESSAGE_OVERLAY_TARGET_ID } from '../../root/contexts/MessageOverlayContexts';
import { type MessagesContextValue, useMessagesContext } from '../../root/contexts/MessagesContext';
import { withInputs } from '../../root/contexts/withInputs';
import { closeOverlay } from '../../root/overlay/overlayStore';
import { useStableCallback } from '../../root/useStableCallback';
import { useCreateMessageActionHandlers } from '../actions/useCreateMessageActionHandlers';
import { useCreateMessageContext } from '../useCreateMessageContext';
import { type MessageOperations, useMessageOperations } from '../useMessageOperations';
import { useProcessReactions } from '../useProcessReactions';
import { createPressRouting, type PressScene } from './pressRouting';
import { useMessageCommands } from './useMessageCommands';
import { useMessageContent } from './useMessageContent';
import { useCloseOnDeletion, useMessageOverlay } from './useMessageOverlay';
import { useShownMessage } from './useShownMessage';

/** What a message reads from the channel screen, and a single one can be given otherwise. */
type Overrides = Partial<
  MessagesContextValue &
    MessageOperations &
    Pick<MessageComposerAPIContextValue, 'setEditingState' | 'setQuotedMessage'> & {
      channel: ChatChannel;
      /** Takes the place of the whole messages context; single fields win over it. */
      messagesContext: MessagesContextValue;
    }
>;

export interface MessageProps
  extends Overrides,
    Pick<MessageContextValue, 'goToMessage' | 'onThreadSelect' | 'showAvatar'> {
  message: Message;
  /** False keeps a long press from opening anything. */
  enableLongPress?: boolean;
  /** An empty list means no grouping: the message stands alone. */
  groupStyles?: MessageGroupStyle[];
  /** Highlights the message, as after a jump to it. */
  isTargetedMessage?: boolean;
  isVeryLastMessage?: boolean;
  /** Switches off the presses of all its parts. */
  preventPress?: boolean;
  /** By default the delivery status shows on the user's own messages. */
  showMessageStatus?: boolean;
  /** The first unread message; the list draws the separator itself. */
  showUnreadUnderlay?: boolean;
  style?: StyleProp<ViewStyle>;
}

const DEFAULT_GROUP_STYLES: MessageGroupStyle[] = ['bottom'];
const ALONE: MessageGroupStyle[] = ['single'];

function getAlignment(forced: MessagesContextValue['forceAlignMessages'], isMyMessage: boolean): Alignment {
  if (forced === 'left' || forced === 'right') return forced;
  return isMyMessage ? 'right' : 'left';
}

/** What a message can open beside the overlay. */
function useDialogs(messageId: string) {
  const [isBounceDialogOpen, setIsBounceDialogOpen] = useState(false);
  const [reactionsSheet, setReactionsSheet] = useState<{ selectedReaction?: string }>();
  const showReactions = useCallback(
    (selectedReaction?: string) => setReactionsSheet({ selectedReaction }),
    [],
  );
  const closeReactions = () => setReactionsSheet(undefined);

  // The recycling list hands a row's view to another message, on which an open dialog must not act.
  const [ownerId, setOwnerId] = useState(messageId);
  if (ownerId !== messageId) {
    setOwnerId(messageId);
    setIsBounceDialogOpen(false);
    closeReactions();
  }
  return { closeReactions, isBounceDialogOpen, reactionsSheet, setIsBounceDialogOpen, showReactions };
}

function usePressRouting(scene: Omit<PressScene, 'dismissKeyboard'>) {
  const { dismissKeyboard } = useKeyboardContext();
  const getScene = useStableCallback(() => ({ ...scene, dismissKeyboard }));
  const [routing] = useState(() => createPressRouting(getScene));
  return scene.settings.onPressInMessage ? routing : { ...routing, onPressIn: null };
}

function useSettings(props: MessageProps) {
  const messagesContext = useMessagesContext();
  const context = {
    ...(props.messagesContext ?? messagesContext),
    ...useMessageOperations(),
    ...useMessageComposerAPIContext(),
    channel: useChannelContext().channel,
  };
  return withInputs(context, props);
}

/** Everything that one message knows and does. Nothing here measures or listens until the message is pressed. */
export function useMessageController(props: MessageProps) {
  const { enableLongPress = true, onThreadSelect } = props;
  // Only the end of a run tells who wrote it and when, so without runs each message has to.
  const groupStyles = props.groupStyles?.length === 0 ? ALONE : (props.groupStyles ?? DEFAULT_GROUP_STYLES);
  const settings = useSettings(props);
  const { client } = useChatContext();
  const dialogs = useDialogs(props.message.id);

  const targetId = settings.messageOverlayTargetId ?? DEFAULT_MESSAGE_OVERLAY_TARGET_ID;
  const overlay = useMessageOverlay(props.message.id, targetId);
  const { overlayActive } = overlay.runtime;
  const message = useShownMessage(props.message, overlayActive, settings.isAttachmentEqual);
  useCloseOnDeletion(message, props.message);
  const content = useMessageContent(message, settings.messageContentOrder);
  const { existingReactions, hasReactions } = useProcessReactions(message);

  // Actions work on the newest record, also while an older one is shown.
  const handlers = useCreateMessageActionHandlers({ ...settings, client });
  const commands = useMessageCommands({ handlers, message, onThreadSelect, settings });
  const presses = usePressRouting({
    canLongPress: enableLongPress && !content.hasAttachmentActions,
    handlers,
    message,
    openBounceDialog: () => dialogs.setIsBounceDialogOpen(true),
    overlay,
    settings,
  });

  const isMyMessage = message.user !== undefined && message.user.id === client.userId;
  const context = useCreateMessageContext({
    ...commands,
    ...content,
    ...presses,
    actionsEnabled: message.type === 'regular' && message.status === MessageStatusTypes.RECEIVED,
    alignment: getAlignment(settings.forceAlignMessages, isMyMessage),
    channel: settings.channel,
    contextMenuAnchorRef: overlay.views.anchorRef,
    dismissOverlay: closeOverlay,
    goToMessage: props.goToMessage,
    groupStyles,
    handleToggleReaction: handlers.handleToggleReaction,
    hasReactions,
    isMyMessage,
    isVeryLastMessage: props.isVeryLastMessage ?? false,
    lastGroupMessage: groupStyles[0] === 'single' || groupStyles[0] === 'bottom',
    message,
    messageActionHandlers: handlers,
    messageOverlayId: overlay.id,
    myMessageTheme: settings.myMessageTheme,
    onThreadSelect,
    preventPress: overlayActive || props.preventPress,
    reactions: existingReactions,
    registerMessageOverlayTarget: overlay.views.register,
    showAvatar: props.showAvatar,
    showMessageOverlay: overlay.show,
    showMessageStatus: props.showMessageStatus ?? isMyMessage,
    showReactionsOverlay: dialogs.showReactions,
    unregisterMessageOverlayTarget: overlay.views.unregister,
  });

  return { context, dialogs, overlay, settings };
}
