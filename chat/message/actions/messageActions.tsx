/*
 * Turns the action table into the entries of a message's menu, and chooses among them by default.
 * The hook combines each row of the table with the theme, the icons, the language and the author's
 * state, and memoizes the resulting record. The entries do not hold the message: a press goes
 * through one steady callback, which gathers the message, handlers and observers and runs the row.
 */
import { useMemo } from 'react';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useMessageContext } from '../../root/contexts/MessageContext';
import { useMessagesContext } from '../../root/contexts/MessagesContext';
import type {
  MessageActionItem,
  MessageActionsChooser,
  MessageActionType,
} from '../../root/contexts/messageActionTypes';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useUserMuteActive } from '../../root/state-hooks/mutedUsers';
import { useAlike } from '../../root/steadyInputs';
import { useStableCallback } from '../../root/useStableCallback';
import { useTheme } from '../../theme/ThemeContext';
import { ACTION_TABLE, type AuthorState } from './actionTable';
import { isUserBlocked } from './handlers';

const ICON_SIZE = 20;
/**
 * The order of the table's keys becomes the order of the menu.
 */
const ACTION_TYPES = Object.keys(ACTION_TABLE) as MessageActionType[];

/** The default chooser: the entries that fit the message and what the user may do, in the menu's order. */
export const messageActions: MessageActionsChooser = (params) =>
  ACTION_TYPES.filter((type) => {
    // A failed message keeps only the rows marked for it, and those must still be offered on their
    // own terms.
    const { isOffered, suitsFailed } = ACTION_TABLE[type];
    return isOffered(params) && (suitsFailed || !params.error);
  }).map((type) => params[type]);

/**
 * The result is a dependency of the record's memo, so it has to remain the same object while the
 * three flags are unchanged. A new object on each render would renew every entry.
 */
function useAuthorState(): AuthorState {
  const { client } = useChatContext();
  const { user } = useMessageContext().message;
  return useAlike({
    isBanned: Boolean(user?.banned),
    isBlocked: isUserBlocked(client, user),
    isMuted: useUserMuteActive(user),
  });
}

function useRunAction() {
  const { client } = useChatContext();
  const { message, messageActionHandlers: handlers, onOpenThread } = useMessageContext();
  const observers = useMessagesContext();
  const { t } = useTranslationContext();
  // The callback is a dependency of the memo as well. Listing the message there instead would make
  // a new record for each change of the message.
  return useStableCallback((type: MessageActionType) =>
    ACTION_TABLE[type].run({ client, handlers, message, observers, onOpenThread, t }),
  );
}

/** Every entry that the menu of the nearest message could offer, under its type's name. A new message alone makes no new record. */
export function useMessageActions() {
  const { icons } = useComponentsContext();
  const { handleReaction } = useMessageContext();
  const { accentError, textSecondary } = useTheme().theme.semantics;
  const { t } = useTranslationContext();
  const author = useAuthorState();
  const run = useRunAction();

  return useMemo(() => {
    const toEntry = (actionType: MessageActionType): MessageActionItem => {
      const { icon, isDestructive, title } = ACTION_TABLE[actionType];
      // A row gives either a fixed icon name or a function that picks one by the author's state.
      const name = typeof icon === 'string' ? icon : icon(author);
      const Icon = icons[name];
      const colour = isDestructive ? accentError : textSecondary;
      // As a fill, for an app whose glyph is a solid shape.
      const paint = name === 'Mute' ? { fill: colour } : { stroke: colour };
      // A standard entry gets no titleStyle key at all, because spreading false adds nothing.
      return {
        action: () => run(actionType),
        actionType,
        icon: <Icon {...paint} height={ICON_SIZE} width={ICON_SIZE} />,
        title: title(t, author),
        type: isDestructive ? 'destructive' : 'standard',
        ...(isDestructive && { titleStyle: { color: accentError } }),
      };
    };
    const entries = Object.fromEntries(ACTION_TYPES.map((type) => [type, toEntry(type)]));
    // The cast restores the key names that Object.fromEntries loses; it holds because ACTION_TYPES
    // covers the whole table. handleReaction travels along without being an entry.
    return { ...(entries as Record<MessageActionType, MessageActionItem>), handleReaction };
  }, [accentError, author, handleReaction, icons, run, t, textSecondary]);
}
