import {
  type CallReaction,
  type CallRecord,
  type CallRecording,
  type CallServerFrame,
  type CallType,
  type CallUser,
  type Capability,
  isLive,
  type NewCallData,
  type TrackType,
} from '../protocol';
import { Attendance, type LeaveOptions } from './Attendance';
import { getClientDetails } from './clientDetails';
import { CallDevices } from './devices/CallDevices';
import { draftRing } from './draftRing';
import { CallEmitter, type CallEvent, type CallEventType, type CallHappening } from './events';
import type { CallMedia } from './media';
import { DebounceType, TrackSubscriptionManager } from './mesh/TrackSubscriptionManager';
import type { CallService } from './service/CallService';
import { CallState } from './state/CallState';
import type { VideoDimension } from './state/participants';
import { CallTypes, defaultSortPreset, type SortPreset } from './state/sorting';
import { Tracer } from './Tracer';
import type { CallTimers } from './timing';

/** What a call needs of its client. */
export interface CallHost {
  userId: string;
  service: CallService;
  timers: CallTimers;
  media(): CallMedia;
  onCallingState(call: Call): void;
  onEvent(event: CallEvent): void;
}

export interface GetOrCreateRequest {
  ring?: boolean;
  /** Whether the camera starts on, where the settings do not say. */
  video?: boolean;
  data?: NewCallData;
  /** What the user sees of those they ring until the service has answered. */
  people?: CallUser[];
}

function withVideo(data: NewCallData = {}, isOn?: boolean): NewCallData {
  if (isOn === undefined) return data;
  const video = { camera_default_on: isOn, ...data.settings_override?.video };
  return { ...data, settings_override: { ...data.settings_override, video } };
}

/** One call, as views use it. */
export class Call {
  readonly cid: string;
  readonly state: CallState;
  readonly trackSubscriptionManager: TrackSubscriptionManager;
  readonly tracer = new Tracer();
  /** The rest of the library works with this; views do not. */
  readonly attendance: Attendance;
  private readonly devices: CallDevices;
  private readonly events = new CallEmitter();

  constructor(
    readonly type: CallType,
    readonly id: string,
    readonly host: CallHost,
  ) {
    this.cid = `${type}:${id}`;
    this.state = new CallState(CallTypes.get(type)?.options.sortParticipantsBy ?? defaultSortPreset);
    this.devices = new CallDevices(this.state, host.media, () => this.attendance.mesh?.refresh());
    this.trackSubscriptionManager = new TrackSubscriptionManager(host.timers, () =>
      this.attendance.mesh?.sendWishes(),
    );
    this.attendance = new Attendance({
      ...host,
      cid: this.cid,
      state: this.state,
      devices: this.devices,
      onStep: ({ type: step }) => {
        this.tracer.trace(`call.${step}`, step === 'joinAsked' ? getClientDetails() : undefined);
        host.onCallingState(this);
        if (step === 'rang') this.emit({ type: 'call.ring' });
      },
      onBrokenOff: () => this.emit({ type: 'call.broken_off' }),
    });
  }

  get microphone() {
    return this.devices.microphone;
  }

  get camera() {
    return this.devices.camera;
  }

  get screenShare() {
    return this.devices.screenShare;
  }

  /** Set from the first ring to the end of the call, and so not the same as the calling state RINGING. */
  get ringing(): boolean {
    return this.state.values.ringing;
  }

  get isCreatedByMe(): boolean {
    return this.state.createdBy?.id === this.host.userId;
  }

  on<Type extends CallEventType>(type: Type, listener: (event: CallEvent<Type>) => void): () => void {
    return this.events.on(type, listener);
  }

  async getOrCreate({ ring, video, data: given, people }: GetOrCreateRequest = {}): Promise<void> {
    const data = withVideo(given, video);
    const request = { ...this.attendance.session, ring, data };
    const create = () => this.host.service.request('getOrCreate', request);
    await (ring ? this.attendance.ring(draftRing(this, data, people), create) : create());
  }

  /** Loads the call without joining it. */
  async get(): Promise<void> {
    await this.host.service.request('get', { cid: this.cid });
  }

  /** Does not wait for the devices: one that fails shows it in its state, and the call goes on without it. */
  join({ create, data }: { create?: boolean; data?: NewCallData } = {}): Promise<void> {
    return this.attendance.join(create ? () => this.getOrCreate({ data }) : undefined);
  }

  /** Releases the devices and reaches LEFT at once, with or without a connection. */
  async leave(options?: LeaveOptions): Promise<void> {
    this.attendance.leave(options);
  }

  /** The host ends the call for everybody. */
  async endCall(): Promise<void> {
    await this.host.service.request('end', { cid: this.cid });
  }

  async goLive(): Promise<void> {
    await this.host.service.request('goLive', { cid: this.cid });
  }

  async stopLive(): Promise<void> {
    await this.host.service.request('stopLive', { cid: this.cid });
  }

  async startHLS(): Promise<void> {
    await this.host.service.request('startHLS', { cid: this.cid });
  }

  /** Also ends the live state. */
  async stopHLS(): Promise<void> {
    await this.host.service.request('stopHLS', { cid: this.cid });
  }

  async startRecording(): Promise<void> {
    await this.host.service.request('startRecording', { cid: this.cid });
  }

  queryRecordings(): Promise<{ recordings: CallRecording[] }> {
    return this.host.service.request('queryRecordings', { cid: this.cid });
  }

  stopPublish(type: TrackType): Promise<void> {
    return this.devices.stop(type);
  }

  async sendReaction(reaction: CallReaction): Promise<void> {
    await this.host.service.request('sendReaction', { ...this.attendance.session, reaction });
  }

  /** On this phone only, as are pins. */
  resetReaction(sessionId: string): void {
    this.state.updateParticipant(sessionId, { reaction: undefined });
  }

  pin(sessionId: string): void {
    this.state.updateParticipant(sessionId, { pin: { isLocalPin: true } });
  }

  unpin(sessionId: string): void {
    this.state.updateParticipant(sessionId, { pin: undefined });
  }

  /** On this phone only. Camera and screen of someone who is switched off are neither drawn nor received. */
  setParticipantVideoEnabled(sessionId: string, isEnabled: boolean): void {
    this.state.setVideoEnabled(sessionId, isEnabled);
    this.trackSubscriptionManager.apply(DebounceType.IMMEDIATE);
  }

  /** Asks those in the call who may grant them. */
  async requestPermissions({ permissions }: { permissions: Capability[] }): Promise<void> {
    await this.host.service.request('requestPermissions', { ...this.attendance.session, permissions });
  }

  async grantPermissions(userId: string, permissions: Capability[]): Promise<void> {
    await this.host.service.request('grantPermissions', { cid: this.cid, user_id: userId, permissions });
  }

  async revokePermissions(userId: string, permissions: Capability[]): Promise<void> {
    await this.host.service.request('revokePermissions', { cid: this.cid, user_id: userId, permissions });
  }

  setSortParticipantsBy(preset: SortPreset): void {
    this.state.setOrder(preset);
  }

  /** The size of the camera's picture, while it runs. */
  getMaxVideoPublishDimension(): VideoDimension | undefined {
    const { width, height } = this.camera.liveStream?.getVideoTracks()[0]?.getSettings() ?? {};
    return width && height ? { width, height } : undefined;
  }

  /** Listeners run once the record is applied. */
  follow(record: CallRecord): void {
    const previous = this.attendance.record;
    if (previous && record.ended_at && !previous.ended_at) {
      // Before leaving takes the call off the list, and its views and their listeners with it.
      this.state.takeRecord(record, this.host.userId);
      this.emit({ type: 'call.ended' });
    }
    this.attendance.follow(record);
    if (!previous) return;
    if (isLive(record) && !isLive(previous)) this.emit({ type: 'call.live_started' });
    this.emit({ type: 'call.updated' });
  }

  receive(frame: Extract<CallServerFrame, { type: 'notice' | 'signal' }>): void {
    if (frame.type === 'signal') {
      this.attendance.mesh?.receive(frame);
      return;
    }
    const { notice } = frame;
    if (notice.type === 'call.reaction_new') {
      // Cleared first: the same reaction twice would keep its identity, and a view would show only one.
      this.resetReaction(notice.session_id);
      this.state.updateParticipant(notice.session_id, { reaction: notice.reaction });
    }
    this.emit(notice);
  }

  emit(happening: CallHappening): void {
    const { createdBy = { id: '' }, session } = this.state;
    const call = { cid: this.cid, created_by: createdBy, session };
    const event = { ...happening, call_cid: this.cid, call } as CallEvent;
    this.events.emit(event);
    this.host.onEvent(event);
  }
}
