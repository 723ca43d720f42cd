/*
 * Finds the title of a chat, trying in turn the channel's name, the departed user and the other
 * members. It is worked out again when one of these, the language function or the current user
 * changes.
 */
import { useMemo } from 'react';
import type { ChatChannel, Member } from '../../clients/chat';
import { useChatContext } from '../root/contexts/ChatContext';
import { useTranslationContext } from '../root/i18n/TranslationContext';
import type { Translator } from '../root/i18n/translator';
import { useChannelMembersState, useChannelName, useDepartedUser } from '../ui/channel-state/channelState';

const NAMES_SHOWN = 2;

const pickName = ({ user }: Member) => ({ id: user?.id, name: user?.name });

export const getFirstName = (name = '') => name.split(' ')[0] ?? '';

function nameAfter(members: Member[], t: Translator) {
  // An empty name falls through to the id, and a missing user to a translated text.
  const names = members.map(
    ({ user }) => user?.name || user?.id || t('common.unknownUser.label', 'Unknown User'),
  );
  // One other member is shown with the full name, and nobody gives an empty title.
  if (names.length <= 1) return names[0] ?? '';
  const firstNames = names.map(getFirstName).sort((a, b) => a.localeCompare(b));
  const shown = firstNames.slice(0, NAMES_SHOWN).join(', ');
  // At least 0, as two or more names get here. Ben Berg, Max and Rose give "Ben, Max and 1
  // others".
  const count = names.length - NAMES_SHOWN;
  if (count === 0) return shown;
  return `${shown} ${t('channelPreview.displayName.others.label', 'and {{ count }} others', { count })}`;
}

/** The channel's own name, else the names of the other members; empty when there is neither. */
export function useChannelPreviewDisplayName(channel?: ChatChannel): string {
  const { userId } = useChatContext().client;
  const { t } = useTranslationContext();
  const name = useChannelName(channel);
  const members = useChannelMembersState(channel, pickName);
  const departed = useDepartedUser(channel);
  return useMemo(() => {
    if (name) return name;
    if (departed) return departed.name || departed.id;
    const others = Object.values(members ?? {}).filter(({ user }) => user?.id !== userId);
    return nameAfter(others, t);
  }, [departed, members, name, t, userId]);
}
