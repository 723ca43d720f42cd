import { Platform } from 'react-native';
import Animated from 'react-native-reanimated';
import { useAnimationsContext } from '../../root/animations/AnimationsContext';
import { transitions } from '../../root/animations/transitions';
import type { EntryDirection } from '../../root/animations/types';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { isPersistentNotification } from '../../root/notifications/listRules';
import {
  type NotificationListControllerOptions,
  useNotificationListController,
} from '../../root/notifications/useNotificationListController';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { getEntryDirection, getPresentationKey, PILL_HEIGHT } from './presentation';

export interface NotificationListProps extends NotificationListControllerOptions {
  /** Added to the distance from the bottom edge. */
  bottomOffset?: number;
  /** The side from which a notification comes that names none. */
  enterFrom?: EntryDirection;
  /** Added to the distance from the top edge. */
  topOffset?: number;
  /** The edge of the parent over which the list floats. */
  verticalAlignment?: 'bottom' | 'top';
}

const INSET = primitives.spacingMd;

/** Floats over its parent and shows the notifications of one place, one at a time. */
export function NotificationList({
  bottomOffset,
  enterFrom = 'bottom',
  topOffset,
  verticalAlignment: edge = 'bottom',
  ...place
}: NotificationListProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { Notification } = useComponentsContext();
  const { layout } = useAnimationsContext().transitions.notificationList;
  const { dismissNotification, notification } = useNotificationListController(place);
  if (!notification) return null;

  const offset = edge === 'top' ? topOffset : bottomOffset;
  const direction = getEntryDirection(notification) ?? enterFrom;

  return (
    <Animated.View
      aria-label={t('notifications.list.accessibilityLabel', 'Notifications')}
      layout={layout}
      style={[styles[edge], styles.list, offset !== undefined && { [edge]: INSET + offset }]}
      testID="notification-list"
    >
      <Animated.View
        entering={transitions.boundedZoomIn200[direction]}
        exiting={transitions.boundedZoomOut200[direction]}
        key={getPresentationKey(notification)}
        style={styles.item}
        testID="notification-list-item"
      >
        <Notification
          entryDirection={direction}
          notification={notification}
          onDismiss={dismissNotification}
          showClose={isPersistentNotification(notification)}
        />
      </Animated.View>
    </Animated.View>
  );
}

const useStyles = createStyles(({ notificationList }) => ({
  bottom: { bottom: INSET },
  top: { top: INSET },
  list: {
    alignItems: 'center',
    left: INSET,
    maxHeight: '100%',
    // A browser places the leaving item while the list is empty; it would jump when the next one fills it.
    minHeight: PILL_HEIGHT,
    // In a browser an animated view's styles are written inline, where "box-none" means nothing.
    pointerEvents: Platform.OS === 'web' ? 'none' : 'box-none',
    position: 'absolute',
    right: INSET,
    zIndex: 20,
    ...notificationList.container,
  },
  item: { alignItems: 'center', maxWidth: '100%', pointerEvents: 'auto' },
}));
