import { StyleSheet, View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import type { NotificationFilter } from '../../root/notifications/filters';
import { selectNotification } from '../../root/notifications/listRules';
import { useNotificationTargetContext } from '../../root/notifications/NotificationTargetContext';
import { useNotifications } from '../../root/notifications/useNotifications';
import { primitives } from '../../theme/tokens/primitives';

const isFailure: NotificationFilter = ({ severity }) => severity === 'error';

/**
 * Repeats the failure that the chat's notification list shows behind a sheet or a modal. A list of its own would
 * take the notice with it when that closes.
 */
export function CoveredNotice() {
  const { Notification } = useComponentsContext();
  const target = useNotificationTargetContext();
  const notification = selectNotification(
    useNotifications({ filter: isFailure, requireTarget: true, target }),
  );
  if (!notification) return null;
  return (
    <View style={styles.place}>
      <Notification notification={notification} />
    </View>
  );
}

const styles = StyleSheet.create({
  // At the top, since the sheet's lower end lies below the window's.
  place: {
    alignItems: 'center',
    end: primitives.spacingMd,
    pointerEvents: 'box-none',
    position: 'absolute',
    start: primitives.spacingMd,
    top: 0,
  },
});
