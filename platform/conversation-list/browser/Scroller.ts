const NEAR_TOP_SCREENS = 1.5;
const HEADROOM_SCREENS = 20;

export interface ListElements {
  /** The rows with both ends. */
  content: HTMLElement;
  /** What stands below row 0. */
  header: HTMLElement;
  scroller: HTMLElement;
  /** Holds the content at its bottom, and may be higher. */
  track: HTMLElement;
}

/** The scrolling element. It counts from the bottom, so whatever grows above the screen moves nothing. */
export class Scroller {
  /** The offset at the last `note` or move. */
  private known = 0;
  /** What the browser rounded away; lost, it would add up over many corrections. */
  private remainder = 0;

  private trackHeight = 0;
  readonly element: HTMLElement;

  constructor(private readonly parts: ListElements) {
    this.element = parts.scroller;
  }

  get contentHeight(): number {
    return this.parts.content.offsetHeight;
  }

  /** The distance from the newest end. Safari reports offsets beyond the ends while it bounces. */
  get offset(): number {
    return Math.max(0, -this.element.scrollTop);
  }

  get maxOffset(): number {
    return this.contentHeight - this.element.clientHeight;
  }

  /** Where the reader was before the content changed: content that shrinks drags the offset along. */
  get offsetBeforeChange(): number {
    const { offset } = this;
    return this.known > offset && offset >= this.maxOffset - 1 ? this.known : offset;
  }

  /** Whether nobody has scrolled since the last `note` or move. */
  get isWhereItWasPut(): boolean {
    return this.offset === this.known;
  }

  /** Whether somebody has scrolled up since then. */
  get hasRisen(): boolean {
    return this.offset > this.known;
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

  /** A step of a glide. It may lie beyond what can be scrolled: below the newest end, or in a list that is short. */
  slideTo(offset: number): void {
    this.moveTo(offset);
    const missed = offset - this.known;
    this.displace(Math.abs(missed) < 1 ? 0 : missed);
  }

  displace(down: number): void {
    this.parts.content.style.translate = down ? `0 ${down}px` : '';
  }

  correct(from: number, shift: number): void {
    if (shift !== 0) this.moveTo(from + shift + this.remainder);
  }

  /**
   * When what it scrolls changes its height, Chromium ends a smooth scroll and paints everything anew. So far
   * from the top the track has room to spare, and rows get their heights inside it.
   */
  fitTrack(): void {
    const { contentHeight, element, maxOffset, offset } = this;
    const isNearTop = maxOffset - offset < NEAR_TOP_SCREENS * element.clientHeight;
    const roomy =
      this.trackHeight >= contentHeight
        ? this.trackHeight
        : contentHeight + HEADROOM_SCREENS * element.clientHeight;
    const height = isNearTop ? 0 : roomy;
    if (height === this.trackHeight) return;
    this.trackHeight = height;
    this.parts.track.style.minHeight = `${height}px`;
  }

  setEnabled(isEnabled: boolean): void {
    this.element.style.overflowY = isEnabled ? '' : 'hidden';
  }
}
