import type { PushAddress } from '../push';
import type {
  CallReaction,
  CallRecord,
  CallRecording,
  CallType,
  CallUser,
  Capability,
  IceServerRecord,
  RejectReason,
  SettingsOverride,
  TrackType,
} from './records';

/** Requests travel on the socket too: a "leave" must never overtake the "join" before it. */
export const CALL_SOCKET_PATH = '/api/calls/socket';

export interface NewCallData {
  members?: { user_id: string }[];
  settings_override?: SettingsOverride;
  starts_at?: string;
}

type Operation<Request = unknown, Answer = object> = { request: Request & { cid: string }; answer: Answer };
/** The session is made up by the phone, so that a request whose answer was lost can be sent again. */
type InSession<Request = unknown> = Request & { session_id: string };
type Permissions = { permissions: Capability[] };

/** What an operation changed arrives as a frame "call" before its answer. */
export interface CallOperations {
  getOrCreate: Operation<InSession<{ ring?: boolean; data?: NewCallData }>>;
  /** Has the record sent. */
  get: Operation;
  /** Newest first. */
  queryCalls: {
    request: { type?: CallType; member_ids?: string[]; since?: string; limit: number };
    answer: { calls: CallRecord[] };
  };
  /** A session has one token, whichever service it is given to. */
  addDevice: { request: PushAddress; answer: object };
  /** Also how a phone takes its seat again on a new socket. */
  join: Operation<InSession, { ice_servers: IceServerRecord[] }>;
  /** How a caller keeps the ring going on a new socket. */
  holdRing: Operation<InSession>;
  leave: Operation<InSession<{ reject?: boolean; reason?: RejectReason }>>;
  end: Operation;
  getIceServers: Operation<InSession, { ice_servers: IceServerRecord[] }>;
  /** Names the seats whose media arrive here, since a full line can starve their sockets. */
  vouch: Operation<InSession<{ seats: number[] }>>;
  publish: Operation<InSession<{ tracks: TrackType[] }>>;
  sendReaction: Operation<InSession<{ reaction: CallReaction }>>;
  requestPermissions: Operation<InSession<Permissions>>;
  grantPermissions: Operation<Permissions & { user_id: string }>;
  revokePermissions: Operation<Permissions & { user_id: string }>;
  goLive: Operation;
  stopLive: Operation;
  startHLS: Operation;
  stopHLS: Operation;
  startRecording: Operation;
  queryRecordings: Operation<unknown, { recordings: CallRecording[] }>;
}

export type CallOperationName = keyof CallOperations;
export type CallRequestOf<Name extends CallOperationName> = CallOperations[Name]['request'];
export type CallAnswerOf<Name extends CallOperationName> = CallOperations[Name]['answer'];

export type VideoTrackType = TrackType.VIDEO | TrackType.SCREEN_SHARE;

/** What two phones of a call tell each other. `round` pairs an answer with its offer. */
export type Signal =
  | { type: 'offer' | 'answer'; sdp: string; round: number }
  | { type: 'candidate'; candidate: string; sdpMid?: string | null; sdpMLineIndex?: number | null }
  /** Asks the side that offers for new paths. */
  | { type: 'restart' }
  | {
      type: 'video';
      /** The shorter side, in lines, at which the sender of this signal shows a video; 0 when it does not. */
      wanted: Partial<Record<VideoTrackType, number>>;
      /** What the sender holds back for want of bandwidth. */
      paused: VideoTrackType[];
    };

/** Passed on and never stored. */
export type CallNotice =
  | { type: 'call.rejected'; user: CallUser; reason: RejectReason }
  | { type: 'call.reaction_new'; user: CallUser; session_id: string; reaction: CallReaction }
  | { type: 'call.permission_request'; user: CallUser; permissions: Capability[] };

export type CallClientFrame =
  /**
   * `host` is the name under which this phone reaches the server, and so its relay. An app that has just started `is_new`:
   * whatever seat it had is dead.
   */
  | { type: 'hello'; key: string; token: string; host: string; is_new?: boolean }
  | { type: 'ping' }
  | { type: 'request'; id: number; name: string; body: unknown }
  | { type: 'signal'; cid: string; to: number; signal: Signal };

export type CallServerFrame =
  /** `calls` are those that ring for the user, or in which they have a seat. */
  | { type: 'welcome'; user: CallUser; calls: CallRecord[] }
  | { type: 'pong' }
  | { type: 'answer'; id: number; body: unknown }
  | { type: 'failure'; id: number; status: number; error: string }
  | { type: 'call'; call: CallRecord }
  | { type: 'notice'; cid: string; notice: CallNotice }
  /** An offer and a request for one bring the receiver's ways through the relay along. */
  | { type: 'signal'; cid: string; from: number; signal: Signal; ice_servers?: IceServerRecord[] };
