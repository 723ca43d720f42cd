import { Text, View } from 'react-native';
import {
  useIsSignedOut,
  useNetworkConnectionState,
  useSettledWSConnectionHealth,
} from '../../root/connection/connectionState';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { captionBox, captionText } from '../rows/captionStyles';

/** The strip's height, by which whatever else floats at the top of the list gives way to it. */
export const NETWORK_STRIP_HEIGHT = primitives.typographyLineHeightTight + 2 * primitives.spacingXs;

type Trouble = 'offline' | 'reconnecting' | 'signedOut';

export function useConnectionTrouble(): Trouble | undefined {
  const isSignedOut = useIsSignedOut();
  const isOffline = useNetworkConnectionState()?.isOnline === false;
  const isHealthy = useSettledWSConnectionHealth();
  if (isSignedOut) return 'signedOut';
  if (isOffline) return 'offline';
  return isHealthy ? undefined : 'reconnecting';
}

/** Says why messages may be late. */
export function NetworkDownIndicator() {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const trouble = useConnectionTrouble();
  if (!trouble) return null;
  const texts: Record<Trouble, string> = {
    offline: t('common.waitingForNetwork.text', 'Waiting for network...'),
    reconnecting: t('common.reconnecting.text', 'Reconnecting...'),
    signedOut: t('common.signedOut.text', 'You are signed out'),
  };

  return (
    <View style={styles.strip} testID="error-notification">
      <Text style={styles.text}>{texts[trouble]}</Text>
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
