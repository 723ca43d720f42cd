/*
 * Keeps at most one reminder per person and message, and tells the owner of each change. Setting
 * one checks access and the limit before it writes, and the same statement creates or changes it.
 * Deletions, whether asked for or caused by a message or chat, go through one helper that
 * publishes what it removed.
 */
import { z } from 'zod';
import type { ReminderRecord } from '../../clients/protocol';
import { Refused } from '../core/errors';
import { cursor, limit, onMessage } from './fields';
import { requireUndeleted } from './messages/records';
import { alwaysWriting, reading, writing } from './operation';
import { pageOf } from './paging';
import type { Service } from './service';

/** A phone gets all of its owner's whenever it connects. */
const MAX_REMINDERS = 1000;

export const remindersOf = ({ db }: Service, userId: string) =>
  db.all<ReminderRecord>('SELECT * FROM reminders WHERE user_id = ? ORDER BY created_at', userId);

/**
 * Leaves out the message in question, so a person at the limit can still change an existing
 * reminder. With 999 others this one is accepted, with 1000 it is refused.
 */
function requireFewReminders({ db }: Service, messageId: string, userId: string) {
  const others = 'SELECT count(*) FROM reminders WHERE user_id = ? AND message_id != ?';
  const [count = 0] = db.column<number>(others, userId, messageId);
  if (count >= MAX_REMINDERS) throw new Refused(429, 'You have too many reminders. Delete some first.');
}

/**
 * `where` becomes part of the SQL, so it must be a fixed text, with the values bound to its
 * placeholders. If no row matches, nothing is published.
 */
function drop({ db, journal }: Service, where: string, ...values: string[]) {
  for (const reminder of db.all<ReminderRecord>(
    `DELETE FROM reminders WHERE ${where} RETURNING *`,
    ...values,
  )) {
    journal.publish([reminder.user_id], { type: 'reminder.deleted', reminder });
  }
}

/**
 * Reaches the reminders of everybody who set one on this message, and each owner is told of their
 * own.
 */
export const dropRemindersOn = (service: Service, messageId: string) =>
  drop(service, 'message_id = ?', messageId);

export const dropRemindersIn = (service: Service, cid: string, userId: string) =>
  drop(service, 'channel_cid = ? AND user_id = ?', cid, userId);

export const reminderOperations = {
  setReminder: writing(
    onMessage.extend({ remind_at: z.number().min(0).nullish() }),
    (service, { message_id, remind_at = null }, { userId }) => {
      const { cid } = requireUndeleted(service, message_id, userId);
      requireFewReminders(service, message_id, userId);
      const { time } = service.journal.next();
      // The values stand without column names, so their order must be that of the table's columns.
      // On a conflict `created_at` keeps its old value.
      const reminder = service.db.get(
        `INSERT INTO reminders VALUES (@message_id, @userId, @cid, @remind_at, @time, @time)
         ON CONFLICT DO UPDATE SET remind_at = @remind_at, updated_at = @time RETURNING *`,
        { message_id, userId, cid, remind_at, time },
      ) as ReminderRecord;
      // A new row carries this write's time. One created at 100 and set again at 250 still says
      // 100, so it counts as updated.
      const type = reminder.created_at === time ? 'reminder.created' : 'reminder.updated';
      service.journal.publish([userId], { type, reminder });
    },
  ),

  deleteReminder: alwaysWriting(onMessage, (service, { message_id }, { userId }) =>
    drop(service, 'message_id = ? AND user_id = ?', message_id, userId),
  ),

  queryReminders: reading(z.object({ limit, next: cursor }), (service, request, { userId }) => {
    // Pages are cut from the whole sorted list, and the key must be the `created_at` by which it
    // is sorted.
    const { items, next } = pageOf(remindersOf(service, userId), (reminder) => reminder.created_at, request);
    return { reminders: items, next };
  }),
};
