/*
 * Chooses an icon by a notification's severity and draws it in the pill's text colour. The lookup
 * is exported apart from the component, so that `Notification` can tell beforehand whether an icon
 * will appear and pad its text to suit.
 */
import { View } from 'react-native';
import type { NotificationRecord, NotificationSeverity } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import type { IconName } from '../icons/defaultIcons';

export interface NotificationIconProps {
  notification: NotificationRecord;
}

export type NotificationVariant = NotificationSeverity | 'default';

const SIZE = 20;

/**
 * Partial on purpose: `info`, and the `default` of a record without severity, have no entry and so
 * get no icon.
 */
const ICONS: Partial<Record<NotificationVariant, IconName>> = {
  error: 'ExclamationCircle',
  loading: 'Reload',
  success: 'Check',
  warning: 'ExclamationCircle',
};

export const getNotificationVariant = ({ severity }: NotificationRecord): NotificationVariant =>
  severity ?? 'default';

export const getSeverityIconName = (notification: NotificationRecord) =>
  ICONS[getNotificationVariant(notification)];

export function NotificationIcon({ notification }: NotificationIconProps) {
  const styles = useStyles();
  const color = useTheme().theme.semantics.textOnInverse;
  const { icons } = useComponentsContext();
  const name = getSeverityIconName(notification);
  if (!name) return null;
  const Icon = icons[name];
  // The colour is passed in three props at once, since an icon may consist of lines or of filled
  // shapes.
  return (
    <View style={styles.box} testID="notification-icon">
      <Icon fill={color} height={SIZE} pathFill={color} stroke={color} width={SIZE} />
    </View>
  );
}

const useStyles = createStyles(({ notification }) => ({
  box: {
    alignItems: 'center',
    height: SIZE,
    justifyContent: 'center',
    width: SIZE,
    ...notification.iconContainer,
  },
}));
