/** The longest time from one tap of a slow hand to the next. */
const SLOW_TAP_MS = 1000;
/** How far from the first tap the second one lands at most. */
const STRAY = 40;

export interface Press {
  /** In milliseconds, from any beginning. */
  at: number;
  x: number;
  y: number;
}

/**
 * A press counts only for what stood under the finger when it was aimed. The second half of a double tap was aimed
 * with the first one: where something else has come to that place since, it does nothing.
 */
export class Aim {
  /** Whether the last press counted. */
  isTrue = true;
  private first?: Press;
  private isRenewed = false;

  /** Something else may stand under the finger from now on. */
  readonly renew = () => {
    this.isRenewed = true;
  };

  /** Takes note of a press that has just begun, and says whether it counts. */
  take(press: Press): boolean {
    this.isTrue = !this.isRenewed || !this.isSecondHalf(press);
    if (this.isTrue) {
      this.first = press;
      this.isRenewed = false;
    }
    return this.isTrue;
  }

  /** The next press is known to be a new one, whatever the last was. */
  forget() {
    this.first = undefined;
  }

  private isSecondHalf({ at, x, y }: Press) {
    const { first } = this;
    if (!first || at - first.at >= SLOW_TAP_MS) return false;
    return Math.hypot(x - first.x, y - first.y) < STRAY;
  }
}
