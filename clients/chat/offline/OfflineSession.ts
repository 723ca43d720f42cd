import type { Change } from '../../protocol';
import { cidOfId } from '../channels/channelIds';
import type { DravelChat, ReactionQuery } from '../DravelChat';
import type { Unsubscribe } from '../store/StateStore';
import { cidOf } from '../sync/applyChange';
import type { AbstractOfflineDB } from './AbstractOfflineDB';
import { Mirror } from './Mirror';
import { Outbox } from './Outbox';
import type { OfflineStorage } from './storage';
import { tasksInStore } from './TaskStore';

const NEWEST_FIRST = [{ field: 'created_at', direction: -1 }];

// The tables have no owner, so the owner's id is kept as the sync status of an id that no user can have.
const OWNER = { userId: '#owner' };

const isBlank = async (db: OfflineStorage) =>
  (await db.getAllChannelCids()).length === 0 && (await db.getPendingTasks()).length === 0;

/** Empties a store that is not this user's: they would read somebody's chats, and send that person's queue as their own. */
export async function claimStore(db: OfflineStorage, userId: string): Promise<void> {
  const owner = await db.getLastSyncedAt(OWNER);
  if (owner === userId) return;
  if (owner !== undefined || !(await isBlank(db))) await db.resetDB();
  await db.upsertUserSyncStatus({ ...OWNER, lastSyncedAt: userId });
}

/** The store at work, from the moment its owner is the client's user until they leave. */
export class OfflineSession {
  readonly outbox: Outbox;
  private readonly client: DravelChat;
  private readonly mirror: Mirror;
  private stopListening?: Unsubscribe;

  constructor(
    private readonly db: AbstractOfflineDB,
    private readonly userId: string,
  ) {
    this.client = db.client;
    this.mirror = new Mirror(db, userId);
    this.outbox = new Outbox(db.client, tasksInStore(db), () => this.mirror.flush());
  }

  /** Settles once there is enough to show. */
  async begin(): Promise<void> {
    const { client, db, mirror } = this;
    client.batch.onApplied = () => mirror.noteChange();
    // The connection closes on the way to the background, where timers stop and the app may be ended.
    this.stopListening = client.wsConnection.state.subscribe(
      ({ isHealthy }) => isHealthy || void mirror.flush(),
    );
    const tasks =
      (await db.executeQuerySafely(() => db.getPendingTasks(), { method: 'getPendingTasks' })) ?? [];
    await mirror.restore([...new Set(tasks.map(({ channelId = '' }) => cidOfId(channelId)))]);
    this.outbox.resume(tasks);
  }

  async flush(): Promise<void> {
    await this.mirror.flush();
    await this.outbox.whenWritten();
  }

  /**
   * No chat is stored again until the next session, since an app may do this on signing out. The owner is, or the next
   * start would take the store for somebody else's, and empty it of what was queued since.
   */
  emptyBy(reset: () => Promise<void>): Promise<void> {
    return this.mirror.endBy(async () => {
      await reset();
      await this.db.upsertUserSyncStatus({ ...OWNER, lastSyncedAt: this.userId });
    });
  }

  async end(): Promise<void> {
    this.client.batch.onApplied = undefined;
    this.stopListening?.();
    await Promise.all([this.mirror.stop(), this.outbox.stop()]);
  }

  /** Beyond the limit, the chats in which something happened are loaded anew instead. */
  limitMissed(missed: Change[]): Change[] {
    if (missed.length <= (this.db.syncMaxEventCount ?? Number.POSITIVE_INFINITY)) return missed;
    const byChannel = new Map<string, Change>();
    for (const change of missed) {
      if ('user' in change || 'relations' in change || 'reminder' in change) continue;
      const cid = 'poll' in change ? change.poll.cid : cidOf(change);
      byChannel.set(cid, change.type === 'channel.removed' ? change : { type: 'channel.reset', cid });
    }
    return [...byChannel.values()];
  }

  async announceReactions(messageId: string, { filter, limit, sort }: ReactionQuery): Promise<void> {
    const { client, db } = this;
    const query = { messageId, filters: filter, limit, sort: sort ?? NEWEST_FIRST };
    const stored = await db.executeQuerySafely(() => db.getReactions(query), { method: 'getReactions' });
    // An empty list names no message, and every listener would take it for its own.
    if (!stored?.length) return;
    const offlineReactions = stored.map(({ type, user_id, message_id, created_at }) =>
      client.hydrator.reaction({
        type: type ?? '',
        user_id: user_id ?? '',
        message_id,
        created_at: created_at ?? 0,
      }),
    );
    client.emit({ type: 'offline_reactions.queried', offlineReactions });
  }
}
