import type { Cancel } from '../../shared';
import { publish } from '../store/publish';
import { StateStore } from '../store/StateStore';
import type { Timers } from '../Timers';

export interface FocusSignal {
  messageId: string;
  /** New with each jump, also to the same message. */
  token: unknown;
}

/** Names the message that a list is to scroll to and highlight. */
export class MessageFocus {
  readonly store = new StateStore<{ signal?: FocusSignal }>({});
  private lifetime = 0;
  private count = 0;
  private cancelClear?: Cancel;

  constructor(private readonly timers: Timers) {}

  get signal(): FocusSignal | undefined {
    return this.store.getLatestValue().signal;
  }

  set(messageId: string, lifetime: number): void {
    this.lifetime = lifetime;
    this.count += 1;
    this.replace({ messageId, token: this.count });
  }

  /** The lifetime counts from the moment when the list has arrived. */
  scheduleClear(token: unknown): void {
    if (!this.signal || token !== this.signal.token) return;
    this.cancelClear ??= this.timers.after(this.lifetime, () => this.clear());
  }

  clear(): void {
    this.replace(undefined);
  }

  private replace(signal?: FocusSignal): void {
    this.cancelClear?.();
    this.cancelClear = undefined;
    publish(this.store, { signal });
  }
}
