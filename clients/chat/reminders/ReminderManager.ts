import { nowNs, nsToMs, type ReminderRecord, type Seq, type TimestampNS } from '../../protocol';
import type { Cancel } from '../../shared';
import type { DravelChat } from '../DravelChat';
import { type ListPage, LiveList } from '../store/LiveList';
import { StateStore } from '../store/StateStore';
import { passing, type ReminderFilters } from './reminderFilters';

const PAGE_SIZE = 25;
const TICK_MS = 60_000;

/** Without `remind_at` the message is saved for later. It is overdue when `timeLeftMs` is 0 or below. */
type ReminderState = { remind_at?: TimestampNS | null; timeLeftMs?: number };

export interface Reminder {
  state: StateStore<ReminderState>;
}

type Records = ReadonlyMap<string, ReminderRecord>;

/** The list with one more reminder, by the time at which they fall due. */
export const withReminder = (list: ReminderRecord[], reminder: ReminderRecord) =>
  [...list.filter(({ message_id }) => message_id !== reminder.message_id), reminder].sort((a, b) =>
    a.remind_at && b.remind_at ? a.remind_at - b.remind_at : 0,
  );

class ReminderPaginator extends LiveList<ReminderRecord> {
  private wanted?: ReminderFilters;
  /** As of the last page that was asked for. */
  private isWanted = passing();

  constructor(private readonly client: DravelChat) {
    super();
  }

  get filters(): ReminderFilters | undefined {
    return this.wanted;
  }

  /** Empties the list, so that the next page is the first one under these. */
  set filters(filters: ReminderFilters | undefined) {
    if (filters === this.wanted) return;
    this.wanted = filters;
    this.clear();
  }

  /** One that moved within the filters stays as it is: readers judge by its old record whether it still belongs. */
  revise(before: Records, now: Records): void {
    if (!this.isInitialized && !this.isLoading) return;
    const belongs = (records: Records, { message_id }: ReminderRecord) => {
      const record = records.get(message_id);
      return record !== undefined && this.isWanted(record);
    };
    const isNew = (reminder: ReminderRecord) => belongs(now, reminder) && !belongs(before, reminder);
    const isGone = (reminder: ReminderRecord) => belongs(before, reminder) && !belongs(now, reminder);
    const created = [...now.values()].filter(isNew);
    this.change((held) =>
      created.reduce(
        withReminder,
        held.filter((reminder) => !isGone(reminder)),
      ),
    );
  }

  protected async fetchPage(next?: string): Promise<ListPage<ReminderRecord>> {
    const isWanted = passing(this.filters);
    this.isWanted = isWanted;
    const page = await this.client.api.request('queryReminders', { limit: PAGE_SIZE, next });
    const items = page.reminders.filter(isWanted);
    // The service gives all of the user's reminders, so a page may bring none of the wanted ones.
    return items.length === 0 && page.next ? this.fetchPage(page.next) : { items, next: page.next };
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
  private records: Records = new Map();
  /** The number of the last change to each reminder, by message id: the records have no version. */
  private readonly changes = new Map<string, Seq>();
  private isSubscribed = false;
  private isTiming = false;
  private cancelTick?: Cancel;

  /** Listens before any view can, so a reminder is in the map when their listeners run. */
  constructor(private readonly client: DravelChat) {
    this.paginator = new ReminderPaginator(client);
    client.on('reminders.loaded', ({ reminders }) => {
      this.changes.clear();
      this.replaceAll(reminders);
    });
    client.on('reminder.created', ({ reminder }) => this.put(reminder));
    client.on('reminder.updated', ({ reminder }) => this.put(reminder));
    client.on('reminder.deleted', ({ reminder }) => this.remove(reminder.message_id));
  }

  all(): ReminderRecord[] {
    return [...this.records.values()];
  }

  /** False for a change that a later one has overtaken, as an answer may overtake the socket. */
  admits({ message_id }: ReminderRecord, seq: Seq): boolean {
    const isNewer = seq > (this.changes.get(message_id) ?? 0);
    if (isNewer) this.changes.set(message_id, seq);
    return isNewer;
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
    const before = this.records;
    this.records = new Map(records.map((record) => [record.message_id, record]));
    this.paginator.revise(before, this.records);
    this.publish();
  }

  private put(record: ReminderRecord): void {
    this.replaceAll([...new Map(this.records).set(record.message_id, record).values()]);
  }

  private remove(messageId: string): void {
    this.replaceAll(this.all().filter(({ message_id }) => message_id !== messageId));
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
