import { View } from 'react-native';
import { createStyles } from '../../theme/createStyles';
import { components } from '../../theme/tokens/components';
import { primitives } from '../../theme/tokens/primitives';
import { UserAvatarStack } from '../../ui/avatar/AvatarStack';
import { useTypingUsers } from '../../ui/channel-state/typingUsers';
import { LoadingDots } from '../../ui/indicators/LoadingDots';

export function TypingIndicator() {
  const styles = useStyles();
  const users = useTypingUsers();
  return (
    <View style={styles.container} testID="typing-indicator">
      <View style={styles.avatars}>
        <UserAvatarStack avatarSize="md" maxVisible={3} overlap={0.4} users={users} />
      </View>
      <View style={styles.bubble}>
        <LoadingDots />
      </View>
    </View>
  );
}

TypingIndicator.displayName = 'TypingIndicator{typingIndicator}';

const useStyles = createStyles(({ semantics, typingIndicator }) => ({
  avatars: { ...typingIndicator.avatarStackContainer },
  bubble: {
    backgroundColor: semantics.chatBgIncoming,
    borderBottomStartRadius: components.messageBubbleRadiusTail,
    borderRadius: components.messageBubbleRadiusGroupBottom,
    padding: primitives.spacingMd,
    ...typingIndicator.loadingDotsBubble,
  },
  container: {
    alignItems: 'center',
    flexDirection: 'row',
    gap: primitives.spacingXs,
    ...typingIndicator.container,
  },
}));
