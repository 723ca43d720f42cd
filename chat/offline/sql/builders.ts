/*
 * Builds SQL statements as pairs of text and parameters, without running them. Conditions and rows
 * pass through `withValue`, which drops what is undefined, and each remaining value becomes a
 * question mark with its parameter at the same position. Table and column names go into the text
 * as they are, so they have to come from the schema and not from outside data. The two upserts
 * share `upsertStatementParts` and differ only in how they supply the values.
 */
import type { SqlValue } from '../../../clients/chat';
import { type Storable, type TableName, tableOf } from './schema';

// Values always travel as parameters. An absent value is left out, while null is written and compared as NULL.

export type Statement = [sql: string, params: SqlValue[]];
/**
 * A list stands for "one of these", a single value for equality.
 */
type Conditions<Column extends PropertyKey = string> = { [Key in Column]?: SqlValue | SqlValue[] };
type ConditionsOn<Name extends TableName> = Conditions<keyof Storable<Name>>;
/** 1 is ascending, anything else descending. */
type Order = Record<string, number | string | undefined>;

/**
 * Only undefined is dropped; null, 0, false and empty strings stay. `{ a: undefined, b: null, c: 0
 * }` leaves the entries for `b` and `c`.
 */
const withValue = <Value>(record: Record<string, Value | undefined> = {}) =>
  Object.entries(record).filter((entry): entry is [string, Value] => entry[1] !== undefined);

export const questionMarksFor = (values: unknown[]) => values.map(() => '?').join(',');

/**
 * Joins all conditions with AND. `{ id: ['a', 'b'], type: 't' }` gives `WHERE id in (?,?) AND type
 * = ?` with the parameters 'a', 'b', 't'. An empty list gives `in ()`, which matches no row in
 * SQLite, so it is not the same as leaving the condition out.
 */
export function appendWhereClause(sql: string, conditions?: Conditions): Statement {
  const given = withValue(conditions);
  if (given.length === 0) return [sql, []];
  const clauses = given.map(([column, value]) =>
    Array.isArray(value) ? `${column} in (${questionMarksFor(value)})` : `${column} = ?`,
  );
  // `flatMap` unpacks the lists, which keeps the parameters in step with the question marks.
  return [`${sql} WHERE ${clauses.join(' AND ')}`, given.flatMap(([, value]) => value)];
}

/**
 * The order of the keys sets the sort priority, and a key with an undefined direction is skipped.
 */
export function appendOrderByClause(sql: string, order?: Order): string {
  const parts = withValue(order).map(
    ([column, direction]) => `${column} ${direction === 1 ? 'ASC' : 'DESC'}`,
  );
  return parts.length > 0 ? `${sql} ORDER BY ${parts.join(', ')}` : sql;
}

export function createSelectQuery<Name extends TableName>(
  table: Name,
  columns = ['*'],
  conditions?: ConditionsOn<Name>,
  order?: Order,
): Statement {
  // ORDER BY has to follow WHERE, so the conditions are appended first.
  const [sql, params] = appendWhereClause(`SELECT ${columns.join(', ')} FROM ${table}`, conditions);
  return [appendOrderByClause(sql, order), params];
}

/** Without a condition that has a value, it deletes every row. */
export const createDeleteQuery = <Name extends TableName>(table: Name, conditions?: ConditionsOn<Name>) =>
  appendWhereClause(`DELETE FROM ${table}`, conditions);

/** Unlike an upsert, it clears a column whose value is absent. */
export function createUpdateQuery<Name extends TableName>(
  table: Name,
  changes: Storable<Name>,
  conditions?: ConditionsOn<Name>,
): Statement {
  // Takes all keys, without `withValue`, so an undefined value keeps its place: `{ text:
  // undefined, type: 'deleted' }` gives `text = ?,type = ?` with two parameters. `changes` must
  // have at least one key, or the SET list is empty.
  const parts = Object.keys(changes).map((column) => `${column} = ?`);
  // With OR IGNORE, a row whose new values would break a uniqueness or NOT NULL constraint is left
  // as it was, and the statement does not fail.
  const [sql, params] = appendWhereClause(`UPDATE OR IGNORE ${table} SET ${parts.join(',')}`, conditions);
  // The new values go before those of the conditions, because SET stands before WHERE in the text.
  return [sql, [...Object.values<SqlValue>(changes), ...params]];
}

export function upsertStatementParts<Name extends TableName>(
  table: Name,
  row: Storable<Name>,
  conflictColumns?: readonly string[],
) {
  // Absent columns are left out of both the insert and the update, so on a conflict their stored
  // values stay.
  const taken = withValue<SqlValue>(row);
  const names = taken.map(([column]) => column);
  // A table without a primary key gets an empty list, which leads to a plain insert with no
  // conflict clause.
  const key = conflictColumns ?? tableOf(table).primaryKey ?? [];
  const updates = names.filter((name) => !key.includes(name)).map((name) => `${name}=excluded.${name}`);
  // DO UPDATE needs at least one assignment. A row with nothing but its key, such as `{ id: 'u' }`
  // for users, therefore leaves an existing row alone.
  const action = updates.length > 0 ? `DO UPDATE SET\n  ${updates.join(',')}` : 'DO NOTHING';
  return {
    columns: names.join(','),
    conflictConstraint: key.length > 0 ? `ON CONFLICT(${key.join(',')}) ${action}` : '',
    questionMarks: questionMarksFor(names),
    values: taken.map(([, value]) => value),
  };
}

/** Never "INSERT OR REPLACE": that deletes the old row, and by cascade all that hangs on it. */
export function createUpsertQuery<Name extends TableName>(
  table: Name,
  row: Storable<Name>,
  conflictColumns?: readonly string[],
): Statement {
  const { columns, conflictConstraint, questionMarks, values } = upsertStatementParts(
    table,
    row,
    conflictColumns,
  );
  return [`INSERT INTO ${table} (${columns}) VALUES (${questionMarks}) ${conflictConstraint}`, values];
}

/** Does nothing, rather than fail its batch, when the parent is not stored. */
export function createUpsertQueryIfParentExists<Name extends TableName>(
  table: Name,
  row: Storable<Name>,
  parent: { column: string; table: TableName; value: SqlValue },
  conflictColumns?: readonly string[],
): Statement {
  const { columns, conflictConstraint, questionMarks, values } = upsertStatementParts(
    table,
    row,
    conflictColumns,
  );
  // A VALUES list can't take a condition, so the row is supplied by a SELECT that yields one row
  // when the parent exists and none otherwise.
  const guard = `WHERE EXISTS (SELECT 1 FROM ${parent.table} WHERE ${parent.column} = ?)`;
  // The parent's value goes last, as its question mark follows those of the row: a mark with four
  // columns has five parameters.
  return [
    `INSERT INTO ${table} (${columns}) SELECT ${questionMarks} ${guard} ${conflictConstraint}`,
    [...values, parent.value],
  ];
}
