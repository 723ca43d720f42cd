import type { TimestampNS } from '../../protocol';
import { reuse } from '../../shared';
import type { Member } from '../records';
import { StateStore } from '../store/StateStore';
import type { ChatChannel } from './ChatChannel';
import type { ReadState } from './channelState';

type Reach = (read: ReadState) => TimestampNS;
type MessageRef = { msgId: string; timestamp: TimestampNS };

/** The furthest point that any other member has reached; a message counts when it was made by then. */
export interface ReceiptsSnapshot {
  lastDeliveredRefByOthers?: { timestamp: TimestampNS };
  lastReadRefByOthers?: { timestamp: TimestampNS };
}

const readUntil: Reach = (read) => read.last_read ?? 0;
const deliveredUntil: Reach = (read) => Math.max(readUntil(read), read.last_delivered_at ?? 0);

/** Which of the other members have received and read what. */
export class ReceiptsTracker {
  readonly snapshotStore = new StateStore<ReceiptsSnapshot>({});
  /** By the ids in them, so that the same people are the same list. */
  private readonly lists = new Map<string, Member[]>();
  private others: [id: string, read: ReadState][] = [];

  constructor(private readonly channel: ChatChannel) {
    channel.state.subscribeWithSelector(
      ({ read }) => read,
      (read) => this.follow(read),
    );
  }

  readersForMessage({ timestamp }: MessageRef): Member[] {
    return this.reached(readUntil, timestamp);
  }

  deliveredForMessage({ timestamp }: MessageRef): Member[] {
    return this.reached(deliveredUntil, timestamp);
  }

  private reached(reach: Reach, timestamp: TimestampNS): Member[] {
    const { users } = this.channel.getClient();
    const ids = this.others.filter(([, read]) => reach(read) >= timestamp).map(([id]) => id);
    const members = ids.map((id) => ({ user_id: id, user: users.profile(id) }));
    const list = reuse(this.lists.get(ids.join()), members);
    this.lists.set(ids.join(), list);
    return list;
  }

  private follow(read: Record<string, ReadState>): void {
    const others = Object.entries(read).filter(([id]) => id !== this.channel.getClient().userId);
    if (reuse(this.others, others) === this.others) return;
    this.others = others;
    const furthest = (reach: Reach) => {
      const timestamp = Math.max(0, ...others.map(([, entry]) => reach(entry)));
      return timestamp ? { timestamp } : undefined;
    };
    // Published even when the furthest points stay: views ask for the lists anew at each notification.
    this.snapshotStore.next({
      ...reuse(this.snapshotStore.getLatestValue(), {
        lastDeliveredRefByOthers: furthest(deliveredUntil),
        lastReadRefByOthers: furthest(readUntil),
      }),
    });
  }
}
