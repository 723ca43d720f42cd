import { View } from 'react-native';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { ErrorBadge } from '../../ui/badges/failureBadges';

/** The badge on the bubble of a message that could not be sent. */
export function MessageError() {
  const styles = useStyles();
  return (
    <View style={styles.ring}>
      <ErrorBadge size="sm" testID="message-error" />
    </View>
  );
}

const useStyles = createStyles(({ semantics }) => ({
  ring: { borderColor: semantics.badgeBorder, borderRadius: primitives.radiusMax, borderWidth: 2 },
}));
