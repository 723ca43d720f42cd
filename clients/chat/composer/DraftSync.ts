import type { DraftRecord, MessageContent, Seq } from '../../protocol';
import { type Cancel, isNetworkError } from '../../shared';
import type { DravelChat } from '../DravelChat';
import type { StateStore, Unsubscribe } from '../store/StateStore';

const TYPING_PAUSE_MS = 1000;
const RETRY_PAUSE_MS = 3000;

export type DraftContent = Pick<DraftRecord, 'message' | 'quoted_message'>;

interface DraftOwner {
  client: DravelChat;
  /** The service's draft as the client last heard of it. */
  remote: StateStore<{ draft?: DraftRecord }>;
  /** Nothing while there is nothing worth keeping. */
  content(): MessageContent | undefined;
  save(content: MessageContent | undefined, follows?: Seq): Promise<unknown>;
  load(draft: DraftContent | undefined): void;
}

const countFiles = ({ attachments = [] }: MessageContent) => attachments.length;

const goesOn = (start: MessageContent, whole: MessageContent): boolean =>
  Boolean(start.text && whole.text?.startsWith(start.text)) && countFiles(start) <= countFiles(whole);

/**
 * Keeps a composer and its draft on the service alike. What was written here and is not saved yet always wins, and
 * what was written lately is sheltered from another phone's draft: its writer may only be thinking.
 * Saves go out one after the other, so the one that throws the draft away cannot be overtaken by an older one.
 */
export class DraftSync {
  private isDirty = false;
  private isSaving = false;
  private isLoading = false;
  /** The last draft that was taken in or written from here. */
  private seen?: MessageContent;
  private seenVersion?: Seq;
  /**
   * The composer's content at that moment, as text; null when the service may hold anything. Undefined when nothing
   * here is on the service, so also once another phone's draft has taken the place of a sheltered text.
   */
  private saved: string | undefined | null;
  private cancelPause?: Cancel;
  private endShelter?: Cancel;
  private stopWatchingConnection?: Unsubscribe;

  constructor(private readonly owner: DraftOwner) {}

  /** Takes in the service's draft, now and whenever it changes. */
  follow(): Unsubscribe {
    this.takeRemote();
    return this.owner.remote.subscribe(() => this.takeRemote());
  }

  /** Unless something that was written here is still to be saved. */
  takeRemote(): void {
    const { draft } = this.owner.remote.getLatestValue();
    if (this.isDirty || this.isSaving || draft?.message === this.seen || this.keepsOwn(draft)) return;
    this.endShelter?.();
    this.endShelter = undefined;
    this.note(draft);
    this.isLoading = true;
    this.owner.load(draft);
    this.isLoading = false;
    this.saved = JSON.stringify(this.owner.content());
  }

  /** Takes in a draft that was written here before a restart, and is still to be saved. */
  resume(draft: DraftContent): void {
    this.owner.load(draft);
    this.saved = null;
    this.noteChange();
  }

  noteChange(): void {
    if (this.isLoading) return;
    this.isDirty = true;
    this.flushAfter(TYPING_PAUSE_MS);
    // The connection closes on the way to the background, where timers stop, and opens when a save can work again.
    this.stopWatchingConnection ??= this.owner.client.wsConnection.state.subscribe(() => void this.flush());
  }

  /** Saves without waiting for the typing to pause. */
  async flush(): Promise<void> {
    this.cancelPause?.();
    if (!this.isDirty || this.isSaving) return;
    this.isDirty = false;
    this.shelter();
    const { client } = this.owner;
    const { userId } = client;
    const content = this.owner.content();
    if (JSON.stringify(content) === this.saved) {
      this.takeRemote();
    } else if (userId && (await this.save(content)) === 'unanswered' && client.userId === userId) {
      // What was written meanwhile has not even reached an offline store.
      if (this.isDirty || client.wsConnection.isHealthy) this.flushAfter(RETRY_PAUSE_MS);
      this.isDirty = true;
      return;
    }
    if (this.isDirty) return this.flush();
    this.stopWatchingConnection?.();
    this.stopWatchingConnection = undefined;
  }

  private shelter(): void {
    const { timers } = this.owner.client;
    this.endShelter?.();
    this.endShelter = timers.after(timers.timing.draftShelter, () => {
      this.endShelter = undefined;
      this.takeRemote();
    });
  }

  private keepsOwn(draft: DraftRecord | undefined): boolean {
    const own = this.owner.content();
    if (!own) return false;
    if (draft?.message) {
      // Written on there, it is in good hands. Kept here, its beginning would come back once the whole is sent.
      if (goesOn(own, draft.message) || this.isMadeOfOwn(draft)) return false;
      if (this.endShelter) this.saved = undefined;
      return Boolean(this.endShelter);
    }
    // Only the other phone's text was sent or thrown away. This one takes its place.
    if (this.saved === undefined) this.noteChange();
    return this.saved === undefined;
  }

  private note(draft: DraftRecord | undefined): void {
    this.seen = draft?.message;
    this.seenVersion = draft?.version;
  }

  /** The other phone had this text in its box, and its writer changed it there. */
  private isMadeOfOwn({ follows }: DraftRecord): boolean {
    return this.seenVersion !== undefined && follows !== undefined && follows >= this.seenVersion;
  }

  private flushAfter(ms: number): void {
    this.cancelPause?.();
    this.cancelPause = this.owner.client.timers.after(ms, () => void this.flush());
  }

  /** A refusal is not worth a notice: the text is still in the composer. */
  private async save(content: MessageContent | undefined): Promise<'answered' | 'unanswered'> {
    this.isSaving = true;
    try {
      await this.owner.save(content, this.seenVersion);
      this.saved = JSON.stringify(content);
      return 'answered';
    } catch (error) {
      this.saved = null;
      return isNetworkError(error) ? 'unanswered' : 'answered';
    } finally {
      this.note(this.owner.remote.getLatestValue().draft);
      this.isSaving = false;
    }
  }
}
