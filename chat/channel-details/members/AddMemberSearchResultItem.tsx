/*
 * Draws one person in the results of the search for new members, in one of two forms. Somebody
 * already in the channel becomes a plain, disabled row with a note, and anybody else becomes a
 * toggle with a selection circle. The row keeps no state of its own: it reads membership from the
 * channel and selection from the store in the add-members context, and a press is just reported to
 * the parent, which changes that store. It therefore needs both contexts above it.
 */
import { Pressable, Text, View } from 'react-native';
import type { ChatUser } from '../../../clients/chat';
import { asToggle } from '../../../platform';
import { useIsChannelMember } from '../../channel-list/actions/channelFacts';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { UserAvatar } from '../../ui/avatar/UserAvatar';
import { SelectionCircle } from '../../ui/inputs/SelectionCircle';
import { bodyText, finePrint } from '../../ui/textStyles';
import { directed, pressedRow, row } from '../look';
import { useChannelAddMembersContext } from '../state/ChannelAddMembersContext';
import { useChannelDetailsContext } from '../state/ChannelDetailsContext';
import { useIsSelected } from '../state/SelectionStore';

export interface AddMemberSearchResultItemProps {
  /**
   * Receives the whole user; the row doesn't change the selection itself.
   */
  onPress: (user: ChatUser) => void;
  user: ChatUser;
}

/** Somebody who can be picked, or who is in the channel already. */
export function AddMemberSearchResultItem({ onPress, user }: AddMemberSearchResultItemProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  // Looks up this user's id in the shared store, so the row shows its selection without the parent
  // passing it down.
  const isSelected = useIsSelected(useChannelAddMembersContext().selectionStore, user.id);
  // Both lookups are hooks and must stay above the early return, because membership can change
  // between renders and the order of hooks may not.
  const isMember = useIsChannelMember(useChannelDetailsContext().channel, user.id);
  // An empty name counts as missing, so the id is shown and the label is never left without a name
  // unless the id is empty too.
  const name = user.name || user.id;
  const testID = `channel-add-members-row-${user.id}`;
  const avatar = <UserAvatar showOnlineIndicator={user.online} size="md" user={user} />;

  // A member's row is a View without a press handler, so it can't be selected. It is read out as
  // one element, and its label takes the place of the two texts inside.
  if (isMember) {
    return (
      <View
        accessible
        aria-disabled
        aria-label={t(
          'channelDetails.addMembers.alreadyMember.accessibilityLabel',
          '{{name}} is already a member',
          { name },
        )}
        role="group"
        style={styles.row}
        testID={testID}
      >
        {avatar}
        <View style={styles.memberInfo}>
          <Text numberOfLines={1} style={styles.memberName}>
            {name}
          </Text>
          <Text style={styles.memberLabel} testID={`${testID}-member-label`}>
            {t('channelDetails.addMembers.alreadyMember.text', 'Already a member')}
          </Text>
        </View>
      </View>
    );
  }
  // The toggle's props are spread first, so the label, role and press handler given below win over
  // any of the same name.
  return (
    <Pressable
      {...asToggle(isSelected)}
      aria-label={t('channelDetails.addMembers.selectUser.accessibilityLabel', 'Select {{name}}', { name })}
      onPress={() => onPress(user)}
      role="button"
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
      testID={testID}
    >
      {avatar}
      <Text numberOfLines={1} style={styles.name}>
        {name}
      </Text>
      <SelectionCircle selected={isSelected} />
    </Pressable>
  );
}

/**
 * The userName part of the theme is applied to both forms of the name, after their colours. A
 * colour set there would therefore replace the dimmer one that marks existing members as well.
 */
const useStyles = createStyles((theme) => {
  const { textPrimary, textSecondary } = theme.semantics;
  const { alreadyMemberInfo, memberLabel, userName, userRow } =
    theme.channelDetails.addMembers.searchResultItem;
  return {
    row: {
      ...row,
      gap: primitives.spacingSm,
      marginHorizontal: primitives.spacingXxs,
      minHeight: 52,
      paddingHorizontal: primitives.spacingSm,
      paddingVertical: primitives.spacingXs,
      ...userRow,
    },
    pressed: pressedRow(theme),
    name: { ...bodyText, ...directed(), color: textPrimary, flex: 1, ...userName },
    memberInfo: { flex: 1, ...alreadyMemberInfo },
    memberName: { ...bodyText, ...directed(), color: textSecondary, ...userName },
    memberLabel: { ...finePrint, ...directed(), color: textSecondary, ...memberLabel },
  };
});
