import { StateStore } from './StateStore';

/** Tells those who listen now, and leaves nothing behind for those who subscribe later. */
export class SignalStore {
  readonly state = new StateStore<{ signal?: number }>({});
  private count = 0;

  signal(): void {
    this.count += 1;
    this.state.next({ signal: this.count });
    this.state.next({ signal: undefined });
  }
}
