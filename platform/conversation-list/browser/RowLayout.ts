const FIRST_GUESS = 64;
/** Keeps a run of hidden rows from making every later guess so small that a screen takes hundreds of rows. */
const SMALLEST_GUESS = 24;

/** Row indices, both included. It is empty when `last` is below `first`. */
export interface Span {
  first: number;
  last: number;
}

export function indicesOf({ first, last }: Span) {
  const indices: number[] = [];
  for (let index = first; index <= last; index++) indices.push(index);
  return indices;
}

/**
 * Where each row stands, counted from the lower edge of row 0. A row keeps the guess that it was first given
 * until it is measured, so positions change through measuring only.
 */
export class RowLayout {
  private readonly indices = new Map<string, number>();
  private readonly heights: Float64Array;
  private readonly isMeasured: Uint8Array;
  private readonly starts: Float64Array;
  /** `starts` is right up to this index. */
  private summed = 0;

  constructor(
    readonly keys: readonly string[] = [],
    earlier?: RowLayout,
  ) {
    this.heights = new Float64Array(keys.length).fill(earlier?.guess() ?? FIRST_GUESS);
    this.isMeasured = new Uint8Array(keys.length);
    this.starts = new Float64Array(keys.length + 1);
    keys.forEach((key, index) => {
      this.indices.set(key, index);
      const was = earlier?.indexOf(key);
      if (!earlier || was === undefined) return;
      this.heights[index] = earlier.heightOf(was);
      this.isMeasured[index] = earlier.isMeasured[was] ?? 0;
    });
  }

  get count(): number {
    return this.keys.length;
  }

  indexOf(key: string): number | undefined {
    return this.indices.get(key);
  }

  keyAt(index: number): string {
    return this.keys[index] ?? '';
  }

  heightOf(index: number): number {
    return this.heights[index] ?? 0;
  }

  /** The lower edge of a row; of `count`, the height of all rows. */
  startOf(index: number): number {
    for (; this.summed < index; this.summed++) {
      this.starts[this.summed + 1] = (this.starts[this.summed] ?? 0) + this.heightOf(this.summed);
    }
    return this.starts[index] ?? 0;
  }

  measure(key: string, height: number): void {
    const index = this.indexOf(key);
    if (index === undefined) return;
    this.isMeasured[index] = 1;
    if (height === this.heights[index]) return;
    this.heights[index] = height;
    this.summed = Math.min(this.summed, index);
  }

  /** The rows that touch the stretch between two positions. */
  between(from: number, to: number): Span {
    return {
      first: this.firstWhere((index) => this.startOf(index + 1) >= from),
      last: this.firstWhere((index) => this.startOf(index) > to) - 1,
    };
  }

  private firstWhere(holds: (index: number) => boolean): number {
    let [low, high] = [0, this.count];
    while (low < high) {
      const middle = (low + high) >> 1;
      if (holds(middle)) high = middle;
      else low = middle + 1;
    }
    return low;
  }

  private guess(): number {
    let [sum, measured] = [0, 0];
    for (let index = 0; index < this.count; index++) {
      if (!this.isMeasured[index]) continue;
      sum += this.heightOf(index);
      measured += 1;
    }
    return measured ? Math.max(SMALLEST_GUESS, Math.round(sum / measured)) : FIRST_GUESS;
  }
}
