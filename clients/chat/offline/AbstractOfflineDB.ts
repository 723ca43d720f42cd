import pLimit from 'p-limit';
import type { Change } from '../../protocol';
import type { DravelChat, ReactionQuery } from '../DravelChat';
import { StateStore } from '../store/StateStore';
import type { OfflineSession } from './OfflineSession';
import type { Outbox } from './Outbox';
import type { OfflineStorage } from './storage';

export interface OfflineState {
  /** Also true when the store has turned out to be of no use: the client then works without it. */
  initialized: boolean;
  userId?: string;
}

/** Keeps a client's chats and its waiting actions in a store. A derived class supplies the storing itself. */
export abstract class AbstractOfflineDB implements OfflineStorage {
  readonly state = new StateStore<OfflineState>({ initialized: false });
  readonly client: DravelChat;
  readonly syncMaxEventCount?: number;
  /** Whose data the store holds; absent while it is out of use. */
  private owner?: string;
  /** Runs while the owner is the client's user. */
  private session?: OfflineSession;
  private readonly inTurn = pLimit(1);

  constructor({ client, syncMaxEventCount }: { client: DravelChat; syncMaxEventCount?: number }) {
    this.client = client;
    this.syncMaxEventCount = syncMaxEventCount;
    client.wsConnection.state.subscribe(() => this.followUser());
  }

  abstract upsertCidsForQuery: OfflineStorage['upsertCidsForQuery'];
  abstract upsertChannels: OfflineStorage['upsertChannels'];
  abstract upsertUserSyncStatus: OfflineStorage['upsertUserSyncStatus'];
  abstract upsertAppSettings: OfflineStorage['upsertAppSettings'];
  abstract upsertPoll: OfflineStorage['upsertPoll'];
  abstract upsertDraft: OfflineStorage['upsertDraft'];
  abstract getDraft: OfflineStorage['getDraft'];
  abstract deleteDraft: OfflineStorage['deleteDraft'];
  abstract upsertChannelData: OfflineStorage['upsertChannelData'];
  abstract upsertReads: OfflineStorage['upsertReads'];
  abstract upsertMessages: OfflineStorage['upsertMessages'];
  abstract upsertMembers: OfflineStorage['upsertMembers'];
  abstract updateMessage: OfflineStorage['updateMessage'];
  abstract getChannels: OfflineStorage['getChannels'];
  abstract getChannelsForQuery: OfflineStorage['getChannelsForQuery'];
  abstract getAllChannelCids: OfflineStorage['getAllChannelCids'];
  abstract getLastSyncedAt: OfflineStorage['getLastSyncedAt'];
  abstract getAppSettings: OfflineStorage['getAppSettings'];
  abstract getReactions: OfflineStorage['getReactions'];
  abstract getMessageMarks: OfflineStorage['getMessageMarks'];
  abstract addPendingTask: OfflineStorage['addPendingTask'];
  abstract updatePendingTask: OfflineStorage['updatePendingTask'];
  abstract deletePendingTask: OfflineStorage['deletePendingTask'];
  abstract deleteReaction: OfflineStorage['deleteReaction'];
  abstract deleteMember: OfflineStorage['deleteMember'];
  abstract deleteChannel: OfflineStorage['deleteChannel'];
  abstract deleteMessagesForChannel: OfflineStorage['deleteMessagesForChannel'];
  abstract dropPendingTasks: OfflineStorage['dropPendingTasks'];
  abstract hardDeleteMessage: OfflineStorage['hardDeleteMessage'];
  abstract softDeleteMessage: OfflineStorage['softDeleteMessage'];
  abstract getPendingTasks: OfflineStorage['getPendingTasks'];
  abstract updateReaction: OfflineStorage['updateReaction'];
  abstract insertReaction: OfflineStorage['insertReaction'];
  abstract insertMessageMark: OfflineStorage['insertMessageMark'];
  abstract channelExists: OfflineStorage['channelExists'];
  abstract resetDB: OfflineStorage['resetDB'];
  abstract executeSqlBatch: OfflineStorage['executeSqlBatch'];
  abstract initializeDB: OfflineStorage['initializeDB'];

  get outbox(): Outbox | undefined {
    return this.session?.outbox;
  }

  /** Opens the store, and empties it if it is somebody else's. Completes also after a failure. */
  init(userId: string): Promise<void> {
    return this.inTurn(async () => {
      // Otherwise it is opened anew also for the same user: an app may delete the file on signing out.
      if (this.session && this.owner === userId) return;
      this.state.next({ initialized: false });
      await this.endSession();
      this.owner = undefined;
      await this.guarded('init', () => this.open(userId));
      this.state.next({ initialized: true, userId });
    });
  }

  /** Gives nothing after a failure, and while the store is out of use. */
  async executeQuerySafely<Result>(
    run: (db: AbstractOfflineDB) => Promise<Result>,
    { method }: { method: string },
  ): Promise<Result | undefined> {
    return this.owner === undefined ? undefined : this.guarded(method, () => run(this));
  }

  /** For a failed message that is removed on this phone: its waiting tasks go with it. */
  async handleRemoveMessage({ messageId }: { messageId: string }): Promise<void> {
    await this.outbox?.whenWritten();
    await this.executeQuerySafely(
      async () =>
        this.executeSqlBatch([
          ...(await this.dropPendingTasks({ messageId, execute: false })),
          ...(await this.hardDeleteMessage({ id: messageId, execute: false })),
        ]),
      { method: 'handleRemoveMessage' },
    );
  }

  /** Settles once the store holds all that the client holds. */
  async flush(): Promise<void> {
    await this.session?.flush();
  }

  /** What the client is to apply of the changes that it missed. */
  limitMissed(missed: Change[]): Change[] {
    return this.session?.limitMissed(missed) ?? missed;
  }

  /** Tells listeners of the stored reactions, ahead of the service's answer. */
  async announceReactions(messageId: string, query: ReactionQuery): Promise<void> {
    await this.session?.announceReactions(messageId, query);
  }

  /** For `resetDB`, which an app may call while the store is in use. */
  protected emptyBy(reset: () => Promise<void>): Promise<void> {
    return this.session ? this.session.emptyBy(reset) : reset();
  }

  private async open(userId: string): Promise<void> {
    if (!(await this.initializeDB())) return;
    // Loaded here, so that an app without a store does not carry it.
    const { claimStore, OfflineSession } = await import('./OfflineSession');
    await claimStore(this, userId);
    this.owner = userId;
    if (this.client.userId !== userId) return;
    this.session = new OfflineSession(this, userId);
    await this.session.begin();
  }

  private followUser(): void {
    const { owner, session, client } = this;
    if (session && client.userId !== owner) {
      const ended = this.endSession();
      void this.inTurn(() => ended);
    } else if (!session && owner !== undefined && client.userId === owner) {
      void this.init(owner);
    }
  }

  private async endSession(): Promise<void> {
    const { session } = this;
    this.session = undefined;
    await session?.end();
  }

  private async guarded<Result>(method: string, run: () => Promise<Result>): Promise<Result | undefined> {
    try {
      return await run();
    } catch (error) {
      console.warn(`The offline store failed in ${method}:`, error);
      return undefined;
    }
  }
}
