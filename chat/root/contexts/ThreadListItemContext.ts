import { useContext } from 'react';
import type { ChatChannel, ChatThread, Message } from '../../../clients/chat';
import type { PreviewedMessage } from '../message-preview/previewRules';
import { createScopedContext } from './scopedContext';

export interface ThreadListItemContextValue {
  channel: ChatChannel;
  dateString?: string;
  deletedAtDateString?: string;
  /** What stands unsent in the thread's composer. */
  draftMessage?: PreviewedMessage;
  lastReply?: Message;
  ownUnreadMessageCount: number;
  parentMessage?: Message;
  thread: ChatThread;
}

export const ThreadListItemContext = createScopedContext<ThreadListItemContextValue>('ThreadListItemContext');
export const ThreadListItemProvider = ThreadListItemContext.Provider;

/** Never fails: outside a row of the thread list every field is absent. */
export const useThreadListItemContext = () => useContext(ThreadListItemContext);
