import type { DravelChat } from '../DravelChat';
import { mayPass } from '../transport/Api';

/**
 * Notices that the line is back while the socket rests, as behind another tab: by a small question now and then, for all
 * that waits together.
 */
export class Lookout {
  private looking?: Promise<boolean>;

  constructor(private readonly client: DravelChat) {}

  /** Settles once the service can be reached. Gives whether it could not be meanwhile. */
  untilReached(): Promise<boolean> {
    this.looking ??= this.look().finally(() => {
      this.looking = undefined;
    });
    return this.looking;
  }

  private async look(): Promise<boolean> {
    const { api, timers, wsConnection } = this.client;
    for (let wasMissing = false; ; wasMissing = true) {
      await timers.sleep(timers.timing.pingInterval);
      if (!api.session || wsConnection.isHealthy) return true;
      const isRefused = wsConnection.state.getLatestValue().refusal !== undefined;
      if (wsConnection.isResting && !isRefused && (await this.ask())) return wasMissing;
    }
  }

  private ask(): Promise<boolean> {
    return this.client.getAppSettings().then(
      () => true,
      // A refusal is an answer as well. What waits will meet the same, and deals with it.
      (error) => !mayPass(error),
    );
  }
}
