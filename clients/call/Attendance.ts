import type { CallMemberRecord, CallRecord, IceServerRecord, RejectReason, RingState } from '../protocol';
import { generateRandomId, isNetworkError } from '../shared';
import type { CallDevices } from './devices/CallDevices';
import type { CallMedia } from './media';
import { HeadStart } from './mesh/HeadStart';
import { Mesh } from './mesh/Mesh';
import type { CallService } from './service/CallService';
import type { CallState } from './state/CallState';
import { CallingState, type CallingStep, isInCall, isUnderWay, nextCallingState } from './state/callingState';
import type { CallTimers } from './timing';

export interface LeaveOptions {
  reject?: boolean;
  reason?: RejectReason;
}

interface AttendanceOptions {
  cid: string;
  userId: string;
  state: CallState;
  devices: CallDevices;
  service: CallService;
  timers: CallTimers;
  media(): CallMedia;
  onStep(step: CallingStep): void;
  /** The call is over because a line was dead for too long, and not because anybody wanted that. */
  onBrokenOff(): void;
}

const callEnded = () => new Error('The call has ended.');

/** This phone's part in one call, from the ring to leaving. It follows the service's record and never guesses it. */
export class Attendance {
  record?: CallRecord;
  mesh?: Mesh;
  /** New after each leaving, which tells a late answer from the present one. */
  sessionId = generateRandomId();
  /** This phone started the ring, and joins when somebody accepts. */
  private isCaller = false;
  /** This phone is done with the ring, whether or not the service knows yet. */
  private isRingDismissed = false;
  private joining?: Promise<void>;
  /** It accepted a ring that was over before the answer came. How that ended, the next record tells. */
  private lapsedSession?: string;
  private readonly headStart = new HeadStart();
  private unsentLeave?: LeaveOptions & { session_id: string };

  constructor(private readonly options: AttendanceOptions) {}

  get session() {
    return { cid: this.options.cid, session_id: this.sessionId };
  }

  get isWaitingForAnswer(): boolean {
    return this.isCaller && this.state === CallingState.RINGING;
  }

  follow(record: CallRecord): void {
    const { state, devices, timers, userId } = this.options;
    this.record = record;
    state.takeRecord(record, userId);
    // Between two looks at the links the outage may be over, and somebody has hung up.
    const isCutShort = this.isOutage && !this.isRung && !this.mesh?.wasInReach(timers.timing.silenceLimit);
    const isBrokenOff = (this.lapsedSession || (record.ended_at && isCutShort)) && !this.isExplained;
    this.lapsedSession = undefined;
    if (record.ended_at && this.state !== CallingState.IDLE) this.end();
    if (isBrokenOff) this.options.onBrokenOff();
    if (record.ended_at) return;
    // A call may be joined before anything is known of it, as from a notification.
    if (isUnderWay(this.state)) state.set({ ringing: record.is_rung });
    this.followRing(record);
    if (this.state === CallingState.RINGING) this.prepareLink();
    if (this.state !== CallingState.LEFT) devices.followSettings(record.settings);
    // Without the seat the record is from before this phone took it again.
    if (record.seats.some(({ number }) => number === this.mesh?.seatNumber)) this.mesh?.follow(record);
  }

  /** Shows the ring as `draft` at once, whatever the line. `create` has the service ring in this session. */
  async ring(draft: CallRecord, create: () => Promise<unknown>): Promise<void> {
    const isShown = this.options.service.isOnline && !isUnderWay(this.state);
    if (isShown) this.dial(draft);
    const { sessionId } = this;
    try {
      await create();
    } catch (error) {
      // Whoever has hung up meanwhile waits for nothing more.
      if (sessionId !== this.sessionId) return;
      // It may ring all the same, with only the answer lost, and nobody is here for who accepts.
      if (isShown && isNetworkError(error)) this.leave();
      else if (isShown) this.end();
      throw error;
    }
  }

  /** `prepare` runs first, in the state JOINING. */
  join(prepare?: () => Promise<unknown>): Promise<void> {
    if (isInCall(this.state)) return Promise.resolve();
    if (this.state !== CallingState.JOINING || !this.joining) this.joining = this.enter(prepare);
    return this.joining;
  }

  /** Done on this phone at once; the service learns of it now, or when it is next in reach. */
  leave(given: LeaveOptions = {}): void {
    if (this.state === CallingState.LEFT && !given.reject) return;
    this.isRingDismissed = true;
    // Whoever hangs up before their answer has arrived leaves nobody ringing.
    const options = { reject: this.isAnswering, ...given };
    // A ring that was given up before the line came back must not reach anybody.
    if (!this.options.service.withdraw(this.sessionId)) {
      this.unsentLeave = { ...options, session_id: this.sessionId };
      this.sendLeave();
    }
    this.end();
  }

  /** The service no longer rings this phone, nor has it a seat: its user may have declined on another one. */
  onRingGone(): void {
    if (!this.isAnswering) return;
    const { sessionId } = this;
    this.leave({ reject: false });
    this.lapsedSession = sessionId;
  }

  /** The service has been out of reach for long. Media that flowed of late outlast that, and a join has its own limit. */
  giveUpIfAlone(): void {
    const { mesh, options } = this;
    if (mesh?.wasInReach(options.timers.timing.outageLimit) || this.state === CallingState.JOINING) return;
    // A ring that still stands comes again with the service.
    const { isRung } = this;
    this.step({ type: 'gaveUp' });
    if (isRung) this.end();
    else this.breakOff();
  }

  onSocketLost(): void {
    this.step({ type: this.options.service.isOnline ? 'socketLost' : 'networkLost' });
  }

  async onSocketBack(): Promise<void> {
    const { sessionId } = this;
    this.sendLeave();
    try {
      if (isInCall(this.state)) await this.takeSeat();
      else if (this.isWaitingForAnswer) await this.options.service.request('holdRing', this.session);
      if (sessionId === this.sessionId) this.showReach();
    } catch (error) {
      if (sessionId === this.sessionId && !isNetworkError(error)) this.breakOff();
    }
  }

  /** Tells whether the service is in reach. Once this phone has its seat, the mesh knows whose line is dead. */
  showReach(): void {
    const { service, state } = this.options;
    if (!this.mesh) state.setOutage({ isCutOff: service.isLost, lostSessions: [] });
  }

  /** On this phone alone. Closes everything before it tells the views, which may join again at once. */
  end(): void {
    if (this.state === CallingState.LEFT) return;
    const { state, devices } = this.options;
    this.sessionId = generateRandomId();
    this.isCaller = false;
    this.mesh?.close();
    this.mesh = undefined;
    this.headStart.drop();
    devices.reset();
    this.step({ type: 'left' });
    if (this.mesh) return;
    state.replaceParticipants([]);
    state.setOutage({ isCutOff: false, lostSessions: [] });
  }

  private get state(): CallingState {
    return this.options.state.callingState;
  }

  private get member(): CallMemberRecord | undefined {
    return this.record?.members.find(({ user }) => user.id === this.options.userId);
  }

  private get ownRing(): RingState | undefined {
    return this.member?.ring;
  }

  /** The user has accepted, and the service has yet to say so. */
  private get isAnswering(): boolean {
    return this.state === CallingState.JOINING && this.ownRing === 'ringing';
  }

  /** Nobody has accepted on this phone: such a ring is missed, and breaks off for nobody. */
  private get isRung(): boolean {
    return this.state === CallingState.RINGING && !this.isCaller;
  }

  /** Whoever has answered or declined on another phone knows why the call is gone. A caller may have been declined. */
  private get isExplained(): boolean {
    const { member, mesh, ownRing, record } = this;
    if (mesh) return false;
    if (ownRing)
      return ownRing !== 'missed' && member?.accepted_in !== (this.lapsedSession ?? this.sessionId);
    const rings = record?.members.flatMap(({ ring }) => ring ?? []) ?? [];
    return rings.length > 0 && rings.every((ring) => ring === 'rejected');
  }

  private get isOutage(): boolean {
    const { isCutOff, lostSessions } = this.options.state.values;
    return isCutOff || lostSessions.length > 0;
  }

  private breakOff(): void {
    // Another phone of theirs may still answer.
    this.leave({ reject: false });
    this.options.onBrokenOff();
  }

  private step(step: CallingStep): void {
    const { state, devices, onStep } = this.options;
    const next = nextCallingState(this.state, step);
    if (next === this.state) return;
    // A ring alone opens nothing on the phone that is called.
    devices.setHeld(next === CallingState.RINGING ? this.isCaller : isUnderWay(next));
    state.set({
      callingState: next,
      ringing: isUnderWay(next) && (this.isCaller || Boolean(this.record?.is_rung)),
    });
    onStep(step);
  }

  private dial(draft: CallRecord): void {
    const { state, devices, userId } = this.options;
    state.takeRecord(draft, userId);
    devices.followSettings(draft.settings);
    this.isCaller = true;
    this.step({ type: 'rang' });
  }

  private followRing({ members }: CallRecord): void {
    if (this.isWaitingForAnswer) {
      if (members.some(({ ring }) => ring === 'accepted')) this.joinAsCaller();
    } else if (this.ownRing === 'ringing') {
      if (!this.isRingDismissed) this.step({ type: 'rang' });
    } else if (this.state === CallingState.RINGING) {
      this.end();
    }
  }

  private prepareLink(): void {
    const { media, service } = this.options;
    const { session } = this;
    void this.headStart.begin(
      media,
      async () => (await service.request('getIceServers', session)).ice_servers,
    );
  }

  private joinAsCaller(): void {
    this.join().catch(() => {});
  }

  private async enter(prepare?: () => Promise<unknown>): Promise<void> {
    const { sessionId, state: from } = this;
    this.step({ type: 'joinAsked' });
    try {
      if (this.record) this.options.devices.followSettings(this.record.settings);
      if (prepare) await prepare();
      // Whoever has accepted waits for the line, and need not do it again.
      if (sessionId === this.sessionId) await this.takeSeat(from === CallingState.RINGING);
    } catch (error) {
      // Whoever has hung up meanwhile has taken the question back, whatever the line is like.
      if (sessionId !== this.sessionId) throw callEnded();
      await this.failJoin(from, error);
      throw error;
    }
    if (sessionId !== this.sessionId) throw callEnded();
  }

  private async failJoin(from: CallingState, error: unknown): Promise<void> {
    const { sessionId, options } = this;
    const wasRinging = from === CallingState.RINGING;
    const isLineDead = isNetworkError(error);
    // The call may be over, and must not ring again until its record comes.
    if (wasRinging && !isLineDead) await options.service.request('get', { cid: options.cid }).catch(() => {});
    if (sessionId !== this.sessionId) return;
    // No screen offers the caller a second try, and a phone without media must not keep its seat.
    if (this.isCaller || this.mesh || (wasRinging && isLineDead)) {
      this.breakOff();
      return;
    }
    this.step({ type: 'joinFailed', from });
    if (from === CallingState.LEFT) options.devices.reset();
    if (this.record) this.follow(this.record);
  }

  private async takeSeat(isPatient?: boolean): Promise<void> {
    const { sessionId } = this;
    const media = this.options.media();
    const take = ({ ice_servers }: { ice_servers: IceServerRecord[] }) => {
      if (sessionId === this.sessionId) this.connect(media, ice_servers);
    };
    await this.options.service.request('join', this.session, take, isPatient);
  }

  private connect(media: CallMedia, iceServers: IceServerRecord[]): void {
    const { record } = this;
    const seat = record?.seats.find(({ session_id }) => session_id === this.sessionId);
    if (!record || !seat) throw callEnded();
    if (this.mesh?.seatNumber === seat.number) {
      this.mesh.resume(iceServers);
    } else {
      // After a long absence the seat is a new one, and the others have dropped their links to the old.
      this.mesh?.close();
      this.mesh = new Mesh({ ...this.options, seat, media, headStart: this.headStart }, record, iceServers);
    }
    this.mesh.follow(record);
    this.step({ type: 'seated' });
  }

  private sendLeave(): void {
    const { unsentLeave: leave, options } = this;
    if (!leave) return;
    const forget = (error?: unknown) => {
      if (this.unsentLeave === leave && !isNetworkError(error)) this.unsentLeave = undefined;
    };
    options.service.request('leave', { cid: options.cid, ...leave }).then(() => forget(), forget);
  }
}
