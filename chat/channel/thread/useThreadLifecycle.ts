import { useEffect, useMemo, useRef, useSyncExternalStore } from 'react';
import type { ChatThread, MessagePaginatorState, ThreadState } from '../../../clients/chat';
import { appState } from '../../../platform';
import { useStateStore } from '../../root/useStateStore';
import { ReadTracker } from '../reading/ReadTracker';

const selectLoadState = ({ isLoading, isStateStale }: ThreadState) => ({ isLoading, isStateStale });
const selectLacksFirstPage = ({ isLoading, items, lastQueryError }: MessagePaginatorState) =>
  !items && !isLoading && !lastQueryError;

const warn = (text: string) => (error: unknown) => console.warn(text, error);

export const retryReplies = (thread: ChatThread) =>
  thread.messagePaginator.toTail().catch(warn('Reloading the thread replies failed:'));

/** Strict mode ends an effect and starts it again at once, which must not close the screen that it opens. */
function useDismount(onDismount?: () => void) {
  const screen = useRef({ isShown: false, onDismount }).current;
  useEffect(() => {
    screen.isShown = true;
    return () => {
      screen.isShown = false;
      queueMicrotask(() => screen.isShown || screen.onDismount?.());
    };
  }, [screen]);
}

/** Keeps a thread loaded and active while its screen is shown. */
export function useThreadLifecycle(thread: ChatThread, onDismount?: () => void) {
  const { isLoading, isStateStale } = useStateStore(thread.state, selectLoadState);
  const lacksFirstPage = useStateStore(thread.messagePaginator.state, selectLacksFirstPage);
  const readTracker = useMemo(() => new ReadTracker(thread.channel, thread), [thread]);
  const isInFront = useSyncExternalStore(appState.onChange, appState.isActive);

  // Coming back asks again, since a failed reload is made up for only while the app is in front.
  useEffect(() => {
    if (isStateStale && isInFront) thread.reload().catch(warn('Thread reload failed'));
  }, [isInFront, isStateStale, thread]);

  useEffect(() => {
    const { channel } = thread;
    if (!channel.initialized && !channel.isProvisional)
      channel.watch().catch(warn('Thread channel watch failed'));
  }, [thread]);

  useEffect(() => thread.activate(), [thread]);
  useEffect(() => readTracker.follow(), [readTracker]);

  // After a lost connection it is stale, and loaded once more.
  useEffect(() => {
    if (isStateStale) return;
    if (readTracker.isOpen) readTracker.report({ type: 'reconnected' });
    else readTracker.report({ due: 'at once', type: 'opened' });
  }, [isStateStale, readTracker]);

  useEffect(() => {
    // The reload above may have begun since the drawing, and brings the first page along.
    if (!lacksFirstPage || isLoading || thread.state.getLatestValue().isLoading) return;
    // A failure stands in the paginator's `lastQueryError`.
    thread.messagePaginator.toTail().catch(() => {});
  }, [isLoading, lacksFirstPage, thread]);

  useDismount(onDismount);
  return readTracker;
}
