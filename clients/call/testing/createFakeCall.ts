import {
  type CallRecord,
  type CallRecording,
  type CallType,
  type CallUser,
  type Capability,
  callSettingsOf,
  firstCapabilities,
  type SettingsOverride,
  type TrackType,
} from '../../protocol';
import type { Call } from '../Call';
import { DravelVideoClient } from '../DravelVideoClient';
import { CallingState } from '../state/callingState';
import { FakeCallService } from './FakeCallService';
import { FakeMedia } from './FakeMedia';

/** The first is the user. Another's session id is "session-" and their id. */
export const PEOPLE: CallUser[] = [
  'Anna',
  'Ben',
  'Cleo',
  'David',
  'Emma',
  'Finn',
  'Greta',
  'Hugo',
  'Ida',
].map((name) => ({ id: name.toLowerCase(), name }));

export interface FakeCallScene {
  /** JOINED unless given. IDLE, RINGING, JOINED and LEFT are really reached; the others are only shown. */
  callingState?: CallingState;
  type?: CallType;
  user?: CallUser;
  /** How many are in the call, the user included once joined; or the others, with their tracks (sound and picture). */
  participants?: number | (CallUser & { tracks?: TrackType[] })[];
  /** Members besides the user who are not in the call. A call that rings has Ben unless given. */
  members?: CallUser[];
  /** True unless given. */
  isCreatedByMe?: boolean;
  /** Whether the call began with a ring; unless given, only one that still rings did. */
  ringing?: boolean;
  settings?: SettingsOverride;
  capabilities?: Capability[];
  isLive?: boolean;
  startsAt?: Date;
  recordings?: CallRecording[];
  /** For a test that prepares refusals or delays. */
  media?: FakeMedia;
}

export interface FakeCall {
  client: DravelVideoClient;
  call: Call;
  service: FakeCallService;
  media: FakeMedia;
}

const { IDLE, RINGING, JOINED, LEFT } = CallingState;

/** A record for `service.history`. The first person made the call. */
export function callRecordOf(people: CallUser[], fields: Partial<CallRecord> = {}): CallRecord {
  const { cid = 'default:made-up', is_rung = false } = fields;
  const type = cid.split(':')[0] as CallType;
  return {
    cid,
    created_by: people[0]!,
    created_at: new Date().toISOString(),
    is_rung,
    settings: callSettingsOf(type),
    members: people.map((user, index) => ({
      user,
      capabilities: firstCapabilities(type, index === 0),
      ring: is_rung && index > 0 ? 'ringing' : undefined,
    })),
    seats: [],
    ...fields,
  };
}

function othersOf({ participants, callingState = JOINED }: FakeCallScene) {
  if (Array.isArray(participants)) return participants.map(({ tracks, ...user }) => ({ user, tracks }));
  const isOutside = callingState === IDLE || callingState === RINGING;
  const count = isOutside ? (participants ?? 0) : (participants ?? 2) - 1;
  return PEOPLE.slice(1, count + 1).map((user) => ({ user, tracks: undefined }));
}

function serviceFor(scene: FakeCallScene): FakeCallService {
  const { type = 'default', user = PEOPLE[0]!, isCreatedByMe = true, callingState } = scene;
  const { ringing = callingState === RINGING } = scene;
  const others = [...othersOf(scene).map((other) => other.user), ...(scene.members ?? [])];
  if (others.length === 0 && !scene.members && (ringing || !isCreatedByMe)) others.push(PEOPLE[1]!);
  const record = callRecordOf(isCreatedByMe ? [user, ...others] : [...others, user], {
    cid: `${type}:made-up`,
    is_rung: ringing,
    settings: callSettingsOf(type, scene.settings),
    starts_at: scene.startsAt?.toISOString(),
  });
  const service = new FakeCallService(user, record);
  service.recordings = scene.recordings ?? [];
  if (scene.capabilities) service.setCapabilities(scene.capabilities);
  if (scene.isLive) service.setLive(true);
  for (const other of othersOf(scene)) service.seat(other.user, other.tracks);
  return service;
}

/** All that follows from a step happens in promises, which end before this does. Fake timers do not hold it up. */
function settled(): Promise<void> {
  const { port1, port2 } = new MessageChannel();
  return new Promise((resolve) => {
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(0);
  });
}

/**
 * The real client in a call on a service in memory, with made-up media. End it with `client.disconnectUser()`.
 * It takes no statistics, so `call.state.updateParticipant` decides who speaks and how good a connection is;
 * `call.emit` makes any event happen, and `call.state.set` shows any other value.
 */
export async function createFakeCall(scene: FakeCallScene = {}): Promise<FakeCall> {
  const { callingState = JOINED, type = 'default', media = new FakeMedia() } = scene;
  const service = serviceFor(scene);
  const never = 2 ** 28;
  const client = new DravelVideoClient({
    apiKey: 'made-up',
    user: service.user,
    tokenProvider: async () => 'made-up',
    options: {
      media,
      openSocket: service.openSocket,
      timing: { statsInterval: never, watchInterval: never, pingInterval: never, pongLimit: never },
    },
  });
  const call = client.call(type, 'made-up');
  const { created_by, is_rung, settings } = service.record;
  const isOwnRing = is_rung && created_by.id === service.user.id;
  await call.getOrCreate({ ring: isOwnRing, data: { settings_override: settings } });
  if (callingState !== IDLE && callingState !== RINGING) await call.join();
  if (callingState === LEFT) await call.leave();
  await settled();
  call.state.set({ callingState });
  service.requests.length = 0;
  return { client, call, service, media };
}
