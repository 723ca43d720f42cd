import type { PreparedQuery, SqlValue } from '../../../clients/chat';
import { SqliteClient } from '../SqliteClient';
import { createSelectQuery } from '../sql/builders';
import { type Row, type TableName, tableOf } from '../sql/schema';

export const report = (operation: string, details?: object) =>
  SqliteClient.logger?.('info', operation, details && { ...details });

/** The builders leave out a condition without a value, so an absent key would hit rows that it does not name. */
export const lacksKey = (...keys: unknown[]) => keys.some((key) => key === undefined || key === null);

export async function runBatch(queries: PreparedQuery[], execute = true) {
  if (execute) await SqliteClient.executeSqlBatch(queries);
  return queries;
}

export async function runSingle(query: PreparedQuery, execute = true) {
  if (execute) await SqliteClient.executeSql(...query);
  return [query];
}

export const selectRows = <Name extends TableName>(
  table: Name,
  conditions?: Parameters<typeof createSelectQuery<Name>>[2],
  order?: Record<string, number>,
) => SqliteClient.executeSql<Row<Name>>(...createSelectQuery(table, ['*'], conditions, order));

const pairsOf = (table: TableName, alias: string) =>
  Object.keys(tableOf(table).columns)
    .map((column) => `'${column}', ${alias}.${column}`)
    .join(', ');

interface Join {
  /** The joined row's name in the result. */
  as: string;
  /** The column that holds the joined row's id. */
  by: string;
  table: TableName;
}

const WITH_USER: Join = { as: 'user', by: 'userId', table: 'users' };

/** Reads rows of `table`, which `rest` calls "a", each with a row of another table nested in it. */
export async function selectJoined<Joined>(
  { from, join = WITH_USER, table }: { from?: string; join?: Join; table: TableName },
  rest: string,
  params: SqlValue[],
): Promise<Joined[]> {
  const value = `json_object('${join.as}', json_object(${pairsOf(join.table, 'b')}), ${pairsOf(table, 'a')})`;
  const rows = await SqliteClient.executeSql<{ value: string }>(
    `SELECT ${value} AS value FROM ${from ?? table} a LEFT JOIN ${join.table} b ON b.id = a.${join.by} ${rest}`,
    params,
  );
  return rows.map((row) => JSON.parse(row.value));
}

/** Keeps the order of the rows within each group. */
export function groupRows<Source, Item>(
  rows: Source[],
  keyOf: (row: Source) => string,
  map: (row: Source) => Item,
): Record<string, Item[]> {
  // Without a prototype: the ids of messages are chosen by their senders.
  const groups: Record<string, Item[]> = Object.create(null);
  for (const row of rows) {
    const key = keyOf(row);
    groups[key] ??= [];
    groups[key].push(map(row));
  }
  return groups;
}
