import {
  areLinked,
  type CallRecord,
  type CallServerFrame,
  type IceServerRecord,
  isLive,
  type SeatRecord,
  type Signal,
  sendableTracks,
  TrackType,
  type VideoTrackType,
} from '../../protocol';
import { type Cancel, sameItems } from '../../shared';
import { type CallDevices, isSound, type Streams, trackIn } from '../devices/CallDevices';
import { videoLoggerSystem } from '../logger';
import type { CallMedia } from '../media';
import type { CallService } from '../service/CallService';
import type { CallState, WantedLines } from '../state/CallState';
import { type CallParticipant, STREAM_FIELDS } from '../state/participants';
import type { CallTimers } from '../timing';
import type { HeadStart } from './HeadStart';
import { type Line, LineWatch } from './LineWatch';
import { Link, type LinkOptions, type Outgoing } from './Link';
import { FIRST_PACE, type Pace, shareOf } from './pace';
import { fitsInto, LEAST, planVideo, type VideoCap } from './videoPlan';

interface MeshOptions {
  seat: SeatRecord;
  state: CallState;
  devices: CallDevices;
  service: CallService;
  timers: CallTimers;
  media: CallMedia;
  headStart: HeadStart;
}

interface Peer extends Line {
  /** What the other phone last said. */
  wanted: WantedLines;
  paused: VideoTrackType[];
  /** What this phone wants of it, as of the last `sendWishes`. */
  asked: WantedLines;
  /** What it was last told. */
  told?: string;
}

const TRACK_TYPES = Object.values(TrackType);
const VIDEO_TYPES: VideoTrackType[] = [TrackType.VIDEO, TrackType.SCREEN_SHARE];

const sessionsOf = (seats: SeatRecord[]) => seats.map(({ session_id }) => session_id);

const streamFields = (streamOf: (type: TrackType) => MediaStream | undefined) =>
  Object.fromEntries(TRACK_TYPES.map((type) => [STREAM_FIELDS[type], streamOf(type)]));

const capAt = (pace: Pace, cap: VideoCap): VideoCap =>
  ({
    none: { ...cap, kbps: 0 },
    least: LEAST,
    asking: { ...LEAST, kbps: cap.kbps },
    // In a group the whole of a small picture may fit, and then there is no need for more room.
    faint: fitsInto(pace.room, cap) ? cap : { ...cap, kbps: LEAST.kbps },
    all: cap,
  })[shareOf(pace).share];

/** The links of one seat to the other phones of its call, and the participants that follow from them. */
export class Mesh {
  /** By the number of their seat. */
  private readonly peers = new Map<number, Peer>();
  private published?: TrackType[] = [];
  private readonly watch: LineWatch;
  private cancelVouching?: Cancel;
  private isClosed = false;

  constructor(
    private readonly options: MeshOptions,
    private record: CallRecord,
    private iceServers: IceServerRecord[],
  ) {
    this.watch = new LineWatch({
      ...options,
      sessionId: options.seat.session_id,
      lines: () => [...this.peers.values()].filter(({ link }) => link.wasConnected),
      missing: () => sessionsOf(this.awaited.filter(({ is_away }) => is_away)),
      onPace: () => this.refresh(),
      onReturn: () => this.vouch(),
    });
    this.vouchLater();
  }

  get seatNumber(): number {
    return this.options.seat.number;
  }

  /** Whether any other phone has been in reach in the last so many milliseconds. */
  wasInReach(limit: number): boolean {
    return [...this.peers.values()].some(({ link }) => link.isConnected) || this.watch.aloneFor < limit;
  }

  follow(record: CallRecord): void {
    this.record = record;
    const own = this.capabilitiesOf(this.options.seat);
    const linked = record.seats.filter(
      (seat) =>
        seat.number !== this.seatNumber &&
        areLinked(record.settings, isLive(record), [own, this.capabilitiesOf(seat)]),
    );
    for (const [number, { link }] of this.peers) {
      if (linked.some((seat) => seat.number === number)) continue;
      link.close();
      this.peers.delete(number);
    }
    for (const seat of linked) {
      const peer = this.peers.get(seat.number) ?? this.connect(seat);
      peer.link.accept(this.sendableBy(seat));
    }
    this.refresh();
  }

  /** On a new socket. Signals may have been lost, the address may be new, and a restarted relay knows nobody. */
  resume(iceServers: IceServerRecord[]): void {
    this.iceServers = iceServers;
    this.published = undefined;
    for (const { link } of this.peers.values()) void link.restart(iceServers);
  }

  receive({ from, signal, ice_servers }: Extract<CallServerFrame, { type: 'signal' }>): void {
    const peer = this.peers.get(from);
    if (!peer) return;
    if (ice_servers) this.iceServers = ice_servers;
    if (signal.type === 'video') {
      peer.wanted = signal.wanted;
      peer.paused = signal.paused;
      this.refresh();
    } else {
      peer.link.receive(signal, ice_servers);
    }
  }

  /** Until now a wish was only recorded: a tile counts as hidden until it is laid out, which must stop no picture. */
  sendWishes(): void {
    for (const peer of this.peers.values()) peer.asked = this.options.state.wantedOf(peer.sessionId);
    this.refresh();
  }

  /** Brings what is sent, and what views see, in line with the devices, the wishes and the links. */
  refresh(): void {
    if (this.isClosed) return;
    const { streams } = this.options.devices;
    const types = this.sendableBy(this.options.seat).filter((type) => streams[type]);
    this.publish(types);
    this.distribute(streams, types);
    this.show(streams, types);
  }

  close(): void {
    this.isClosed = true;
    this.watch.end();
    this.cancelVouching?.();
    for (const { link } of this.peers.values()) link.close();
    this.peers.clear();
  }

  private get session() {
    return { cid: this.record.cid, session_id: this.options.seat.session_id };
  }

  /** The caller is there from the start, so that whoever accepts does not see only themselves. Seats count from 1. */
  private get places(): SeatRecord[] {
    const { caller, seats } = this.record;
    return caller ? [...seats, { ...caller, number: 0, tracks: [] }] : seats;
  }

  /** To whom this phone has yet to connect. */
  private get awaited(): SeatRecord[] {
    return this.places.filter(
      ({ number }) => number === 0 || this.peers.get(number)?.link.wasConnected === false,
    );
  }

  private memberOf({ user_id }: SeatRecord) {
    return this.record.members.find(({ user }) => user.id === user_id);
  }

  private capabilitiesOf(seat: SeatRecord) {
    return this.memberOf(seat)?.capabilities ?? [];
  }

  private sendableBy(seat: SeatRecord): TrackType[] {
    return sendableTracks(this.record.settings, this.capabilitiesOf(seat));
  }

  /** Unless its user has switched them off. */
  private firstTracksOf(seat: SeatRecord): TrackType[] {
    const { audio, video } = this.record.settings;
    const isOn = new Map([
      [TrackType.AUDIO, audio.mic_default_on],
      [TrackType.VIDEO, video.camera_default_on],
    ]);
    return this.sendableBy(seat).filter((type) => isOn.get(type));
  }

  private signal(to: number, signal: Signal): void {
    this.options.service.signal(this.record.cid, to, signal);
  }

  private connect({ number, session_id }: SeatRecord): Peer {
    const peer: Peer = {
      sessionId: session_id,
      link: this.linkTo(number),
      wanted: {},
      paused: [],
      asked: this.options.state.wantedOf(session_id),
      pace: FIRST_PACE,
    };
    this.peers.set(number, peer);
    return peer;
  }

  private linkTo(number: number, before?: Link): Link {
    const { headStart, media, timers, service } = this.options;
    const options: LinkOptions = {
      media,
      timers,
      isOfferer: this.seatNumber > number,
      iceServers: this.iceServers,
      prepared: headStart.take(),
      fetchIceServers: async () => {
        this.iceServers = (await service.request('getIceServers', this.session)).ice_servers;
        return this.iceServers;
      },
      signal: (signal) => this.signal(number, signal),
      onNegotiated: () => {
        const peer = this.peers.get(number);
        if (peer) peer.told = undefined;
        this.refresh();
      },
      onChange: () => this.refresh(),
      onTrouble: () => service.check(),
      onSpent: (offer) => this.replaceLink(number, offer),
    };
    return new Link(options, before);
  }

  /** On this phone and, by what it then hears, on the other. All other links go on. */
  private replaceLink(number: number, offer?: Extract<Signal, { sdp: string }>): void {
    const peer = this.peers.get(number);
    if (!peer) return;
    const { link } = peer;
    peer.link = this.linkTo(number, link);
    link.close();
    if (offer) peer.link.receive(offer);
    this.follow(this.record);
  }

  private publish(tracks: TrackType[]): void {
    if (sameItems(this.published, tracks)) return;
    this.published = tracks;
    this.options.service.request('publish', { ...this.session, tracks }).catch((error) => {
      this.published = undefined;
      videoLoggerSystem.getLogger('Mesh').debug('The tracks were not announced', error);
    });
  }

  private vouchLater(): void {
    const { timers } = this.options;
    this.cancelVouching = timers.after(timers.timing.vouchInterval, () => this.vouch());
  }

  private vouch(): void {
    // A link counts as connected for some seconds after the other phone's app has died.
    const isHeard = ({ link, sessionId }: Peer) => link.isConnected && this.watch.hears(sessionId);
    const seats = [...this.peers].flatMap(([number, peer]) => (isHeard(peer) ? [number] : []));
    if (seats.length > 0) this.options.service.tell('vouch', { ...this.session, seats });
    this.cancelVouching?.();
    this.vouchLater();
  }

  private distribute(streams: Streams, types: TrackType[]): void {
    // Each phone begins with the seat after its own, so that pauses do not all fall on the last to come.
    const seats = [...this.peers].sort(
      ([a], [b]) => Number(a < this.seatNumber) - Number(b < this.seatNumber) || a - b,
    );
    const wishes = seats.flatMap(([, peer]) =>
      VIDEO_TYPES.filter((type) => types.includes(type) && peer.wanted[type] !== 0).map((type) => ({
        peer,
        type,
        wanted: peer.wanted[type],
      })),
    );
    const plan = planVideo(wishes, seats.length);
    for (const [number, peer] of seats) {
      const own = wishes.filter((wish) => wish.peer === peer);
      const outgoing: Outgoing = {};
      for (const type of types) {
        const track = trackIn(streams, type);
        const wish = own.find((each) => each.type === type);
        const cap = wish && plan.get(wish);
        if (track && (cap || isSound(type))) outgoing[type] = { track, cap: cap && capAt(peer.pace, cap) };
      }
      peer.link.send(outgoing);
      const { isPaused } = shareOf(peer.pace);
      const paused = own.filter((wish) => isPaused || !plan.has(wish)).map(({ type }) => type);
      this.tell(number, peer, paused);
    }
  }

  private tell(number: number, peer: Peer, paused: VideoTrackType[]): void {
    const signal: Signal = { type: 'video', wanted: peer.asked, paused };
    const text = JSON.stringify(signal);
    if (peer.told === text) return;
    peer.told = text;
    this.signal(number, signal);
  }

  private show(streams: Streams, types: TrackType[]): void {
    const awaited = sessionsOf(this.awaited);
    const participants = this.places.map((seat): CallParticipant => {
      const isOwn = seat.number === this.seatNumber;
      const peer = this.peers.get(seat.number);
      // Whoever has just come has yet to say what they send, and must not seem to be muted.
      const isUntold = seat.tracks.length === 0 && awaited.includes(seat.session_id);
      const publishedTracks = isOwn ? types : isUntold ? this.firstTracksOf(seat) : seat.tracks;
      // Sound stays attached through a mute, so that it is there with the first word.
      const isShown = (type: TrackType) =>
        (type === TrackType.AUDIO ? this.sendableBy(seat) : publishedTracks).includes(type);
      const source = isOwn ? streams : peer?.link.streams;
      const { name, image } = this.memberOf(seat)?.user ?? {};
      return {
        sessionId: seat.session_id,
        userId: seat.user_id,
        name,
        image,
        joinOrder: seat.number,
        isLocalParticipant: isOwn,
        publishedTracks,
        pausedTracks: peer?.paused ?? [],
        ...streamFields((type) => (isShown(type) ? source?.[type] : undefined)),
      };
    });
    this.options.state.replaceParticipants(participants, awaited);
  }
}
