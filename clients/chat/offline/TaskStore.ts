import pLimit from 'p-limit';
import { isLocalUrl } from '../attachments';
import type { LocalAttachment, Message, MessageAttachment } from '../records';
import { needsUpload } from '../uploads/localAttachment';
import type { AbstractOfflineDB } from './AbstractOfflineDB';
import type { PendingTask } from './storedRecords';

/** Where an outbox keeps its tasks beyond the end of the app. An operation that fails changes nothing. */
export interface TaskStore {
  add(task: PendingTask): Promise<number | undefined>;
  replace(id: number, task: PendingTask): Promise<unknown>;
  remove(id: number): Promise<unknown>;
  removeAllOf(messageId: string): Promise<unknown>;
}

/** Without a storage, what waits goes with the app. */
export const NOTHING_KEPT: TaskStore = {
  add: async () => undefined,
  replace: async () => {},
  remove: async () => {},
  removeAllOf: async () => {},
};

/** The tasks in an offline store, beside its chats. */
export function tasksInStore(db: AbstractOfflineDB): TaskStore {
  const safely = <Result>(method: string, run: () => Promise<Result>) =>
    db.executeQuerySafely(run, { method });
  return {
    add: (task) =>
      safely('addPendingTask', async () => {
        await db.addPendingTask(task);
        const { type, channelId, messageId } = task;
        const alike = await db.getPendingTasks({ type, channelId, messageId });
        return Math.max(...alike.map(({ id = 0 }) => id));
      }),
    replace: (id, task) => safely('updatePendingTask', () => db.updatePendingTask({ id, task })),
    // By id: the remover that the store gives would also take an earlier task of the same content.
    remove: (id) => safely('deletePendingTask', () => db.deletePendingTask({ id })),
    removeAllOf: (messageId) => safely('dropPendingTasks', () => db.dropPendingTasks({ messageId })),
  };
}

/** A device's place for what is on its way. An app hands it over; without one, nothing outlasts the app. */
export interface OutgoingStorage {
  /**
   * Gives what this person left behind, oldest first, but nothing `inHand` or of another open window. A page may end in
   * the middle of a `put`: `unwritten` tells it then what else it would have to keep.
   */
  claim(owner: string, inHand: number[], unwritten?: () => string[]): Promise<{ id: number; text: string }[]>;
  /** Whether another window has ended since and left something. It is asked often, and so has to be cheap. */
  hasHeritage?(): Promise<boolean>;
  /** `files` are the local addresses in the text whose content is to be kept with it. */
  put(text: string, files: string[], id?: number): Promise<number>;
  remove(id: number): Promise<void>;
  /** Reads a file for its upload, also where the app has lost it since. Without it the file is fetched. */
  read?(file: string): Promise<Blob>;
}

const attachmentsIn = ({ payload }: PendingTask): MessageAttachment[] =>
  (payload as { localMessage?: Message }).localMessage?.attachments ?? [];

/** Those that are still to be uploaded. */
export const waitingIn = (task: PendingTask): LocalAttachment[] => attachmentsIn(task).filter(needsUpload);

function filesOf(task: PendingTask): string[] {
  const files = waitingIn(task).flatMap(({ localMetadata: { file } }) => [file.uri, file.thumb_url ?? '']);
  return [...new Set(files.filter(isLocalUrl))];
}

type Exchange = (waiting: LocalAttachment) => MessageAttachment[];

/** Gives other attachments for those that are still to be uploaded. Nothing when that leaves an empty message. */
function exchangeFiles(task: PendingTask, exchange: Exchange): PendingTask | undefined {
  if (!attachmentsIn(task).some(needsUpload)) return task;
  const { localMessage, ...payload } = task.payload as { localMessage: Message };
  const attachments = attachmentsIn(task).flatMap((each) => (needsUpload(each) ? exchange(each) : each));
  if (!localMessage.text && !attachments.length) return undefined;
  return { ...task, payload: { ...payload, localMessage: { ...localMessage, attachments } } };
}

const withoutFiles = (task: PendingTask) => exchangeFiles(task, () => []);

/** For a page's last moment, which has no time for files. They may lie in what was kept of the message before. */
const namingFiles = (task: PendingTask) =>
  exchangeFiles(task, ({ localMetadata: { id } }) => [{ localMetadata: { id } } as LocalAttachment]);

const withFilesOf = (kept: PendingTask | undefined, task: PendingTask) =>
  exchangeFiles(task, (named) => {
    const isNamed = (each: MessageAttachment) =>
      needsUpload(each) && each.localMetadata.id === named.localMetadata.id;
    return named.localMetadata.file ? [named] : (kept ? attachmentsIn(kept) : []).filter(isNamed);
  });

const sendSame = (one: PendingTask, other: PendingTask) =>
  one.type === 'send-message' && other.type === one.type && one.messageId === other.messageId;

/** The tasks of a client without an offline store, in the storage that the app gave it. */
export class OutgoingTasks implements TaskStore {
  /** The message of each task that this client carries out. */
  private readonly inHand = new Map<number, string | undefined>();
  /** A claim must not find a task that is just being put there. */
  private readonly inTurn = pLimit(1);

  constructor(
    private readonly storage: OutgoingStorage,
    /** Says whether there is more room now for the files of this task. */
    private readonly makeRoomFor = async (_task: PendingTask) => false,
  ) {}

  claim(owner: string, unwritten?: () => PendingTask[]): Promise<PendingTask[]> {
    const texts = unwritten && (() => unwritten().map((task) => JSON.stringify(namingFiles(task))));
    return this.inTurn(async () => {
      const tasks: PendingTask[] = [];
      // What cannot be joined now stays as it is, and is joined at the next start.
      for (const { id, text } of await this.storage.claim(owner, [...this.inHand.keys()], texts))
        await this.takeOver({ ...JSON.parse(text), id }, tasks).catch(() => {});
      return tasks;
    });
  }

  add(task: PendingTask): Promise<number | undefined> {
    return this.safely(() => this.put(task));
  }

  replace(id: number, task: PendingTask): Promise<unknown> {
    return this.safely(() =>
      this.put(task, id).catch(async () => {
        // Without room for the deletion, what was taken back must not go out after a restart.
        if (task.type === 'delete-message') await this.forget(id);
      }),
    );
  }

  remove(id: number): Promise<unknown> {
    return this.safely(() => this.forget(id));
  }

  async removeAllOf(messageId: string): Promise<unknown> {
    const ids = [...this.inHand].flatMap(([id, of]) => (of === messageId ? id : []));
    return Promise.all(ids.map((id) => this.remove(id)));
  }

  /** Of a message that was changed in a page's last moment, the last words go, in the place of the first. */
  private async takeOver(task: PendingTask & { id: number }, tasks: PendingTask[]): Promise<void> {
    this.inHand.set(task.id, task.messageId);
    const place = tasks.findIndex((each) => sendSame(each, task));
    const before = tasks[place];
    const whole = withFilesOf(before, task);
    if (whole && !before) return void tasks.push(whole);
    if (whole && before) {
      tasks[place] = { ...whole, id: before.id };
      await this.put(whole, before.id);
    }
    await this.forget(task.id);
  }

  private async put(task: PendingTask, taskId?: number): Promise<number> {
    const keep = (kept: PendingTask) => this.storage.put(JSON.stringify(kept), filesOf(kept), taskId);
    // A device may have no room for a video, or a browser no way to keep a file: then at least the words stay.
    const id = await keep(task).catch(async (error) => {
      if (!filesOf(task).length) throw error;
      if (await this.makeRoomFor(task)) return this.put(task, taskId);
      const words = withoutFiles(task);
      if (!words) throw error;
      return keep(words);
    });
    this.inHand.set(id, task.messageId);
    return id;
  }

  private async forget(id: number): Promise<void> {
    await this.storage.remove(id);
    this.inHand.delete(id);
  }

  /** What cannot be kept is carried out all the same. */
  private safely<Result>(run: () => Promise<Result>): Promise<Result | undefined> {
    return this.inTurn(() => run().catch(() => undefined));
  }
}
