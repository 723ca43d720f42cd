import { Timers as AnyTimers, CONNECTION_TIMING } from '../shared';

/** The client's pauses and limits, in milliseconds. */
export const DEFAULT_TIMING = {
  ...CONNECTION_TIMING,
  /** How long a message that was sent at once waits for the card of its link. */
  linkCardLimit: 3000,
  /** How long a text that someone has paused in is kept from the draft of another phone. */
  draftShelter: 20_000,
  /** How long changes gather before they are written to an offline store. */
  storeDelay: 250,
  markReadInterval: 1000,
  deliveryDelay: 200,
  /** How often a person who goes on typing is announced again. */
  typingInterval: 3000,
  typingPause: 4000,
  typingLifetime: 8000,
};
export type Timing = typeof DEFAULT_TIMING;

export class Timers extends AnyTimers<Timing> {}
