/*
 * Keeps a live, paged list of one message's reactions in React state. An effect builds a
 * ReactionList from the current inputs, subscribes to it and then asks for its first page; the
 * `current` ref names the list that loadNextPage extends and whose failures are reported. A change
 * of client, message id, limit, type or sort tears that list down and starts another, and so does
 * a recovered connection.
 */
import { useEffect, useRef, useState } from 'react';
import type { Message, Reaction } from '../../../clients/chat';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { failureOptions } from '../../root/notifications/getNotificationErrorOptions';
import { useNotificationApi } from '../../root/notifications/useNotificationApi';
import { useAlike } from '../../root/steadyInputs';
import { useStableCallback } from '../../root/useStableCallback';
import { ReactionList, type ReactionSort } from './ReactionList';

const NEWEST_FIRST: ReactionSort = [{ direction: -1, field: 'created_at' }];

export interface FetchReactionsOptions {
  limit?: number;
  message?: Message;
  /** Fetches only this type. */
  reactionType?: string;
  /** The order of the pages; the newest first by default. */
  sort?: ReactionSort;
}

function useReportFailure(message?: Message) {
  const { t } = useTranslationContext();
  const { addNotification } = useNotificationApi();
  return useStableCallback((error: unknown) =>
    addNotification({
      message: t('messageMenu.userReactions.fetchFailed.error', 'Error fetching reactions'),
      options: failureOptions('api:message:reactions:fetch:failed', error),
      origin: { context: { message }, emitter: 'Reactions' },
    }),
  );
}

const NONE: Reaction[] = [];

/** The reactions to a message, newest first, page by page and kept live. */
export function useFetchReactions({ limit = 25, message, reactionType, ...options }: FetchReactionsOptions) {
  // The effect below depends on the identity of this value, so a new array here means a new list
  // and a new fetch.
  const sort = useAlike(options.sort ?? NEWEST_FIRST);
  const { client } = useChatContext();
  const onFailure = useReportFailure(message);
  const [reactions, setReactions] = useState<Reaction[]>();
  const current = useRef<ReactionList>(undefined);
  const id = message?.id;

  // A failure is reported just for the list still being followed; one that was replaced or stopped
  // meanwhile fails silently.
  const load = useStableCallback((list: ReactionList) =>
    list.toTail().catch((error) => {
      if (list === current.current) onFailure(error);
    }),
  );

  useEffect(() => {
    // Undefined stands for "nothing loaded yet" and is kept, so `loading` stays true; a list
    // already shown is emptied instead.
    setReactions((shown) => shown && NONE);
    if (!id) return;
    const follow = () => {
      const list = new ReactionList(client, { id, limit, reactionType, sort });
      // Items that are still undefined are skipped, so after a reconnect the old reactions stay
      // until the new list has some.
      const undos = [
        list.registerSubscriptions(),
        list.state.subscribe(({ items }) => items && setReactions(items)),
      ];
      current.current = list;
      void load(list);
      return () => {
        current.current = undefined;
        for (const undo of undos) undo();
      };
    };
    let stop = follow();
    // What happened while the connection was down comes as whole messages, without the events of reactions.
    const recovery = client.on('connection.recovered', () => {
      // `stop` is reassigned, so that the effect's cleanup ends the latest list and not the first.
      stop();
      stop = follow();
    });
    return () => {
      recovery.unsubscribe();
      stop();
    };
  }, [client, id, limit, load, reactionType, sort]);

  const loadNextPage = useStableCallback(async () => {
    const list = current.current;
    if (list?.next && !list.isLoading) await load(list);
  });
  return { loading: !reactions, loadNextPage, reactions: reactions ?? NONE };
}
