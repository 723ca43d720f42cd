/**
 * Holds the SQLite schema as a list of SQL scripts, from the first tables to the latest changes.
 * Each script finds the tables as those before it in the exported list left them, and that list,
 * not the order in which the constants stand here, decides the sequence. The small functions only
 * paste SQL text together when the module loads. Two kinds of state run through the scripts: the
 * counter in the journal, raised before rows are stamped with its new number, and the byte totals
 * for each user, which triggers keep up to date.
 */
const CIRCLE = `
  CREATE TABLE people (
    id TEXT PRIMARY KEY,
    name TEXT NOT NULL,
    status TEXT NOT NULL CHECK (status IN ('waiting', 'member', 'declined', 'removed')),
    admin INTEGER NOT NULL
  ) STRICT;

  CREATE TABLE sessions (
    id TEXT PRIMARY KEY,
    hash TEXT NOT NULL UNIQUE,
    person_id TEXT NOT NULL REFERENCES people ON DELETE CASCADE,
    device TEXT NOT NULL,
    created_at REAL NOT NULL
  ) STRICT;

  CREATE TABLE codes (
    person_id TEXT PRIMARY KEY REFERENCES people ON DELETE CASCADE,
    hash TEXT NOT NULL UNIQUE,
    expires_at REAL NOT NULL
  ) STRICT;
`;

// Every "version" and "position" is a number of the one counter in "journal".
const MESSAGING = `
  CREATE TABLE journal (
    epoch TEXT NOT NULL,
    seq INTEGER NOT NULL,
    time REAL NOT NULL,
    -- Removals up to this number are forgotten: an older cursor cannot catch up.
    horizon INTEGER NOT NULL
  ) STRICT;
  INSERT INTO journal VALUES (lower(hex(randomblob(12))), 0, 0, 0);

  CREATE TABLE users (
    id TEXT PRIMARY KEY REFERENCES people,
    image TEXT,
    online INTEGER NOT NULL DEFAULT 0,
    last_active REAL,
    deactivated_at REAL,
    version INTEGER NOT NULL,
    relations_version INTEGER NOT NULL DEFAULT 0
  ) STRICT;

  CREATE TABLE relations (
    user_id TEXT NOT NULL REFERENCES users,
    kind TEXT NOT NULL CHECK (kind IN ('block', 'mute')),
    target_id TEXT NOT NULL REFERENCES users,
    UNIQUE (user_id, kind, target_id)
  ) STRICT;

  CREATE TABLE devices (
    id TEXT PRIMARY KEY,
    session_id TEXT NOT NULL UNIQUE REFERENCES sessions ON DELETE CASCADE,
    push_provider TEXT NOT NULL,
    push_provider_name TEXT NOT NULL
  ) STRICT;

  CREATE TABLE channels (
    cid TEXT PRIMARY KEY,
    name TEXT,
    image TEXT,
    -- The two people of a direct chat as a JSON list, whether or not they are in it now.
    pair TEXT,
    created_by_id TEXT NOT NULL REFERENCES users,
    created_at REAL NOT NULL,
    frozen INTEGER NOT NULL DEFAULT 0,
    cooldown INTEGER NOT NULL DEFAULT 0,
    position INTEGER NOT NULL,
    version INTEGER NOT NULL
  ) STRICT;

  CREATE TABLE members (
    cid TEXT NOT NULL REFERENCES channels ON DELETE CASCADE,
    user_id TEXT NOT NULL REFERENCES users,
    created_at REAL NOT NULL,
    pinned_at REAL,
    archived_at REAL,
    muted_at REAL,
    last_sent_at REAL,
    position INTEGER NOT NULL,
    version INTEGER NOT NULL,
    PRIMARY KEY (cid, user_id)
  ) STRICT, WITHOUT ROWID;
  CREATE INDEX members_by_user ON members (user_id);

  CREATE TABLE departures (
    user_id TEXT NOT NULL REFERENCES users,
    cid TEXT NOT NULL,
    version INTEGER NOT NULL,
    PRIMARY KEY (user_id, cid)
  ) STRICT, WITHOUT ROWID;

  CREATE TABLE messages (
    position INTEGER PRIMARY KEY,
    id TEXT NOT NULL UNIQUE,
    cid TEXT NOT NULL REFERENCES channels,
    user_id TEXT NOT NULL,
    parent_id TEXT,
    -- 0 for a reply that shows only in its thread.
    in_channel INTEGER NOT NULL,
    quoted_message_id TEXT,
    version INTEGER NOT NULL,
    created_at REAL NOT NULL,
    updated_at REAL NOT NULL,
    deleted_at REAL,
    expires_at REAL NOT NULL,
    read_by_all INTEGER NOT NULL DEFAULT 0,
    -- The other fields of the record, as JSON.
    body TEXT NOT NULL
  ) STRICT;
  CREATE INDEX messages_in_channel ON messages (cid, position) WHERE in_channel = 1;
  CREATE INDEX messages_in_thread ON messages (parent_id, position) WHERE parent_id IS NOT NULL;
  CREATE INDEX messages_by_version ON messages (cid, version);
  CREATE INDEX messages_by_quote ON messages (quoted_message_id) WHERE quoted_message_id IS NOT NULL;
  CREATE INDEX messages_by_expiry ON messages (expires_at);

  CREATE TABLE removed_messages (
    id TEXT PRIMARY KEY,
    cid TEXT NOT NULL,
    removed_at REAL NOT NULL,
    version INTEGER NOT NULL
  ) STRICT, WITHOUT ROWID;
  CREATE INDEX removed_by_version ON removed_messages (cid, version);
  CREATE INDEX removed_by_time ON removed_messages (removed_at);

  CREATE TABLE deleted_for_me (
    message_id TEXT NOT NULL REFERENCES messages (id) ON DELETE CASCADE,
    user_id TEXT NOT NULL,
    deleted_at REAL NOT NULL,
    version INTEGER NOT NULL,
    PRIMARY KEY (message_id, user_id)
  ) STRICT, WITHOUT ROWID;
  CREATE INDEX deleted_for_me_by_version ON deleted_for_me (user_id, version);

  -- In "reads" and "drafts" an empty parent_id stands for the channel itself.
  CREATE TABLE reads (
    cid TEXT NOT NULL,
    parent_id TEXT NOT NULL,
    user_id TEXT NOT NULL,
    position INTEGER NOT NULL DEFAULT 0,
    last_read REAL NOT NULL DEFAULT 0,
    last_read_message_id TEXT,
    last_delivered_at REAL,
    first_unread_message_id TEXT,
    unread INTEGER NOT NULL,
    version INTEGER NOT NULL,
    PRIMARY KEY (cid, parent_id, user_id),
    FOREIGN KEY (cid, user_id) REFERENCES members ON DELETE CASCADE
  ) STRICT, WITHOUT ROWID;

  CREATE TABLE drafts (
    user_id TEXT NOT NULL,
    cid TEXT NOT NULL,
    parent_id TEXT NOT NULL,
    -- Null once sent or thrown away: the row stays to tell the person's other phones.
    content TEXT,
    created_at REAL NOT NULL,
    version INTEGER NOT NULL,
    PRIMARY KEY (cid, parent_id, user_id),
    FOREIGN KEY (cid, user_id) REFERENCES members ON DELETE CASCADE
  ) STRICT;

  CREATE TABLE reminders (
    message_id TEXT NOT NULL REFERENCES messages (id) ON DELETE CASCADE,
    user_id TEXT NOT NULL,
    channel_cid TEXT NOT NULL,
    remind_at REAL,
    created_at REAL NOT NULL,
    updated_at REAL NOT NULL,
    PRIMARY KEY (message_id, user_id)
  ) STRICT;
  CREATE INDEX reminders_by_user ON reminders (user_id, created_at);
`;

/**
 * A holder is plain text such as 'user:' and an id, with no foreign key, so nothing is released by
 * itself when a message or a person goes: the code has to call hold. The second index is needed
 * because the primary key starts with the holder, while the cascade and the question whether
 * anybody still holds a file both search by file_id.
 */
const FILES = `
  CREATE TABLE files (
    id TEXT PRIMARY KEY,
    name TEXT NOT NULL,
    -- Found out from the bytes. Null for whatever is not a picture, a video or a sound.
    media_type TEXT,
    -- When it goes. Null while something holds it.
    expires_at REAL
  ) STRICT, WITHOUT ROWID;
  CREATE INDEX files_by_expiry ON files (expires_at) WHERE expires_at IS NOT NULL;

  CREATE TABLE file_holders (
    holder TEXT NOT NULL,
    file_id TEXT NOT NULL REFERENCES files ON DELETE CASCADE,
    PRIMARY KEY (holder, file_id)
  ) STRICT, WITHOUT ROWID;
  CREATE INDEX holders_by_file ON file_holders (file_id);
`;

/**
 * Added columns go to the end of the table, so owner_id and size are the fifth and sixth of
 * "files". Files.store inserts its six values by position and relies on that order. Earlier
 * uploads have a null owner and so count towards nobody's share. The clock starts from the
 * journal's last time, with zeros meaning that no jump was seen.
 */
const UPKEEP = `
  -- Unknown for earlier uploads.
  ALTER TABLE files ADD COLUMN owner_id TEXT;
  ALTER TABLE files ADD COLUMN size INTEGER NOT NULL DEFAULT 0;

  -- At most one row.
  CREATE TABLE setup_key (salt TEXT NOT NULL, hash TEXT NOT NULL) STRICT;

  -- The journal's earlier epochs, each with its last number.
  CREATE TABLE past_epochs (epoch TEXT PRIMARY KEY, seq INTEGER NOT NULL) STRICT, WITHOUT ROWID;

  CREATE TABLE clock (seen_at REAL NOT NULL, jumped_from REAL NOT NULL, jumped_to REAL NOT NULL) STRICT;
  INSERT INTO clock SELECT time, 0, 0 FROM journal;
`;

/**
 * The deferred reference is checked only at commit, so a poll can name a message that the same
 * transaction stores a moment later. Many unsent polls fit under the UNIQUE, because SQLite counts
 * nulls as different from each other. For the same reason option_id may not be null: the last key
 * could not hold a person to one comment in a poll.
 */
const POLLS = `
  CREATE TABLE polls (
    id TEXT PRIMARY KEY,
    cid TEXT NOT NULL REFERENCES channels ON DELETE CASCADE,
    -- Null until it is sent. Set just before its message is stored, which reads the poll to announce it.
    message_id TEXT UNIQUE REFERENCES messages (id) ON DELETE CASCADE DEFERRABLE INITIALLY DEFERRED,
    created_by_id TEXT NOT NULL,
    version INTEGER NOT NULL,
    created_at REAL NOT NULL,
    updated_at REAL NOT NULL,
    -- The other fields of the record, as JSON.
    body TEXT NOT NULL
  ) STRICT;
  CREATE INDEX polls_by_version ON polls (cid, version);

  CREATE TABLE poll_votes (
    id TEXT PRIMARY KEY,
    poll_id TEXT NOT NULL REFERENCES polls ON DELETE CASCADE,
    user_id TEXT NOT NULL,
    -- Empty for a comment.
    option_id TEXT NOT NULL,
    answer_text TEXT,
    created_at REAL NOT NULL,
    updated_at REAL NOT NULL,
    UNIQUE (poll_id, user_id, option_id)
  ) STRICT;
`;

/**
 * The index on is_busy contains only the busy rows, and SQLite uses it only for a query whose own
 * condition implies is_busy. In call_members the primary key serves the list of one user, and the
 * second index serves the cascade when a call is deleted.
 */
const CALLS = `
  CREATE TABLE calls (
    cid TEXT PRIMARY KEY,
    type TEXT NOT NULL,
    created_at REAL NOT NULL,
    -- Somebody has a seat in it.
    is_busy INTEGER NOT NULL,
    -- JSON: a call is only ever read and changed as a whole.
    state TEXT NOT NULL
  ) STRICT;
  CREATE INDEX busy_calls ON calls (is_busy) WHERE is_busy;

  -- Whose lists a call stands in.
  CREATE TABLE call_members (
    user_id TEXT NOT NULL REFERENCES users,
    cid TEXT NOT NULL REFERENCES calls ON DELETE CASCADE,
    PRIMARY KEY (user_id, cid)
  ) STRICT, WITHOUT ROWID;
  CREATE INDEX call_members_by_call ON call_members (cid);
`;

/**
 * The primary key moves from the person to the hash, so that one person can have several codes at
 * a time. SQLite cannot change a primary key in place, hence the new table. The copy cannot
 * collide, since the hash was already unique, and codes that were given out keep their expiry.
 */
const CODES = `
  CREATE TABLE several_codes (
    hash TEXT PRIMARY KEY,
    person_id TEXT NOT NULL REFERENCES people ON DELETE CASCADE,
    expires_at REAL NOT NULL
  ) STRICT;
  INSERT INTO several_codes SELECT hash, person_id, expires_at FROM codes;
  DROP TABLE codes;
  ALTER TABLE several_codes RENAME TO codes;
`;

/**
 * The key over both columns keeps a name once for each person, while two people may have had the
 * same one. The table starts empty: present names are not copied into it.
 */
const FORMER_NAMES = `
  CREATE TABLE former_names (
    person_id TEXT NOT NULL REFERENCES people ON DELETE CASCADE,
    name TEXT NOT NULL,
    PRIMARY KEY (person_id, name)
  ) STRICT, WITHOUT ROWID;
`;

/**
 * Finds the drafts of a chat that quote a certain message without parsing each draft. SQLite uses
 * such an index only when a query spells the expression the same way. Writing a draft now
 * evaluates it too, so content must be null or valid JSON, or the write fails.
 */
const DRAFT_QUOTES = `
  CREATE INDEX drafts_by_quote ON drafts (cid, content ->> 'quoted_message_id');
`;

/**
 * Drafts that are already stored read as null here, since the column has no default.
 */
const DRAFT_SOURCES = `
  ALTER TABLE drafts ADD COLUMN follows INTEGER;
`;

/**
 * A subquery over the deactivated users that gives one expression for each. The argument is pasted
 * in as SQL, so it must be fixed text and never a value from outside. The text ends inside its
 * WHERE clause, which lets REMOVED_PEOPLE append a further AND.
 */
const removed = (column: string) => `SELECT ${column} FROM users WHERE deactivated_at NOT NULL`;
/**
 * True for a row of file_holders that stands for the picture of a removed person: for user u7 it
 * matches 'user:u7', but no message or chat. In REMOVED_PEOPLE a file held only by 'user:u7'
 * expires, while one that 'message:m1' holds as well is taken out by the EXCEPT and stays. The
 * expiry must be set before the holders are deleted, because it is found through them.
 */
const REMOVED_PICTURES = `holder IN (${removed("'user:' || id")})`;

/** Earlier versions kept the drafts and the picture of whoever was removed. The next sweep takes the files. */
const REMOVED_PEOPLE = `
  DELETE FROM drafts WHERE user_id IN (${removed('id')});
  UPDATE files SET expires_at = 0 WHERE id IN (
    SELECT file_id FROM file_holders WHERE ${REMOVED_PICTURES}
    EXCEPT SELECT file_id FROM file_holders WHERE NOT ${REMOVED_PICTURES});
  DELETE FROM file_holders WHERE ${REMOVED_PICTURES};
  UPDATE journal SET seq = seq + 1 WHERE EXISTS (${removed('1')} AND image NOT NULL);
  UPDATE users SET image = NULL, version = (SELECT seq FROM journal) WHERE deactivated_at NOT NULL AND image NOT NULL;
`;

/**
 * The row has to outlive the deletion for a while: messages refer to their channel without a
 * cascade, so SQLite refuses to delete it as long as one is left. The index contains only flagged
 * channels and stays small.
 */
const DELETED_CHANNELS = `
  -- Its members are gone, and its messages go in batches.
  ALTER TABLE channels ADD COLUMN is_deleted INTEGER NOT NULL DEFAULT 0;
  CREATE INDEX deleted_channels ON channels (is_deleted) WHERE is_deleted;
`;

/**
 * True for a direct chat in which at least one of the two is deactivated: the pair ["a","b"]
 * matches once b is, and a chat without a pair does not. DESERTED_CHATS asks it twice, first to
 * raise the counter once, then to give all matching chats that one number. Stamped before the
 * raise, they would carry a number that an app may already have passed.
 */
const IS_DESERTED = `pair NOT NULL AND EXISTS (SELECT 1 FROM json_each(pair) WHERE value IN (${removed('id')}))`;

/** Nobody can write to a removed person any more, which an app that is open during the update learns by the version. */
const DESERTED_CHATS = `
  UPDATE journal SET seq = seq + 1 WHERE EXISTS (SELECT 1 FROM channels WHERE ${IS_DESERTED});
  UPDATE channels SET version = (SELECT seq FROM journal) WHERE ${IS_DESERTED};
`;

/** What others add to a message, such as a reaction, is not its author's. */
const bytesOf = (row: string) => `512 + octet_length(json_remove(${row}.body, '$.reactions', '$.played_by'))`;
/** As long as one can become. */
const POLL_BYTES = 32 * 1024;

/**
 * Makes the user's row at the first entry and adds to it afterwards: 700 stored and 612 more give
 * 1312, and -612 leads back to 700. The bytes are SQL text and may be a sum, so a caller that
 * subtracts puts it in brackets, or the minus would apply to the first term alone. The closing
 * semicolon is included, as a trigger's body needs it.
 */
const addTo = (userId: string, bytes: string | number) =>
  `INSERT INTO stored_bytes VALUES (${userId}, ${bytes}) ON CONFLICT DO UPDATE SET bytes = bytes + excluded.bytes;`;

/** Triggers add it up, since much is deleted by cascade. A migration that rebuilds one of the tables makes them anew. */
const STORED_BYTES = `
  CREATE TABLE stored_bytes (user_id TEXT PRIMARY KEY, bytes INTEGER NOT NULL) STRICT, WITHOUT ROWID;
  INSERT INTO stored_bytes SELECT user_id, sum(bytes) FROM (
    SELECT user_id, ${bytesOf('messages')} AS bytes FROM messages
    UNION ALL SELECT created_by_id, ${POLL_BYTES} FROM polls) GROUP BY user_id;

  CREATE TRIGGER message_stored AFTER INSERT ON messages BEGIN ${addTo('new.user_id', bytesOf('new'))} END;
  CREATE TRIGGER message_deleted AFTER DELETE ON messages BEGIN ${addTo('old.user_id', `-(${bytesOf('old')})`)} END;
  CREATE TRIGGER message_revised AFTER UPDATE OF body ON messages BEGIN
    ${addTo('new.user_id', `${bytesOf('new')} - (${bytesOf('old')})`)}
  END;
  CREATE TRIGGER poll_stored AFTER INSERT ON polls BEGIN ${addTo('new.created_by_id', POLL_BYTES)} END;
  CREATE TRIGGER poll_deleted AFTER DELETE ON polls BEGIN ${addTo('old.created_by_id', -POLL_BYTES)} END;
`;

/** How far people had read a chat when they left it. */
const FORMER_READS = `
  CREATE TABLE former_reads (
    cid TEXT NOT NULL REFERENCES channels ON DELETE CASCADE,
    user_id TEXT NOT NULL,
    position INTEGER NOT NULL,
    last_read REAL NOT NULL,
    last_read_message_id TEXT,
    PRIMARY KEY (cid, user_id)
  ) STRICT, WITHOUT ROWID;
`;

/** An index for each parent: deleting a message or a call looks here. */
const UNCONFIRMED_PUSHES = `
  CREATE TABLE unconfirmed_pushes (
    session_id TEXT NOT NULL REFERENCES sessions ON DELETE CASCADE,
    -- Of the chat or the call: of each only the newest push is kept.
    cid TEXT NOT NULL,
    id TEXT NOT NULL,
    -- Earlier ones of that chat may still be unread when it goes.
    message_id TEXT REFERENCES messages (id) ON DELETE SET NULL,
    call_cid TEXT REFERENCES calls ON DELETE CASCADE,
    -- Of how many it is the last.
    count INTEGER NOT NULL,
    PRIMARY KEY (session_id, cid)
  ) STRICT, WITHOUT ROWID;
  CREATE INDEX unconfirmed_by_message ON unconfirmed_pushes (message_id) WHERE message_id NOT NULL;
  CREATE INDEX unconfirmed_by_call ON unconfirmed_pushes (call_cid) WHERE call_cid NOT NULL;
`;

/** The jump of an earlier version was the last one of more than two days. */
const CLOCK_LEAPS = `
  -- JSON, as core/leaps.ts has them.
  ALTER TABLE clock ADD COLUMN leaps TEXT NOT NULL DEFAULT '[]';
  UPDATE clock SET leaps = json_array(json_object('from', jumped_from, 'to', jumped_to)) WHERE jumped_to > 0;
  ALTER TABLE clock DROP COLUMN jumped_from;
  ALTER TABLE clock DROP COLUMN jumped_to;
`;

/**
 * There is no reference to sessions or people, because their cascades would delete the very rows
 * that must remain. Sessions removed before this migration are not in it.
 */
const REMOVED_SESSIONS = `
  -- Of people who were removed, whose phones may ask much later.
  CREATE TABLE removed_sessions (hash TEXT PRIMARY KEY) STRICT, WITHOUT ROWID;
`;

/**
 * Charges each reaction to whoever made it: 80 and 60 bytes by u1 and 70 by u2 add 140 and 70, or
 * take them away with the sign '-'. Without WHERE true SQLite would read the ON of ON CONFLICT as
 * part of a join. The GROUP BY also makes an empty list give no row, where a bare sum would give a
 * null.
 */
const addReactions = (rows: string, sign = '') => `
  INSERT INTO stored_bytes SELECT value ->> 'user_id', ${sign}sum(octet_length(value)) FROM ${rows}
    WHERE true GROUP BY 1 ON CONFLICT DO UPDATE SET bytes = bytes + excluded.bytes;`;
/**
 * One row for each reaction, and none when the body has no such list. It takes a table in the same
 * FROM as well as a trigger's old or new. bytesOf leaves the same list out of the author's total,
 * so no reaction is counted twice.
 */
const reactionsOf = (row: string) => `json_each(${row}.body, '$.reactions')`;

/** In an id's row, with the copies in the indexes. */
const removedBytesOf = (row: string) => `64 + 3 * octet_length(${row}.id) + 2 * octet_length(${row}.cid)`;
/**
 * A cid of 40 bytes counts as 168, charged to the chat's creator and not to the person who left.
 * Storing and forgetting use the same formula and so cancel out. No trigger watches updates of
 * "departures", so cid and creator_id must stay as they were inserted.
 */
const departureBytesOf = (row: string) => `128 + octet_length(${row}.cid)`;

/** What outlasts a message or a chat, and what is put on others' messages. */
const LASTING_BYTES = `
  -- Whose message or chat it was. Empty in earlier rows.
  ALTER TABLE removed_messages ADD COLUMN user_id TEXT NOT NULL DEFAULT '';
  ALTER TABLE departures ADD COLUMN creator_id TEXT NOT NULL DEFAULT '';
  ALTER TABLE departures ADD COLUMN left_at REAL NOT NULL DEFAULT 0;
  UPDATE departures SET left_at = (SELECT time FROM journal);
  CREATE INDEX departures_by_time ON departures (left_at);

  CREATE TRIGGER removal_stored AFTER INSERT ON removed_messages BEGIN
    ${addTo('new.user_id', removedBytesOf('new'))}
  END;
  CREATE TRIGGER removal_forgotten AFTER DELETE ON removed_messages BEGIN
    ${addTo('old.user_id', `-(${removedBytesOf('old')})`)}
  END;
  CREATE TRIGGER departure_stored AFTER INSERT ON departures BEGIN
    ${addTo('new.creator_id', departureBytesOf('new'))}
  END;
  CREATE TRIGGER departure_forgotten AFTER DELETE ON departures BEGIN
    ${addTo('old.creator_id', `-(${departureBytesOf('old')})`)}
  END;

  ${addReactions(`messages, ${reactionsOf('messages')}`)}
  CREATE TRIGGER reactions_deleted AFTER DELETE ON messages BEGIN ${addReactions(reactionsOf('old'), '-')} END;
  CREATE TRIGGER reactions_revised AFTER UPDATE OF body ON messages
    WHEN old.body -> '$.reactions' IS NOT new.body -> '$.reactions' BEGIN
    ${addReactions(reactionsOf('old'), '-')}
    ${addReactions(reactionsOf('new'))}
  END;
`;

/**
 * Run in order, each once. One that has been released never changes: add another. Times are nanoseconds.
 * Nothing cascades while they run. To rebuild a table, make the new one, copy, drop the old one, and only then rename.
 */
export const MIGRATIONS = [
  CIRCLE,
  MESSAGING,
  FILES,
  UPKEEP,
  POLLS,
  CALLS,
  CODES,
  FORMER_NAMES,
  DRAFT_QUOTES,
  REMOVED_PEOPLE,
  DELETED_CHANNELS,
  DRAFT_SOURCES,
  DESERTED_CHATS,
  STORED_BYTES,
  FORMER_READS,
  UNCONFIRMED_PUSHES,
  CLOCK_LEAPS,
  REMOVED_SESSIONS,
  LASTING_BYTES,
];
