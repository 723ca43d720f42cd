import { moduleOf } from '../optionalModules';
import { notKept, type Outgoing } from './types';

/** Both hold the same, and are written and removed in this order: where the app ends within a write, one is whole. */
const ENTRIES = ['spare.json', 'entry.json'];

function storageOf(name: string): Outgoing {
  /** A folder for each entry, with copies of its files: the system empties the cache in which pickers leave them. */
  const folderOf = (id: number | '' = '') => {
    const { Directory, Paths } = moduleOf('fileSystem');
    return new Directory(Paths.document, name, `${id}`);
  };

  const entriesOf = (id: number) =>
    ENTRIES.map((name) => new (moduleOf('fileSystem').File)(folderOf(id), name));

  /** By entry, where the copies of its files lie: whenever one has arrived, the entry is written anew for the others. */
  const copies = new Map<number, Map<string, string>>();

  const removeFolder = (id?: number) => {
    if (id) copies.delete(id);
    else copies.clear();
    const folder = folderOf(id);
    if (folder.exists) folder.delete();
  };

  function read(id: number): { owner?: string; text: string } {
    for (const entry of entriesOf(id))
      try {
        return JSON.parse(entry.textSync());
      } catch {
        // Removed, or the app ended while it was written.
      }
    return { text: '' };
  }

  let owner: string | undefined;
  let lastId = 0;
  /** Their files are shown for as long as the app runs, also once they have arrived. */
  const restored = new Set<number>();

  /** Gives where the copy lies. One that was copied before the app ended stays where it is. */
  async function keepFile(address: string, id: number) {
    const { File } = moduleOf('fileSystem');
    const folder = folderOf(id);
    if (address.startsWith(`${folder.uri.replace(/\/$/, '')}/`)) return address;
    const known = copies.get(id)?.get(address);
    if (known) return known;
    const ending = /\.\w+$/.exec(address)?.[0] ?? '';
    const copy = new File(folder, `${folder.list().length}${ending}`);
    await new File(address).copy(copy, { overwrite: true });
    copies.set(id, (copies.get(id) ?? new Map()).set(address, copy.uri));
    return copy.uri;
  }

  async function write(id: number, text: string, files: string[]) {
    folderOf(id).create({ idempotent: true, intermediates: true });
    let kept = text;
    for (const file of files)
      kept = kept.replaceAll(JSON.stringify(file), JSON.stringify(await keepFile(file, id)));
    if (!owner) {
      removeFolder(id);
      throw notKept();
    }
    for (const entry of entriesOf(id)) entry.write(JSON.stringify({ owner, text: kept }));
    return id;
  }

  return {
    async claim(claimant, inHand) {
      owner = claimant;
      const folder = folderOf();
      const ids = folder.exists ? folder.list().map(({ name }) => Number(name)) : [];
      const found = ids.sort((a, b) => a - b).map((id) => ({ id, ...read(id) }));
      lastId = Math.max(lastId, ...ids);
      for (const { id, ...entry } of found)
        if (entry.owner ? entry.owner !== claimant : !restored.has(id)) removeFolder(id);
      const own = found.filter((entry) => entry.owner === claimant && !inHand.includes(entry.id));
      for (const { id } of own) restored.add(id);
      return own.map(({ id, text }) => ({ id, text }));
    },
    async put(text, files, id) {
      if (id) return write(id, text, files);
      const newId = ++lastId;
      return write(newId, text, files).catch((error) => {
        // Half a video would take the room that others need.
        removeFolder(newId);
        throw error;
      });
    },
    async remove(id) {
      if (!restored.has(id)) removeFolder(id);
      // Without an entry the folder goes at the next start.
      else for (const entry of entriesOf(id)) if (entry.exists) entry.delete();
    },
    async isEmpty() {
      const folder = folderOf();
      return !folder.exists || folder.list().every(({ name: id }) => !read(Number(id)).owner);
    },
    async clear() {
      owner = undefined;
      removeFolder();
    },
  };
}

export const outgoing = storageOf('outgoing');
/** What was recorded or chosen for a message, and is neither uploaded nor sent yet. At first only recordings lay there. */
export const unsentFiles = storageOf('recordings');
/** Where something is being picked. */
export const picking = storageOf('picking');
