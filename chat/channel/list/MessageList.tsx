import { View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { ListCompanions } from './ListCompanions';
import { MessageListItemProvider } from './MessageListItemContext';
import { Rows } from './Rows';
import type { MessageListProps } from './types';
import { useMessageListSettings } from './useMessageListSettings';
import { useMessageListView } from './useMessageListView';

/** The messages of the channel screen's channel or thread, the newest at the bottom. */
export function MessageList(props: MessageListProps) {
  const styles = useStyles();
  const { EmptyStateIndicator, MessageListLoadingIndicator } = useComponentsContext();
  const settings = useMessageListSettings(props);
  const { companions, itemContext, loading, rows } = useMessageListView(settings);

  const { FlatList } = settings;

  if (!FlatList) return null;
  if (loading) {
    return (
      <View style={styles.container}>
        <MessageListLoadingIndicator listType="message" />
      </View>
    );
  }

  return (
    <View style={styles.container} testID="message-flat-list-wrapper">
      {rows.data.length > 0 || settings.thread ? (
        <MessageListItemProvider value={itemContext}>
          <Rows {...rows} FlatList={FlatList} settings={settings} />
        </MessageListItemProvider>
      ) : (
        <View style={styles.empty} testID="empty-state">
          {EmptyStateIndicator && <EmptyStateIndicator listType="message" />}
        </View>
      )}
      <ListCompanions {...companions} settings={settings} />
    </View>
  );
}

const useStyles = createStyles(({ messageList, semantics }) => ({
  container: {
    backgroundColor: semantics.backgroundCoreApp,
    flex: 1,
    width: '100%',
    ...messageList.container,
  },
  empty: { backgroundColor: semantics.backgroundCoreApp, flex: 1 },
}));
