import type { ChatThread, Message } from '../../../clients/chat';
import {
  createScopedContext,
  useRequiredContext,
  withDocumentation,
} from '../../root/contexts/scopedContext';
import type { ChatTheme } from '../../theme/defaultTheme';

/** What a message list offers to each of its rows. */
export interface MessageListItemContextValue {
  /** Jumps to a message; give its record too where it is at hand. */
  goToMessage: (messageId: string, message?: Message) => Promise<void>;
  /** The theme with `myMessageTheme` laid over it. */
  modifiedTheme: ChatTheme;
  noGroupByUser: boolean;
  onThreadSelect?: (thread: ChatThread) => void;
  /** Switches the list's scrolling on or off. */
  setNativeScrollability: (isScrollable: boolean) => void;
}

const MISSING = withDocumentation(
  'The useMessageListItemContext hook was called outside of the MessageListItemContext provider. Make sure you have configured MessageList component correctly',
);

const MessageListItemContext = createScopedContext<MessageListItemContextValue>('MessageListItemContext');
export const MessageListItemProvider = MessageListItemContext.Provider;
export const useMessageListItemContext = () => useRequiredContext(MessageListItemContext, MISSING);
