import type { TimestampNS } from '../../protocol';
import {
  type AIState,
  AIStates,
  type ChatUser,
  type Member,
  type Message,
  MessageStatusTypes,
} from '../records';
import { StateStore } from '../store/StateStore';
import type { ChatChannel } from './ChatChannel';

/** `name` and `custom.name` are one value, and so are `image` and `custom.image`. */
export interface ChannelData {
  name?: string;
  image?: string;
  custom?: { name?: string; image?: string };
  created_by?: ChatUser;
  /** The other person of a direct chat, while they have left it. */
  departed?: ChatUser;
  created_at?: TimestampNS;
  frozen?: boolean;
  /** Slow mode in seconds. */
  cooldown?: number;
  own_capabilities?: string[];
}

export interface ReadState {
  last_read?: TimestampNS;
  last_read_message_id?: string;
  last_delivered_at?: TimestampNS;
  /** Known for the own user only, and 0 for the others. */
  unread_messages: number;
}

export interface ChannelState {
  data?: ChannelData;
  /** By user id, in order of joining. */
  members: Record<string, Member>;
  memberCount?: number;
  /** Members who are still in the circle. */
  activeMemberCount?: number | null;
  watcherCount?: number;
  /** Members who are online. */
  watchers: Record<string, ChatUser>;
  typing: Record<string, { user?: ChatUser; parent_id?: string } | undefined>;
  read: Record<string, ReadState>;
  muteStatus?: { muted: boolean; createdAt: TimestampNS | null; expiresAt: TimestampNS | null };
  /** The own member record. */
  membership?: Member;
  ownCapabilities?: string[];
  aiState: AIState;
  pendingDisposal: boolean;
  active: boolean;
  supersededBy?: ChatChannel;
}

/** A store whose fields can be read plainly as well. */
export type ChannelStateStore = StateStore<ChannelState> &
  Readonly<ChannelState> & { formatMessage(message: Message): Message };

// Lists every field, also the absent ones: each gets its plain accessor from here.
const INITIAL = {
  data: undefined,
  members: {},
  memberCount: undefined,
  activeMemberCount: undefined,
  watcherCount: undefined,
  watchers: {},
  typing: {},
  read: {},
  muteStatus: undefined,
  membership: undefined,
  ownCapabilities: undefined,
  aiState: AIStates.Idle,
  pendingDisposal: false,
  active: false,
  supersededBy: undefined,
} satisfies Record<keyof ChannelState, unknown>;

class PlainlyReadStore extends StateStore<ChannelState> {
  formatMessage(message: Message): Message {
    return message.status ? message : { ...message, status: MessageStatusTypes.RECEIVED };
  }
}

for (const field of Object.keys(INITIAL) as (keyof ChannelState)[]) {
  Object.defineProperty(PlainlyReadStore.prototype, field, {
    get(this: PlainlyReadStore) {
      return this.getLatestValue()[field];
    },
  });
}

export const createChannelState = () => new PlainlyReadStore(INITIAL) as ChannelStateStore;
