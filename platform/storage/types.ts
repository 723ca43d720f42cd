/** Keeps what is on its way out of this device until it has arrived, also when the app ends. */
export interface Outgoing {
  /**
   * Takes over what this person left behind, oldest first, but nothing that is `inHand` or that another open window still
   * sends. Whatever is somebody else's goes. A page may end in the middle of a `put`: `unwritten` tells it then what it
   * would still have had to keep, without files.
   */
  claim(owner: string, inHand: number[], unwritten?: () => string[]): Promise<{ id: number; text: string }[]>;
  /** Whether another window has ended since the last claim and left something of its member. Phones have no other. */
  hasHeritage?(): Promise<boolean>;
  /**
   * Keeps a text with the local `files` that it names. After a claim it names them by the addresses that they have then.
   * With an `id` it takes that one's place. Rejects when the device cannot keep it.
   */
  put(text: string, files: string[], id?: number): Promise<number>;
  remove(id: number): Promise<void>;
  /** A file's content by its address on this page, also when only an entry still has it. Phones do without. */
  read?(file: string): Promise<Blob>;
  /** Whether nothing is left behind here, whoever's it is. */
  isEmpty(): Promise<boolean>;
  /** Forgets everything, and keeps nothing more before the next claim. */
  clear(): Promise<void>;
}

export const notKept = () => new Error('This device keeps nothing now.');
