import type { ReactNode } from 'react';
import type { StyleProp, TextStyle } from 'react-native';
import type { Message } from '../../../clients/chat';
import type { OwnCapabilitiesContextValue } from './OwnCapabilitiesContext';

export type MessageActionType =
  | 'banUser'
  | 'blockUser'
  | 'copyMessage'
  | 'deleteForMeMessage'
  | 'deleteMessage'
  | 'editMessage'
  | 'flagMessage'
  | 'markUnread'
  | 'muteUser'
  | 'pinMessage'
  | 'quotedReply'
  | 'retry'
  | 'threadReply'
  | 'unpinMessage';

/** One entry of the long-press menu. */
export interface MessageActionItem {
  action: () => unknown;
  actionType: MessageActionType;
  icon?: ReactNode;
  title: string;
  titleStyle?: StyleProp<TextStyle>;
  type: 'destructive' | 'standard';
}

export interface MessageActionsParams extends Record<MessageActionType, MessageActionItem> {
  dismissOverlay: () => void;
  /** The message is an error, or could not be sent. */
  error: boolean;
  isMyMessage: boolean;
  isThreadMessage: boolean;
  message: Message;
  ownCapabilities: OwnCapabilitiesContextValue;
  updateMessage: (message: Message) => void;
}

/** Picks and orders the entries that one message offers. */
export type MessageActionsChooser = (params: MessageActionsParams) => MessageActionItem[];
