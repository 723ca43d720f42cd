import type { DraftRecord, MessageContent } from '../../protocol';
import type { DravelChat } from '../DravelChat';
import { isNetworkError } from '../http/errors';
import type { StateStore, Unsubscribe } from '../store/StateStore';
import type { Cancel } from '../Timers';

const TYPING_PAUSE_MS = 1000;

interface DraftOwner {
  client: DravelChat;
  /** The service's draft as the client last heard of it. */
  remote: StateStore<{ draft?: DraftRecord }>;
  /** Nothing while there is nothing worth keeping. */
  content(): MessageContent | undefined;
  save(content: MessageContent | undefined): Promise<unknown>;
  load(draft: DraftRecord | undefined): void;
}

/**
 * Keeps a composer and its draft on the service alike. What was written here and is not saved yet always wins.
 * Saves go out one after the other, so the one that throws the draft away cannot be overtaken by an older one.
 */
export class DraftSync {
  private isDirty = false;
  private isSaving = false;
  private isLoading = false;
  /** The last draft that was taken in or written from here. */
  private seen?: DraftRecord;
  /** Its content, or null when the service may hold anything. */
  private saved: string | undefined | null;
  private cancelPause?: Cancel;
  private stopWatchingConnection?: Unsubscribe;

  constructor(private readonly owner: DraftOwner) {}

  /** Takes in the service's draft, now and whenever it changes. */
  follow(): Unsubscribe {
    this.takeRemote();
    return this.owner.remote.subscribe(() => this.takeRemote());
  }

  noteChange(): void {
    if (this.isLoading) return;
    this.isDirty = true;
    this.cancelPause?.();
    this.cancelPause = this.owner.client.timers.after(TYPING_PAUSE_MS, () => void this.flush());
    // The connection closes when the app goes to the background, where timers stop; it opens when a save can work again.
    this.stopWatchingConnection ??= this.owner.client.wsConnection.state.subscribe(() => void this.flush());
  }

  /** Saves without waiting for the typing to pause. */
  async flush(): Promise<void> {
    this.cancelPause?.();
    if (!this.isDirty || this.isSaving) return;
    this.isDirty = false;
    const content = this.owner.content();
    const isSaved = JSON.stringify(content) === this.saved && !this.hasNewRemote();
    if (!isSaved && this.owner.client.userId && !(await this.save(content))) return;
    if (this.isDirty) return this.flush();
    this.stopWatchingConnection?.();
    this.stopWatchingConnection = undefined;
  }

  /** False when it is to be tried again once the connection is back. */
  private async save(content: MessageContent | undefined): Promise<boolean> {
    this.isSaving = true;
    try {
      await this.owner.save(content);
      this.saved = JSON.stringify(content);
    } catch (error) {
      this.saved = null;
      this.isDirty ||= isNetworkError(error);
      return !isNetworkError(error);
    } finally {
      this.seen = this.remoteDraft;
      this.isSaving = false;
    }
    return true;
  }

  private get remoteDraft(): DraftRecord | undefined {
    return this.owner.remote.getLatestValue().draft;
  }

  private hasNewRemote(): boolean {
    return this.remoteDraft?.message !== this.seen?.message;
  }

  takeRemote(): void {
    if (this.isDirty || this.isSaving || !this.hasNewRemote()) return;
    this.seen = this.remoteDraft;
    this.isLoading = true;
    this.owner.load(this.seen);
    this.isLoading = false;
    this.saved = JSON.stringify(this.owner.content());
  }
}
