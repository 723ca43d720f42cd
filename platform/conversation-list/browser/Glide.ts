const DURATION_MS = 250;
/** A farther goal is not travelled to: the rows between would have to be drawn only to rush by. */
const FAR_SCREENS = 1.5;
/** Short enough for a far row to be on screen from the first frame, long enough to show the direction. */
const RUN_UP_SCREENS = 0.4;

const prefersStillness = () => matchMedia('(prefers-reduced-motion: reduce)').matches;

/** A scroll of the list's own. Its goal is asked for anew at each step, since rows get their heights on the way. */
export class Glide {
  private distance: number;
  private startedAt?: number;
  private progress = 0;

  constructor(
    readonly goal: () => number,
    { animated, from, screen }: { animated: boolean; from: number; screen: number },
  ) {
    const distance = animated && !prefersStillness() ? from - goal() : 0;
    const isFar = Math.abs(distance) > FAR_SCREENS * screen;
    this.distance = isFar ? Math.sign(distance) * RUN_UP_SCREENS * screen : distance;
  }

  get offset(): number {
    return this.goal() + this.distance * (1 - this.progress) ** 3;
  }

  get hasArrived(): boolean {
    return this.progress === 1;
  }

  /** Only before the first step: later it would show as a jerk. */
  lengthen(extra: number): void {
    if (this.progress === 0 && this.distance !== 0) this.distance += extra;
  }

  advance(now: number): void {
    this.startedAt ??= now;
    this.progress = this.distance === 0 ? 1 : Math.min(1, (now - this.startedAt) / DURATION_MS);
  }
}
