import { randomBytes } from 'node:crypto';
import { createWriteStream, mkdirSync, readdirSync, rmSync } from 'node:fs';
import { mkdir, readdir, rename, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { pipeline } from 'node:stream/promises';
import { FILES_PATH, type TimestampNS, type UploadedFile } from '../../clients/protocol';
import { type Clock, DAY } from '../core/clock';
import type { Database } from '../core/Database';
import type { Disk } from '../core/Disk';
import { FILES_FOLDER } from '../core/dataFolder';
import { Refused } from '../core/errors';
import { inspectMedia, type Resize, resizePicture } from './media';

export interface StoredFile {
  id: string;
  name: string;
  media_type: string | null;
  owner_id: string | null;
}

/** What keeps a file alive: a message, or the picture of a person or a chat. */
export type Holder = `${'message' | 'user' | 'channel'}:${string}`;

export const ORIGINAL = 'original';

// As long as an unread message lives: a draft or a failed message may still want it.
export const UNHELD_LIFETIME = 30 * DAY;
/** For each person: twice what one message can carry. */
export const MAX_UNHELD_BYTES = 2000 * 1024 * 1024;
// Which bounds their number too.
const LEAST_COUNTED_BYTES = 1024 * 1024;
const MAX_KEPT_SIZES = 16;
const ID_IN_ADDRESS = new RegExp(`^${FILES_PATH}([0-9a-f]{40})/`);

const idIn = (address: string) => ID_IN_ADDRESS.exec(address)?.[1];
const newId = () => randomBytes(20).toString('hex');

function plainName(name: string) {
  const characters = [...name.toWellFormed().replace(/[\p{Cc}/\\]/gu, '_')];
  // The end is kept, because it tells the kind.
  return characters.slice(-120).join('').replace(/^\.+$/, '') || 'file';
}

/** Uploaded files. Each has a folder named by its secret id, with the original and the sizes made of it. */
export class Files {
  readonly folder: string;
  /** Those under way, by the name of the size. All phones of a family may ask for a new photo at once. */
  private readonly resizing = new Map<string, Promise<string | Buffer>>();
  private readonly running = new Set<{ ownerId: string; bytes: number }>();

  constructor(
    private readonly db: Database,
    private readonly clock: Clock,
    private readonly disk: Disk,
    dataFolder: string,
  ) {
    this.folder = path.join(dataFolder, FILES_FOLDER);
    mkdirSync(this.folder, { recursive: true });
    // Left by an upload or a deletion that a crash cut short.
    for (const id of readdirSync(this.folder)) if (!this.find(id)) this.deleteFolder(id);
  }

  find(id: string): StoredFile | undefined {
    return this.db.get('SELECT * FROM files WHERE id = ?', id);
  }

  /** The picture of a person or a chat, which everybody's phone loads unasked. An empty address is none. */
  requireOwnPicture(ownerId: string, address: string) {
    const id = idIn(address);
    const isOwn =
      this.db.get('SELECT 1 FROM files WHERE id = ? AND owner_id = ?', id, ownerId) &&
      idIn(new URL(address, 'http://localhost').pathname) === id;
    if (address && !isOwn) throw new Refused(403, 'Choose a picture of your own.');
  }

  /** Runs `storing`, which stores at most so many bytes, if the disk and the person's share have room for them. */
  async withRoomFor<Result>(ownerId: string, bytes: number, storing: () => Promise<Result>): Promise<Result> {
    const upload = { ownerId, bytes };
    this.running.add(upload);
    try {
      // Nobody can see or delete what they never sent, so what is older than a day gives way.
      if (this.isOverShare(ownerId))
        await this.sweep(() => this.clock.now() + UNHELD_LIFETIME - DAY, ownerId);
      if (this.isOverShare(ownerId))
        throw new Refused(413, 'You have uploaded too much without sending it. Try again tomorrow.');
      this.disk.requireRoomForFiles(this.runningBytes());
      return await storing();
    } finally {
      this.running.delete(upload);
    }
  }

  /** Settles once the file is on the disk; leaves nothing behind when the content breaks off. */
  async store(
    ownerId: string,
    givenName: string,
    content: AsyncIterable<Buffer> | Iterable<Buffer>,
  ): Promise<UploadedFile> {
    const id = newId();
    const name = plainName(givenName);
    const original = path.join(this.folder, id, ORIGINAL);
    try {
      await mkdir(path.dirname(original));
      const written = createWriteStream(original, { flush: true });
      await pipeline(content, written);
      const { type = null, width, height } = (await inspectMedia(original)) ?? {};
      const expiry = this.clock.now() + UNHELD_LIFETIME;
      const row = [id, name, type, expiry, ownerId, written.bytesWritten];
      await this.db.write(() => this.db.run('INSERT INTO files VALUES (?, ?, ?, ?, ?, ?)', ...row), ownerId);
      const query = type?.startsWith('image/') ? `?oh=${height}&ow=${width}` : '';
      return {
        file: `${FILES_PATH}${id}/${encodeURIComponent(name)}${query}`,
        size: written.bytesWritten,
        width,
        height,
      };
    } catch (error) {
      this.deleteFolder(id);
      throw error;
    }
  }

  /**
   * Gives the name under which this size of a picture is kept, or its bytes once enough sizes are. Whoever asks is known
   * only by their address. A household may have but one, where the turns go by who uploaded the picture. `check` may
   * still refuse when the turn comes.
   */
  async resized(
    { id, owner_id }: StoredFile,
    size: Resize,
    address: string,
    check: () => void,
  ): Promise<string | Buffer> {
    const name = `${size.w ?? ''}x${size.h ?? ''}-${size.resize}.webp`;
    if ((await this.filesOf(id)).includes(name)) return name;
    const original = path.join(this.folder, id, ORIGINAL);
    const key = `${id}/${name}`;
    return resizePicture(original, size, [address, owner_id ?? ''], async (make) => {
      check();
      const resized = this.resizing.get(key) ?? this.resize(id, name, make);
      this.resizing.set(key, resized);
      return resized.finally(() => this.resizing.delete(key));
    });
  }

  /** Inside a write: `holder` now holds exactly these addresses. A file goes with its last holder. */
  hold(holder: Holder, addresses: (string | null | undefined)[]) {
    const former = this.db.column<string>(
      'DELETE FROM file_holders WHERE holder = ? RETURNING file_id',
      holder,
    );
    for (const id of addresses.flatMap((address) => idIn(address ?? '') ?? [])) {
      if (!this.db.run('UPDATE files SET expires_at = NULL WHERE id = ?', id)) continue;
      this.db.run('INSERT OR IGNORE INTO file_holders VALUES (?, ?)', holder, id);
    }
    const unheld =
      'DELETE FROM files WHERE id = @id AND NOT EXISTS (SELECT 1 FROM file_holders WHERE file_id = @id)';
    for (const id of former)
      if (this.db.run(unheld, { id })) this.db.afterCommit(() => this.deleteFolder(id));
  }

  /** Deletes what was uploaded and never used, of everybody or of one person. `upTo` is asked inside the write. */
  async sweep(upTo: () => TimestampNS, ownerId: string | null = null) {
    const sql = `DELETE FROM files WHERE expires_at <= @upTo AND (@ownerId IS NULL OR owner_id = @ownerId)
      RETURNING id`;
    const ids = await this.db.write(() => this.db.column<string>(sql, { upTo: upTo(), ownerId }));
    for (const id of ids) this.deleteFolder(id);
  }

  private filesOf(id: string) {
    return readdir(path.join(this.folder, id));
  }

  private async resize(id: string, name: string, make: () => Promise<Buffer>) {
    const kept = await this.filesOf(id);
    // Somebody else had their turn before.
    if (kept.includes(name)) return name;
    const folder = path.join(this.folder, id);
    const picture = await make();
    if (kept.length > MAX_KEPT_SIZES || !this.disk.hasRoomFor(picture.length)) return picture;
    const unfinished = path.join(folder, newId());
    await writeFile(unfinished, picture);
    await rename(unfinished, path.join(folder, name));
    return name;
  }

  private runningBytes(ownerId?: string) {
    const uploads = [...this.running].filter((upload) => !ownerId || upload.ownerId === ownerId);
    return uploads.reduce((sum, { bytes }) => sum + bytes, 0);
  }

  private isOverShare(ownerId: string) {
    const [unheld = 0] = this.db.column<number>(
      `SELECT total(max(size, ${LEAST_COUNTED_BYTES})) FROM files WHERE expires_at NOT NULL AND owner_id = ?`,
      ownerId,
    );
    return unheld + this.runningBytes(ownerId) > MAX_UNHELD_BYTES;
  }

  private deleteFolder(id: string) {
    rmSync(path.join(this.folder, id), { recursive: true, force: true });
  }
}
