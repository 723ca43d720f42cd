import { nowNs, nsToMs, type ReminderRecord, type TimestampNS } from '../../protocol';
import type { Cancel } from '../../shared';
import type { DravelChat } from '../DravelChat';
import { LiveList } from '../store/LiveList';
import { StateStore } from '../store/StateStore';

const PAGE_SIZE = 25;
const TICK_MS = 60_000;

/** Without `remind_at` the message is saved for later. It is overdue when `timeLeftMs` is 0 or below. */
type ReminderState = { remind_at?: TimestampNS | null; timeLeftMs?: number };

export interface Reminder {
  state: StateStore<ReminderState>;
}

class ReminderPaginator extends LiveList<ReminderRecord> {
  filters?: Record<string, unknown>;

  constructor(private readonly client: DravelChat) {
    super();
  }

  protected async fetchPage(next?: string) {
    const page = await this.client.api.request('queryReminders', { limit: PAGE_SIZE, next });
    return { items: page.reminders, next: page.next };
  }

  protected idOf({ message_id }: ReminderRecord) {
    return message_id;
  }
}

const timeLeft = (at?: TimestampNS | null) => (at ? Math.round(nsToMs(at - nowNs())) : undefined);
const remindAtOf = (reminder: Reminder) => reminder.state.getLatestValue().remind_at;

export class ReminderManager {
  /** By message id. */
  readonly state = new StateStore<{ reminders: Map<string, Reminder> }>({ reminders: new Map() });
  readonly paginator: ReminderPaginator;
  private records = new Map<string, ReminderRecord>();
  private isSubscribed = false;
  private isTiming = false;
  private cancelTick?: Cancel;

  /** Listens before any view can, so a reminder is in the map when their listeners run. */
  constructor(private readonly client: DravelChat) {
    this.paginator = new ReminderPaginator(client);
    client.on('reminders.loaded', ({ reminders }) => this.replaceAll(reminders));
    client.on('reminder.created', ({ reminder }) => this.put(reminder));
    client.on('reminder.updated', ({ reminder }) => this.put(reminder));
    client.on('reminder.deleted', ({ reminder }) => this.remove(reminder.message_id));
  }

  all(): ReminderRecord[] {
    return [...this.records.values()];
  }

  /** From now on `state` follows the service. */
  registerSubscriptions(): void {
    this.isSubscribed = true;
    this.publish();
  }

  unregisterSubscriptions(): void {
    this.isSubscribed = false;
  }

  initTimers(): void {
    this.isTiming = true;
    this.tick();
  }

  clearTimers(): void {
    this.isTiming = false;
    this.cancelTick?.();
  }

  /** Nothing of one user is left for the next. */
  clear(): void {
    this.paginator.clear();
    this.replaceAll([]);
  }

  queryNextReminders(): Promise<void> {
    return this.paginator.toTail();
  }

  private replaceAll(records: ReminderRecord[]): void {
    this.records = new Map(records.map((record) => [record.message_id, record]));
    this.publish();
  }

  private put(record: ReminderRecord): void {
    this.records.set(record.message_id, record);
    this.publish();
  }

  private remove(messageId: string): void {
    this.records.delete(messageId);
    this.publish();
  }

  private publish(): void {
    if (!this.isSubscribed) return;
    const held = this.state.getLatestValue().reminders;
    const reminders = new Map<string, Reminder>();
    for (const [id, { remind_at = null }] of this.records) {
      const known = held.get(id);
      const fresh = { state: new StateStore<ReminderState>({ remind_at, timeLeftMs: timeLeft(remind_at) }) };
      reminders.set(id, known && remindAtOf(known) === remind_at ? known : fresh);
    }
    if (held.size === reminders.size && [...held].every(([id, each]) => reminders.get(id) === each)) return;
    this.state.next({ reminders });
    if (this.isTiming) this.tick();
  }

  /** Counts down by the minute, and once more at the moment when a reminder falls due. */
  private tick(): void {
    this.cancelTick?.();
    const delays: number[] = [];
    for (const reminder of this.state.getLatestValue().reminders.values()) {
      const timeLeftMs = timeLeft(remindAtOf(reminder));
      if (timeLeftMs === undefined) continue;
      reminder.state.partialNext({ timeLeftMs });
      delays.push(timeLeftMs > 0 ? timeLeftMs : TICK_MS);
    }
    if (delays.length)
      this.cancelTick = this.client.timers.after(Math.min(TICK_MS, ...delays), () => this.tick());
  }
}
