import { CONNECTION_TIMING, type Timers } from '../shared';

/** The client's pauses and limits, in milliseconds. */
export const CALL_TIMING = {
  ...CONNECTION_TIMING,
  /** A packet that was lost while a socket opened is sent again ever later, so that a new socket is quicker. */
  returnLimit: 6000,
  /** Longer than a slow line's round trip, and short, since the other phone waits. */
  pongLimit: 5000,
  /** The same, besides a round trip, when the app is in front again: it may have slept. */
  wakeLimit: 1000,
  /** How often the socket is checked, or tried again, while a call rings or runs. */
  watchInterval: 2000,
  /** How long a request waits for a connection, and then for its answer. */
  requestLimit: 10_000,
  /** How long a call goes on with neither the service nor any other phone in reach. */
  outageLimit: 50_000,
  /** How long nothing comes from a phone before the screens say so. Two that send no sound look in every 2.5 s. */
  silenceLimit: 3000,
  /** How often the service learns whose media arrive here: several times while it keeps a silent phone's seat. */
  vouchInterval: 10_000,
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
