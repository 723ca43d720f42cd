/*
 * Holds one call's observable values and feeds them from two sides: takeRecord maps a service
 * record onto the fields of the call itself, while every change to the participant list goes
 * through setParticipants, which sorts it and derives the values that depend on it. The store
 * emits when a value's identity changes, so both paths compare what is new with what is held and
 * keep the old object where they can. The sizes at which tiles are shown lie outside the observed
 * values and are read through wantedOf.
 */
import {
  type CallRecord,
  type CallSettings,
  type CallUser,
  type Capability,
  isLive,
  TrackType,
  type VideoTrackType,
  type Whole,
} from '../../protocol';
import { compact, reuse, sameItems } from '../../shared';
import { CallingState } from './callingState';
import { ObservableStore } from './ObservableStore';
import {
  type CallParticipant,
  hasScreenShare,
  TRACK_OF_KIND,
  type VideoDimension,
  type VideoTrackKind,
} from './participants';
import type { SortPreset } from './sorting';

export interface CallMember {
  user_id: string;
  user: CallUser;
}

export interface CallSession {
  /** Those who are in the call now. */
  participants: { user: CallUser; user_session_id: string }[];
  /** When each person accepted the ring. */
  accepted_by: Record<string, string>;
  live_started_at?: string;
  /** Exactly null while live. */
  live_ended_at?: string | null;
}

export interface IncomingVideoSettings {
  isParticipantVideoEnabled(sessionId: string): boolean;
}

export interface CallValues {
  callingState: CallingState;
  ringing: boolean;
  members: CallMember[];
  createdBy?: CallUser;
  createdAt?: Date;
  startsAt?: Date;
  endedAt?: Date;
  session?: CallSession;
  settings?: CallSettings;
  ownCapabilities?: Capability[];
  isLive: boolean;
  isHLSBroadcasting: boolean;
  /**
   * setParticipants derives the remote, local and dominant participants and hasOngoingScreenShare
   * from this list and writes them together with it. Setting one of them alone would let them
   * disagree.
   */
  participants: CallParticipant[];
  remoteParticipants: CallParticipant[];
  /** The sessions whose phones this one has yet to connect to. Apart from the participants, so that their list rests. */
  awaitedSessions: string[];
  /** This phone reaches nobody, the service included. */
  isCutOff: boolean;
  /** The sessions whose phones are out of reach although this one's line is fine. */
  lostSessions: string[];
  localParticipant?: CallParticipant;
  dominantSpeaker?: CallParticipant;
  /**
   * Counts the seats of the last record, not the entries of participants, so the two can differ.
   */
  participantCount: number;
  hasOngoingScreenShare: boolean;
  incomingVideoSettings: IncomingVideoSettings;
}

/** A call of which nothing is known. */
export const EMPTY_CALL_VALUES: CallValues = {
  callingState: CallingState.IDLE,
  ringing: false,
  members: [],
  isLive: false,
  isHLSBroadcasting: false,
  participants: [],
  remoteParticipants: [],
  awaitedSessions: [],
  isCutOff: false,
  lostSessions: [],
  participantCount: 0,
  hasOngoingScreenShare: false,
  incomingVideoSettings: { isParticipantVideoEnabled: () => true },
};

export type ParticipantPatches = Record<string, Partial<CallParticipant>>;
/**
 * A missing key means that no size has been recorded for that track, whereas 0 means that it is
 * not wanted.
 */
export type WantedLines = Partial<Record<VideoTrackType, number>>;

const NO_VIDEO: WantedLines = { [TrackType.VIDEO]: 0, [TrackType.SCREEN_SHARE]: 0 };

/**
 * The store compares by identity, so a fresh Date for the same instant would count as a change.
 * The held one is returned when both give the same milliseconds. A missing or empty text gives
 * undefined.
 */
function dateOf(text: string | undefined, held?: Date) {
  if (!text) return undefined;
  return held?.getTime() === Date.parse(text) ? held : new Date(text);
}

function sessionOf(record: CallRecord): Whole<CallSession> {
  // A seat may belong to somebody who is not among the members. Then only the id is known, and the
  // user consists of nothing else.
  const userOf = (id: string) => record.members.find(({ user }) => user.id === id)?.user ?? { id };
  return {
    participants: record.seats.map((seat) => ({
      user: userOf(seat.user_id),
      user_session_id: seat.session_id,
    })),
    accepted_by: Object.fromEntries(
      record.members.flatMap(({ user, accepted_at }) => (accepted_at ? [[user.id, accepted_at]] : [])),
    ),
    live_started_at: record.live_started_at,
    live_ended_at: isLive(record) ? null : record.live_ended_at,
  };
}

/** What views know of a call. Whatever did not change keeps its identity and emits nothing. */
export class CallState extends ObservableStore<CallValues> {
  /**
   * Field initialisers run after super has returned, so the subject that these observables are
   * piped from exists by then.
   */
  readonly callingState$ = this.field('callingState');
  readonly members$ = this.field('members');
  readonly startsAt$ = this.field('startsAt');
  readonly endedAt$ = this.field('endedAt');
  readonly session$ = this.field('session');
  readonly settings$ = this.field('settings');
  readonly ownCapabilities$ = this.field('ownCapabilities');
  readonly isLive$ = this.field('isLive');
  readonly isHLSBroadcasting$ = this.field('isHLSBroadcasting');
  readonly participants$ = this.field('participants');
  readonly remoteParticipants$ = this.field('remoteParticipants');
  readonly awaitedSessions$ = this.field('awaitedSessions');
  readonly isCutOff$ = this.field('isCutOff');
  readonly lostSessions$ = this.field('lostSessions');
  readonly localParticipant$ = this.field('localParticipant');
  readonly dominantSpeaker$ = this.field('dominantSpeaker');
  readonly participantCount$ = this.field('participantCount');
  readonly hasOngoingScreenShare$ = this.field('hasOngoingScreenShare');
  readonly incomingVideoSettings$ = this.field('incomingVideoSettings');

  // Apart from the participants: a tile that is laid out must not redraw the others.
  private readonly wishes = new Map<string, WantedLines>();

  constructor(private order: SortPreset) {
    super(EMPTY_CALL_VALUES);
  }

  get callingState() {
    return this.values.callingState;
  }

  get members() {
    return this.values.members;
  }

  get createdBy() {
    return this.values.createdBy;
  }

  get createdAt() {
    return this.values.createdAt;
  }

  get endedAt() {
    return this.values.endedAt;
  }

  get session() {
    return this.values.session;
  }

  get settings() {
    return this.values.settings;
  }

  get ownCapabilities() {
    return this.values.ownCapabilities;
  }

  get participants() {
    return this.values.participants;
  }

  get remoteParticipants() {
    return this.values.remoteParticipants;
  }

  get localParticipant() {
    return this.values.localParticipant;
  }

  updateParticipant(sessionId: string, patch: Partial<CallParticipant>): void {
    this.updateParticipants({ [sessionId]: patch });
  }

  /** A field given as undefined is cleared. */
  updateParticipants(patches: ParticipantPatches): void {
    // Only held participants are mapped, so a patch for an unknown session does nothing.
    this.setParticipants(this.participants.map((held) => ({ ...held, ...patches[held.sessionId] })));
  }

  /** Records the size at which each track is shown; without one it is not wanted. */
  updateParticipantTracks(
    kind: VideoTrackKind,
    changes: Record<string, { dimension?: VideoDimension }>,
  ): void {
    for (const [sessionId, { dimension }] of Object.entries(changes)) {
      // The shorter side counts, whichever way the picture is turned: 320.5 by 180.2 gives 180.2,
      // which is rounded up to 181 lines. A missing dimension gives 0.
      const side = Math.min(dimension?.width ?? 0, dimension?.height ?? 0);
      const lines = side > 0 ? Math.ceil(side) : 0;
      // The wish for the other kind is kept, so a size for the video track leaves that of the
      // screen share as it was.
      this.wishes.set(sessionId, { ...this.wishes.get(sessionId), [TRACK_OF_KIND[kind]]: lines });
    }
  }

  wantedOf(sessionId: string): WantedLines {
    // Disabled video overrides the recorded sizes without erasing them, so they apply again once
    // it is enabled.
    if (!this.values.incomingVideoSettings.isParticipantVideoEnabled(sessionId)) return NO_VIDEO;
    return this.wishes.get(sessionId) ?? {};
  }

  setVideoEnabled(sessionId: string, isEnabled: boolean): void {
    const before = this.values.incomingVideoSettings.isParticipantVideoEnabled;
    // Without this return, repeating a choice would wrap the function once more and emit new
    // settings for nothing.
    if (before(sessionId) === isEnabled) return;
    // The new function answers for its own session and passes the others on to the former one.
    // After a and then b are disabled, a question about a goes through b's function to a's and
    // gives false.
    const isParticipantVideoEnabled = (asked: string) => (asked === sessionId ? isEnabled : before(asked));
    this.set({ incomingVideoSettings: { isParticipantVideoEnabled } });
  }

  setOutage({ isCutOff, lostSessions }: Pick<CallValues, 'isCutOff' | 'lostSessions'>): void {
    // Both go in one write, so no subscriber finds one of them new and the other still old.
    this.set({ isCutOff, lostSessions: reuse(this.values.lostSessions, lostSessions) });
  }

  setOrder(order: SortPreset): void {
    this.order = order;
    // Sorts the same participants anew. If the new order changes nothing, the held lists stay and
    // nothing is emitted.
    this.setParticipants(this.participants);
  }

  /** Those present, each with the fields that the caller knows; a participant's other fields stay. */
  replaceParticipants(present: CallParticipant[], awaited: string[] = []): void {
    const arrived = new Map(present.map((participant) => [participant.sessionId, participant]));
    const { awaitedSessions } = this.values;
    // The tile of someone who has left stays for a moment, and must not change its looks.
    const neverReached = awaitedSessions.filter((sessionId) => !arrived.has(sessionId));
    // With a and b awaited before, b and c present and c passed as awaited, the result is a and c.
    // It is written before the participants, so a newcomer already counts as awaited when the list
    // emits.
    this.set({ awaitedSessions: reuse(awaitedSessions, [...neverReached, ...awaited]) });
    const staying = this.participants.filter(({ sessionId }) => arrived.has(sessionId));
    const updated = staying.map((held) => ({ ...held, ...arrived.get(held.sessionId) }));
    // Must run before the next line, which takes those who stay out of the map and would make
    // their sizes look left over.
    for (const sessionId of this.wishes.keys()) if (!arrived.has(sessionId)) this.wishes.delete(sessionId);
    // Leaves only the newcomers in the map. The merge above still needed the others, and without
    // this step they would be listed twice.
    for (const { sessionId } of staying) arrived.delete(sessionId);
    this.setParticipants([...updated, ...arrived.values()]);
  }

  takeRecord(record: CallRecord, userId: string): void {
    const held = this.values;
    const members = record.members.map(({ user }) => ({ user_id: user.id, user }));
    // For a user who is not among the members the capabilities become undefined, not an empty
    // list.
    const own = record.members.find(({ user }) => user.id === userId);
    this.set({
      members: reuse(held.members, members),
      createdBy: reuse(held.createdBy, record.created_by),
      createdAt: dateOf(record.created_at, held.createdAt),
      startsAt: dateOf(record.starts_at, held.startsAt),
      endedAt: dateOf(record.ended_at, held.endedAt),
      session: reuse(held.session, sessionOf(record)),
      settings: reuse(held.settings, record.settings),
      ownCapabilities: reuse(held.ownCapabilities, own?.capabilities),
      isLive: isLive(record),
      participantCount: record.seats.length,
    });
  }

  private setParticipants(next: CallParticipant[]): void {
    const held = this.values;
    const byId = new Map(held.participants.map((participant) => [participant.sessionId, participant]));
    // Callers pass fresh copies, so each is matched with the held object of its session to keep an
    // unchanged one. The map call also makes a new array, so sorting in place does not touch the
    // held list.
    const sorted = next.map((each) => reuse(byId.get(each.sessionId), compact(each))).sort(this.order);
    const remote = sorted.filter(({ isLocalParticipant }) => !isLocalParticipant);
    // When nobody matches, find gives undefined, which clears a former speaker or local
    // participant. If several match, the first in the sorted order is taken.
    this.set({
      participants: sameItems(held.participants, sorted) ? held.participants : sorted,
      remoteParticipants: sameItems(held.remoteParticipants, remote) ? held.remoteParticipants : remote,
      localParticipant: sorted.find(({ isLocalParticipant }) => isLocalParticipant),
      dominantSpeaker: sorted.find(({ isDominantSpeaker }) => isDominantSpeaker),
      hasOngoingScreenShare: sorted.some(hasScreenShare),
    });
  }
}
