import { type RefObject, useContext } from 'react';
import type { MessageInputSettings } from './messageInputSettings';
import { createScopedContext } from './scopedContext';

/** What the composer offers to the views of a channel screen. */
export interface MessageInputContextValue extends MessageInputSettings {
  /** Holds the composer's text input while it is shown. */
  inputBoxRef: RefObject<{ focus(): void } | null>;
}

export const MessageInputContext = createScopedContext<MessageInputContextValue>('MessageInputContext');

/** Never fails: outside a channel screen every field is absent. */
export const useMessageInputContext = () => useContext(MessageInputContext);
