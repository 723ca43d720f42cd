import { ListFrame } from './ListFrame';
import { Rows } from './Rows';
import type { MessageListProps } from './types';
import { useMessageListSettings } from './useMessageListSettings';
import { useMessageListView } from './useMessageListView';

/** The messages of the channel screen's channel or thread, the newest at the bottom. */
export function MessageList(props: MessageListProps) {
  const settings = useMessageListSettings(props);
  const { itemContext, rows, state } = useMessageListView(settings);
  const { FlatList } = settings;
  if (!FlatList) return null;

  return (
    <ListFrame itemContext={itemContext} settings={settings} state={state}>
      <Rows {...rows} FlatList={FlatList} settings={settings} />
    </ListFrame>
  );
}
