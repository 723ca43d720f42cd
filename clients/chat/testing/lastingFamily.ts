import type { TestPerson } from '../../../server/testing';
import type { OutgoingStorage } from '../offline/TaskStore';
import { createGroup, open, withRealFamily } from './realFamily';

const never = () => new Promise<never>(() => {});

/** A browser's storage, in which several windows keep what they send. */
class Shelf {
  readonly entries = new Map<number, { text: string; window?: object }>();
  canKeepFiles = true;
  /** A phone ends an app without telling it. */
  tellsOfEnd = true;
  /** Hears of each change, in the moment in which it is there. */
  onWrite = () => {};
  private lastId = 0;

  openWindow(): OutgoingStorage & { halt(): void; end(): void } {
    const { entries } = this;
    let lastWords = (): string[] => [];
    const window = {
      claim: async (_: string, inHand: number[], unwritten = () => [] as string[]) => {
        lastWords = unwritten;
        const left = [...entries].filter(([id, entry]) => !entry.window && !inHand.includes(id));
        for (const [id, entry] of left) entries.set(id, { ...entry, window });
        return left.map(([id, { text }]) => ({ id, text }));
      },
      hasHeritage: async () => [...entries.values()].some((entry) => !entry.window),
      put: async (text: string, files: string[], id = ++this.lastId) => {
        if (files.length > 0 && !this.canKeepFiles) throw new Error('The disk is full.');
        entries.set(id, { text, window });
        this.onWrite();
        return id;
      },
      remove: async (id: number) => {
        entries.delete(id);
        this.onWrite();
      },
      /** Whatever it writes from now on does not get done before the end. */
      halt: () => void Object.assign(window, { put: never, remove: never }),
      /** As a browser or phone ends it. */
      end: () => {
        window.halt();
        for (const entry of entries.values()) if (entry.window === window) entry.window = undefined;
        if (this.tellsOfEnd) for (const text of lastWords()) entries.set(++this.lastId, { text });
      },
    };
    return window;
  }
}

/** A real family, and a device that keeps what is not sent when its windows end. For Node only. */
export function withLastingFamily() {
  const family = withRealFamily();
  const device = { outgoing: new Shelf(), unsentFiles: new Shelf() };
  beforeEach(() => void Object.assign(device, { outgoing: new Shelf(), unsentFiles: new Shelf() }));

  async function openWindow(who: string | TestPerson) {
    const storage = device.outgoing.openWindow();
    const unsentFileStorage = device.unsentFiles.openWindow();
    const phone = await family().connect(who, { client: { outgoingStorage: storage, unsentFileStorage } });
    async function end() {
      await new Promise(setImmediate);
      storage.end();
      unsentFileStorage.end();
      await phone.client.disconnectUser();
    }
    return { ...phone, storage, unsentFileStorage, end };
  }

  async function pair() {
    const anna = await openWindow('Anna');
    const ben = await family().connect('Ben');
    const annas = await createGroup(anna, [ben]);
    return { anna, ben, annas, bens: await open(ben, annas) };
  }

  return { device, family, openWindow, pair };
}
