import { useMemo } from 'react';
import type { PollState } from '../../../clients/chat';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { getTranslatedText } from '../../root/i18n/translatedMessage';
import { useStateStore } from '../../root/useStateStore';

function selectNewestVote({ latest_votes_by_option, options, voting_visibility }: PollState) {
  // The user's own anonymous vote names them, and would show their choice to whoever looks at the list.
  if (voting_visibility === 'anonymous') return {};
  const firsts = Object.values(latest_votes_by_option).flatMap((votes) => votes.slice(0, 1));
  const [newest] = firsts.sort((a, b) => b.created_at - a.created_at);
  return { option: options.find(({ id }) => id === newest?.option_id), voter: newest?.user };
}

/** Who voted last in that poll, and for what; nothing when nobody has, or it is not told. */
export function useChannelPreviewPollLabel({ pollId }: { pollId?: string }): string | undefined {
  const { client } = useChatContext();
  const { t, userLanguage } = useTranslationContext();
  const { option: chosen, voter } =
    useStateStore(client.polls.fromState(pollId)?.state, selectNewestVote) ?? {};
  const { userId } = client;

  return useMemo(() => {
    if (!voter) return undefined;
    const option = getTranslatedText(chosen?.text_i18n, userLanguage) ?? chosen?.text ?? '';
    if (voter.id === userId)
      return t('channelPreview.pollVote.byYou.label', 'You voted: {{ option }}', { option });
    const user = voter.name || voter.id;
    return t('channelPreview.pollVote.withUser.label', '{{ user }} voted: {{ option }}', { option, user });
  }, [chosen, t, userId, userLanguage, voter]);
}
