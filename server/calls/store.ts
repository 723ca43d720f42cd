import {
  type CallMemberRecord,
  type CallNotice,
  type CallRecord,
  type CallUser,
  nsToDate,
  type RejectReason,
  type SeatRecord,
  type TimestampNS,
  type Whole,
} from '../../clients/protocol';
import type { Context } from '../context';
import { isAway } from './absence';
import { type Call, endIfOver, type Member, memberOf, reject, ringingIn, type Seat } from './rules';
import type { Service } from './service';

const isoOf = (time: TimestampNS) => nsToDate(time).toISOString();
const optionalIsoOf = (time?: TimestampNS) => (time === undefined ? undefined : isoOf(time));

/** The time is the column's, which a clock that is put right moves. */
export function callsWhere({ db }: Context, condition: string, ...values: unknown[]): Call[] {
  return db
    .all<{ state: string; created_at: TimestampNS }>(`SELECT * FROM calls WHERE ${condition}`, ...values)
    .map(({ state, created_at }) => ({ ...JSON.parse(state), createdAt: created_at }));
}

/** A condition for `callsWhere`. Unlike the table of members it counts those who are shut out. */
export const hasMember = (userIds: string) =>
  `EXISTS (SELECT 1 FROM json_each(state, '$.members') WHERE value ->> 'userId' IN (${userIds}))`;

export const findCall = (service: Context, cid: string): Call | undefined =>
  callsWhere(service, 'cid = ?', cid)[0];

/** Those in which somebody has a seat, as a caller who waits has. */
export const busyCalls = (service: Service) => callsWhere(service, 'is_busy');

export function userOf({ db }: Context, id: string): Whole<CallUser> {
  const row = db.get<{ name: string; image: string | null }>(
    'SELECT name, image FROM people JOIN users USING (id) WHERE id = ?',
    id,
  );
  return { id, name: row?.name, image: row?.image ?? undefined };
}

const placeOf = ({ sessionId, userId, isAway }: Seat) => ({
  session_id: sessionId,
  user_id: userId,
  is_away: isAway,
});

function callerOf({ seats }: Call) {
  const seat = seats.find(({ number }) => number === undefined);
  return seat && placeOf(seat);
}

export const toRecord = (service: Context, call: Call): Whole<CallRecord> => ({
  cid: call.cid,
  created_by: userOf(service, call.creatorId),
  created_at: isoOf(call.createdAt),
  starts_at: optionalIsoOf(call.startsAt),
  ended_at: optionalIsoOf(call.endedAt),
  is_rung: call.ringSessionId !== undefined,
  settings: call.settings,
  members: call.members.map(
    ({ userId, capabilities, ring, acceptedAt, acceptedIn }): Whole<CallMemberRecord> => ({
      user: userOf(service, userId),
      capabilities,
      ring,
      accepted_at: optionalIsoOf(acceptedAt),
      accepted_in: acceptedIn,
    }),
  ),
  seats: call.seats.flatMap((seat): Whole<SeatRecord>[] =>
    seat.number === undefined ? [] : [{ ...placeOf(seat), number: seat.number, tracks: seat.tracks }],
  ),
  caller: callerOf(call),
  live_started_at: optionalIsoOf(call.liveStartedAt),
  live_ended_at: optionalIsoOf(call.liveEndedAt),
});

const audienceOf = (call: Call) =>
  call.members.filter(({ isShutOut }) => !isShutOut).map(({ userId }) => userId);

export function notify({ db, lines }: Service, userIds: string[], cid: string, notice: CallNotice) {
  db.afterCommit(() => lines.send(userIds, { type: 'notice', cid, notice }));
}

/** Turns down a ring, if there is one. The call is still to be saved. */
export function decline(service: Service, call: Call, member: Member, reason: RejectReason = 'decline') {
  if (!reject(call, member)) return;
  const user = userOf(service, member.userId);
  notify(service, [call.creatorId], call.cid, { type: 'call.rejected', user, reason });
}

function reportRings({ rings }: Service, before: Call | undefined, after: Call, call: CallRecord) {
  const ringingOf = (each?: Call) =>
    each ? ringingIn(each).flatMap(({ userId, isShutOut }) => (isShutOut ? [] : [userId])) : [];
  const [rang, ring] = [ringingOf(before), ringingOf(after)];
  for (const userId of ring) if (!rang.includes(userId)) rings.emit('started', { userId, call });
  for (const userId of rang) {
    const outcome = memberOf(after, userId)?.ring ?? 'missed';
    if (outcome !== 'ringing') rings.emit('stopped', { userId, call, outcome });
  }
}

/** Those in the call, and those who are rung and look for their way to it. */
const servedIn = (call: Call) => new Set([...call.seats, ...ringingIn(call)].map(({ userId }) => userId));

function releaseSeats({ lines, relay }: Service, before: Call | undefined, after: Call) {
  const { cid, seats, endedAt } = after;
  for (const { sessionId } of before?.seats ?? [])
    if (!seats.some((seat) => seat.sessionId === sessionId)) lines.unbind(cid, sessionId);
  const served = servedIn(after);
  for (const userId of before ? servedIn(before) : []) if (!served.has(userId)) relay.dismiss(cid, userId);
  if (endedAt !== undefined) relay.dismiss(cid);
}

/** Every change of a call ends here, inside a write. Gives whether there was one, which the members then learn. */
export function saveCall(service: Service, call: Call): boolean {
  const { db, clock, lines } = service;
  endIfOver(call, clock.now());
  for (const seat of call.seats) seat.isAway = isAway(lines, call, seat) || undefined;
  const before = findCall(service, call.cid);
  const state = JSON.stringify(call);
  if (state === JSON.stringify(before)) return false;
  db.run(
    `INSERT INTO calls VALUES (@cid, @type, @createdAt, @isBusy, @state)
     ON CONFLICT DO UPDATE SET is_busy = @isBusy, state = @state`,
    {
      cid: call.cid,
      type: call.type,
      createdAt: call.createdAt,
      isBusy: Number(call.seats.length > 0),
      state,
    },
  );
  const audience = audienceOf(call);
  if (!before)
    for (const userId of audience) db.run('INSERT INTO call_members VALUES (?, ?)', userId, call.cid);
  const record = toRecord(service, call);
  // Not after the commit: a join later in the same one must get a pass that holds.
  releaseSeats(service, before, call);
  db.afterCommit(() => lines.send(audience, { type: 'call', call: record }));
  // On its own, so that a listener's failure holds up nothing else.
  db.afterCommit(() => reportRings(service, before, call, record));
  return true;
}
