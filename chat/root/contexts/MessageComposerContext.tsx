import { type PropsWithChildren, useEffect, useMemo, useState } from 'react';
import {
  type ChatChannel,
  type ChatThread,
  type ComposerConfig,
  type DravelChat,
  type Message,
  MessageComposer,
  type MessageComposerState,
} from '../../../clients/chat';
import { useStableCallback } from '../useStableCallback';
import { useStateStore } from '../useStateStore';
import { useChatContext } from './ChatContext';
import { createScopedContext, useRequiredContext } from './scopedContext';

export interface MessageComposerContextValue {
  channel: ChatChannel;
  /** The message that is being edited. */
  editing?: Message;
  /** The composer of the edit, else the thread's, else the channel's. */
  messageComposer: MessageComposer;
  thread?: ChatThread;
}

/** The operations keep their identity while the provider lives. */
export interface MessageComposerAPIContextValue {
  clearEditingState: () => void;
  /** Begins editing that message; without one it ends the edit. */
  setEditingState: (message?: Message | null) => void;
  /** Quotes that message in the new one, which sets an edit aside; without a message it drops the quote. */
  setQuotedMessage: (message?: Message | null) => void;
}

const missing = (name: string) => `The use${name} hook was called outside of the ${name} provider.`;

export const MessageComposerContext =
  createScopedContext<MessageComposerContextValue>('MessageComposerContext');
export const useMessageComposerContext = () =>
  useRequiredContext(MessageComposerContext, missing('MessageComposerContext'));
export const useMessageComposer = () => useMessageComposerContext().messageComposer;

export const MessageComposerAPIContext =
  createScopedContext<MessageComposerAPIContextValue>('MessageComposerAPIContext');
export const MessageComposerAPIProvider = MessageComposerAPIContext.Provider;
export const useMessageComposerAPIContext = () =>
  useRequiredContext(MessageComposerAPIContext, missing('MessageComposerAPIContext'));

export const pendingUploadsEnabledSelector = ({ attachments }: ComposerConfig) => ({
  pendingUploadsEnabled: attachments.pendingUploadsEnabled,
});

/** Whether a message may be sent while its uploads still run. */
export const usePendingUploadsEnabled = () =>
  useStateStore(useMessageComposer().configState, pendingUploadsEnabledSelector).pendingUploadsEnabled;

const selectEdited = ({ editedMessage }: MessageComposerState) => ({ edited: editedMessage ?? undefined });

function editingComposerFor(client: DravelChat, composition: Message) {
  const tag = MessageComposer.constructTag(composition);
  const cached = client.messageComposerCache.get(tag);
  cached?.resumeEdit({ composition });
  if (cached) return cached;
  const composer = new MessageComposer({ client, composition, compositionContext: composition });
  client.messageComposerCache.add(tag, composer);
  return composer;
}

/** A sent edit's composer is empty. It is held on to, so that the edit is shown again should it fail. */
function useEditor(own: MessageComposer) {
  const { client } = useChatContext();
  const [editor, setEditor] = useState<MessageComposer>();
  const editing = useStateStore(editor?.state, selectEdited)?.edited;
  if (editor && editor.channel.cid !== own.channel.cid) setEditor(undefined);

  useEffect(() => () => editor?.leaveEdit(), [editor]);
  // Once the member writes on, a late failure must not swap the text under their fingers.
  useEffect(
    () => editor && own.textComposer.state.subscribe(() => editor.editedMessage || setEditor(undefined)),
    [editor, own],
  );

  const setEditingState = useStableCallback((message?: Message | null) => {
    if (!message) editor?.clear();
    const next = message ? editingComposerFor(client, message) : undefined;
    if (next !== editor) editor?.setEditAside();
    setEditor(next);
  });
  const setEditAside = useStableCallback(() => {
    editor?.setEditAside();
    setEditor(undefined);
  });
  return { editing, messageComposer: editor && editing ? editor : own, setEditAside, setEditingState };
}

/** An edit has a composer of its own, so that the unfinished new message stays as it was. */
export function MessageComposerProvider({
  children,
  value: { channel, thread },
}: PropsWithChildren<{ value: Pick<MessageComposerContextValue, 'channel' | 'thread'> }>) {
  const own = (thread ?? channel).messageComposer;
  const { editing, messageComposer, setEditAside, setEditingState } = useEditor(own);
  useEffect(() => messageComposer.registerSubscriptions(), [messageComposer]);

  const setQuotedMessage = useStableCallback((message?: Message | null) => {
    if (message && editing) setEditAside();
    own.setQuotedMessage(message);
  });
  const [api] = useState(() => ({
    clearEditingState: () => setEditingState(),
    setEditingState,
    setQuotedMessage,
  }));
  const value = useMemo(
    () => ({ channel, editing, messageComposer, thread }),
    [channel, editing, messageComposer, thread],
  );

  return (
    <MessageComposerContext value={value}>
      <MessageComposerAPIContext value={api}>{children}</MessageComposerAPIContext>
    </MessageComposerContext>
  );
}
