import type { ChatChannel } from '../channels/ChatChannel';
import type { DravelChat } from '../DravelChat';

const MOST_CHANNELS_IN_A_REPORT = 100;

/** Tells the service what has arrived on this phone, and what was read. */
export class DeliveryReporter {
  private readonly arrivals = new Set<ChatChannel>();

  constructor(private readonly client: DravelChat) {}

  /** Cheap to call often: the count is 0 at once, and the service hears of it at most once in a while. */
  throttledMarkRead(channel: ChatChannel): void {
    channel.reads.markRead();
  }

  /** Channels that are noted in quick succession share one request. */
  noteArrival(channel: ChatChannel): void {
    const { timers } = this.client;
    if (this.arrivals.size === 0) timers.after(timers.timing.deliveryDelay, () => this.report());
    this.arrivals.add(channel);
  }

  /** Forgets what was noted; its timer ended with the connection. */
  clear(): void {
    this.arrivals.clear();
  }

  private report(): void {
    const due = [...this.arrivals].flatMap((channel) => {
      const message_id = channel.reads.undeliveredMessageId();
      return message_id ? [{ cid: channel.requireCid(), message_id }] : [];
    });
    this.arrivals.clear();
    while (due.length > 0) {
      const latest = due.splice(0, MOST_CHANNELS_IN_A_REPORT);
      // A lost report is made up for at the next arrival or reconnection.
      this.client.api.write('markDelivered', { latest }).catch(() => {});
    }
  }
}
