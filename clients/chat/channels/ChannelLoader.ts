import type { DravelChat } from '../DravelChat';
import { DEFAULT_CHANNEL_LIST_MESSAGE_LIMIT } from '../messages/MessagePaginator';
import { statusOf } from '../transport/Api';
import { idOfCid } from './channelIds';

const LOADS_AT_ONCE = 6;

/** Fetches, unasked, the channels that are new to this phone or can no longer be trusted, until it has them. */
export class ChannelLoader {
  private readonly wanted = new Set<string>();
  private running?: Promise<void>;

  constructor(private readonly client: DravelChat) {}

  request(cid: string): void {
    this.wanted.add(cid);
    void this.run();
  }

  /** Settles when nothing is wanted any more, or the connection is gone; a reconnection calls it again. */
  run(): Promise<void> {
    this.running ??= this.drain();
    return this.running;
  }

  clear(): void {
    this.wanted.clear();
  }

  private async drain(): Promise<void> {
    const { timers, wsConnection, channelManager } = this.client;
    const isActive = (cid: string) => Number(channelManager.get(cid)?.state.active ?? false);
    // Lets the frame that asked be applied to its end.
    await Promise.resolve();
    for (let failures = 0; this.wanted.size > 0 && wsConnection.isHealthy; ) {
      const next = [...this.wanted].sort((a, b) => isActive(b) - isActive(a)).slice(0, LOADS_AT_ONCE);
      const results = await Promise.all(next.map((cid) => this.load(cid)));
      if (results.includes(false)) await timers.sleep(timers.retryPause(failures++));
    }
    this.running = undefined;
  }

  /** False when it is to be tried again. */
  private async load(cid: string): Promise<boolean> {
    const { api, batch, channelManager } = this.client;
    const message_limit =
      channelManager.get(cid)?.messagePaginator.pageSize ?? DEFAULT_CHANNEL_LIST_MESSAGE_LIMIT;
    const query = { id: idOfCid(cid), message_limit };
    this.wanted.delete(cid);
    try {
      await api.read('watchChannel', query, (snapshot) => {
        // Whatever asked for it meanwhile is applied over this answer, and asks again if it must.
        this.wanted.delete(cid);
        channelManager.applySnapshot(snapshot, snapshot.seq);
      });
      return true;
    } catch (error) {
      const status = statusOf(error);
      if (status !== 403 && status !== 404) {
        if (api.session) this.wanted.add(cid);
        return false;
      }
      const channel = channelManager.get(cid);
      if (channel?.initialized && channel.replica.isStale) batch.run(() => channel.replica.remove());
      return true;
    }
  }
}
