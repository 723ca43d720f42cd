import { StateStore } from '../../clients/chat';

/** The composer's measured height, by which the message list places what floats above it. */
export class MessageInputHeightStore {
  readonly store = new StateStore({ height: 0 });

  setHeight(height: number): void {
    this.store.next({ height });
  }
}
