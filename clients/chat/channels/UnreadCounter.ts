import type { MessageRecord, ReadRecord } from '../../protocol';

/** The own unread count of a channel or thread: the service's figure, and what has arrived since it was taken. */
export class UnreadCounter {
  record?: ReadRecord;
  /** How far the user has read on this phone, ahead of the service's knowledge. */
  readUpTo?: number;
  /** Positions by message id. */
  private readonly arrivals = new Map<string, number>();

  /** Without what was read here and the service has not heard of. */
  get countOnService(): number {
    return (this.record?.unread_messages ?? 0) + this.countAfter(this.record?.version ?? 0);
  }

  get count(): number {
    return this.readUpTo === undefined ? this.countOnService : this.countAfter(this.readUpTo);
  }

  merge(record: ReadRecord): boolean {
    if (this.record && record.version < this.record.version) return false;
    this.record = record;
    // What came after the reading here is still counted from here: a chat may be read on this phone only.
    const countedUpTo = Math.min(record.version, this.readUpTo ?? record.version);
    for (const [id, position] of this.arrivals) if (position <= countedUpTo) this.arrivals.delete(id);
    return true;
  }

  /** Takes any change of a message by someone else. True when it is one more unread message. */
  note({ id, type, position }: MessageRecord, isNew: boolean): boolean {
    if (type !== 'regular') this.forget(id);
    const countedUpTo = this.readUpTo ?? this.record?.version ?? 0;
    const counts = type === 'regular' && isNew && position > countedUpTo && !this.arrivals.has(id);
    if (counts) this.arrivals.set(id, position);
    return counts;
  }

  forget(id: string): void {
    this.arrivals.delete(id);
  }

  assumeRead(upTo: number | undefined): void {
    this.readUpTo = upTo;
  }

  distrust(): void {
    this.record &&= { ...this.record, unread_messages: this.count, version: 0 };
    this.arrivals.clear();
    this.readUpTo = undefined;
  }

  private countAfter(limit: number): number {
    return [...this.arrivals.values()].filter((position) => position > limit).length;
  }
}
