/*
 * Draws the typing line of a row: a text that depends on how many people type, followed by loading
 * dots. The users come in as a prop, because `ChannelPreviewMessage` has already read them through
 * `useChannelTypingState` to decide whether this line is shown at all.
 */
import { Text, View } from 'react-native';
import type { ChatChannel, ChatUser } from '../../../clients/chat';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import type { Translator } from '../../root/i18n/translator';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { useChannelName } from '../../ui/channel-state/channelState';
import { useChannelTypingUsers } from '../../ui/channel-state/typingUsers';
import { LoadingDots } from '../../ui/indicators/LoadingDots';
import { getFirstName } from '../useChannelPreviewDisplayName';
import { lineText, shrinkingLine } from './look';

export const useChannelTypingState = ({ channel }: { channel: ChatChannel }) => ({
  usersTyping: useChannelTypingUsers(channel),
});

/**
 * Up to two people are called by their first names, more are only counted: Ben and Grandma give
 * "Ben and Grandma are typing", and a third person turns that into "3 people are typing".
 * `secondUser` is undefined for a single user, and only the case of two reads it.
 */
function getTypingText(users: ChatUser[], isNamedChannel: boolean, t: Translator) {
  const [firstUser, secondUser] = users.map(({ name }) => getFirstName(name));
  switch (users.length) {
    // `ChannelPreviewMessage` doesn't draw the indicator for an empty list, but another caller
    // might.
    case 0:
      return '';
    case 1:
      return isNamedChannel
        ? t('channelPreview.typing.withUser.label', '{{ user }} is typing', { user: firstUser })
        : t('channelPreview.typing.label', 'Typing');
    case 2:
      return t(
        'channelPreview.typing.withTwoUsers.label',
        '{{ firstUser }} and {{ secondUser }} are typing',
        {
          firstUser,
          secondUser,
        },
      );
    default:
      return t('channelPreview.typing.withUserCount.label', '{{ numberOfUsers }} people are typing', {
        numberOfUsers: users.length,
      });
  }
}

export interface ChannelPreviewTypingIndicatorProps {
  channel: ChatChannel;
  usersTyping: ChatUser[];
}

export function ChannelPreviewTypingIndicator({ channel, usersTyping }: ChannelPreviewTypingIndicatorProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  // Only whether there is a name counts here: without one, a single typing user is not named and
  // the line just says "Typing".
  const name = useChannelName(channel);
  return (
    <View style={styles.container}>
      <Text numberOfLines={1} style={styles.text}>
        {getTypingText(usersTyping, !!name, t)}
      </Text>
      <LoadingDots />
    </View>
  );
}

const useStyles = createStyles(({ channelPreview: { typingIndicatorPreview }, semantics }) => ({
  container: { ...shrinkingLine, gap: primitives.spacingXs, ...typingIndicatorPreview.container },
  text: { ...lineText, color: semantics.textSecondary, ...typingIndicatorPreview.text },
}));
