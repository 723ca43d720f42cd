/*
 * Draws one row of the list of who reacted: the avatar, the name and the icon of the reaction. The
 * current user's row reads "You" with a hint below it, and a press there passes the type to the
 * message context's handler to take the reaction back. On anyone else's row a press does nothing.
 */
import { Pressable, Text, View } from 'react-native';
import { useLabelForTools } from '../../root/accessibility/useLabelForTools';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useMessageContext } from '../../root/contexts/MessageContext';
import type { SupportedReaction } from '../../root/contexts/MessagesContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { centred } from '../../ui/shapes';
import { bodyText } from '../../ui/textStyles';
import { useHasOwnReaction } from '../reactions/ownReactions';
import type { ReactionRow } from './MessageUserReactionsAvatar';

export interface MessageUserReactionsItemProps {
  reaction: ReactionRow;
  /**
   * Used just to look up the icon; they do not decide whether the row is drawn.
   */
  supportedReactions: SupportedReaction[];
}

export function MessageUserReactionsItem({ reaction, supportedReactions }: MessageUserReactionsItemProps) {
  const styles = useStyles();
  const { icons, MessageUserReactionsAvatar } = useComponentsContext();
  const { handleReaction } = useMessageContext();
  const { t } = useTranslationContext();
  // The row's id is the id of the person who reacted, not of the reaction, which is why it can be
  // compared with the user's.
  const isOwn = useChatContext().client.userId === reaction.id;
  // The row stays until the service has answered; a second tap meanwhile would give the reaction again.
  const isStillGiven = useHasOwnReaction(reaction.type);
  const label = useLabelForTools('Individual User Reaction on long press message');
  // A type outside the supported ones still gets its row, with the icon for unknown reactions,
  // whereas the selector above the list leaves such a type out.
  const Icon = supportedReactions.find(({ type }) => type === reaction.type)?.Icon ?? icons.Unknown;

  return (
    <Pressable
      aria-label={label}
      onPress={() => isOwn && isStillGiven && handleReaction?.(reaction.type)}
      role="button"
      style={styles.row}
      testID="user-reaction"
    >
      <MessageUserReactionsAvatar reaction={reaction} size="md" />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.name}>
          {isOwn ? t('common.you.label', 'You') : reaction.name}
        </Text>
        {isOwn && (
          <Text style={styles.hint}>
            {t('messageMenu.userReactions.tapToRemove.description', 'Tap to remove')}
          </Text>
        )}
      </View>
      <Icon size={24} />
    </Pressable>
  );
}

/**
 * The texts take the width left between the avatar and the icon, and the name is limited to that
 * width, so a long name is cut short on its one line and the icon keeps its place.
 */
const useStyles = createStyles(({ messageMenu: { userReactions }, semantics }) => ({
  hint: { color: semantics.textTertiary, fontSize: primitives.typographyFontSizeXs },
  name: { ...bodyText, color: semantics.textPrimary, maxWidth: '100%', ...userReactions.avatarName },
  row: {
    ...centred,
    flexDirection: 'row',
    paddingHorizontal: primitives.spacingMd,
    paddingVertical: primitives.spacingXs,
    ...userReactions.avatarContainer,
  },
  texts: {
    alignItems: 'flex-start',
    flex: 1,
    paddingHorizontal: primitives.spacingXs,
    ...userReactions.avatarNameContainer,
  },
}));
