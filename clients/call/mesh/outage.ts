import type { CallValues } from '../state/CallState';

type Outage = Pick<CallValues, 'isCutOff' | 'lostSessions'>;

/** How long nothing has come from each session, and how long the service has answered throughout, in milliseconds. */
export interface Silence {
  quiet: Map<string, number>;
  answered: number;
}

export const NO_SILENCE: Silence = { quiet: new Map(), answered: 0 };

export interface Look {
  /** Milliseconds since the last one. */
  after: number;
  /** Whether something has come from each session since then. */
  heard: Map<string, boolean>;
  isServiceAnswering: boolean;
}

export function nextSilence(
  { quiet, answered }: Silence,
  { after, heard, isServiceAnswering }: Look,
): Silence {
  return {
    quiet: new Map([...heard].map(([id, isHeard]) => [id, isHeard ? 0 : (quiet.get(id) ?? 0) + after])),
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
 * proves nothing yet, for the links take a moment longer.
 */
export function outageOf({ quiet, answered }: Silence, limit: number): Outage {
  const silent = [...quiet].filter(([, ms]) => ms >= limit).map(([id]) => id);
  const isProven = answered >= limit;
  return {
    isCutOff: !isProven && silent.length === quiet.size && (silent.length > 0 || answered === 0),
    lostSessions: isProven || silent.length < quiet.size ? silent : [],
  };
}
