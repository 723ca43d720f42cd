/*
 * Builds the menu entries for the message held in the surrounding context, each joining a title,
 * an icon and the work that runs when it is chosen. The author's muted, banned and blocked states
 * pick the wording, the theme picks the colours, and the work comes from `useActionWork` under the
 * same name as the entry. All of it meets in one memo, so the record is rebuilt only when one of
 * these inputs changes.
 */
import { useMemo } from 'react';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useMessageContext } from '../../root/contexts/MessageContext';
import type { MessageActionItem, MessageActionType } from '../../root/contexts/messageActionTypes';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useUserMuteActive } from '../../root/state-hooks/mutedUsers';
import { useAlike, useLastingHandlers } from '../../root/steadyInputs';
import { useTheme } from '../../theme/ThemeContext';
import type { IconComponent } from '../../ui/icons/IconProps';
import { isUserBlocked } from './handlers';
import { useActionWork } from './useActionWork';

const ICON_SIZE = 20;

/** Every entry that the menu of the nearest message could offer, under its type's name. A new message alone makes no new record. */
export function useMessageActions() {
  const { client } = useChatContext();
  const { icons } = useComponentsContext();
  const { handleReaction, message } = useMessageContext();
  const { accentError, textSecondary } = useTheme().theme.semantics;
  const { t } = useTranslationContext();
  const isMuted = useUserMuteActive(message.user);
  // Folding a missing user or flag to false keeps this dependency steady: going from undefined to
  // false changes no label, so it rebuilds nothing.
  const isBanned = Boolean(message.user?.banned);
  // Worked out on each render and handed to the memo as a plain boolean, so the entries depend on
  // the answer and not on the client.
  const isBlocked = isUserBlocked(client, message.user);
  // This object is a dependency of the memo below, so a new identity here means a new record and
  // new icon elements.
  const work = useAlike(useLastingHandlers(useActionWork()));

  return useMemo(() => {
    // The one type argument serves both as the lookup into `work` and as the entry's own
    // `actionType`, so the two cannot drift apart.
    const standard = (
      actionType: MessageActionType,
      Icon: IconComponent,
      title: string,
    ): MessageActionItem => ({
      action: work[actionType],
      actionType,
      icon: <Icon height={ICON_SIZE} stroke={textSecondary} width={ICON_SIZE} />,
      title,
      type: 'standard',
    });
    // Differs from `standard` in its type and in using the error colour for icon and title.
    // `typeof standard` holds both builders to one signature.
    const destructive: typeof standard = (actionType, Icon, title) => ({
      action: work[actionType],
      actionType,
      icon: <Icon height={ICON_SIZE} stroke={accentError} width={ICON_SIZE} />,
      title,
      titleStyle: { color: accentError },
      type: 'destructive',
    });

    // The `Record` type makes a type without an entry a compile error. Ban, block and mute each
    // keep one key for both directions: a banned author gives "Unban User" still under `banUser`,
    // with the same work. Pin and unpin are two entries with separate work.
    const entries: Record<MessageActionType, MessageActionItem> = {
      banUser: destructive(
        'banUser',
        icons.UserDelete,
        isBanned ? t('message.unbanUser.label', 'Unban User') : t('message.banUser.label', 'Ban User'),
      ),
      blockUser: destructive(
        'blockUser',
        icons.BlockUser,
        isBlocked
          ? t('message.unblockUser.label', 'Unblock User')
          : t('message.blockUser.label', 'Block User'),
      ),
      copyMessage: standard('copyMessage', icons.Copy, t('message.copyMessage.label', 'Copy Message')),
      deleteForMeMessage: destructive(
        'deleteForMeMessage',
        icons.Delete,
        t('message.deleteForMe.label', 'Delete for me'),
      ),
      deleteMessage: destructive(
        'deleteMessage',
        icons.Delete,
        t('message.deleteMessage.label', 'Delete Message'),
      ),
      editMessage: standard('editMessage', icons.Edit, t('message.editMessage.label', 'Edit Message')),
      flagMessage: standard('flagMessage', icons.MessageFlag, t('message.flagMessage.label', 'Flag Message')),
      markUnread: standard(
        'markUnread',
        icons.UnreadIndicator,
        t('message.markUnread.label', 'Mark as Unread'),
      ),
      muteUser: isMuted
        ? standard('muteUser', icons.Sound, t('message.unmuteUser.label', 'Unmute User'))
        : standard('muteUser', icons.Mute, t('message.muteUser.label', 'Mute User')),
      pinMessage: standard('pinMessage', icons.Pin, t('message.pinMessage.label', 'Pin to Conversation')),
      quotedReply: standard('quotedReply', icons.CurveLineLeftUp, t('message.reply.label', 'Reply')),
      retry: standard('retry', icons.Resend, t('message.resend.label', 'Resend')),
      threadReply: standard('threadReply', icons.ThreadReply, t('message.threadReply.label', 'Thread Reply')),
      unpinMessage: standard(
        'unpinMessage',
        icons.Unpin,
        t('message.unpinMessage.label', 'Unpin from Conversation'),
      ),
    };
    // The reaction handler sits beside the entries and is not a `MessageActionItem`, so code that
    // walks the record's values has to tell it apart.
    return { ...entries, handleReaction };
  }, [accentError, handleReaction, icons, isBanned, isBlocked, isMuted, t, textSecondary, work]);
}
