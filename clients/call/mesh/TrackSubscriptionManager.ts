import type { Cancel } from '../../shared';
import type { CallTimers } from '../timing';

export enum DebounceType {
  MEDIUM = 'medium',
  IMMEDIATE = 'immediate',
}

/** Lets the tiles of one layout pass finish. */
const IMMEDIATE_MS = 20;

/** Sends the sizes that `updateParticipantTracks` has recorded. */
export class TrackSubscriptionManager {
  private readonly waiting = new Map<DebounceType, Cancel>();

  constructor(
    private readonly timers: CallTimers,
    private readonly send: () => void,
  ) {}

  /** A tile that goes off screen never holds up one that came into view. */
  apply(debounce: DebounceType): void {
    this.waiting.get(debounce)?.();
    const delay = debounce === DebounceType.IMMEDIATE ? IMMEDIATE_MS : this.timers.timing.wishDelay;
    this.waiting.set(debounce, this.timers.after(delay, this.send));
  }
}
