/*
 * Pins the exact SQL text and parameters that the builders and the table generator produce.
 * Nothing is run against a database, so the tests show the shape of the statements and not their
 * effect. Comparison is by whole string, so a change in spacing or column order fails too.
 */
import {
  createDeleteQuery,
  createSelectQuery,
  createUpdateQuery,
  createUpsertQuery,
  createUpsertQueryIfParentExists,
} from './builders';
import { createCreateTableQuery } from './schema';

/**
 * `createdAt` is null rather than undefined, so it must appear among the columns and parameters.
 */
const mark = { createdAt: null, messageId: 'm', type: 'played', userId: 'u' };
/**
 * The three key columns come in the order of the table's primary key, not of the row. `createdAt`
 * is the only column outside the key, so it is the only one updated.
 */
const MARK_CONFLICT = 'ON CONFLICT(messageId,userId,type) DO UPDATE SET\n  createdAt=excluded.createdAt';

// Each case pairs a built statement with the expected one, and `%j` prints the built one as the
// test's title. The cases cover the line between undefined and null, an empty list, directions
// other than 1, a row that holds nothing but its key, and a table without a conflict key, where
// the text ends in a space.
test.each([
  [
    createSelectQuery('pendingTasks', ['*'], { messageId: 'm', type: undefined }, { createdAt: 1 }),
    ['SELECT * FROM pendingTasks WHERE messageId = ? ORDER BY createdAt ASC', ['m']],
  ],
  [
    createSelectQuery('users', ['id', 'role'], undefined, { id: 0, online: undefined, role: 'asc' }),
    ['SELECT id, role FROM users ORDER BY id DESC, role DESC', []],
  ],
  [
    createDeleteQuery('messages', { id: ['a', 'b'], cid: [], type: null }),
    ['DELETE FROM messages WHERE id in (?,?) AND cid in () AND type = ?', ['a', 'b', null]],
  ],
  [
    createUpdateQuery('messages', { text: undefined, type: 'deleted' }, { id: 'm' }),
    ['UPDATE OR IGNORE messages SET text = ?,type = ? WHERE id = ?', [undefined, 'deleted', 'm']],
  ],
  [
    createUpsertQuery('messageMarks', mark),
    [
      `INSERT INTO messageMarks (createdAt,messageId,type,userId) VALUES (?,?,?,?) ${MARK_CONFLICT}`,
      [null, 'm', 'played', 'u'],
    ],
  ],
  [
    createUpsertQueryIfParentExists('messageMarks', mark, { column: 'id', table: 'messages', value: 'm' }),
    [
      'INSERT INTO messageMarks (createdAt,messageId,type,userId) SELECT ?,?,?,? ' +
        `WHERE EXISTS (SELECT 1 FROM messages WHERE id = ?) ${MARK_CONFLICT}`,
      [null, 'm', 'played', 'u', 'm'],
    ],
  ],
  [
    createUpsertQuery('pendingTasks', { threadId: undefined, type: 't' }),
    ['INSERT INTO pendingTasks (type) VALUES (?) ', ['t']],
  ],
  [
    createUpsertQuery('users', { id: 'u' }),
    ['INSERT INTO users (id) VALUES (?) ON CONFLICT(id) DO NOTHING', ['u']],
  ],
])('%j', (built, expected) => {
  expect(built).toEqual(expected);
});

test('a table is made with its keys, and then its indexes', () => {
  // The expected order is columns first, then the primary key, then foreign keys.
  const definitions = [
    'cid TEXT NOT NULL',
    'createdAt INTEGER',
    'draftMessageId TEXT NOT NULL',
    'parentId TEXT',
    'quotedMessageId TEXT',
    'PRIMARY KEY (cid, draftMessageId)',
    'FOREIGN KEY (draftMessageId) REFERENCES draftMessage(id) ON DELETE CASCADE',
  ];
  // The indentation, 10 spaces before the definitions and 8 before the closing bracket, is part of
  // the compared text. The double space in `CREATE  INDEX` is where UNIQUE stands for a unique
  // index.
  expect(createCreateTableQuery('draft')).toEqual([
    [`CREATE TABLE IF NOT EXISTS draft(\n${' '.repeat(10)}${definitions.join(',\n')}\n${' '.repeat(8)});`],
    ['CREATE  INDEX IF NOT EXISTS index_draft ON draft(cid,draftMessageId)'],
  ]);
  // Element 0 is the table itself, so element 1 is its first index.
  expect(createCreateTableQuery('users')[1]).toEqual([
    'CREATE UNIQUE INDEX IF NOT EXISTS index_users_id ON users(id)',
  ]);
});
