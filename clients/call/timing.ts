import { CONNECTION_TIMING, type Timers } from '../shared';

/** The client's pauses and limits, in milliseconds. */
export const CALL_TIMING = {
  ...CONNECTION_TIMING,
  /** Short enough for a second try before the seat is lost. */
  returnLimit: 6000,
  /** Longer than a slow line's round trip, and short, since a seat is not kept long. */
  pongLimit: 5000,
  /** How often the socket is checked, or tried again, while a call rings or runs: a seat is not kept long. */
  watchInterval: 2000,
  /** How long a request waits for a connection, and then for its answer. */
  requestLimit: 10_000,
  /** How long a call goes on with neither the service nor any other phone in reach. */
  outageLimit: 20_000,
  /** How long two phones try to connect before they look for new paths. */
  linkPatience: 5000,
  /** How long a new link sends a small picture, while it finds out what the line carries. */
  warmUp: 2000,
  /** For up to four links. Longer than the screens wait for a list of participants to come to rest. */
  statsInterval: 500,
  wishDelay: 600,
};
export type CallTiming = typeof CALL_TIMING;
export type CallTimers = Timers<CallTiming>;
