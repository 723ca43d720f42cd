import { Text, View } from 'react-native';
import {
  useNetworkConnectionState,
  useSettledWSConnectionHealth,
} from '../../root/connection/connectionState';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { captionBox, captionText } from '../rows/captionStyles';

/** Says why messages may be late. */
export function NetworkDownIndicator() {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const isOffline = useNetworkConnectionState()?.isOnline === false;
  const isHealthy = useSettledWSConnectionHealth();
  if (isHealthy && !isOffline) return null;

  return (
    <View style={styles.strip} testID="error-notification">
      <Text style={styles.text}>
        {isOffline
          ? t('common.waitingForNetwork.text', 'Waiting for network...')
          : t('common.reconnecting.text', 'Reconnecting...')}
      </Text>
    </View>
  );
}

const useStyles = createStyles(({ messageList, semantics }) => ({
  strip: {
    ...captionBox(semantics),
    backgroundColor: semantics.backgroundCoreSurfaceDefault,
    left: 0,
    position: 'absolute',
    right: 0,
    top: 0,
    ...messageList.errorNotification,
  },
  text: { ...captionText(semantics), ...messageList.errorNotificationText },
}));
