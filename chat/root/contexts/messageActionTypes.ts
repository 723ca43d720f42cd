import type { ReactNode } from 'react';
import type { StyleProp, TextStyle } from 'react-native';
import type { Message } from '../../../clients/chat';
import type { ACTION_TABLE } from '../../message/actions/actionTable';
import type { OwnCapabilitiesContextValue } from './OwnCapabilitiesContext';

export type MessageActionType = keyof typeof ACTION_TABLE;

/** One entry of the long-press menu. */
export interface MessageActionItem {
  action: () => unknown;
  actionType: MessageActionType;
  icon?: ReactNode;
  title: string;
  titleStyle?: StyleProp<TextStyle>;
  type: 'destructive' | 'standard';
}

/** What decides which entries one message offers. */
export interface MessageActionsSituation {
  dismissOverlay: () => void;
  /** The message is an error, or could not be sent. */
  error: boolean;
  isMyMessage: boolean;
  isThreadMessage: boolean;
  message: Message;
  ownCapabilities: OwnCapabilitiesContextValue;
  updateMessage: (message: Message) => void;
}

export interface MessageActionsParams
  extends MessageActionsSituation,
    Record<MessageActionType, MessageActionItem> {}

/** Picks and orders the entries that one message offers. */
export type MessageActionsChooser = (params: MessageActionsParams) => MessageActionItem[];
