import type { MessageComposer } from './MessageComposer';

const MOST_COMPOSERS = 32;

/** Keeps the composers of the latest edits beyond their screen. */
export class ComposerCache {
  private readonly composers = new Map<string, MessageComposer>();

  get(tag: string): MessageComposer | undefined {
    const composer = this.composers.get(tag);
    if (composer) this.add(tag, composer);
    return composer;
  }

  /** It counts as the latest from now on. */
  add(tag: string, composer: MessageComposer): void {
    this.composers.delete(tag);
    this.composers.set(tag, composer);
    const [oldest] = this.composers.keys();
    if (oldest && this.composers.size > MOST_COMPOSERS) this.composers.delete(oldest);
  }

  clear(): void {
    this.composers.clear();
  }
}
