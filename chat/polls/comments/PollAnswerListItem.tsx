/*
 * Draws one comment on a poll with its author and date, and under the user's own comment a button
 * to change it. Whether the comment is the user's own is decided by comparing ids, and that result
 * drives the name, the anonymity and the button. The button opens CommentDialog, which reads the
 * current comment from the poll state and not from the row.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import type { PollVoteRecord } from '../../../clients/chat';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { UserAvatar } from '../../ui/avatar/UserAvatar';
import { Button } from '../../ui/button/Button';
import { bodyText, smallText } from '../../ui/textStyles';
import { card, cardFoot, row, spreadRow, startAligned } from '../look';
import { type PollPressProps, usePollPress } from '../state/PollContext';
import { useVoteDate } from '../state/pollTexts';
import { usePollState, usePollTextTranslation } from '../state/usePollState';
import { CommentDialog } from './CommentDialog';

/** Stands under the user's own comment, and opens the dialog that changes it. */
export function AnswerListAddCommentButton({ onPress }: PollPressProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { ownAnswer } = usePollState();
  // Kept in the row and not in the poll's shared UI state, so the dialog goes away if the row is
  // unmounted.
  const [isOpen, setIsOpen] = useState(false);
  const press = usePollPress(onPress, () => setIsOpen(true));
  // Follows the poll state, so the wording falls back to adding once the user has no comment
  // there.
  const label = ownAnswer
    ? t('poll.updateComment.label', 'Update your comment')
    : t('poll.addComment.label', 'Add a comment');
  return (
    <View style={styles.foot}>
      <Button
        label={label}
        onPress={press}
        size="lg"
        testID="poll-update-comment-button"
        type="ghost"
        variant="secondary"
      />
      {isOpen && <CommentDialog close={() => setIsOpen(false)} />}
    </View>
  );
}

export function PollAnswerListItem({ answer }: { answer: PollVoteRecord }) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { client } = useChatContext();
  const { votingVisibility } = usePollState();
  const translate = usePollTextTranslation();
  // Taken from the last update, so a changed comment shows when it was changed.
  const date = useVoteDate(answer.updated_at);
  const { user } = answer;
  // The check for undefined matters: with neither a user on the comment nor an id on the client,
  // the bare comparison would call it the user's own.
  const isOwn = user !== undefined && user.id === client.userId;
  // In an anonymous poll the user's own comment is still labelled "You", with the picture, on the
  // user's own screen; the others become "Anonymous" and lose theirs.
  const isHidden = votingVisibility === 'anonymous' && !isOwn;
  // May be undefined when the comment carries no user. It does not respect anonymity, so use it
  // together with `isHidden`.
  const name = isOwn ? t('common.you.label', 'You') : user?.name;

  return (
    <View style={styles.wrapper} testID="poll-answer">
      <View style={styles.container}>
        <Text style={styles.text}>{translate(answer.answer_text ?? '', answer.answer_text_i18n)}</Text>
        <View style={styles.info}>
          <View style={styles.author}>
            {!isHidden && user?.image ? <UserAvatar showBorder size="sm" user={user} /> : null}
            <Text numberOfLines={1} style={styles.name}>
              {isHidden ? t('common.anonymousUser.label', 'Anonymous') : name}
            </Text>
            <Text style={styles.date}>{date}</Text>
          </View>
        </View>
      </View>
      {isOwn && <AnswerListAddCommentButton />}
    </View>
  );
}

/**
 * In the author's line the name may shrink and the date may not: a long name is cut to one line
 * while the date stays whole.
 */
const useStyles = createStyles(({ poll: { answersList }, semantics }) => ({
  wrapper: { ...card(semantics), ...answersList.item.wrapper },
  container: { gap: primitives.spacingXs, padding: primitives.spacingMd, ...answersList.item.container },
  text: { ...bodyText, ...startAligned(), color: semantics.textPrimary, ...answersList.item.answerText },
  info: { ...spreadRow, ...answersList.item.infoContainer },
  author: { ...row, flexShrink: 1, gap: primitives.spacingXs, ...answersList.item.userInfoContainer },
  name: {
    ...smallText,
    color: semantics.chatTextUsername,
    flexShrink: 1,
    fontWeight: primitives.typographyFontWeightSemiBold,
  },
  date: { ...smallText, color: semantics.textTertiary, flexShrink: 0 },
  foot: cardFoot(semantics),
}));
