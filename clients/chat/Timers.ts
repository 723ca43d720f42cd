import { Timers as AnyTimers, CONNECTION_TIMING } from '../shared';

export type { Cancel } from '../shared';

/** The client's pauses and limits, in milliseconds. */
export const DEFAULT_TIMING = {
  ...CONNECTION_TIMING,
  /** How long after losing the connection a message still waits for it before it fails. */
  reconnectionGrace: 5000,
  markReadInterval: 1000,
  deliveryDelay: 200,
  /** How often a person who goes on typing is announced again. */
  typingInterval: 3000,
  typingPause: 4000,
  typingLifetime: 8000,
};
export type Timing = typeof DEFAULT_TIMING;

export class Timers extends AnyTimers<Timing> {}
