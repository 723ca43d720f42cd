import type { RelationsRecord } from '../../protocol';
import { reuse } from '../../shared';
import type { DravelChat } from '../DravelChat';
import type { ChatUser } from '../records';
import { publishContent } from '../store/publish';
import { StateStore } from '../store/StateStore';

/** `user` muted `target`. */
export interface UserMute {
  user: ChatUser;
  target: ChatUser;
}

/** Whom the connected user has blocked and muted. */
export class Relations {
  readonly blockedUsers = new StateStore<{ userIds: string[] }>({ userIds: [] });
  readonly mutedUsers = new StateStore<{ mutedUsers: UserMute[] }>({ mutedUsers: [] });
  mutedChannels: { cid: string }[] = [];
  record?: RelationsRecord;
  private version = 0;

  constructor(private readonly client: DravelChat) {}

  /** True when the muted channels changed. */
  merge(record: RelationsRecord): boolean {
    const { version, blocked_ids, muted_ids, muted_cids } = record;
    if (version < this.version) return false;
    this.version = version;
    this.record = record;
    const { users, userId = '' } = this.client;
    const mutedUsers = muted_ids.map((id) => ({ user: users.profile(userId), target: users.profile(id) }));
    const before = this.mutedChannels;
    this.mutedChannels = reuse(
      before,
      muted_cids.map((cid) => ({ cid })),
    );
    publishContent(this.blockedUsers, { userIds: blocked_ids });
    publishContent(this.mutedUsers, { mutedUsers });
    return before !== this.mutedChannels;
  }

  distrust(): void {
    this.version = 0;
  }
}
