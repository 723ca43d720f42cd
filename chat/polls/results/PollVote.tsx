/*
 * Draws one row of a voter list, with avatar and name on one side and the date on the other.
 * Whether the voter is shown is decided here from the poll's state, so the lists that use this row
 * need not check it.
 */
import { Text, View } from 'react-native';
import type { PollVoteRecord } from '../../../clients/chat';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { UserAvatar } from '../../ui/avatar/UserAvatar';
import { bodyText } from '../../ui/textStyles';
import { row, spreadRow } from '../look';
import { useVoteDate } from '../state/pollTexts';
import { usePollState } from '../state/usePollState';

/** Who voted, and when. An anonymous poll hides even the user's own name. */
export function PollVote({ vote: { created_at, user } }: { vote: PollVoteRecord }) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  // Governs avatar and name together. In an open poll a user with an empty name is shown by id,
  // and a vote without a user gets no avatar and an empty name.
  const isHidden = usePollState().votingVisibility === 'anonymous';
  const date = useVoteDate(created_at);
  return (
    <View style={styles.container} testID="poll-vote">
      <View style={styles.voter}>
        {!isHidden && user && <UserAvatar showBorder size="md" user={user} />}
        <Text numberOfLines={1} style={styles.name}>
          {isHidden ? t('common.anonymousUser.label', 'Anonymous') : user?.name || user?.id}
        </Text>
      </View>
      <Text style={styles.date}>{date}</Text>
    </View>
  );
}

/**
 * The voter's side may shrink and the date may not, so a long name is cut to one line while the
 * date stays whole.
 */
const useStyles = createStyles(({ poll: { results }, semantics }) => ({
  container: {
    ...spreadRow,
    paddingHorizontal: primitives.spacingMd,
    paddingVertical: primitives.spacingXs,
    ...results.vote.container,
  },
  voter: { ...row, flexShrink: 1, gap: primitives.spacingXs },
  name: { ...bodyText, color: semantics.textPrimary, flexShrink: 1, ...results.vote.userName },
  date: { ...bodyText, color: semantics.textTertiary, flexShrink: 0, ...results.vote.dateText },
}));
