import type { Cancel } from '../../shared';
import type { CallService } from '../service/CallService';
import type { CallState } from '../state/CallState';
import { ConnectionQuality, hasAudio } from '../state/participants';
import type { CallTimers } from '../timing';
import { NO_SPEAKERS, nextSpeakers, qualityOf, type Reading, readStats } from './activity';
import type { Link } from './Link';
import { aloneFor, hasReturned, NO_SILENCE, nextSilence, outageOf } from './outage';
import { afterSilence, isTooSmall, nextPace, type Pace, shareOf } from './pace';

/** To one other phone. */
export interface Line {
  sessionId: string;
  link: Link;
  pace: Pace;
  /** All that had come from it at the last look. */
  received?: number;
}

interface LineWatchOptions {
  /** This phone's own. */
  sessionId: string;
  state: CallState;
  service: CallService;
  timers: CallTimers;
  /** Those that were once connected. */
  lines(): Line[];
  /** The sessions that were never connected, and whose phones the service does not reach. */
  missing(): string[];
  /** A line carries more or less than before. */
  onPace(): void;
  /** Somebody is heard again after a long silence. */
  onReturn(): void;
}

/** To find a new path: an offer, its answer and a check both ways, of which one may be lost. */
const ROUND_TRIPS_OF_A_LINK = 4;

/** Looks at the links again and again: whose line is dead, how much each one carries, and who speaks. */
export class LineWatch {
  private silence = NO_SILENCE;
  private speakers = NO_SPEAKERS;
  private cancelLook?: Cancel;
  private hasEnded = false;

  constructor(private readonly options: LineWatchOptions) {
    this.lookLater();
  }

  /** How long nothing has come from anybody, in milliseconds. */
  get aloneFor(): number {
    return aloneFor(this.silence);
  }

  /** Whether something has come from that session of late. */
  hears(sessionId: string): boolean {
    return (this.silence.quiet.get(sessionId) ?? 0) < this.options.timers.timing.silenceLimit;
  }

  end(): void {
    this.hasEnded = true;
    this.cancelLook?.();
  }

  private lookLater(): void {
    const { timers, lines } = this.options;
    const pause = timers.timing.statsInterval * Math.max(1, lines().length / 4);
    this.cancelLook = timers.after(pause, () => void this.look(pause));
  }

  private async look(after: number): Promise<void> {
    const lines = this.options.lines();
    const reports = await Promise.allSettled(lines.map(({ link }) => link.getStats()));
    if (this.hasEnded) return;
    const readings = new Map<Line, Reading>();
    for (const [index, line] of lines.entries()) {
      const report = reports[index];
      if (report?.status === 'fulfilled' && line.link.isConnected)
        readings.set(line, readStats(report.value));
    }
    this.lookLater();
    this.showOutage(lines, readings, after);
    // Screens wait for the list of participants to rest, so connecting must not change it.
    if (lines.length > 0 || this.speakers !== NO_SPEAKERS) this.showActivity(lines, readings);
  }

  private showOutage(lines: Line[], readings: Map<Line, Reading>, after: number): void {
    const { missing, service, state, timers, onReturn } = this.options;
    const { silenceLimit } = timers.timing;
    const heard = new Map<string, boolean>();
    for (const line of lines) {
      const received = readings.get(line)?.received;
      heard.set(line.sessionId, readings.has(line) && (!received || received !== line.received));
      line.received = received;
    }
    // The answer comes in time to tell whose line it is.
    if (service.isHealthy && [...heard.values()].includes(false)) service.check();
    const before = this.silence;
    const isServiceAnswering = service.isHealthy && !service.isLost;
    this.silence = nextSilence(before, { after, heard, isServiceAnswering });
    // Over a slow line its answer may still be under way, and nobody knows yet whose line is dead.
    const isAnswerDue = this.aloneFor >= silenceLimit && service.silentFor + after >= this.aloneFor;
    const linkTime = state.values.isCutOff ? ROUND_TRIPS_OF_A_LINK * service.roundTrip : 0;
    if (!isServiceAnswering || !isAnswerDue)
      state.setOutage(outageOf(this.silence, silenceLimit, missing(), linkTime));
    if (!hasReturned(before, this.silence, silenceLimit)) return;
    for (const line of lines) line.pace = afterSilence(line.pace);
    // The next tunnel may come before the other phone's socket is back.
    onReturn();
    // A socket that was opened in the tunnel waits ever longer before it sends a lost packet again.
    if (!service.isHealthy && aloneFor(before) >= silenceLimit) service.reconnect();
  }

  private spareSound(line: Line, reading: Reading): void {
    const before = line.pace;
    line.pace = nextPace(before, reading);
    const [then, now] = [shareOf(before), shareOf(line.pace)];
    if (then.share !== now.share || then.isPaused !== now.isPaused) this.options.onPace();
    if (isTooSmall(line.pace, reading)) line.link.enlarge(reading.lines);
  }

  private showActivity(lines: Line[], readings: Map<Line, Reading>): void {
    const { sessionId: own, state } = this.options;
    const { isCutOff, lostSessions } = state.values;
    const levels = new Map([[own, 0]]);
    const qualities = new Map<string, ConnectionQuality>();
    for (const line of lines) {
      const isLost = isCutOff || lostSessions.includes(line.sessionId);
      const reading = isLost ? undefined : readings.get(line);
      qualities.set(line.sessionId, reading ? qualityOf(reading) : ConnectionQuality.POOR);
      if (!reading) continue;
      this.spareSound(line, reading);
      levels.set(line.sessionId, reading.theirLevel);
      levels.set(own, Math.max(levels.get(own) ?? 0, reading.ownLevel));
    }
    // One good link shows that a bad one is not this phone's fault.
    qualities.set(own, Math.max(ConnectionQuality.UNSPECIFIED, ...qualities.values()));
    for (const participant of state.participants)
      if (!hasAudio(participant)) levels.delete(participant.sessionId);
    this.speakers = nextSpeakers(this.speakers, levels);
    const { speaking, dominant } = this.speakers;
    state.updateParticipants(
      Object.fromEntries(
        state.participants.map(({ sessionId }) => [
          sessionId,
          {
            isSpeaking: speaking.has(sessionId),
            isDominantSpeaker: sessionId === dominant,
            connectionQuality: qualities.get(sessionId) ?? ConnectionQuality.UNSPECIFIED,
          },
        ]),
      ),
    );
  }
}
