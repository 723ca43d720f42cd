import { ChannelWatchStatus, type ChatChannel, type MessagePaginator } from '../../../clients/chat';

const PAGE_SIZE = 25;

export function applyPageSize(channel: ChatChannel) {
  const { config } = channel.getClient();
  const configured =
    config.getConfig('channel')?.messagePaginator?.pageSize ?? config.getConfig('messagePaginator')?.pageSize;
  if (configured === undefined) channel.messagePaginator.pageSize = PAGE_SIZE;
}

const isWatched = ({ initialized, messagePaginator, watchStatus }: ChatChannel) =>
  initialized && messagePaginator.isActiveIntervalAtHead && watchStatus !== ChannelWatchStatus.NotWatching;

/** A chat that is known to be empty has its page: asking again would put a spinner over its empty state. */
export const hasFirstPage = ({ hasMoreTail, items }: MessagePaginator) =>
  items !== undefined && (items.length > 0 || !hasMoreTail);

export const isLoaded = (channel: ChatChannel) =>
  isWatched(channel) && hasFirstPage(channel.messagePaginator);

/** Never rejects: a failed page stands in the paginator's `lastQueryError`, where the screen finds it. */
export async function loadChannel(channel: ChatChannel) {
  if (!isWatched(channel)) {
    try {
      await channel.watch();
    } catch (error) {
      console.warn('Channel watch request failed with error:', error);
      channel.offlineMode = true;
    }
  }
  if (!hasFirstPage(channel.messagePaginator)) await channel.messagePaginator.reload().catch(() => {});
}

/** Settles when a retry has brought the first page, or never once `signal` has ended the wait. */
export function untilFirstPage(paginator: MessagePaginator, signal: AbortSignal) {
  return new Promise<void>((resolve) => {
    const stop = paginator.state.subscribe(() => {
      if (!hasFirstPage(paginator)) return;
      stop();
      resolve();
    });
    signal.addEventListener('abort', stop);
  });
}

export function retryFirstPage(channel?: ChatChannel) {
  channel?.messagePaginator.jumpToTheLatestMessage().catch((error: unknown) => {
    console.warn('Reloading the message list failed with error:', error);
  });
}
