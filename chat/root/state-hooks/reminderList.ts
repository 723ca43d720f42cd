import type { ReminderRecord, TimestampNS } from '../../../clients/chat';

/** Pages may be older than the events: one that brings a reminder that was since deleted or moved is not believed. */
export const withPage = (shown: ReminderRecord[], items: ReminderRecord[], touchedIds: ReadonlySet<string>) =>
  items.filter((item) => shown.includes(item) || !touchedIds.has(item.message_id));

export const withDeleted = (shown: ReminderRecord[], { message_id }: ReminderRecord) =>
  shown.filter((item) => item.message_id !== message_id);

function kindOf({ remind_at }: ReminderRecord, now: TimestampNS) {
  if (!remind_at) return 'saved';
  return remind_at < now ? 'overdue' : 'upcoming';
}

/** A filtered list shows one kind of reminder, so one that changes its kind leaves it. */
export function withUpdated(shown: ReminderRecord[], reminder: ReminderRecord, now: TimestampNS) {
  const old = shown.find((item) => item.message_id === reminder.message_id);
  return old && kindOf(old, now) !== kindOf(reminder, now) ? withDeleted(shown, reminder) : shown;
}
