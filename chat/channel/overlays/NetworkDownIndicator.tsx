import { Text, View } from 'react-native';
import {
  useNetworkConnectionState,
  useSettledWSConnectionHealth,
} from '../../root/connection/connectionState';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { captionBox, captionText } from '../rows/captionStyles';

/** The strip's height, by which whatever else floats at the top of the list gives way to it. */
export const NETWORK_STRIP_HEIGHT = primitives.typographyLineHeightTight + 2 * primitives.spacingXs;

export function useConnectionTrouble(): 'offline' | 'reconnecting' | undefined {
  const isOffline = useNetworkConnectionState()?.isOnline === false;
  const isHealthy = useSettledWSConnectionHealth();
  if (isOffline) return 'offline';
  return isHealthy ? undefined : 'reconnecting';
}

/** Says why messages may be late. */
export function NetworkDownIndicator() {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const trouble = useConnectionTrouble();
  if (!trouble) return null;

  return (
    <View style={styles.strip} testID="error-notification">
      <Text style={styles.text}>
        {trouble === 'offline'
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
