/*
 * Describes the tables of the offline store as plain data and derives from it both the SQL that
 * creates them and the TypeScript types of their rows. `tables` is the single source: `TableName`
 * comes from its keys, `Row` and `Storable` from its columns, and `createCreateTableQuery` turns
 * one entry into statements. The literal is kept `as const`, so the declaration strings are also
 * read by the type system, and editing one changes the database and the row types together.
 */
import type { PreparedQuery, SqlValue } from '../../../clients/chat';

/**
 * Without `onDeleteAction` the generated SQL says `ON DELETE NO ACTION`.
 */
interface ForeignKey {
  column: string;
  onDeleteAction?: 'CASCADE';
  referenceTable: string;
  referenceTableColumn: string;
}

/**
 * The values of `columns` go into the SQL as they stand, so they may carry constraints, as in
 * `INTEGER PRIMARY KEY AUTOINCREMENT`. A key belongs either there or in `primaryKey`, since SQLite
 * refuses a table with two primary keys.
 */
interface Table {
  /** Name and declared type, in order. */
  columns: Record<string, string>;
  /**
   * SQLite acts on these only while foreign key enforcement is on for the connection.
   */
  foreignKeys?: readonly ForeignKey[];
  /**
   * Index names are shared by the whole database: a name that another table already uses would be
   * skipped silently by `IF NOT EXISTS`.
   */
  indexes?: readonly { columns: readonly string[]; name: string; unique: boolean }[];
  /**
   * The order counts, since the index behind the key serves its leading columns first. `reads` is
   * keyed by `userId`, then `cid`, and has a separate index that begins with `cid`.
   */
  primaryKey?: readonly string[];
}

/**
 * Ties a row to its parent, so that it is deleted along with it. The effect chains: deleting a
 * channel deletes its messages, and with them their reactions, marks, reminders and locations. The
 * referenced column must be a primary key or unique.
 */
const goesWith = (column: string, referenceTable: string, referenceTableColumn: string): ForeignKey => ({
  column,
  onDeleteAction: 'CASCADE',
  referenceTable,
  referenceTableColumn,
});

/** A persisted format: any change needs a new `SqliteClient.dbVersion`, which empties every phone's store. */
export const tables = {
  channelQueries: {
    columns: {
      cids: 'TEXT',
      id: 'TEXT',
      predefinedFilter: 'TEXT',
    },
    primaryKey: ['id'],
  },
  channels: {
    columns: {
      autoTranslationEnabled: 'BOOLEAN',
      autoTranslationLanguage: 'TEXT',
      cid: 'TEXT',
      config: 'TEXT',
      cooldown: 'BOOLEAN',
      createdAt: 'INTEGER',
      createdById: 'TEXT',
      deletedAt: 'INTEGER',
      disabled: 'BOOLEAN DEFAULT FALSE',
      extraData: 'TEXT',
      frozen: 'BOOLEAN',
      hidden: 'BOOLEAN',
      id: 'TEXT',
      invites: 'TEXT',
      lastMessageAt: 'INTEGER',
      memberCount: 'INTEGER',
      muted: 'BOOLEAN DEFAULT FALSE',
      ownCapabilities: 'TEXT',
      team: 'TEXT',
      truncatedAt: 'INTEGER',
      truncatedBy: 'TEXT',
      truncatedById: 'TEXT',
      type: 'TEXT',
      updatedAt: 'INTEGER',
    },
    primaryKey: ['cid'],
  },
  draft: {
    columns: {
      cid: 'TEXT NOT NULL',
      createdAt: 'INTEGER',
      draftMessageId: 'TEXT NOT NULL',
      parentId: 'TEXT',
      quotedMessageId: 'TEXT',
    },
    foreignKeys: [goesWith('draftMessageId', 'draftMessage', 'id')],
    indexes: [{ columns: ['cid', 'draftMessageId'], name: 'index_draft', unique: false }],
    primaryKey: ['cid', 'draftMessageId'],
  },
  draftMessage: {
    columns: {
      attachments: 'TEXT',
      custom: 'TEXT',
      id: 'TEXT NOT NULL',
      mentionedChannel: 'BOOLEAN DEFAULT FALSE',
      mentionedGroupIds: 'TEXT',
      mentionedHere: 'BOOLEAN DEFAULT FALSE',
      mentionedRoles: 'TEXT',
      mentionedUsers: 'TEXT',
      parentId: 'TEXT',
      poll_id: 'TEXT',
      quotedMessageId: 'TEXT',
      showInChannel: 'BOOLEAN DEFAULT FALSE',
      silent: 'BOOLEAN DEFAULT FALSE',
      text: 'TEXT',
      type: 'TEXT',
    },
    primaryKey: ['id'],
  },
  locations: {
    columns: {
      channelCid: 'TEXT NOT NULL',
      createdAt: 'INTEGER',
      createdByDeviceId: 'TEXT',
      endAt: 'INTEGER',
      latitude: 'REAL NOT NULL',
      longitude: 'REAL NOT NULL',
      messageId: 'TEXT NOT NULL',
      updatedAt: 'INTEGER',
      userId: 'TEXT NOT NULL',
    },
    foreignKeys: [goesWith('messageId', 'messages', 'id')],
    indexes: [{ columns: ['channelCid', 'messageId'], name: 'index_locations', unique: false }],
    primaryKey: ['channelCid', 'messageId'],
  },
  members: {
    columns: {
      archivedAt: 'INTEGER',
      banned: 'BOOLEAN DEFAULT FALSE',
      channelRole: 'TEXT',
      cid: 'TEXT NOT NULL',
      createdAt: 'INTEGER',
      inviteAcceptedAt: 'INTEGER',
      invited: 'BOOLEAN',
      inviteRejectedAt: 'INTEGER',
      isModerator: 'BOOLEAN',
      pinnedAt: 'INTEGER',
      role: 'TEXT',
      shadowBanned: 'BOOLEAN DEFAULT FALSE',
      updatedAt: 'INTEGER',
      userId: 'TEXT',
    },
    foreignKeys: [goesWith('cid', 'channels', 'cid')],
    indexes: [{ columns: ['cid', 'userId'], name: 'index_members', unique: false }],
    primaryKey: ['cid', 'userId'],
  },
  messageMarks: {
    columns: {
      createdAt: 'INTEGER',
      messageId: 'TEXT NOT NULL',
      type: 'TEXT NOT NULL',
      userId: 'TEXT NOT NULL',
    },
    foreignKeys: [goesWith('messageId', 'messages', 'id')],
    primaryKey: ['messageId', 'userId', 'type'],
  },
  messages: {
    columns: {
      attachments: 'TEXT',
      cid: 'TEXT NOT NULL',
      createdAt: 'INTEGER',
      deletedAt: 'INTEGER',
      deletedForMe: 'BOOLEAN DEFAULT FALSE',
      extraData: 'TEXT',
      id: 'TEXT',
      markGroups: 'TEXT',
      messageTextUpdatedAt: 'INTEGER',
      ownMarks: 'TEXT',
      poll_id: 'TEXT',
      reactionGroups: 'TEXT',
      shared_location: 'TEXT',
      text: "TEXT DEFAULT ''",
      type: 'TEXT',
      updatedAt: 'INTEGER',
      userId: 'TEXT',
    },
    foreignKeys: [goesWith('cid', 'channels', 'cid')],
    indexes: [{ columns: ['cid', 'userId'], name: 'index_messages', unique: false }],
    primaryKey: ['id'],
  },
  pendingTasks: {
    columns: {
      channelId: 'TEXT',
      channelType: 'TEXT',
      createdAt: 'TEXT',
      id: 'INTEGER PRIMARY KEY AUTOINCREMENT',
      messageId: 'TEXT',
      payload: 'TEXT',
      threadId: 'TEXT',
      type: 'TEXT',
    },
  },
  poll: {
    columns: {
      allow_answers: 'BOOLEAN DEFAULT FALSE',
      allow_user_suggested_options: 'BOOLEAN DEFAULT FALSE',
      answers_count: 'INTEGER DEFAULT 0',
      created_at: 'INTEGER',
      created_by: 'TEXT',
      created_by_id: 'TEXT',
      description: 'TEXT',
      description_i18n: 'TEXT',
      enforce_unique_vote: 'BOOLEAN DEFAULT FALSE',
      id: 'TEXT NOT NULL',
      is_closed: 'BOOLEAN DEFAULT FALSE',
      latest_answers: 'TEXT',
      latest_votes_by_option: 'TEXT',
      max_votes_allowed: 'INTEGER DEFAULT 1',
      name: 'TEXT',
      name_i18n: 'TEXT',
      options: 'TEXT',
      own_votes: 'TEXT',
      updated_at: 'INTEGER',
      vote_count: 'INTEGER DEFAULT 0',
      vote_counts_by_option: 'TEXT',
      voting_visibility: 'TEXT',
    },
    primaryKey: ['id'],
  },
  reactions: {
    columns: {
      createdAt: 'INTEGER',
      extraData: 'TEXT',
      messageId: 'TEXT',
      score: 'INTEGER DEFAULT 0',
      type: 'TEXT',
      updatedAt: 'INTEGER',
      userId: 'TEXT',
    },
    foreignKeys: [goesWith('messageId', 'messages', 'id')],
    indexes: [{ columns: ['messageId', 'userId'], name: 'index_reaction', unique: false }],
    primaryKey: ['messageId', 'userId', 'type'],
  },
  reads: {
    columns: {
      cid: 'TEXT NOT NULL',
      lastDeliveredAt: 'INTEGER',
      lastDeliveredMessageId: 'TEXT',
      lastRead: 'INTEGER NOT NULL DEFAULT 0',
      lastReadMessageId: 'TEXT',
      unreadMessages: 'INTEGER DEFAULT 0',
      userId: 'TEXT',
    },
    indexes: [{ columns: ['cid', 'userId'], name: 'index_reads_cid', unique: false }],
    primaryKey: ['userId', 'cid'],
  },
  reminders: {
    columns: {
      channelCid: 'TEXT NOT NULL',
      createdAt: 'INTEGER',
      messageId: 'TEXT NOT NULL',
      remindAt: 'INTEGER',
      updatedAt: 'INTEGER',
      userId: 'TEXT NOT NULL',
    },
    foreignKeys: [goesWith('messageId', 'messages', 'id')],
    indexes: [{ columns: ['messageId'], name: 'index_reminders', unique: false }],
    primaryKey: ['messageId'],
  },
  users: {
    columns: {
      banned: 'BOOLEAN DEFAULT FALSE',
      createdAt: 'INTEGER',
      extraData: 'TEXT',
      id: 'TEXT',
      lastActive: 'INTEGER',
      online: 'INTEGER',
      role: 'TEXT',
      updatedAt: 'INTEGER',
    },
    indexes: [{ columns: ['id'], name: 'index_users_id', unique: true }],
    primaryKey: ['id'],
  },
  userSyncStatus: {
    columns: {
      appSettings: 'TEXT',
      lastSyncedAt: 'TEXT',
      userId: 'TEXT',
    },
    primaryKey: ['userId'],
  },
} as const satisfies Record<string, Table>;

export type TableName = keyof typeof tables;
/**
 * The cast is needed because `Object.keys` is typed as `string[]`. The order is that of the
 * literal, which is not parents first: `draft` comes before `draftMessage`. SQLite accepts a
 * reference to a table that does not exist yet, so creating them in this order works.
 */
export const TABLE_NAMES = Object.keys(tables) as TableName[];
/**
 * Widens the entry to `Table`, so that optional parts can be read from any of them; the literal
 * type of `users`, for one, has no `foreignKeys`.
 */
export const tableOf = (name: TableName): Table => tables[name];

type Columns<Name extends TableName> = (typeof tables)[Name]['columns'];
/**
 * The key columns as a union, such as `'messageId' | 'userId' | 'type'` for `reactions`. The
 * fallback `'id'` serves `pendingTasks`, which declares its key within the column.
 */
type KeyColumn<Name extends TableName> = (typeof tables)[Name] extends { primaryKey: readonly (infer Key)[] }
  ? Key
  : 'id';
/**
 * Read from the declaration string: `TEXT` at the start gives `string`, anything else `number`,
 * also `BOOLEAN`, as SQLite has no boolean type and stores FALSE as 0. Only `NOT NULL` removes
 * `null`: `INTEGER NOT NULL DEFAULT 0` gives `number`, while `INTEGER DEFAULT 0` gives `number |
 * null`, because a default does not keep out an explicit null.
 */
type ValueOf<Declared> =
  | (Declared extends `TEXT${string}` ? string : number)
  | (Declared extends `${string}NOT NULL${string}` ? never : null);

/** A row as it is read. */
export type Row<Name extends TableName> = {
  /**
   * Key columns lose their `null` even when they are not declared `NOT NULL`, as with
   * `channels.cid`. This relies on writers supplying the key, because SQLite itself accepts null
   * in a text key.
   */
  [Column in keyof Columns<Name>]: Column extends KeyColumn<Name>
    ? NonNullable<ValueOf<Columns<Name>[Column]>>
    : ValueOf<Columns<Name>[Column]>;
};

/** A row as it is written. */
export type Storable<Name extends TableName> = { [Column in keyof Columns<Name>]?: SqlValue };

/**
 * Returns the table's statement first and its indexes after it; they must run in this order, since
 * an index needs its table. `IF NOT EXISTS` makes repeated runs harmless, but it also means that a
 * table already there is not altered.
 */
export function createCreateTableQuery(name: TableName): PreparedQuery[] {
  const { columns, foreignKeys = [], indexes = [], primaryKey = [] } = tableOf(name);
  // SQLite wants the columns before the table constraints. `channelQueries` gives `cids TEXT`, `id
  // TEXT`, `predefinedFilter TEXT` and `PRIMARY KEY (id)`. Without key columns the clause is left
  // out, because `PRIMARY KEY ()` is a syntax error.
  const definitions = [
    ...Object.entries(columns).map(([column, type]) => `${column} ${type}`),
    ...(primaryKey.length > 0 ? [`PRIMARY KEY (${primaryKey.join(', ')})`] : []),
    ...foreignKeys.map(
      ({ column, onDeleteAction = 'NO ACTION', referenceTable, referenceTableColumn }) =>
        `FOREIGN KEY (${column}) REFERENCES ${referenceTable}(${referenceTableColumn}) ON DELETE ${onDeleteAction}`,
    ),
  ];
  // Each query is a tuple of the SQL alone, with no bound values. For `draft` there are two: the
  // table, then `index_draft` on `cid,draftMessageId`.
  return [
    [`CREATE TABLE IF NOT EXISTS ${name}(\n          ${definitions.join(',\n')}\n        );`],
    ...indexes.map(
      (index): PreparedQuery => [
        `CREATE ${index.unique ? 'UNIQUE' : ''} INDEX IF NOT EXISTS ${index.name} ON ${name}(${index.columns.join(',')})`,
      ],
    ),
  ];
}
