import type { ClientConfig } from '../ClientConfig';
import { publish } from '../store/publish';
import { StateStore } from '../store/StateStore';

/** Starts reporting whether the device has a network; its result stops it. */
export type StatusReporter = (report: (online: boolean) => void) => () => void;

/** Runs whichever reporter the configuration holds, except while the user is disconnected. */
export class NetworkConnection {
  readonly state = new StateStore<{ isOnline?: boolean }>({});
  private isWanted = true;
  private running?: { reporter: StatusReporter; stop(): void };

  constructor(private readonly config: ClientConfig) {
    config.state.subscribe(() => this.follow());
  }

  setWanted(isWanted: boolean): void {
    this.isWanted = isWanted;
    this.follow();
  }

  private follow(): void {
    const configured = this.config.getConfig('client')?.networkConnection?.statusReporter;
    const reporter = this.isWanted ? configured : undefined;
    if (reporter === this.running?.reporter) return;
    this.running?.stop();
    this.running = reporter && { reporter, stop: reporter((isOnline) => publish(this.state, { isOnline })) };
  }
}
