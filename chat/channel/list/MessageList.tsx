/*
 * Turns the props into settings, then passes them to a keyed inner component that derives the view
 * and draws the rows inside a frame.
 */
import { ListFrame } from './ListFrame';
import { Rows } from './Rows';
import type { MessageListProps, MessageListSettings } from './types';
import { keyOfConversation, useMessageListSettings } from './useMessageListSettings';
import { useMessageListView } from './useMessageListView';

function Conversation({ settings }: { settings: MessageListSettings }) {
  const { itemContext, rows, state } = useMessageListView(settings);
  const { FlatList } = settings;
  // Must stay below the hook call, as React needs the same hooks on every render.
  if (!FlatList) return null;

  return (
    <ListFrame itemContext={itemContext} settings={settings} state={state}>
      <Rows {...rows} FlatList={FlatList} settings={settings} />
    </ListFrame>
  );
}

/** The messages of the channel screen's channel or thread, the newest at the bottom. */
export function MessageList(props: MessageListProps) {
  const settings = useMessageListSettings(props);
  // A changed key remounts Conversation, so no hook state inside it carries over.
  return <Conversation key={keyOfConversation(settings)} settings={settings} />;
}
