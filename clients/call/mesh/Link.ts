import { type IceServerRecord, type Signal, TrackType } from '../../protocol';
import type { Cancel } from '../../shared';
import { isSound, type Streams } from '../devices/CallDevices';
import { videoLoggerSystem } from '../logger';
import type { CallMedia } from '../media';
import type { CallTimers } from '../timing';
import { preferredToEarlier } from './freshPaths';
import { configurationOf } from './HeadStart';
import { withSoundSentAgain } from './soundAgain';
import { AUDIO_KBPS, forNewLink, type VideoCap } from './videoPlan';

export type Outgoing = Partial<Record<TrackType, { track: MediaStreamTrack; cap?: VideoCap }>>;
type Description = Extract<Signal, { sdp: string }>;

export interface LinkOptions {
  media: CallMedia;
  timers: CallTimers;
  /** Only one side of a pair ever offers, so two offers cannot cross. */
  isOfferer: boolean;
  iceServers: IceServerRecord[];
  /** A connection that has already looked for its way to the relay. */
  prepared?: RTCPeerConnection;
  fetchIceServers(): Promise<IceServerRecord[]>;
  signal(signal: Signal): void;
  /** An offer and its answer have passed: tracks can be sent from now on, and earlier signals may have been lost. */
  onNegotiated(): void;
  onChange(): void;
  onTrouble(): void;
  /** Only a new link gets any further, here and there. It answers the `offer`, or else makes one. */
  onSpent(offer?: Description): void;
}

/** One transceiver each, in this order. Switching a track then needs no new offer. */
const SLOTS = Object.values(TrackType);

const log = videoLoggerSystem.getLogger('Link');
const kindOf = (type: TrackType) => (isSound(type) ? 'audio' : 'video');

/** Each connection has one of its own. */
const certificateOf = (sdp: string) => /a=fingerprint:(\S+ \S+)/.exec(sdp)?.[1];

const RESTING: RTCRtpEncodingParameters = { active: false };

function linesOf(track: MediaStreamTrack, { lines }: VideoCap): number {
  const { width = lines, height = lines } = track.getSettings();
  return Math.min(width, height);
}

function encodingFor(track: MediaStreamTrack, cap?: VideoCap): RTCRtpEncodingParameters {
  if (!cap) return { maxBitrate: AUDIO_KBPS * 1000, priority: 'high' };
  if (cap.kbps === 0) return RESTING;
  return {
    scaleResolutionDownBy: Math.max(1, linesOf(track, cap) / cap.lines),
    maxFramerate: cap.fps,
    maxBitrate: cap.kbps * 1000,
    priority: 'very-low',
    active: true,
  };
}

/** The connection to one other phone. Any signal may be lost, so it starts over until it is connected. */
export class Link {
  /** There once an offer and its answer have passed, and so before anything flows. */
  readonly streams: Streams = {};
  wasConnected = false;
  private readonly peer: RTCPeerConnection;
  private readonly encodings = new Map<TrackType, string>();
  private outgoing: Outgoing = {};
  private accepted: TrackType[] = [];
  private queue = Promise.resolve();
  /** The queue up to the last description. A candidate waits for that, and not for the tracks to be switched. */
  private described = this.queue;
  /** Of the last own offer. */
  private round = 0;
  /** Of the last own offer or answer. */
  private describedRound = 0;
  private tries = 0;
  private cancelWatch?: Cancel;
  private cancelWarmUp?: Cancel;
  private cancelStats?: Cancel;
  private isWarm = false;
  private hasFailed = false;
  /** Tells whether the other phone still has the same connection. */
  private theirCertificate?: string;
  private isClosed = false;

  /** `before` is the spent link to the same phone, in whose place this one comes. */
  constructor(
    private readonly options: LinkOptions,
    before?: Link,
  ) {
    const { iceServers, media, prepared } = options;
    this.peer = prepared ?? media.createPeerConnection(configurationOf(iceServers));
    if (prepared) this.takeServers(iceServers);
    if (before) {
      // Answers to the earlier offers may still come.
      this.round = before.round;
      // Should this one fail as well, the next is not made at once.
      this.tries = before.tries;
      this.wasConnected = before.wasConnected;
    }
    this.peer.addEventListener('icecandidate', ({ candidate: found }) => {
      if (!found?.candidate || this.isClosed) return;
      const { sdpMid, sdpMLineIndex } = found;
      const candidate = preferredToEarlier(found.candidate, this.describedRound);
      options.signal({ type: 'candidate', candidate, sdpMid, sdpMLineIndex });
    });
    this.peer.addEventListener('connectionstatechange', () => this.followConnection());
    this.watch();
    if (!options.isOfferer) return;
    this.enqueue(() => {
      for (const type of SLOTS) this.peer.addTransceiver(kindOf(type));
      return this.offer();
    });
  }

  get isConnected(): boolean {
    return this.peer.connectionState === 'connected';
  }

  /** Firefox gives none, and no failure either, once the connection is closed. */
  getStats(): Promise<RTCStatsReport> {
    return new Promise((resolve, reject) => {
      this.cancelStats = () => reject(new Error('The connection was closed.'));
      this.peer.getStats().then(resolve, reject);
    });
  }

  send(outgoing: Outgoing): void {
    this.outgoing = outgoing;
    this.enqueue(() => this.applyOutgoing());
  }

  /** Whatever else the other phone sends is neither heard nor seen. */
  accept(types: TrackType[]): void {
    this.accepted = types;
    for (const { type, track } of this.received) track.enabled = type !== undefined && types.includes(type);
  }

  receive(signal: Exclude<Signal, { type: 'video' }>, iceServers?: IceServerRecord[]): void {
    const { round, options } = this;
    const { isOfferer } = options;
    if (signal.type === 'candidate') {
      this.addCandidate(signal);
      return;
    }
    if (signal.type === 'offer' && !isOfferer) {
      // Not in the queue, since the candidates that follow are for the new link.
      if (this.isSpent || this.isFromAnother(signal)) {
        options.onSpent(signal);
        return;
      }
      this.theirCertificate = certificateOf(signal.sdp);
    }
    this.enqueue(async () => {
      if (signal.type === 'restart' && isOfferer) await this.offerAgain(round, iceServers);
      else if (signal.type === 'answer' && isOfferer) await this.takeAnswer(signal);
      else if (signal.type === 'offer' && !isOfferer) await this.answer(signal, iceServers);
    });
    this.described = this.queue;
  }

  /** Looks for new paths. Those that still work carry the media meanwhile. */
  async restart(iceServers?: IceServerRecord[]): Promise<void> {
    const { isOfferer, signal, fetchIceServers } = this.options;
    this.watch();
    if (!isOfferer) return signal({ type: 'restart' });
    // On a new socket any answer to an earlier offer is lost.
    if (iceServers) return this.enqueue(() => this.offer(iceServers));
    const { round } = this;
    const fresh = await fetchIceServers().catch(() => undefined);
    if (fresh)
      this.enqueue(async () => {
        if (!this.isSettled) await this.offerAgain(round, fresh);
      });
  }

  /**
   * For a picture that is sent with so few lines. An encoder grows it in slow steps. One that loses its track for a moment
   * begins with what the line carries.
   */
  enlarge(lines: number): void {
    this.enqueue(async () => {
      const { track, cap } = this.outgoing[TrackType.VIDEO] ?? {};
      const sender = this.peer.getTransceivers()[SLOTS.indexOf(TrackType.VIDEO)]?.sender;
      if (!this.isWarm || !sender || !track || !cap || lines > 0.9 * Math.min(cap.lines, linesOf(track, cap)))
        return;
      await sender.replaceTrack(null);
      await sender.replaceTrack(track);
    });
  }

  close(): void {
    this.isClosed = true;
    this.cancelWatch?.();
    this.cancelWarmUp?.();
    this.cancelStats?.();
    for (const stream of Object.values(this.streams)) this.options.media.releaseStream?.(stream);
    this.peer.close();
  }

  private get isSettled(): boolean {
    return this.isConnected && this.peer.signalingState === 'stable' && !this.isSpent;
  }

  /** Connected or not, nothing goes out any more. */
  private get isSpent(): boolean {
    return this.hasFailed && this.options.media.losesFailedLinks === true;
  }

  /** The other phone has replaced its connection, and not every browser goes on with the new one. */
  private isFromAnother({ sdp }: Description): boolean {
    return this.theirCertificate !== undefined && this.theirCertificate !== certificateOf(sdp);
  }

  /** The other phone may have chosen the transceivers, and a phone plays any sound that arrives, in a slot or not. */
  private get received(): { type?: TrackType; track: MediaStreamTrack }[] {
    return this.peer.getTransceivers().flatMap(({ receiver: { track } }, slot) => {
      const type = SLOTS[slot];
      // On a phone the offering side has no tracks until the answer.
      return track ? [{ track, type: type && kindOf(type) === track.kind ? type : undefined }] : [];
    });
  }

  private enqueue(work: () => Promise<void>): void {
    this.queue = this.queue
      .then(() => (this.isClosed ? undefined : work()))
      .catch((error) => {
        if (!this.isClosed) log.warn('A step of the connection failed', error);
      });
  }

  /**
   * For whoever found the link wanting in that round. While an answer is awaited, only its offer is sent again, as it may
   * have been lost: the answer of a slow phone would not fit a new one, and the two would never connect.
   */
  private async offerAgain(round: number, iceServers?: IceServerRecord[]): Promise<void> {
    if (round !== this.round) return;
    const { localDescription, signalingState } = this.peer;
    if (signalingState !== 'have-local-offer' || !localDescription || this.isSpent)
      return this.offer(iceServers);
    this.tell({ type: 'offer', round, sdp: localDescription.sdp });
  }

  private async offer(iceServers?: IceServerRecord[]): Promise<void> {
    if (this.isSpent) return this.options.onSpent();
    this.takeServers(iceServers);
    await this.describe('offer', ++this.round, await this.peer.createOffer({ iceRestart: this.round > 1 }));
  }

  private async answer({ sdp, round }: Description, iceServers?: IceServerRecord[]): Promise<void> {
    // Also one that was sent again: it brings the paths found since, which may have been lost together with the answer.
    this.takeServers(iceServers);
    await this.peer.setRemoteDescription({ type: 'offer', sdp: withSoundSentAgain(sdp) });
    this.accept(this.accepted);
    for (const transceiver of this.peer.getTransceivers()) transceiver.direction = 'sendrecv';
    await this.describe('answer', round, await this.peer.createAnswer());
    this.finishRound();
  }

  private async takeAnswer(answer: Description): Promise<void> {
    const { sdp, round } = answer;
    if (round !== this.round || this.peer.signalingState !== 'have-local-offer') return;
    if (this.isFromAnother(answer)) return this.options.onSpent();
    this.theirCertificate = certificateOf(sdp);
    await this.peer.setRemoteDescription({ type: 'answer', sdp: withSoundSentAgain(sdp) });
    this.accept(this.accepted);
    this.finishRound();
  }

  private tell({ type, round, sdp }: Description): void {
    this.options.signal({ type, round, sdp: preferredToEarlier(sdp, round) });
  }

  /** Sent before it is set, since setting it brings the candidates, which must come after it. */
  private async describe(type: Description['type'], round: number, { sdp = '' }: RTCSessionDescriptionInit) {
    this.describedRound = round;
    this.tell({ type, round, sdp });
    // Setting an answer drops the ways to the relay that were found in advance; a preliminary one takes them over first.
    if (type === 'answer' && !this.peer.localDescription)
      await this.peer.setLocalDescription({ type: 'pranswer', sdp }).catch(() => {});
    await this.peer.setLocalDescription({ type, sdp });
  }

  private finishRound(): void {
    if (this.isClosed) return;
    const { media, onNegotiated } = this.options;
    // No sooner: a phone's native side does not know a track before the other phone has described it.
    for (const { type, track } of this.received) if (type) this.streams[type] ??= media.createStream([track]);
    // Finding a path has the whole patience for itself.
    this.watch();
    onNegotiated();
    if (this.isConnected) this.followConnection();
  }

  private addCandidate({ type: _, ...candidate }: Extract<Signal, { type: 'candidate' }>): void {
    this.described
      .then(() => (this.isClosed ? undefined : this.peer.addIceCandidate(candidate)))
      // One that belongs to a lost or an earlier offer is refused.
      .catch((error) => log.debug('A path was not taken', error));
  }

  private takeServers(iceServers?: IceServerRecord[]): void {
    try {
      if (iceServers) this.peer.setConfiguration(configurationOf(iceServers));
    } catch (error) {
      log.warn('The relay could not be changed', error);
    }
  }

  private async applyOutgoing(): Promise<void> {
    if (!this.peer.remoteDescription) return;
    const transceivers = this.peer.getTransceivers();
    await Promise.all(SLOTS.map((type, slot) => this.applyTo(transceivers[slot]?.sender, type)));
  }

  private async applyTo(sender: RTCRtpSender | undefined, type: TrackType): Promise<void> {
    if (!sender) return;
    const { track = null, cap } = this.outgoing[type] ?? {};
    if (sender.track?.id !== track?.id) await sender.replaceTrack(track);
    const isHeldBack = cap && type === TrackType.VIDEO && !this.isWarm;
    if (track) await this.limit(type, sender, encodingFor(track, isHeldBack ? forNewLink(cap) : cap));
  }

  private async limit(type: TrackType, sender: RTCRtpSender, wanted: RTCRtpEncodingParameters) {
    const key = JSON.stringify(wanted);
    if (this.encodings.get(type) === key) return;
    const parameters = sender.getParameters();
    const [encoding] = parameters.encodings;
    if (!encoding) return;
    Object.assign(encoding, wanted);
    // A refused cap is tried again with the next change.
    await sender.setParameters(parameters).then(
      () => this.encodings.set(type, key),
      (error) => this.isClosed || log.warn('A track was not capped', error),
    );
  }

  private followConnection(): void {
    if (this.isClosed) return;
    const { timers, onChange, onTrouble } = this.options;
    this.hasFailed ||= this.peer.connectionState === 'failed';
    if (this.isConnected) {
      this.tries = 0;
      this.wasConnected = true;
      this.cancelWarmUp ??= timers.after(timers.timing.warmUp, () => {
        this.isWarm = true;
        this.send(this.outgoing);
      });
      // An answer that was under way when it failed has connected it, and both phones take it for sound.
      if (this.isSpent) void this.restart();
    } else if (['disconnected', 'failed'].includes(this.peer.connectionState) && this.tries === 0) {
      // A connection never heals by itself after a change of address.
      this.tries = 1;
      onTrouble();
      void this.restart();
    }
    onChange();
  }

  private watch(): void {
    const { timers } = this.options;
    this.cancelWatch?.();
    if (this.isClosed) return;
    this.cancelWatch = timers.after(timers.timing.linkPatience * Math.min(this.tries + 1, 3), () => {
      if (this.isSettled) return this.watch();
      this.tries += 1;
      void this.restart();
    });
  }
}
