/*
 * Gives the parts of a message one lasting record of operations for deleting, retrying, reacting
 * and updating. The record is created on the first draw and asks getScreen for the channel, client
 * and thread whenever an operation runs, so it follows the screen without changing itself. Most
 * work goes to the channel's messageOperations, while removals and updates on the phone go
 * straight to the lists.
 */
import { useState } from 'react';
import {
  type ChatChannel,
  type ChatThread,
  type DravelChat,
  type Message,
  MessageStatusTypes,
} from '../../clients/chat';
import { useChannelContext } from '../root/contexts/ChannelContext';
import { useChatContext } from '../root/contexts/ChatContext';
import { useThreadContext } from '../root/contexts/ThreadContext';
import { noteReaderActivity } from '../root/readerActivity';
import { useStableCallback } from '../root/useStableCallback';

/** True stands for `{ hard: true }`. */
export type DeleteMessageOptions = boolean | { delete_for_me?: boolean; hard?: boolean };

export interface MessageOperations {
  deleteMessage: (message: Message, options?: DeleteMessageOptions) => Promise<void>;
  deleteReaction: (type: string, messageId: string) => Promise<void>;
  /** Takes the message out of the lists on this phone, without telling the service. */
  removeMessage: (message: Pick<Message, 'id' | 'parent_id'>) => Promise<void>;
  retrySendMessage: (localMessage: Message) => Promise<void>;
  sendReaction: (type: string, messageId: string) => Promise<void>;
  /** Puts a record from the service into the lists on this phone. */
  updateMessage: (message: Message) => void;
}

/**
 * What an operation needs to know of the screen at the moment it is called.
 */
interface Screen {
  channel: ChatChannel;
  client: DravelChat;
  enforceUniqueReaction: boolean;
  thread?: ChatThread;
}

/**
 * Passes on only what is set: true gives { hard: true }, false gives {}, and delete_for_me leaves
 * hard out.
 */
function toServiceOptions(options: DeleteMessageOptions) {
  const { delete_for_me, hard } =
    typeof options === 'boolean' ? { delete_for_me: false, hard: options } : options;
  if (delete_for_me) return { delete_for_me };
  return hard ? { hard } : {};
}

/**
 * A failed message that has message_text_updated_at does not count here, so its deletion still
 * goes to the service.
 */
const neverReachedService = (message: Message) =>
  message.status === MessageStatusTypes.FAILED && !message.message_text_updated_at;

function createMessageOperations(getScreen: () => Screen): MessageOperations {
  const operations = () => getScreen().channel.messageOperations;

  const assertCanReact = () => {
    const { channel, client } = getScreen();
    if (!channel.id || !client.userId) throw new Error('Channel has not been initialized');
  };

  const removeMessage: MessageOperations['removeMessage'] = async ({ id, parent_id }) => {
    const { channel, client, thread } = getScreen();
    channel.messagePaginator.removeItem({ id });
    // A reply can stand in both lists, so it leaves the channel's list above and the open thread's
    // list here.
    if (parent_id) thread?.messagePaginator.removeItem({ id });
    // The lists change first, so if the storage fails the caller gets the error with the message
    // already gone from view. Without offline storage this step is skipped.
    await client.offlineDb?.handleRemoveMessage({ messageId: id });
  };

  return {
    async deleteMessage(localMessage, options = false) {
      if (!getScreen().channel.id) throw new Error('Channel has not been initialized yet');
      // The service has no such message to delete, so it is only taken out on this phone.
      if (neverReachedService(localMessage)) return removeMessage(localMessage);
      await operations().delete({ localMessage, options: toServiceOptions(options) });
    },
    async deleteReaction(type, messageId) {
      assertCanReact();
      await operations().deleteReaction({ messageId, type });
    },
    removeMessage,
    async retrySendMessage(localMessage) {
      await operations().retry({ localMessage });
    },
    async sendReaction(type, messageId) {
      assertCanReact();
      const { channel, enforceUniqueReaction, thread } = getScreen();
      // While a thread is open, the activity is noted for its list and not for the channel's.
      noteReaderActivity((thread ?? channel).messagePaginator);
      const options = { enforce_unique: enforceUniqueReaction };
      await operations().addReaction({ messageId, options, reaction: { type } });
    },
    updateMessage(message) {
      const { channel, thread } = getScreen();
      const formatted = channel.state.formatMessage(message);
      // A reply enters the channel's list only if it is marked to show there; other messages
      // always do. A reply with show_in_channel goes into both lists when its thread is open.
      if (!message.parent_id || message.show_in_channel) channel.messagePaginator.ingestItem(formatted);
      if (message.parent_id) thread?.messagePaginator.ingestItem(formatted);
    },
  };
}

/** The operations on the messages of the open channel or thread. The record keeps its identity. */
export function useMessageOperations(): MessageOperations {
  const { client } = useChatContext();
  const { channel, enforceUniqueReaction } = useChannelContext();
  const { thread } = useThreadContext();
  const getScreen = useStableCallback(() => ({ channel, client, enforceUniqueReaction, thread }));
  // The initializer runs once, so a plain closure would hold the first channel for good. Later
  // values reach the operations only through getScreen.
  const [operations] = useState(() => createMessageOperations(getScreen));
  return operations;
}
