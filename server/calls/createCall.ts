import {
  type CallType,
  callSettingsOf,
  firstCapabilities,
  msToNs,
  type NewCallData,
} from '../../clients/protocol';
import { SECOND } from '../core/clock';
import { Refused } from '../core/errors';
import { hasBlocked, requireInCircle, wasRemoved } from '../messaging/users/store';
import type { Call, Holder, Member } from './rules';
import type { Service } from './service';

const MAX_NEW_CALLS = 100;
const NEW_CALLS_WITHIN = 600 * SECOND;

function memberIdsOf(creatorId: string, { members = [] }: NewCallData, ring: boolean): string[] {
  const named = members.map(({ user_id }) => user_id);
  const ids = [...new Set([creatorId, ...named])];
  if (ring && !named.includes(creatorId))
    throw new Refused(403, 'You can only start a call that you are in.');
  if (ring && ids.length < 2) throw new Refused(400, 'There is nobody to call.');
  return ids;
}

/** Each call stands in everybody's list for a month. */
function requireFewNewCalls({ db, clock }: Service, userId: string) {
  const [count = 0] = db.column<number>(
    `SELECT count(*) FROM call_members m JOIN calls USING (cid)
     WHERE m.user_id = @userId AND created_at > @since AND state ->> 'creatorId' = @userId`,
    { userId, since: clock.now() - NEW_CALLS_WITHIN },
  );
  if (count >= MAX_NEW_CALLS)
    throw new Refused(429, 'You have called too often. Wait ten minutes and try again.');
}

/** A caller has a seat from the start, so that a ring ends when its caller's phone is gone. */
export function createCall(
  service: Service,
  cid: string,
  creator: Holder,
  ring = false,
  data: NewCallData = {},
): Call {
  service.disk.requireRoomForWords();
  requireFewNewCalls(service, creator.userId);
  const type = cid.split(':')[0] as CallType;
  const named = memberIdsOf(creator.userId, data, ring);
  // Old groups and calls still name people who were removed since: the others are called without them.
  const present = named.filter((userId) => !wasRemoved(service, userId));
  const members = (present.length > 1 ? present : named).map((userId): Member => {
    requireInCircle(service, userId);
    const isHost = userId === creator.userId;
    return {
      userId,
      capabilities: firstCapabilities(type, isHost),
      ring: ring && !isHost ? 'ringing' : undefined,
      isShutOut: hasBlocked(service, userId, creator.userId) || undefined,
    };
  });
  return {
    cid,
    type,
    creatorId: creator.userId,
    createdAt: service.clock.now(),
    startsAt: data.starts_at ? msToNs(Date.parse(data.starts_at)) : undefined,
    ringSessionId: ring ? creator.sessionId : undefined,
    settings: callSettingsOf(type, data.settings_override),
    members,
    seats: ring ? [{ ...creator, tracks: [] }] : [],
    lastSeatNumber: 0,
  };
}
