/*
 * Plays the service from memory for one client. A frame sent through the socket reaches receive in
 * a microtask; a request is logged, waits for its delay if it has one, and is then refused or
 * carried out by the answers table. Changes to the record end in update, which delivers the whole
 * record at once, so the client holds the new state before the answer to its request arrives.
 */
import {
  type CallClientFrame,
  type CallMemberRecord,
  type CallNotice,
  type CallOperationName,
  type CallOperations,
  type CallRecord,
  type CallRecording,
  type CallRequestOf,
  type CallServerFrame,
  type CallType,
  type CallUser,
  type Capability,
  callSettingsOf,
  firstCapabilities,
  type SettingsOverride,
  TrackType,
} from '../../protocol';
import type { OpenCallSocket } from '../service/CallService';

type Request = { id: number; name: CallOperationName; body: unknown };
type Answers = {
  [Name in CallOperationName]: (request: CallRequestOf<Name>) => CallOperations[Name]['answer'] | undefined;
};

const now = () => new Date().toISOString();
const SLOTS = 'audio video video audio';

/** One user's view of one call. It checks no rights, and plays the other phones' part in connecting. */
export class FakeCallService {
  /** What the client asked for, in order. */
  readonly requests: Pick<Request, 'name' | 'body'>[] = [];
  /** An operation named here is refused with this sentence. */
  readonly refusals: Partial<Record<CallOperationName, string>> = {};
  recordings: CallRecording[] = [];
  /** What `queryCalls` answers. */
  history: CallRecord[] = [];
  private readonly delays: Partial<Record<CallOperationName, Promise<void>>> = {};
  private deliver?: (frame: CallServerFrame) => void;
  private lastSeat = 0;

  constructor(
    readonly user: CallUser,
    public record: CallRecord,
  ) {}

  /**
   * Frames go to the socket opened last. Opening is reported in a microtask, so the caller already
   * holds the returned socket when onOpen runs.
   */
  readonly openSocket: OpenCallSocket = ({ onOpen, onFrame }) => {
    this.deliver = onFrame;
    queueMicrotask(onOpen);
    // Deferred too, so no reply can arrive while the caller is still inside send.
    return { send: (frame) => queueMicrotask(() => void this.receive(frame)), close() {} };
  };

  /** The bodies of the requests of that name. */
  asked<Name extends CallOperationName>(name: Name): CallRequestOf<Name>[] {
    return this.requests.filter((each) => each.name === name).map(({ body }) => body as CallRequestOf<Name>);
  }

  /** Such requests are answered only once the result is called. */
  delay(name: CallOperationName): () => void {
    // A promise runs its function at once, so this already holds the resolver when it is returned.
    // The promise stays in place, and later requests of that name pass it without waiting once it
    // is resolved.
    let answer = () => {};
    this.delays[name] = new Promise((resolve) => {
      answer = resolve;
    });
    return answer;
  }

  /** The client has taken the change in when this returns, as with all that follow. */
  update(patch: Partial<CallRecord>): undefined {
    this.record = { ...this.record, ...patch };
    // Delivered even for an empty patch, which is how get and getOrCreate hand the record to the
    // client. Before a socket is opened, only the record changes.
    this.deliver?.({ type: 'call', call: this.record });
  }

  setSettings(override: SettingsOverride): void {
    const { audio, video, screensharing, backstage } = this.record.settings;
    // Each group is spread over the present one, so an override names only the fields to change
    // and earlier overrides stay in force.
    const settings = callSettingsOf(this.type, {
      audio: { ...audio, ...override.audio },
      video: { ...video, ...override.video },
      screensharing: { ...screensharing, ...override.screensharing },
      backstage: { ...backstage, ...override.backstage },
    });
    this.update({ settings });
  }

  setCapabilities(capabilities: Capability[], userId = this.user.id): undefined {
    this.updateMember(userId, { capabilities });
  }

  setLive(isLive: boolean): undefined {
    // Going live clears the former end, while stopping keeps the start, so both times can be read
    // afterwards.
    this.update(isLive ? { live_started_at: now(), live_ended_at: undefined } : { live_ended_at: now() });
  }

  end(): undefined {
    this.update({ ended_at: now(), seats: [] });
  }

  /** Somebody joins, and becomes a member if they are none. Gives their session id. */
  seat(
    user: CallUser,
    tracks = [TrackType.AUDIO, TrackType.VIDEO],
    session_id = `session-${user.id}`,
  ): string {
    const { members, seats, is_rung, created_by } = this.record;
    // Counts upwards and is not lowered when somebody leaves, so a number given here is not given
    // again.
    const number = ++this.lastSeat;
    // Looked up before the new seat is added, so the user's own first seat brings no offer from
    // itself.
    const own = seats.find(({ user_id }) => user_id === this.user.id);
    if (!members.some((member) => member.user.id === user.id)) {
      this.record = {
        ...this.record,
        members: [...members, { user, capabilities: firstCapabilities(this.type, false) }],
      };
    }
    // Written without update, as is the new member above, so the client gets member and seat in
    // the one delivery that updateMember makes below.
    this.record = { ...this.record, seats: [...seats, { number, session_id, user_id: user.id, tracks }] };
    // In a call that is rung, joining counts as accepting for everybody but its creator. Otherwise
    // the patch is empty and the call below only delivers the record.
    const accepts = is_rung && user.id !== created_by.id;
    this.updateMember(user.id, accepts ? { ring: 'accepted', accepted_at: now() } : {});
    const signal = { type: 'offer', sdp: SLOTS, round: 1 } as const;
    // Must follow the record, so the client already knows the seat whose number stands in "from".
    if (own) this.deliver?.({ type: 'signal', cid: this.record.cid, from: number, signal });
    return session_id;
  }

  unseat(sessionId: string): undefined {
    this.update({ seats: this.record.seats.filter(({ session_id }) => session_id !== sessionId) });
  }

  setTracks(sessionId: string, tracks: TrackType[]): undefined {
    const seats = this.record.seats.map((seat) =>
      seat.session_id === sessionId ? { ...seat, tracks } : seat,
    );
    this.update({ seats });
  }

  notify(notice: CallNotice): undefined {
    this.deliver?.({ type: 'notice', cid: this.record.cid, notice });
  }

  private get type() {
    // The type is what precedes the first colon: "default:abc" gives "default".
    return this.record.cid.split(':')[0] as CallType;
  }

  private updateMember(userId: string, patch: Partial<CallMemberRecord>) {
    const { members } = this.record;
    // A user who is not a member changes nothing in the list, but the record is delivered all the
    // same.
    this.update({ members: members.map((each) => (each.user.id === userId ? { ...each, ...patch } : each)) });
  }

  private capabilitiesOf(userId: string) {
    return this.record.members.find(({ user }) => user.id === userId)?.capabilities ?? [];
  }

  /**
   * Most of these act through the methods above and return undefined, which the client receives as
   * an empty body.
   */
  private readonly answers: Answers = {
    getOrCreate: () => this.update({}),
    get: () => this.update({}),
    queryCalls: () => ({ calls: this.history }),
    addDevice: () => undefined,
    join: ({ session_id }) => {
      // Joining again with the same session only delivers the record, so there is no second seat.
      // A new seat starts without tracks, which publish then sets.
      if (this.record.seats.some((seat) => seat.session_id === session_id)) this.update({});
      else this.seat(this.user, [], session_id);
      return { ice_servers: [] };
    },
    holdRing: () => undefined,
    leave: ({ session_id }) => this.unseat(session_id),
    end: () => this.end(),
    getIceServers: () => ({ ice_servers: [] }),
    vouch: () => undefined,
    publish: ({ session_id, tracks }) => this.setTracks(session_id, tracks),
    sendReaction: ({ session_id, reaction }) =>
      this.notify({ type: 'call.reaction_new', user: this.user, session_id, reaction }),
    requestPermissions: () => undefined,
    // The set drops what is held already: a and b, granted b and c, become a, b and c.
    grantPermissions: ({ user_id, permissions }) =>
      this.setCapabilities([...new Set([...this.capabilitiesOf(user_id), ...permissions])], user_id),
    revokePermissions: ({ user_id, permissions }) =>
      this.setCapabilities(
        this.capabilitiesOf(user_id).filter((held) => !permissions.includes(held)),
        user_id,
      ),
    goLive: () => this.setLive(true),
    stopLive: () => this.setLive(false),
    startHLS: () => undefined,
    stopHLS: () => this.setLive(false),
    startRecording: () => undefined,
    queryRecordings: () => ({ recordings: this.recordings }),
  };

  private async receive(frame: CallClientFrame) {
    if (frame.type === 'hello') this.deliver?.({ type: 'welcome', user: this.user, calls: [] });
    if (frame.type === 'ping') this.deliver?.({ type: 'pong' });
    if (frame.type === 'request') await this.answer(frame as Request);
    // The offer is echoed as an answer from the seat it was addressed to, with its other fields
    // unchanged. Other signals get no reply.
    if (frame.type === 'signal' && frame.signal.type === 'offer') {
      this.deliver?.({
        type: 'signal',
        cid: frame.cid,
        from: frame.to,
        signal: { ...frame.signal, type: 'answer' },
      });
    }
  }

  private async answer({ id, name, body }: Request) {
    // Logged before the delay, so a test can see a request that is still waiting, and one that
    // will be refused.
    this.requests.push({ name, body });
    await this.delays[name];
    // Read after the delay, so a refusal can still be set while the request waits. A refused
    // request does not touch the record.
    const error = this.refusals[name];
    if (error) this.deliver?.({ type: 'failure', id, status: 403, error });
    else this.deliver?.({ type: 'answer', id, body: this.answers[name](body as never) ?? {} });
  }
}
