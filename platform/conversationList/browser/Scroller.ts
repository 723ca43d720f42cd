/** The scrolling element. It counts from the bottom, so whatever grows above the screen moves nothing. */
export class Scroller {
  /** The offset at the last `note` or move. */
  private known = 0;
  /** What the browser rounded away; lost, it would add up over many corrections. */
  private remainder = 0;

  constructor(readonly element: HTMLElement) {}

  /** The distance from the newest end. Safari reports offsets beyond the ends while it bounces. */
  get offset(): number {
    return Math.max(0, -this.element.scrollTop);
  }

  get maxOffset(): number {
    return this.element.scrollHeight - this.element.clientHeight;
  }

  /** Where the reader was before the content changed: content that shrinks drags the offset along. */
  get offsetBeforeChange(): number {
    const { offset } = this;
    return this.known > offset && offset >= this.maxOffset - 1 ? this.known : offset;
  }

  /** Takes note of the offset and says how far it has moved. */
  note(): number {
    const before = this.known;
    this.known = this.offset;
    return this.known - before;
  }

  moveTo(offset: number): void {
    if (Math.abs(offset - this.offset) > 0.01) this.element.scrollTop = -offset;
    this.note();
    const missed = offset - this.known;
    this.remainder = Math.abs(missed) < 1 ? missed : 0;
  }

  correct(from: number, shift: number): void {
    if (shift !== 0) this.moveTo(from + shift + this.remainder);
  }

  setEnabled(isEnabled: boolean): void {
    this.element.style.overflowY = isEnabled ? '' : 'hidden';
  }
}
