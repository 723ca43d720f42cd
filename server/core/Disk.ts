import { randomBytes } from 'node:crypto';
import { existsSync, rmSync, statfsSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { diskFull, Refused } from './errors';

const MB = 1024 * 1024;
/** What uploads leave free, so that words go on long after them. */
export const RESERVE_BYTES = 256 * MB;
const SPARE_BYTES = 16 * MB;

/**
 * The room on the data folder's disk. Even deleting needs some, and other programs may take it all: so a file
 * holds a little, and is given up when the disk is full.
 */
export class Disk {
  private readonly spareFile: string;
  private hasSpare: boolean;

  constructor(private readonly folder: string) {
    this.spareFile = path.join(folder, 'spare-room');
    this.hasSpare = existsSync(this.spareFile);
    this.tend();
  }

  freeBytes() {
    const { bavail, bsize } = statfsSync(this.folder);
    return bavail * bsize;
  }

  hasRoomFor(bytes: number) {
    return this.freeBytes() - bytes >= RESERVE_BYTES;
  }

  requireRoomForFiles(bytes: number) {
    // A client would try a 507 again, each time with the whole file.
    if (!this.hasRoomFor(bytes))
      throw new Refused(413, "Vinto's server has no room for more files. Ask the admin to make some.");
  }

  /** New messages must not use up what was given up for deleting old ones. */
  requireRoomForWords() {
    if (!this.hasSpare && this.freeBytes() < SPARE_BYTES / 2) throw diskFull();
  }

  tend() {
    const free = this.freeBytes();
    if (this.hasSpare && free < SPARE_BYTES / 2) {
      rmSync(this.spareFile, { force: true });
      this.hasSpare = false;
      console.warn(`The disk of ${this.folder} is full. Make room on it.`);
    } else if (!this.hasSpare && free > 4 * SPARE_BYTES) {
      // Zeros would take no room on a disk that compresses.
      writeFileSync(this.spareFile, Buffer.alloc(SPARE_BYTES, randomBytes(MB)));
      this.hasSpare = true;
    }
  }
}
