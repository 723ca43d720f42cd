/** A phone's processor. It sleeps with the screen, and holds the app's every turn, unless something keeps it awake. */
export class Power {
  private isDark = false;
  private readonly locks = new Set<object>();
  private held: (() => void)[] = [];

  /** As a wake lock, until the undo that it returns. */
  keepOn(): () => void {
    const lock = {};
    this.locks.add(lock);
    this.resume();
    return () => void this.locks.delete(lock);
  }

  darken() {
    this.isDark = true;
  }

  light() {
    this.isDark = false;
    this.resume();
  }

  /** Does it now, or once the processor is awake. */
  run(work: () => void) {
    if (this.isDark && this.locks.size === 0) this.held.push(work);
    else work();
  }

  private resume() {
    for (const work of this.held.splice(0)) this.run(work);
  }
}
