import type { CallServerFrame, TimestampNS } from '../../clients/protocol';
import type { Clock } from '../core/clock';
import type { Holder } from './rules';

/** One phone's socket. */
export interface Line {
  userId: string;
  phoneId: string;
  /** The name under which the phone reaches this server. */
  host: string;
  /** False until its welcome is out, which tells of everything before. */
  isLive: boolean;
  /** The session in which this socket holds a seat, by call. */
  sessions: Map<string, string>;
  /** Those that have left on a newer socket of the phone: what this one still brings of them is too late. */
  leftSessions: string[];
  send(frame: CallServerFrame): void;
  refuse(sentence: string): void;
}

/** A phone leaves a few calls at most before its lost socket is found dead. */
const MOST_LEFT = 100;

const keyOf = (cid: string, sessionId: string) => `${cid} ${sessionId}`;

/** The open sockets, and which seats they hold. A stored seat without one is absent, as all are after a restart. */
export class Lines {
  private readonly open = new Set<Line>();
  private readonly absentSince = new Map<string, TimestampNS>();
  /** When the app of a seat's phone has started anew. */
  private readonly newStarts = new Map<string, TimestampNS>();
  private readonly startedAt: TimestampNS;

  constructor(private readonly clock: Clock) {
    this.startedAt = clock.uptime();
  }

  add(line: Line) {
    this.open.add(line);
  }

  /** `silentFor` is how long nothing had been heard of it. */
  remove(line: Line, silentFor: TimestampNS) {
    this.open.delete(line);
    for (const [cid, sessionId] of line.sessions) this.markAbsent(cid, sessionId, silentFor);
  }

  send(userIds: string[], frame: CallServerFrame) {
    for (const line of this.open) if (line.isLive && userIds.includes(line.userId)) line.send(frame);
  }

  refusePhone(phoneId: string, sentence: string) {
    for (const line of this.open) if (line.phoneId === phoneId) line.refuse(sentence);
  }

  /** The phone's earlier socket may not have been found dead yet: the newer one takes over. */
  bind(line: Line, cid: string, sessionId: string) {
    const lines = [...this.open];
    const holder = this.lineOf(cid, { sessionId });
    // What the earlier one still had on its way may come after that.
    if (holder && lines.indexOf(holder) > lines.indexOf(line)) return;
    const earlier = line.sessions.get(cid);
    if (earlier) this.markAbsent(cid, earlier);
    this.unbind(cid, sessionId);
    if (this.open.has(line)) line.sessions.set(cid, sessionId);
    else this.markAbsent(cid, sessionId);
  }

  unbind(cid: string, sessionId: string) {
    this.absentSince.delete(keyOf(cid, sessionId));
    this.newStarts.delete(keyOf(cid, sessionId));
    this.lineOf(cid, { sessionId })?.sessions.delete(cid);
  }

  lineOf(cid: string, { sessionId }: Pick<Holder, 'sessionId'>): Line | undefined {
    return [...this.open].find(({ sessions }) => sessions.get(cid) === sessionId);
  }

  /** That may be told before what an earlier socket still has on its way. One that has closed since is told again. */
  noteLeft(line: Line, sessionId: string) {
    if (!this.open.has(line)) return;
    for (const earlier of this.open) {
      if (earlier === line) break;
      if (earlier.phoneId === line.phoneId)
        earlier.leftSessions = [...earlier.leftSessions.slice(1 - MOST_LEFT), sessionId];
    }
  }

  absentFor(cid: string, seat: Holder): TimestampNS {
    if (this.lineOf(cid, seat)) return 0;
    return this.clock.uptime() - (this.absentSince.get(keyOf(cid, seat.sessionId)) ?? this.startedAt);
  }

  /** Somebody else still hears this seat, if its own socket is gone. */
  vouchFor(cid: string, seat: Holder) {
    if (!this.lineOf(cid, seat)) this.markAbsent(cid, seat.sessionId);
  }

  /** The app of the seat's phone has started anew: the seat is dead, unless another window holds it. */
  noteNewStart(cid: string, { sessionId }: Holder) {
    this.newStarts.set(keyOf(cid, sessionId), this.clock.uptime());
  }

  /** How long ago that was, if nothing has been heard of the seat since. */
  abandonedFor(cid: string, seat: Holder): TimestampNS | undefined {
    const startedAt = this.newStarts.get(keyOf(cid, seat.sessionId));
    if (startedAt === undefined || this.lineOf(cid, seat)) return undefined;
    const sinceStart = this.clock.uptime() - startedAt;
    return this.absentFor(cid, seat) >= sinceStart ? sinceStart : undefined;
  }

  private markAbsent(cid: string, sessionId: string, already = 0) {
    this.absentSince.set(keyOf(cid, sessionId), this.clock.uptime() - already);
  }
}
