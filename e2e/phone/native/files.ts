import {
  copyFileSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import type { StandIn } from './standIns';

/**
 * Downloads lie nowhere, and are only noted. The app's own folder is a real one, as uploads read their file from there.
 * What else a test hands to the app belongs to this project, and is not deleted.
 */
export const files: StandIn = ({ device: { cache, documents } }) => {
  class Entry {
    constructor(readonly uri: string) {}
    get exists() {
      return cache.has(this.uri) || (this.isOwn && existsSync(this.place));
    }
    private get isOwn() {
      return this.uri.startsWith(documents);
    }
    get place() {
      return new URL(this.uri);
    }
    delete() {
      if (!cache.delete(this.uri) && this.isOwn) rmSync(this.place, { recursive: true });
    }
    validatePath() {}
  }
  class Folder extends Entry {
    create() {
      mkdirSync(this.place, { recursive: true });
    }
    listAsRecords() {
      return readdirSync(this.place, { withFileTypes: true }).map((entry) => ({
        isDirectory: entry.isDirectory(),
        uri: `${this.uri.replace(/\/$/, '')}/${encodeURIComponent(entry.name)}`,
      }));
    }
  }
  class File extends Entry {
    async copy({ place }: File) {
      copyFileSync(this.place, place);
    }
    get size() {
      return statSync(this.place, { throwIfNoEntry: false })?.size ?? null;
    }
    get modificationTime() {
      return statSync(this.place, { throwIfNoEntry: false })?.mtimeMs ?? null;
    }
    textSync() {
      return readFileSync(this.place, 'utf8');
    }
    write(text: string) {
      writeFileSync(this.place, text);
    }
  }
  return {
    expo: {
      FileSystem: {
        cacheDirectory: `${documents}cache/`,
        documentDirectory: documents,
        async downloadFileAsync(_url, { uri }) {
          cache.add(uri);
          return uri;
        },
        FileSystemDirectory: Folder,
        FileSystemFile: File,
      },
    },
  };
};
