import type { MessagePage, PageAnchor, TimestampNS } from '../../protocol';
import type { Message } from '../records';

export interface Placed {
  message: Message;
  position: number;
}

/** Every message with a position from `from` to `to` is held. The events keep a stretch that ends at the head whole. */
export interface Stretch {
  from: number;
  to: number;
  /** When the oldest of those was written that have gone from it since. */
  goneSince?: TimestampNS;
}

export const START = 0;
export const HEAD = Number.POSITIVE_INFINITY;

/** What a page vouches for: its own messages, and the way from the anchor to them. */
export function stretchOf({ messages, has_older, has_newer }: MessagePage, anchor?: PageAnchor): Stretch {
  const before = anchor && 'before' in anchor ? anchor.before : undefined;
  const after = anchor && 'after' in anchor ? anchor.after : undefined;
  const from = after ?? messages[0]?.position ?? START;
  const to = before ?? messages.at(-1)?.position ?? HEAD;
  return { from: has_older ? from : START, to: has_newer || before !== undefined ? to : HEAD };
}

/** The held messages of one list in order, and the stretches of the history in which none is missing. */
export class Timeline {
  private placed: Placed[] = [];
  private readonly byId = new Map<string, Placed>();
  /** Oldest first, none touching another. */
  stretches: Stretch[] = [];

  get head(): Stretch | undefined {
    return this.stretchAt(HEAD);
  }

  get newest(): Placed | undefined {
    return this.placed.at(-1);
  }

  get(id: string): Placed | undefined {
    return this.byId.get(id);
  }

  stretchAt(position: number): Stretch | undefined {
    return this.stretches.find(({ from, to }) => from <= position && position <= to);
  }

  within({ from, to }: Stretch): Placed[] {
    const start = this.countWhile((position) => position < from);
    const end = this.countWhile((position) => position <= to);
    return this.placed.slice(start, end);
  }

  cover({ from, to }: Stretch): void {
    const touching = this.stretches.filter((held) => held.from <= to && from <= held.to);
    const joined = {
      from: Math.min(from, touching[0]?.from ?? from),
      to: Math.max(to, touching.at(-1)?.to ?? to),
      goneSince: touching.find(({ goneSince }) => goneSince)?.goneSince,
    };
    const apart = this.stretches.filter((held) => !touching.includes(held));
    this.stretches = [...apart, joined].sort((a, b) => a.from - b.from);
  }

  /** Adds or replaces by id. Of equal positions the one that came later stands later. */
  put(item: Placed): void {
    const held = this.byId.get(item.message.id);
    if (held?.position === item.position) {
      this.placed[this.indexOf(held)] = item;
    } else {
      this.remove(item.message.id);
      const index = this.countWhile((position) => position <= item.position);
      this.placed.splice(index, 0, item);
    }
    this.byId.set(item.message.id, item);
  }

  remove(id: string): boolean {
    const held = this.byId.get(id);
    if (held) this.placed.splice(this.indexOf(held), 1);
    return this.byId.delete(id);
  }

  /** Its stretch still reaches back to a message that is about to go. */
  noteGone({ message, position }: Placed): void {
    const stretch = this.stretchAt(position);
    if (stretch) stretch.goneSince = Math.min(stretch.goneSince ?? HEAD, message.created_at);
  }

  /** Gives up the history before a position, and gives the messages that went. */
  dropBefore(position: number, keep: (item: Placed) => boolean): Placed[] {
    const dropped = this.placed.filter((item) => item.position < position && !keep(item));
    for (const { message } of dropped) this.byId.delete(message.id);
    this.placed = this.placed.filter(({ message }) => this.byId.has(message.id));
    this.stretches = this.stretches
      .filter(({ to }) => to >= position)
      .map(({ from, to }) => ({ from: Math.max(from, position), to }));
    return dropped;
  }

  /** Forgets every stretch, and every message that is not to be kept. */
  clear(keep: (item: Placed) => boolean): void {
    this.dropBefore(HEAD, keep);
    this.stretches = [];
  }

  private indexOf(item: Placed): number {
    const first = this.countWhile((position) => position < item.position);
    return this.placed.indexOf(item, first);
  }

  private countWhile(holds: (position: number) => boolean): number {
    let low = 0;
    let high = this.placed.length;
    while (low < high) {
      const middle = (low + high) >>> 1;
      if (holds(this.placed[middle]?.position ?? HEAD)) low = middle + 1;
      else high = middle;
    }
    return low;
  }
}
