import { useEffect, useRef, useState } from 'react';
import type { DravelChat, Message, Reaction } from '../../../clients/chat';
import { NOTICE_DURATION_MS } from '../../root/constants';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { getNotificationErrorOptions } from '../../root/notifications/getNotificationErrorOptions';
import { useNotificationApi } from '../../root/notifications/useNotificationApi';
import { useAlike } from '../../root/steadyInputs';
import { useStableCallback } from '../../root/useStableCallback';
import {
  appendReactions,
  reconcileUpdatedReactionInList,
  removeReactionFromList,
  upsertReactionInList,
} from './reactionListRules';

type Sort = readonly { direction: -1 | 1; field: 'created_at' }[];

const NEWEST_FIRST: Sort = [{ direction: -1, field: 'created_at' }];
const RULES = [
  ['reaction.new', upsertReactionInList],
  ['reaction.updated', reconcileUpdatedReactionInList],
  ['reaction.deleted', removeReactionFromList],
] as const;

export interface FetchReactionsOptions {
  limit?: number;
  message?: Message;
  /** Fetches only this type. */
  reactionType?: string;
  /** The order of the pages; the newest first by default. */
  sort?: Sort;
}

interface Query extends Omit<FetchReactionsOptions, 'message'> {
  id: string;
}

interface Listener {
  onChange: (reactions: Reaction[]) => void;
  onFailure: (error: unknown) => void;
}

/** Fetches the first page and follows the events. After `stop` the listener hears nothing more. */
function followReactions(client: DravelChat, { id, limit, reactionType, sort }: Query, listener: Listener) {
  const filter = reactionType === undefined ? undefined : { type: reactionType };
  let reactions: Reaction[] = [];
  let cursor: string | undefined;
  let hasFirstPage = false;
  let isStopped = false;
  /** The changes heard while a page is on its way, which that page may not know yet. */
  let missed: ((list: Reaction[]) => Reaction[])[] | undefined;

  async function fetchPage() {
    missed = [];
    try {
      const page = await client.queryReactionsAndHydrate({ id }, { filter, limit, next: cursor, sort });
      // The first page takes the place of what the offline store had.
      const earlier = hasFirstPage ? reactions : [];
      cursor = page.next;
      hasFirstPage = true;
      reactions = missed.reduce((list, change) => change(list), appendReactions(earlier, page.reactions));
      if (!isStopped) listener.onChange(reactions);
    } catch (error) {
      if (!isStopped) listener.onFailure(error);
    }
    missed = undefined;
  }

  const subscriptions = RULES.map(([type, rule]) =>
    client.on(type, ({ reaction }) => {
      if (reaction.message_id !== id) return;
      const change = (prevReactions: Reaction[]) => rule({ prevReactions, reaction, reactionType });
      missed?.push(change);
      // Without the first page, the one who just reacted would seem to be the only one.
      if (!hasFirstPage) return;
      reactions = change(reactions);
      listener.onChange(reactions);
    }),
  );
  const stored = client.on('offline_reactions.queried', ({ offlineReactions }) => {
    const isAskedFor = ({ message_id, type }: Reaction) =>
      message_id === id && type === (reactionType ?? type);
    if (!offlineReactions?.every(isAskedFor)) return;
    reactions = offlineReactions;
    cursor = undefined;
    listener.onChange(reactions);
  });
  void fetchPage();

  return {
    loadNextPage: async () => (cursor && !missed ? fetchPage() : undefined),
    stop() {
      isStopped = true;
      for (const subscription of [...subscriptions, stored]) subscription.unsubscribe();
    },
  };
}

function useReportFailure(message?: Message) {
  const { t } = useTranslationContext();
  const { addNotification } = useNotificationApi();
  return useStableCallback((error: unknown) =>
    addNotification({
      message: t('messageMenu.userReactions.fetchFailed.error', 'Error fetching reactions'),
      options: {
        ...getNotificationErrorOptions(error),
        duration: NOTICE_DURATION_MS,
        severity: 'error',
        type: 'api:message:reactions:fetch:failed',
      },
      origin: { context: { message }, emitter: 'Reactions' },
    }),
  );
}

const NONE: Reaction[] = [];

/** The reactions to a message, newest first, page by page and kept live. */
export function useFetchReactions({ limit = 25, message, reactionType, ...options }: FetchReactionsOptions) {
  const sort = useAlike(options.sort ?? NEWEST_FIRST);
  const { client } = useChatContext();
  const onFailure = useReportFailure(message);
  const [reactions, setReactions] = useState<Reaction[]>();
  const query = useRef<ReturnType<typeof followReactions>>(undefined);
  const id = message?.id;

  useEffect(() => {
    setReactions((shown) => shown && NONE);
    if (!id) return;
    const follow = () => {
      query.current?.stop();
      query.current = followReactions(
        client,
        { id, limit, reactionType, sort },
        { onChange: setReactions, onFailure },
      );
    };
    follow();
    // What happened while the connection was down comes as whole messages, without the events of reactions.
    const recovery = client.on('connection.recovered', follow);
    return () => {
      recovery.unsubscribe();
      query.current?.stop();
    };
  }, [client, id, limit, onFailure, reactionType, sort]);

  const loadNextPage = useStableCallback(async () => query.current?.loadNextPage());
  return { loading: !reactions, loadNextPage, reactions: reactions ?? NONE };
}
