import type { UserRecord, Whole } from '../../protocol';
import { compact, reuse } from '../../shared';
import type { ChatUser } from '../records';
import type { FileAddresses } from '../transport/FileAddresses';

export type UserChange = 'profile' | 'presence';

type Profile = Omit<UserRecord, 'version' | 'online' | 'last_active'>;

interface Entry {
  version: number;
  record: UserRecord;
  user: ChatUser;
  profile: ChatUser;
}

/** Everyone in the circle, each in two forms, so that coming online touches no message. */
export class UserDirectory {
  private readonly entries = new Map<string, Entry>();

  constructor(private readonly addresses: FileAddresses) {}

  /** With presence. */
  get(id: string): ChatUser {
    return this.entries.get(id)?.user ?? { id };
  }

  /** Without presence. */
  profile(id: string): ChatUser {
    return this.entries.get(id)?.profile ?? { id };
  }

  records(): UserRecord[] {
    return [...this.entries.values()].map(({ record }) => record);
  }

  /** Tells what changed, if anything. */
  merge(record: UserRecord): UserChange | undefined {
    const { version, online, last_active, image, ...rest } = record;
    const held = this.entries.get(rest.id);
    if (held && version < held.version) return undefined;
    const picture = image ? this.addresses.toAbsolute(image) : undefined;
    const { id, name, former_names, role, deactivated_at } = rest;
    const profile = reuse(
      held?.profile,
      compact<Whole<Profile>>({ id, name, former_names, role, deactivated_at, image: picture }),
    );
    const user = reuse(held?.user, compact({ ...profile, online, last_active }));
    this.entries.set(id, { version, record, user, profile });
    if (profile !== held?.profile) return 'profile';
    return user === held.user ? undefined : 'presence';
  }

  distrust(): void {
    for (const entry of this.entries.values()) entry.version = 0;
  }
}
