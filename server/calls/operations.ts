import { z } from 'zod';
import {
  type CallAnswerOf,
  type CallOperationName,
  type CallRequestOf,
  type Capability,
  msToNs,
  OwnCapability,
  sendableTracks,
  type TimestampNS,
  TrackType,
} from '../../clients/protocol';
import { Refused } from '../core/errors';
import type { Takes } from '../core/request';
import { PUSH_ADDRESS } from '../push/Push';
import { createCall } from './createCall';
import type { Line } from './Lines';
import * as rules from './rules';
import { IN_CALL, IN_SESSION, NEW_CALL, PERMISSIONS, REACTION, USER_ID } from './schemas';
import type { Service } from './service';
import {
  busyCalls,
  callsWhere,
  decline,
  findCall,
  hasMember,
  notify,
  saveCall,
  toRecord,
  userOf,
} from './store';

export interface Operation<Request, Answer> extends Takes<Request> {
  /** Inside a write. */
  run(service: Service, line: Line, request: Request): Answer;
}

interface Scene {
  service: Service;
  line: Line;
  call: rules.Call;
  member: rules.Member;
  now: TimestampNS;
}

/** Of one person, whose phones may each be in one. */
export const MAX_CALLS_AT_ONCE = 5;

type InSession = { session_id: string };

// The same for a call that is not there and one that is somebody else's.
const noSuchCall = () => new Refused(404, 'There is no such call.');

const holderOf = ({ userId, phoneId }: Line, { session_id }: InSession): rules.Holder => ({
  userId,
  phoneId,
  sessionId: session_id,
});

/** Of a place that may be new. Nobody would be there for one that a lost socket brings after its phone has left. */
function enteringHolder(line: Line, request: InSession): rules.Holder {
  if (line.leftSessions.includes(request.session_id)) throw new Refused(410, 'You have left this call.');
  return holderOf(line, request);
}

function sendRecord(service: Service, line: Line, call: rules.Call) {
  const record = toRecord(service, call);
  service.db.afterCommit(() => line.send({ type: 'call', call: record }));
}

/** An operation of a call's members. `work` changes the call in place. */
function onCall<Request extends { cid: string }, Answer>(
  schema: z.ZodType<Request>,
  work: (scene: Scene, request: Request) => Answer,
): Operation<Request, Answer & object> {
  return {
    schema,
    run(service, line, request) {
      const call = findCall(service, request.cid);
      const member = call && rules.memberOf(call, line.userId);
      if (!call || !member) throw noSuchCall();
      const answer = work({ service, line, call, member, now: service.clock.now() }, request);
      saveCall(service, call);
      return (answer ?? {}) as Answer & object;
    },
  };
}

const operation = <Request, Answer>(
  schema: z.ZodType<Request>,
  run: Operation<Request, Answer>['run'],
): Operation<Request, Answer> => ({ schema, run });

function requireSeat({ call, line }: Scene, request: InSession) {
  rules.requireOpen(call);
  const seat = rules.seatOf(call, holderOf(line, request));
  if (!seat) throw new Refused(403, 'You are not in this call.');
  return seat;
}

const notAllowed = () => new Refused(403, 'You may not do that in this call.');

function requireCapability({ member }: Scene, capability: Capability) {
  if (!member.capabilities.includes(capability)) throw notAllowed();
}

const asHost = (work: (scene: Scene) => void) =>
  onCall(IN_CALL, (scene) => {
    if (scene.call.creatorId !== scene.member.userId) throw new Refused(403, 'Only the host can do that.');
    work(scene);
  });

const refusing = (sentence: string) =>
  onCall(IN_CALL, () => {
    throw new Refused(501, sentence);
  });

const changingPermissions = (change: (held: Capability[], named: Capability[]) => Capability[]) =>
  onCall(
    IN_CALL.extend({ user_id: USER_ID, permissions: PERMISSIONS }),
    (scene, { user_id, permissions }) => {
      const { call, member } = scene;
      requireCapability(scene, OwnCapability.UPDATE_CALL_PERMISSIONS);
      rules.requireOpen(call);
      const other = call.members.find(({ userId }) => userId === user_id);
      if (!other) throw new Refused(404, 'That person is not in this call.');
      if (other.userId === call.creatorId && other !== member) throw notAllowed();
      rules.setCapabilities(call, other, change(other.capabilities, permissions));
    },
  );

function iceServersFor({ service, line, call }: Scene) {
  return {
    ice_servers: service.relay.iceServersFor({ cid: call.cid, userId: line.userId, host: line.host }),
  };
}

const seatedIn = ({ seats }: rules.Call) => seats.map(({ userId }) => userId);

/** Or one person could ring without end, and take every place in the relay. */
function requireFewCalls(service: Service, { userId }: Line, cid: string) {
  const others = busyCalls(service).filter((call) => call.cid !== cid && seatedIn(call).includes(userId));
  if (others.length >= MAX_CALLS_AT_ONCE)
    throw new Refused(429, 'You are in too many calls. Leave one first.');
}

/** Whoever rings from a phone whose app has died is no longer in the call that it left behind. */
function leaveDeadSeats(service: Service, { phoneId }: Line) {
  const { lines } = service;
  for (const call of busyCalls(service)) {
    rules.unseat(
      call,
      (seat) => seat.phoneId === phoneId && lines.abandonedFor(call.cid, seat) !== undefined,
    );
    saveCall(service, call);
  }
}

/** People who called each other at once have had one call, and missed none. */
function mergeIfCrossed(service: Service, call: rules.Call) {
  if (!busyCalls(service).some((other) => rules.isCrossedBy(call, other))) return;
  rules.stopRings(call, 'merged');
  service.db.run('DELETE FROM call_members WHERE cid = ?', call.cid);
}

const GET_OR_CREATE = IN_SESSION.extend({ ring: z.boolean().optional(), data: NEW_CALL.optional() });

const QUERY = z.object({
  type: z.enum(['default', 'livestream']).optional(),
  member_ids: z.array(USER_ID).max(100).optional(),
  since: z.iso.datetime({ offset: true }).optional(),
  limit: z.int().min(1).max(100),
});

const LEAVE = IN_SESSION.extend({
  reject: z.boolean().optional(),
  reason: z.enum(['decline', 'cancel', 'busy']).optional(),
});

const leave = onCall(LEAVE, ({ service, line, call, member }, request) => {
  const own = rules.seatOf(call, holderOf(line, request));
  rules.unseat(call, (seat) => seat === own);
  if (own && request.reject) mergeIfCrossed(service, call);
  if (request.reject) decline(service, call, member, request.reason);
});

const stopLive = asHost(({ call, now }) => rules.stopLive(call, now));

type Operations = { [Name in CallOperationName]: Operation<CallRequestOf<Name>, CallAnswerOf<Name>> };

export const OPERATIONS: Operations = {
  getOrCreate: operation(GET_OR_CREATE, (service, line, request) => {
    const { cid, ring, data, session_id } = request;
    const holder = enteringHolder(line, request);
    if (ring) requireFewCalls(service, line, cid);
    const call = findCall(service, cid) ?? createCall(service, cid, holder, ring, data);
    if (!rules.memberOf(call, line.userId)) throw noSuchCall();
    if (ring && call.ringSessionId !== session_id) throw new Refused(409, 'That call was started before.');
    if (rules.seatOf(call, holder)) service.lines.bind(line, cid, session_id);
    if (!saveCall(service, call)) sendRecord(service, line, call);
    // Only now, so that the others hear of the new ring before the old call ends.
    if (ring) leaveDeadSeats(service, line);
    return {};
  }),

  get: onCall(IN_CALL, ({ service, line, call }) => sendRecord(service, line, call)),

  queryCalls: operation(QUERY, (service, { userId }, { type = null, member_ids, since, limit }) => {
    const calls = callsWhere(
      service,
      `cid IN (SELECT cid FROM call_members WHERE user_id = @userId)
       AND (@type IS NULL OR type = @type) AND created_at >= @since
       AND ${hasMember('SELECT value FROM json_each(@memberIds)')}
       ORDER BY created_at DESC, rowid DESC LIMIT @limit`,
      {
        userId,
        type,
        since: since ? msToNs(Date.parse(since)) : 0,
        memberIds: JSON.stringify(member_ids ?? [userId]),
        limit,
      },
    );
    return { calls: calls.map((call) => toRecord(service, call)) };
  }),

  addDevice: operation(PUSH_ADDRESS, ({ push }, { phoneId }, address) => {
    push.register(phoneId, address);
    return {};
  }),

  join: onCall(IN_SESSION, (scene, request) => {
    const { service, line, call, member, now } = scene;
    const holder = enteringHolder(line, request);
    requireFewCalls(service, line, call.cid);
    // Taking a seat again changes nothing, and the phone may not have the record.
    if (rules.seatOf(call, holder)?.number) sendRecord(service, line, call);
    rules.join(call, member, holder, now);
    service.lines.bind(line, call.cid, holder.sessionId);
    return iceServersFor(scene);
  }),

  holdRing: onCall(IN_SESSION, (scene, request) => {
    scene.service.lines.bind(scene.line, scene.call.cid, requireSeat(scene, request).sessionId);
  }),

  leave: operation(LEAVE, (service, line, request) => {
    // Also of a call that is not there: the lost socket may still bring its ring.
    service.lines.noteLeft(line, request.session_id);
    return leave.run(service, line, request);
  }),

  end: asHost(({ call, now }) => rules.end(call, now)),

  getIceServers: onCall(IN_SESSION, (scene, request) => {
    // Whoever is rung looks for their way meanwhile, so that the picture is there sooner.
    if (scene.member.ring !== 'ringing') requireSeat(scene, request);
    return iceServersFor(scene);
  }),

  vouch: onCall(IN_SESSION.extend({ seats: z.array(z.int()).max(rules.MAX_SEATS) }), (scene, request) => {
    const { service, call } = scene;
    const own = requireSeat(scene, request);
    for (const seat of call.seats)
      if (seat !== own && seat.number !== undefined && request.seats.includes(seat.number))
        service.lines.vouchFor(call.cid, seat);
  }),

  publish: onCall(IN_SESSION.extend({ tracks: z.array(z.enum(TrackType)).max(4) }), (scene, request) => {
    const seat = requireSeat(scene, request);
    const allowed = sendableTracks(scene.call.settings, scene.member.capabilities);
    if (request.tracks.some((type) => !allowed.includes(type))) throw notAllowed();
    seat.tracks = request.tracks;
  }),

  sendReaction: onCall(IN_SESSION.extend({ reaction: REACTION }), (scene, request) => {
    const { service, line, call } = scene;
    const { session_id, reaction } = request;
    requireSeat(scene, request);
    requireCapability(scene, OwnCapability.CREATE_REACTION);
    const user = userOf(service, line.userId);
    notify(service, seatedIn(call), call.cid, { type: 'call.reaction_new', user, session_id, reaction });
  }),

  requestPermissions: onCall(IN_SESSION.extend({ permissions: PERMISSIONS }), (scene, request) => {
    const { service, line, call } = scene;
    requireSeat(scene, request);
    const deciders = seatedIn(call).filter((userId) =>
      rules.memberOf(call, userId)?.capabilities.includes(OwnCapability.UPDATE_CALL_PERMISSIONS),
    );
    const [user, permissions] = [userOf(service, line.userId), [...new Set(request.permissions)]];
    notify(service, deciders, call.cid, { type: 'call.permission_request', user, permissions });
  }),

  grantPermissions: changingPermissions((held, named) => [...held, ...named]),
  revokePermissions: changingPermissions((held, named) => held.filter((each) => !named.includes(each))),

  goLive: asHost(({ call, now }) => {
    rules.requireOpen(call);
    if (rules.isOnAir(call)) return;
    call.liveStartedAt = now;
    call.liveEndedAt = undefined;
  }),
  stopLive,
  stopHLS: stopLive,
  startHLS: refusing('This server cannot broadcast by HLS. Viewers join the call instead.'),
  startRecording: refusing('This server does not record calls.'),
  queryRecordings: onCall(IN_CALL, () => ({ recordings: [] })),
};
