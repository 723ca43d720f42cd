import { nowNs, nsToMs, type TimestampNS } from '../../protocol';
import type { Cancel } from '../../shared';
import { publish } from '../store/publish';
import { StateStore } from '../store/StateStore';
import type { Timers } from '../Timers';

/** Counts down the seconds for which slow mode keeps the user from sending again. */
export class CooldownTimer {
  readonly state = new StateStore<{ cooldownRemaining?: number }>({ cooldownRemaining: 0 });
  private lastSentAt: TimestampNS = 0;
  private seconds = 0;
  private cancelTick?: Cancel;

  constructor(private readonly timers: Timers) {}

  setCooldown(seconds: number): void {
    this.seconds = seconds;
    this.tick();
  }

  noteOwnMessage(createdAt: TimestampNS): void {
    this.lastSentAt = Math.max(this.lastSentAt, createdAt);
    this.tick();
  }

  private tick(): void {
    this.cancelTick?.();
    // The phone's clock may be behind the service's.
    this.lastSentAt = Math.min(this.lastSentAt, nowNs());
    const left = Math.max(0, this.seconds * 1000 - Math.round(nsToMs(nowNs() - this.lastSentAt)));
    publish(this.state, { cooldownRemaining: Math.ceil(left / 1000) });
    if (left > 0) this.cancelTick = this.timers.after(left % 1000 || 1000, () => this.tick());
  }
}
