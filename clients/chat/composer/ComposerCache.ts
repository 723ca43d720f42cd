import type { MessageComposer } from './MessageComposer';

const MOST_COMPOSERS = 32;

/** Keeps the composers of the latest edits beyond their screen. */
export class ComposerCache {
  private readonly composers = new Map<string, MessageComposer>();

  get(tag: string): MessageComposer | undefined {
    return this.composers.get(tag);
  }

  add(tag: string, composer: MessageComposer): void {
    this.composers.set(tag, composer);
    const [oldest] = this.composers.keys();
    if (oldest && this.composers.size > MOST_COMPOSERS) this.composers.delete(oldest);
  }

  clear(): void {
    this.composers.clear();
  }
}
