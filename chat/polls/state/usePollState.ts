import { useCallback, useMemo } from 'react';
import type { I18nRecord, PollState } from '../../../clients/chat';
import { NOTICE_DURATION_MS } from '../../root/constants';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { getTranslatedText } from '../../root/i18n/translatedMessage';
import { failureOptions } from '../../root/notifications/getNotificationErrorOptions';
import { useNotificationApi } from '../../root/notifications/useNotificationApi';
import { useStableCallback } from '../../root/useStableCallback';
import { useStateStore } from '../../root/useStateStore';
import { usePollContext } from './PollContext';

const selectFields = (state: PollState) => ({
  allowAnswers: state.allow_answers,
  allowUserSuggestedOptions: state.allow_user_suggested_options,
  answersCount: state.answers_count,
  createdBy: state.created_by ?? null,
  enforceUniqueVote: state.enforce_unique_vote,
  isClosed: state.is_closed,
  latestVotesByOption: state.latest_votes_by_option,
  maxVotedOptionIds: state.maxVotedOptionIds,
  maxVotesAllowed: state.max_votes_allowed ?? 0,
  name: state.name,
  nameI18n: state.name_i18n,
  options: state.options,
  ownAnswer: state.ownAnswer,
  ownVotesByOptionId: state.ownVotesByOptionId,
  voteCount: state.vote_count,
  voteCountsByOption: state.vote_counts_by_option,
  votingVisibility: state.voting_visibility,
});

const selectCreatorId = ({ created_by }: PollState) => ({ creatorId: created_by?.id });

const selectOwnVotes = ({ ownVotesByOptionId }: PollState) => ({ ownVotesByOptionId });

/** For an operation that has told the user of its failure, started by a view that has nothing to add. */
export const ignoreFailure = (outcome: unknown) => void Promise.resolve(outcome).catch(() => {});

export function usePollStateStore<Picked>(selector: (state: PollState) => Picked): Picked {
  return useStateStore(usePollContext().poll.state, selector);
}

/** Ends the poll and tells of the outcome. A failure is passed on as well. */
export function useEndVote() {
  const { poll } = usePollContext();
  const { t } = useTranslationContext();
  const { addNotification } = useNotificationApi();
  return useStableCallback(async () => {
    const origin = { emitter: 'PollActions' };
    try {
      const result = await poll.close();
      addNotification({
        message: t('notifications.pollEnded.text', 'Poll ended'),
        options: { duration: NOTICE_DURATION_MS, severity: 'success', type: 'api:poll:end:success' },
        origin,
      });
      return result;
    } catch (error) {
      addNotification({
        message: t('poll.endVote.error'),
        options: failureOptions('api:poll:end:failed', error),
        origin,
      });
      throw error;
    }
  });
}

/** The poll of the nearest poll context, and what a member can do to it. */
export function usePollState() {
  const { message, poll } = usePollContext();
  const fields = usePollStateStore(selectFields);
  const endVote = useEndVote();
  const addOption = useCallback(async (text: string) => void (await poll.createOption({ text })), [poll]);
  const addComment = useCallback((text: string) => poll.addAnswer(text, message.id), [message.id, poll]);
  return useMemo(
    () => ({ ...fields, addComment, addOption, endVote }),
    [addComment, addOption, endVote, fields],
  );
}

export function useIsPollCreatedByCurrentUser(): boolean {
  const { creatorId } = usePollStateStore(selectCreatorId);
  return creatorId === useChatContext().client.userId;
}

/** Gives a text of a poll in the user's language, where the service has translated it. */
export function usePollTextTranslation() {
  const { userLanguage } = useTranslationContext();
  return useCallback(
    (text: string, translations?: I18nRecord) => getTranslatedText(translations, userLanguage) ?? text,
    [userLanguage],
  );
}

/** Casts the user's vote for an option, or takes it back. The poll object applies the poll's rules. */
export function usePollVoteToggle() {
  const { message, poll } = usePollContext();
  const { ownVotesByOptionId } = usePollStateStore(selectOwnVotes);
  const { runWithNotificationTarget } = useNotificationApi();
  return useStableCallback((optionId: string) =>
    runWithNotificationTarget(async () => {
      const own = ownVotesByOptionId[optionId];
      await (own ? poll.removeVote(own.id, message.id) : poll.castVote(optionId, message.id));
    }),
  );
}
