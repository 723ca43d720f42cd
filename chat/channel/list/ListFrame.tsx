import type { PropsWithChildren } from 'react';
import { View, type ViewProps } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { ListCompanions } from './ListCompanions';
import { type MessageListItemContextValue, MessageListItemProvider } from './MessageListItemContext';
import type { MessageListSettings } from './types';
import type { ListState } from './useListState';

interface ListFrameProps extends PropsWithChildren, Pick<ViewProps, 'onLayout'> {
  itemContext: MessageListItemContextValue;
  settings: MessageListSettings;
  state: ListState;
}

/** What stands around the rows in both forms of the message list, or in their place. */
export function ListFrame({ children, itemContext, onLayout, settings, state }: ListFrameProps) {
  const styles = useStyles();
  const { EmptyStateIndicator, MessageListLoadingIndicator } = useComponentsContext();

  // In a browser a view reports its layout only if it had the handler from the start, hence the key.
  if (state.loading) {
    return (
      <View key="loading" style={styles.container}>
        <MessageListLoadingIndicator listType="message" />
      </View>
    );
  }

  return (
    <View onLayout={onLayout} style={styles.container} testID="message-flat-list-wrapper">
      {state.messages.length > 0 || settings.thread ? (
        <MessageListItemProvider value={itemContext}>{children}</MessageListItemProvider>
      ) : (
        <View style={styles.empty} testID="empty-state">
          {EmptyStateIndicator && <EmptyStateIndicator listType="message" />}
        </View>
      )}
      <ListCompanions {...state.companions} settings={settings} />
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
