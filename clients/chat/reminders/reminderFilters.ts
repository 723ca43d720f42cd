/*
 * Turns a filters object into one predicate over reminder records. `passing` has `testsOf` expand
 * each field's condition into single tests, which look up their operator in `COMPARISONS`, and a
 * record must meet them all. Conditions are checked while the predicate is built, so an unknown
 * one throws before a record is read.
 */
import type { ReminderRecord } from '../../protocol';
import { isPlainRecord } from '../../shared';

type Value = string | number | null;
type Wanted = {
  $eq: Value;
  $in: Value[];
  $exists: boolean;
  $gt: number;
  $gte: number;
  $lt: number;
  $lte: number;
};

/** A value for a field, or comparisons that must all hold. What is only saved for later has null as its `remind_at`. */
export type ReminderFilters = { [Field in keyof ReminderRecord]?: Value | Partial<Wanted> };

/**
 * Without the type check null would count as 0, and a reminder without a time would pass `$lte`.
 */
const numeric = (holds: (value: number, limit: number) => boolean) => (value: Value, limit: number) =>
  typeof value === 'number' && holds(value, limit);

const COMPARISONS: { [Name in keyof Wanted]: (value: Value, wanted: Wanted[Name]) => boolean } = {
  $eq: (value, wanted) => value === wanted,
  $in: (value, wanted) => wanted.includes(value),
  $exists: (value, wanted) => (value !== null) === wanted,
  $gt: numeric((value, limit) => value > limit),
  $gte: numeric((value, limit) => value >= limit),
  $lt: numeric((value, limit) => value < limit),
  $lte: numeric((value, limit) => value <= limit),
};

const NAMES = Object.keys(COMPARISONS);
const FIELDS = ['channel_cid', 'message_id', 'user_id', 'remind_at', 'created_at', 'updated_at'];

/**
 * A bare value is short for `$eq`, while `{ $gt: 1, $lte: 5 }` gives two tests. An undefined
 * condition is dropped before its field name is checked.
 */
function testsOf([field, condition]: [string, unknown]) {
  if (condition === undefined) return [];
  const comparisons = isPlainRecord(condition) ? condition : { $eq: condition };
  return Object.entries(comparisons).map(([name, wanted]) => {
    // Passing over a condition would find more than was asked for.
    if (!FIELDS.includes(field) || !NAMES.includes(name))
      throw new Error(`Reminders cannot be filtered by "${field} ${name}".`);
    const compare = COMPARISONS[name as '$eq'] as (value: Value, wanted: unknown) => boolean;
    // A missing field is read as null, so `null` and `{ $exists: false }` find the same reminders.
    return (reminder: ReminderRecord) => compare(reminder[field as keyof ReminderRecord] ?? null, wanted);
  });
}

/**
 * Without filters there are no tests, and `every` on an empty list lets each reminder pass.
 */
export function passing(filters: ReminderFilters = {}): (reminder: ReminderRecord) => boolean {
  const tests = Object.entries(filters).flatMap(testsOf);
  return (reminder) => tests.every((test) => test(reminder));
}
