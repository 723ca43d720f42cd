import { useEffect, useState } from 'react';
import type { Call, DravelVideoClient } from '../../call';
import { videoClientInAMoment } from '../calls/videoClient';
import { errorText } from '../errorText';
import { TEXTS } from '../texts';

const PERIOD_MS = 30 * 24 * 60 * 60 * 1000;
const RETRY_MS = 5000;
const texts = TEXTS.calls;

const WHEN: Intl.DateTimeFormatOptions = {
  weekday: 'short',
  day: 'numeric',
  month: 'short',
  hour: '2-digit',
  minute: '2-digit',
};

function statusOf({ createdBy, session }: Call['state'], myId: string) {
  if (createdBy?.id === myId) return texts.youCalled;
  const wasJoined = session?.participants.some(({ user }) => user.id !== createdBy?.id);
  return wasJoined || Object.keys(session?.accepted_by ?? {}).length > 0 ? texts.calledYou : texts.missed;
}

function rowOf({ cid, state }: Call, myId: string) {
  const others = state.members.flatMap(({ user }) => (user.id === myId ? [] : [user]));
  const when = (state.createdAt ?? new Date()).toLocaleString(undefined, WHEN);
  return {
    cid,
    others,
    title: others.map(({ name }) => name || TEXTS.someone).join(', ') || texts.call,
    details: `${statusOf(state, myId)} · ${when}`,
  };
}

export type RecentCall = ReturnType<typeof rowOf>;

interface RecentCalls {
  /** Absent until the service has answered. */
  rows?: RecentCall[];
  error?: string;
}

async function load(held: DravelVideoClient | undefined, myId: string): Promise<RecentCalls> {
  const video = held ?? (await videoClientInAMoment());
  if (!video) return { rows: [], error: texts.notReadyLine };
  try {
    const { calls } = await video.queryCalls({
      filter_conditions: {
        type: 'default',
        members: { $in: [myId] },
        created_at: { $gte: new Date(Date.now() - PERIOD_MS).toISOString() },
      },
      sort: [{ field: 'created_at', direction: -1 }],
      limit: 25,
    });
    return { rows: calls.map((call) => rowOf(call, myId)) };
  } catch (error) {
    return { rows: [], error: errorText(error) };
  }
}

/** The member's calls of the last 30 days, newest first. A call that ends while they are shown joins them. */
export function useRecentCalls(video: DravelVideoClient | undefined, myId: string): RecentCalls {
  const [recent, setRecent] = useState<RecentCalls>({});
  useEffect(() => {
    let asked = 0;
    let retry: ReturnType<typeof setTimeout> | undefined;
    async function refresh() {
      const turn = ++asked;
      clearTimeout(retry);
      const answer = await load(video, myId);
      if (turn !== asked) return;
      setRecent(answer);
      if (video && answer.error) retry = setTimeout(refresh, RETRY_MS);
    }
    const subscription = video?.state.calls$.subscribe(refresh);
    if (!video) void refresh();
    return () => {
      asked++;
      clearTimeout(retry);
      subscription?.unsubscribe();
    };
  }, [video, myId]);
  return recent;
}
