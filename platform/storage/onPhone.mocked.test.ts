import {
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { basename, join } from 'node:path';
import { outgoing } from './outgoing';

const folders = vi.hoisted(() => ({ document: '' }));

vi.mock('../optionalModules', () => {
  class Entry {
    readonly uri: string;
    constructor(...parts: (string | Entry)[]) {
      this.uri = join(...parts.map((part) => (typeof part === 'string' ? part : part.uri)));
    }
    get name() {
      return basename(this.uri);
    }
    get exists() {
      return existsSync(this.uri);
    }
    delete() {
      rmSync(this.uri, { recursive: true });
    }
  }
  class Directory extends Entry {
    create() {
      mkdirSync(this.uri, { recursive: true });
    }
    list() {
      return readdirSync(this.uri).map((name) => new Entry(this, name));
    }
  }
  class File extends Entry {
    textSync() {
      return readFileSync(this.uri, 'utf8');
    }
    write(text: string) {
      writeFileSync(this.uri, text);
    }
    async copy({ uri }: File) {
      cpSync(this.uri, uri);
    }
  }
  return { moduleOf: () => ({ Directory, File, Paths: folders }) };
});

test('an entry that is written anew for its second file leaves the first as it was', async () => {
  folders.document = mkdtempSync(join(tmpdir(), 'vinto-outgoing-'));
  const files = ['first', 'second'].map((name) => join(folders.document, `${name}.png`));
  for (const file of files) writeFileSync(file, basename(file));
  await outgoing.claim('ann', []);
  const id = await outgoing.put(JSON.stringify(files), files);
  const [before] = await outgoing.claim('ann', []);
  await outgoing.put(JSON.stringify(files.slice(1)), files.slice(1), id);

  const contents = (text: string) => JSON.parse(text).map((file: string) => readFileSync(file, 'utf8'));
  const [after] = await outgoing.claim('ann', []);
  expect([before, after].map((entry) => contents(entry!.text))).toEqual([
    ['first.png', 'second.png'],
    ['second.png'],
  ]);
  rmSync(folders.document, { recursive: true });
});
