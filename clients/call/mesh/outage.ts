import type { CallValues } from '../state/CallState';

type Outage = Pick<CallValues, 'isCutOff' | 'lostSessions'>;

/** How long nothing has come from each session that was once connected, and from the service, in milliseconds. */
export interface Silence {
  quiet: Map<string, number>;
  unanswered: number;
  /** How long the service has answered throughout. */
  answered: number;
}

/** A seat has just been taken, and so the service has answered. */
export const NO_SILENCE: Silence = { quiet: new Map(), unanswered: 0, answered: Number.POSITIVE_INFINITY };

export interface Look {
  /** Milliseconds since the last one. */
  after: number;
  /** Whether something has come from each session since then. */
  heard: Map<string, boolean>;
  isServiceAnswering: boolean;
}

export function nextSilence(
  { quiet, unanswered, answered }: Silence,
  { after, heard, isServiceAnswering }: Look,
): Silence {
  return {
    quiet: new Map([...heard].map(([id, isHeard]) => [id, isHeard ? 0 : (quiet.get(id) ?? 0) + after])),
    unanswered: isServiceAnswering ? 0 : unanswered + after,
    answered: isServiceAnswering ? answered + after : 0,
  };
}

/** How long nothing has come from anybody. */
export const aloneFor = ({ quiet }: Silence): number => Math.min(Number.POSITIVE_INFINITY, ...quiet.values());

/** Whether something has come again from a session that was silent for as long as the limit. */
export const hasReturned = (before: Silence, now: Silence, limit: number): boolean =>
  [...before.quiet].some(([id, ms]) => ms >= limit && now.quiet.get(id) === 0);

/**
 * A link tells nothing of whose line is dead. The service does: whoever it still answers is not the one. Just back, it
 * proves nothing yet, for the links take longer, by `linkTime`. `missing` are those who were never connected, and whom the
 * service does not reach either: a slow line takes many seconds to connect, and must not pass for a dead one.
 */
export function outageOf(
  { quiet, unanswered, answered }: Silence,
  limit: number,
  missing: string[] = [],
  linkTime = 0,
): Outage {
  const silent = [...quiet].filter(([, ms]) => ms >= limit).map(([id]) => id);
  const isAlone = silent.length === quiet.size && (silent.length > 0 || unanswered >= limit);
  const isCutOff = isAlone && answered < limit + linkTime;
  return { isCutOff, lostSessions: isCutOff ? [] : [...silent, ...missing] };
}
