import pLimit from 'p-limit';
import type { MessageComposer } from '../composer/MessageComposer';
import type { DravelChat } from '../DravelChat';
import type { LocalAttachment } from '../records';
import { isOfLostChat } from '../transport/Api';
import { loadComposer, placeOf } from './Outbox';
import { persist } from './persist';
import type { PendingTask } from './storedRecords';
import { OutgoingTasks, waitingIn } from './TaskStore';

/** What was chosen comes back into the text box by itself, what was recorded to its recorder. */
type Origin = 'chosen-file' | 'voice-recording';

interface Entry {
  task: PendingTask;
  /** Nothing where the device could not keep it. */
  id: Promise<number | undefined>;
  /** What an earlier run of the app left waits for its chat to be opened, and what is over for its removal. */
  stage: 'left' | 'held' | 'over';
  isOfEarlierRun: boolean;
  /** The device has what became of it, or hears of it in the page's last words. */
  isNeedless?: boolean;
  /** Until it is known whether one may upload there, and which draft would give way to an upload. */
  loading?: Promise<void>;
}

const idOf = ({ localMetadata }: LocalAttachment) => localMetadata.id;
const isUploaded = ({ localMetadata }: LocalAttachment) => localMetadata.uploadState === 'finished';

/** The last words of a page that ends before these are removed: they would come back beside the draft that has them. */
const OVER = 'over';
const overIn = ({ type, payload }: PendingTask) => (type === OVER ? (payload as { ids: string[] }).ids : []);

/** The preview may be another file: the picture as it was before it was compressed. */
function withOneFile(attachment: LocalAttachment): LocalAttachment {
  const { localMetadata } = attachment;
  const previewUri = localMetadata.previewUri && localMetadata.file.uri;
  return { ...attachment, localMetadata: { ...localMetadata, previewUri } };
}

/**
 * What was recorded or chosen for a message, on the device until it is uploaded, sent or taken out: a phone's browser drops
 * a page just when one leaves it. Each has an entry of its own, which is never written anew.
 */
export class UnsentFiles {
  /** By local id, in the order in which they were added. */
  private readonly entries = new Map<string, Entry>();
  private readonly inTurn = pLimit(1);
  private place?: OutgoingTasks;

  constructor(private readonly client: DravelChat) {}

  get isEmpty(): boolean {
    return [...this.entries.values()].every(({ stage }) => stage === 'over');
  }

  /** Keeps what this composer still has to upload. An edit goes with the app, but for what was recorded in it. */
  follow(composer: MessageComposer, isEdit: boolean): void {
    let before: string[] = [];
    composer.attachmentManager.state.subscribe(({ attachments }) => {
      // Disconnecting ends the uploads, and what they were for is there again at the next start.
      if (!this.client.userId) return;
      const waiting = attachments.filter((each) => this.isWaiting(each));
      if (!isEdit) for (const each of waiting) this.keep(composer, each);
      const ids = waiting.map(idOf);
      const uploaded = attachments.filter(isUploaded).map(idOf);
      // What has come back may be refused before it waits.
      const known = new Set([...before, ...attachments.map(idOf)]);
      for (const id of known) if (!ids.includes(id)) void this.forget(id, uploaded.includes(id));
      before = ids;
    });
  }

  /** Shows again what was chosen for this composer before the app ended, as far as there is room. */
  async bringBack(composer: MessageComposer): Promise<void> {
    // What the start has found stands there at once, or the text box would grow under the reader's eyes.
    this.showLeft(composer);
    // The caption first: beside a photo that has gone up it would count as outdated.
    await this.client.lastingOutbox?.resume();
    await this.claim();
    await this.findLeft(composer, 'chosen-file')?.loading;
    this.showLeft(composer);
  }

  /** Gives what an earlier run left here, once. */
  take(composer: MessageComposer, origin: Origin): LocalAttachment | undefined {
    const entry = this.findLeft(composer, origin);
    if (!entry) return undefined;
    entry.stage = 'held';
    return waitingIn(entry.task)[0];
  }

  keep({ channel, threadId }: MessageComposer, attachment: LocalAttachment, type: Origin = 'chosen-file') {
    const { tasks } = this;
    const held = this.entries.get(idOf(attachment));
    if (!tasks || !channel.id || (held && held.stage !== 'over')) return;
    const payload = { localMessage: { attachments: [withOneFile(attachment)] } };
    const task = { channelId: channel.id, payload, threadId, type };
    // Of ten videos some are uploaded before it is their turn.
    const write = async () => (entry.stage === 'over' ? undefined : tasks.add(task));
    const entry: Entry = { task, id: this.inTurn(write), stage: 'held', isOfEarlierRun: false };
    this.entries.set(idOf(attachment), entry);
  }

  async forget(localId: string, isInDraft = false): Promise<void> {
    const entry = this.entries.get(localId);
    if (!entry || entry.stage === 'over') return;
    entry.stage = 'over';
    // A page's last words tell the draft, but have no room for a message's files.
    entry.isNeedless = isInDraft;
    // First the device has the message or draft into which it went. Safari takes its files from a page that has rested, and
    // then they can have the file only from here.
    await this.client.outbox.whenWritten();
    entry.isNeedless = true;
    await this.remove(localId, entry);
  }

  /** The app may have ended when a message was kept and its files were still to be forgotten here. */
  async forgetThoseIn(tasks: PendingTask[]): Promise<void> {
    const sent = tasks.flatMap(waitingIn).map(idOf);
    if (!sent.length) return;
    await this.claim();
    await Promise.all(sent.map((id) => this.forget(id)));
  }

  /** On a full disk a message takes the place of its own files here. What an earlier run left may lie nowhere else. */
  async makeRoomFor(message: PendingTask): Promise<boolean> {
    const removals = waitingIn(message).map(async (each) => {
      const entry = this.entries.get(idOf(each));
      return entry && !entry.isOfEarlierRun && this.remove(idOf(each), entry);
    });
    return (await Promise.all(removals)).includes(true);
  }

  /** Nothing of one user is left for the next. */
  clear(): void {
    this.entries.clear();
    this.place = undefined;
  }

  /** Looks up what ended pages and earlier runs left: at the start, and again later, as another window may have ended. */
  async claim(): Promise<void> {
    const { tasks } = this;
    const { userId } = this.client;
    const found = (userId && (await tasks?.claim(userId, () => this.unforgotten).catch(() => []))) || [];
    // Somebody else may have signed in meanwhile.
    if (tasks !== this.tasks) return;
    const places = new Map<string, Promise<void>>();
    for (const task of found)
      for (const each of waitingIn(task)) {
        const loading = places.get(placeOf(task)) ?? this.load(task);
        places.set(placeOf(task), loading);
        const id = Promise.resolve(task.id);
        const entry: Entry = { task, id, stage: 'left', isOfEarlierRun: true, loading };
        this.entries.set(idOf(each), entry);
        void loading.then(() => {
          entry.loading = undefined;
        });
      }
    await Promise.all(found.flatMap(overIn).map((id) => this.forget(id)));
    for (const { id, type } of found) if (id && type === OVER) await tasks?.remove(id);
  }

  /** Absent where the app has given its client no place for this. */
  private get tasks(): OutgoingTasks | undefined {
    const storage = this.client.config.getConfig('client')?.unsentFileStorage;
    if (storage) this.place ??= new OutgoingTasks(storage);
    return this.place;
  }

  /** What the service refuses is told once, and once more after a restart, but not at every start. */
  private isWaiting({ localMetadata: { id, uploadState } }: LocalAttachment): boolean {
    const held = this.entries.get(id);
    const mayComeAgain = !held?.isOfEarlierRun || held.task.type === 'voice-recording';
    if (uploadState === 'failed') return held?.stage === 'held' && mayComeAgain;
    return uploadState === 'pending' || uploadState === 'uploading';
  }

  private get unforgotten(): PendingTask[] {
    const ids = [...this.entries].flatMap(([id, { isNeedless }]) => (isNeedless ? id : []));
    return ids.length > 0 ? [{ type: OVER, payload: { ids } }] : [];
  }

  private findLeft({ channel, threadId }: MessageComposer, origin: Origin): Entry | undefined {
    return [...this.entries.values()].find(
      ({ stage, task }) =>
        stage === 'left' &&
        task.type === origin &&
        task.channelId === channel.id &&
        task.threadId === threadId,
    );
  }

  private showLeft(composer: MessageComposer): void {
    const { attachmentManager } = composer;
    while (attachmentManager.isUploadEnabled && !this.findLeft(composer, 'chosen-file')?.loading) {
      const chosen = this.take(composer, 'chosen-file');
      if (!chosen) return;
      void attachmentManager.uploadFile(chosen);
    }
  }

  /** Nobody opens a chat or thread again that is gone, and what was for it would lie here for ever. */
  private async load(task: PendingTask): Promise<void> {
    const { channelManager } = this.client;
    const channel = channelManager.obtain(task.channelId);
    if (channel.initialized && !task.threadId) return;
    const loaded = persist(this.client, () => loadComposer(channel, task.threadId));
    if (!(await loaded.then((composer) => !composer, isOfLostChat))) return;
    for (const [id, entry] of this.entries)
      if (entry.stage === 'left' && placeOf(entry.task) === placeOf(task)) void this.forget(id);
  }

  private async remove(localId: string, entry: Entry): Promise<boolean> {
    const id = await entry.id;
    if (id) await this.tasks?.remove(id);
    if (this.entries.get(localId) === entry) this.entries.delete(localId);
    return Boolean(id);
  }
}
