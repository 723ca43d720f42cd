/*
 * Draws the top bar of a poll modal: a close button, a title cut to one line, and an empty view as
 * wide as the button's side. It holds no state and leaves the closing to `onPress`.
 */
import { Text, View } from 'react-native';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { CloseButton } from '../../ui/button/CloseButton';
import { row } from '../look';

export interface PollModalHeaderProps {
  /** Closes the modal. */
  onPress: () => void;
  title: string;
}

export function PollModalHeader({ onPress, title }: PollModalHeaderProps) {
  const styles = useStyles();
  return (
    <View style={styles.container}>
      <View style={styles.side}>
        <CloseButton
          accessibilityLabelKey="poll.modalHeader.close.accessibilityLabel"
          onPress={onPress}
          testID="poll-results-close-button"
        />
      </View>
      <Text numberOfLines={1} role="heading" style={styles.title}>
        {title}
      </Text>
      <View style={styles.side} />
    </View>
  );
}

/**
 * The sides and the title share the width as 1 : 2 : 1, so a bar with 400 to share gives 100, 200
 * and 100. Without the empty side the title would sit off centre.
 */
const useStyles = createStyles(({ poll: { modalHeader }, semantics }) => ({
  container: {
    ...row,
    backgroundColor: semantics.backgroundCoreElevation1,
    padding: primitives.spacingMd,
    ...modalHeader.container,
  },
  side: { flex: 1 },
  title: {
    color: semantics.textPrimary,
    flex: 2,
    fontSize: 17,
    fontWeight: primitives.typographyFontWeightSemiBold,
    lineHeight: 22,
    textAlign: 'center',
    ...modalHeader.title,
  },
}));
