import type { ComponentType } from 'react';
import { MessageAuthor, type MessageAuthorProps } from './MessageAuthor';
import { MessageBlocked, type MessageBlockedProps } from './MessageBlocked';

export interface MessageSlots {
  MessageAuthor: ComponentType<MessageAuthorProps>;
  MessageBlocked: ComponentType<MessageBlockedProps>;
}

export const messageSlots: MessageSlots = {
  MessageAuthor,
  MessageBlocked,
};
