import type { ConversationList } from '../native/types';
import { createScopedContext, useRequiredContext, withDocumentation } from './scopedContext';

/** The settings and handlers that hold for every message of a channel screen. */
export interface MessagesContextValue {
  FlatList: ConversationList;
}

const MISSING = withDocumentation(
  'The useMessagesContext hook was called outside of the MessagesContext provider. Make sure you have configured Channel component correctly',
);

export const MessagesContext = createScopedContext<MessagesContextValue>('MessagesContext');
export const MessagesProvider = MessagesContext.Provider;
export const useMessagesContext = () => useRequiredContext(MessagesContext, MISSING);
