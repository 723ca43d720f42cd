import type { CallRecord, CallServerFrame, CallType, CallUser, PushAddress } from '../protocol';
import { type Cancel, isNetworkError, reuse, Timers, TokenSource } from '../shared';
import { Call, type CallHost } from './Call';
import { joinCrossedRings, leaveForNewRing, withdrawHiddenRing } from './crossedRings';
import { CallEmitter, type CallEvent, type CallEventType } from './events';
import { type CallMedia, registeredMedia } from './media';
import { CallService, type ServiceOptions } from './service/CallService';
import { ClientState } from './state/ClientState';
import { isUnderWay } from './state/callingState';
import { CALL_TIMING, type CallTimers, type CallTiming } from './timing';

export interface VideoClientOptions extends ServiceOptions {
  media?: CallMedia;
  timing?: Partial<CallTiming>;
}

export interface VideoClientArguments {
  apiKey: string;
  user: CallUser;
  tokenProvider: () => Promise<string>;
  options?: VideoClientOptions;
}

export interface CallQuery {
  filter_conditions?: { type?: CallType; members?: { $in: string[] }; created_at?: { $gte: string } };
  /** The one order that the service knows. */
  sort?: readonly { field: 'created_at'; direction: -1 }[];
  limit?: number;
}

/** The call service's client: one user, from its making until `disconnectUser`. */
export class DravelVideoClient {
  private static shared?: DravelVideoClient;

  /** The same client for the same key and user, with the latest provider. Anybody else's is disconnected first. */
  static getOrCreateInstance(given: VideoClientArguments): DravelVideoClient {
    const held = DravelVideoClient.shared;
    if (held?.apiKey === given.apiKey && held.host.userId === given.user.id) {
      held.tokenProvider = given.tokenProvider;
      held.service.check();
      return held;
    }
    void held?.disconnectUser();
    DravelVideoClient.shared = new DravelVideoClient(given);
    return DravelVideoClient.shared;
  }

  /** The shared client, if there is one: signing out must not make one only to end it. */
  static get sharedInstance(): DravelVideoClient | undefined {
    return DravelVideoClient.shared;
  }

  readonly state: ClientState;
  readonly dravelClient: Pick<DravelVideoClient, 'updateNetworkConnectionStatus'> = this;

  private readonly apiKey: string;
  private tokenProvider: () => Promise<string>;
  private readonly timers: CallTimers;
  private readonly service: CallService;
  private readonly host: CallHost;
  private readonly known = new Map<string, Call>();
  private readonly events = new CallEmitter();
  private cancelOutage?: Cancel;
  private cancelWatch?: Cancel;
  private device?: { address: PushAddress; isMissed: boolean };

  /** Connects at once, and keeps trying while there is no network. */
  constructor({ apiKey, user, tokenProvider, options = {} }: VideoClientArguments) {
    this.apiKey = apiKey;
    this.tokenProvider = tokenProvider;
    this.state = new ClientState({ connectedUser: user, calls: [] });
    this.timers = new Timers({ ...CALL_TIMING, ...options.timing });
    const tokens = new TokenSource(() => this.tokenProvider(), this.timers);
    this.service = new CallService(apiKey, tokens, this.timers, options, {
      onFrame: (frame) => this.receive(frame),
      onHealthy: () => this.onSocketBack(),
      onLost: () => this.onSocketLost(),
      onRefused: () => this.endCalls(),
    });
    this.host = {
      userId: user.id,
      service: this.service,
      timers: this.timers,
      media: () => options.media ?? registeredMedia(),
      onCallingState: (call) => this.list(call),
      onEvent: (event) => this.events.emit(event),
    };
    this.service.check();
  }

  /** Makes no request, and gives the same object for the same call. */
  call(type: CallType, id: string): Call {
    const call = this.known.get(`${type}:${id}`) ?? new Call(type, id, this.host);
    this.known.set(call.cid, call);
    return call;
  }

  /** Only calls of which the user is a member, newest first. */
  async queryCalls({ filter_conditions: filter, limit = 25 }: CallQuery = {}): Promise<{ calls: Call[] }> {
    const query = { type: filter?.type, member_ids: filter?.members?.$in, since: filter?.created_at?.$gte };
    let calls: Call[] = [];
    await this.service.request('queryCalls', { ...query, limit }, (answer) => {
      calls = answer.calls.map((record) => this.follow(record));
    });
    return { calls };
  }

  /** Has the user's rings pushed to this device, until the session ends. Out of reach, it is made up for later. */
  async addDevice(address: PushAddress): Promise<void> {
    const device = { address, isMissed: false };
    this.device = device;
    try {
      await this.service.request('addDevice', address);
    } catch (error) {
      device.isMissed = isNetworkError(error);
      throw error;
    }
  }

  /** The events of all calls. */
  on<Type extends CallEventType>(type: Type, listener: (event: CallEvent<Type>) => void): () => void {
    return this.events.on(type, listener);
  }

  updateNetworkConnectionStatus({ type }: { type: 'online' | 'offline' }): void {
    this.service.setOnline(type === 'online');
    if (!this.service.isHealthy) this.onSocketLost();
  }

  /** The phone went over to another network, which leaves its socket and its links dead without a sign. */
  onNetworkSwitch(): void {
    this.service.reconnect();
  }

  /** The app is in front again, and a call must ring at once. */
  onWake(): void {
    this.service.wake();
  }

  /** Hangs up, releases every device and closes the client for good. */
  async disconnectUser(): Promise<void> {
    if (DravelVideoClient.shared === this) DravelVideoClient.shared = undefined;
    for (const call of this.state.calls) void call.leave();
    this.service.end();
    this.endCalls();
    this.timers.stop();
    this.state.set({ connectedUser: undefined });
  }

  private endCalls(): void {
    for (const { attendance } of this.known.values()) attendance.end();
  }

  private list(call: Call): void {
    const { calls } = this.state;
    const belongs = isUnderWay(call.state.callingState);
    if (belongs === calls.includes(call)) return;
    this.state.set({ calls: belongs ? [...calls, call] : calls.filter((listed) => listed !== call) });
    this.watchSocket();
    if (belongs) this.settleRings();
  }

  /** Not in the middle of the step that brought the ring. */
  private settleRings(): void {
    void Promise.resolve().then(() => {
      joinCrossedRings(this.state.calls);
      withdrawHiddenRing(this.state.calls);
      leaveForNewRing(this.state.calls);
    });
  }

  private follow(record: CallRecord): Call {
    const [type, id = ''] = record.cid.split(':');
    const call = this.call(type as CallType, id);
    const isListed = this.state.calls.includes(call);
    const lackedFlag = isListed && !call.ringing;
    // A ring shows before the service has given it its place among the others.
    const lackedRecord = isListed && !call.attendance.record;
    call.follow(this.service.withAddresses(record));
    if (lackedFlag && call.ringing) this.state.set({ calls: [...this.state.calls] });
    if (lackedRecord) this.settleRings();
    return call;
  }

  private receive(frame: CallServerFrame): void {
    if (frame.type === 'welcome') this.welcome(frame);
    else if (frame.type === 'call') this.follow(frame.call);
    else if (frame.type === 'notice' || frame.type === 'signal') this.known.get(frame.cid)?.receive(frame);
  }

  private welcome({ user, calls }: Extract<CallServerFrame, { type: 'welcome' }>): void {
    // The provider has moved on to the phone's next user, in whose name this client must do nothing.
    if (user.id !== this.host.userId) {
      void this.disconnectUser();
      return;
    }
    this.state.set({ connectedUser: reuse(this.state.connectedUser, this.service.withAddress(user)) });
    const current = calls.map((record) => this.follow(record));
    for (const call of this.known.values()) {
      const { record } = call.attendance;
      if (!record || record.ended_at || current.includes(call)) continue;
      // Before the socket takes what waits for it, as a join does.
      call.attendance.onRingGone();
      call.get().catch((error) => isNetworkError(error) || call.attendance.end());
    }
  }

  private onSocketBack(): void {
    this.cancelOutage?.();
    this.cancelOutage = undefined;
    for (const { attendance } of this.known.values()) void attendance.onSocketBack();
    if (this.device?.isMissed) this.addDevice(this.device.address).catch(() => {});
  }

  private onSocketLost(): void {
    for (const { attendance } of this.state.calls) attendance.onSocketLost();
    this.cancelOutage ??= this.timers.after(this.timers.timing.outageLimit, () => this.giveUpLoneCalls());
  }

  private giveUpLoneCalls(): void {
    // A ring that waited behind the call is as dead, and goes first: with one left, nobody is told that the call broke off.
    for (const { attendance } of [...this.state.calls].reverse()) attendance.giveUpIfAlone();
    this.cancelOutage = this.timers.after(this.timers.timing.watchInterval, () => this.giveUpLoneCalls());
  }

  private watchSocket(): void {
    this.cancelWatch?.();
    if (this.state.calls.length === 0) return;
    this.cancelWatch = this.timers.after(this.timers.timing.watchInterval, () => {
      this.service.check();
      for (const { attendance } of this.state.calls) attendance.showReach();
      leaveForNewRing(this.state.calls);
      this.watchSocket();
    });
  }
}
