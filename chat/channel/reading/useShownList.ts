import { createContext, useContext, useEffect, useLayoutEffect, useMemo } from 'react';
import type { ChatChannel, ChatThread } from '../../../clients/chat';
import { useStableCallback } from '../../root/useStableCallback';
import type { MarkRead } from '../useMarkRead';
import { ReadTracker, ShownList } from './ReadTracker';

/** That of the chat or thread which the screen shows. */
export const ReadTrackerContext = createContext<ReadTracker | undefined>(undefined);

interface Settings {
  channel: ChatChannel;
  markRead: MarkRead;
  thread?: ChatThread;
}

/** For a list of messages. One that shows another chat than its screen has a tracker of its own. */
export function useShownList({ channel, markRead, thread }: Settings): ShownList {
  const ofScreen = useContext(ReadTrackerContext);
  const own = useMemo(() => new ReadTracker(channel, thread), [channel, thread]);
  const tracker = ofScreen?.tracks(thread ?? channel) ? ofScreen : own;
  const markSeen = useStableCallback(markRead);

  useEffect(() => {
    if (tracker !== own) return;
    own.report({ type: 'opened' });
    return own.follow();
  }, [own, tracker]);

  const list = useMemo(
    () => new ShownList(tracker, thread ? undefined : markSeen),
    [markSeen, thread, tracker],
  );
  // Before the chat opens, which goes by whether there is a list.
  useLayoutEffect(() => tracker.add(list), [list, tracker]);
  // The phone's list has a last word as it goes.
  useEffect(() => () => tracker.remove(list), [list, tracker]);
  return list;
}
