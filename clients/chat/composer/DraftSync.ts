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

/** Where the two sides stood when they were last compared. */
interface Compared {
  /** The composer's content as text; null when the service may hold anything. */
  own?: string | null;
  /** The service's draft. */
  other?: DraftRecord;
  /** The draft that both had last. It is the `other` one, unless that came from elsewhere and was not let in. */
  common?: DraftRecord;
}

type Step = 'rest' | 'save' | 'take' | 'part';

const countFiles = ({ attachments = [] }: MessageContent) => attachments.length;

const goesOn = (start: MessageContent, whole: MessageContent): boolean =>
  Boolean(start.text && whole.text?.startsWith(start.text)) && countFiles(start) <= countFiles(whole);

/** The other phone had this text in its box, and its writer changed it there. */
const isMadeOf = (common: DraftRecord | undefined, { follows }: DraftRecord): boolean =>
  common !== undefined && follows !== undefined && follows >= common.version;

/**
 * What is to become of the composer's text and the service's draft. What was written here and is not saved yet always
 * wins, and what was written lately is sheltered from another phone's draft: its writer may only be thinking.
 */
function nextStep(
  own: MessageContent | undefined,
  other: DraftRecord | undefined,
  last: Compared,
  isSheltered: boolean,
): Step {
  const hasParted = last.common !== last.other;
  // Once the text here is sent, the one from elsewhere takes its place.
  if (JSON.stringify(own) !== last.own) return !own && hasParted ? 'take' : 'save';
  const isNews = other?.message !== last.other?.message;
  if (!isNews && !hasParted) return 'rest';
  // Sent or thrown away elsewhere: either this very text, or only the one that was not let in.
  if (!other?.message) return hasParted ? 'save' : 'take';
  // Written on there, it is in good hands. Kept here, its beginning would come back once the whole is sent.
  const isInGoodHands = !own || goesOn(own, other.message) || isMadeOf(last.common, other);
  return isSheltered && !isInGoodHands ? 'part' : 'take';
}

/**
 * Keeps a composer and its draft on the service alike. Saves go out one after the other, so the one that throws the
 * draft away cannot be overtaken by an older one.
 */
export class DraftSync {
  private last: Compared = {};
  private writtenAt = 0;
  private isSaving = false;
  /** Ends the wait for the next look, which a change of the connection brings on at once. */
  private endWait?: Cancel;

  constructor(private readonly owner: DraftOwner) {}

  /** Takes in the service's draft, now and whenever it changes. */
  follow(): Unsubscribe {
    this.takeRemote();
    return this.owner.remote.subscribe(() => this.takeRemote());
  }

  /** Unless something that was written here is still to be saved. */
  takeRemote(): void {
    if (this.isSaving) return;
    const step = this.nextStep();
    if (step === 'save') this.lookAfter(TYPING_PAUSE_MS);
    else this.carryOut(step);
  }

  /** Takes in a draft that was written here before a restart, and is still to be saved. */
  resume(draft: DraftContent): void {
    this.owner.load(draft);
    this.last.own = null;
  }

  noteChange(): void {
    this.writtenAt = Date.now();
    this.lookAfter(TYPING_PAUSE_MS);
  }

  /** Saves without waiting for the typing to pause. */
  async flush(): Promise<void> {
    if (this.isSaving) return;
    this.endWait?.();
    const step = this.nextStep();
    if (step !== 'save') this.carryOut(step);
    else if (this.owner.client.userId) await this.save();
  }

  private get ownText(): string | undefined {
    return JSON.stringify(this.owner.content());
  }

  private get other(): DraftRecord | undefined {
    return this.owner.remote.getLatestValue().draft;
  }

  private get shelterLeft(): number {
    return this.writtenAt + this.owner.client.timers.timing.draftShelter - Date.now();
  }

  private nextStep(): Step {
    return nextStep(this.owner.content(), this.other, this.last, this.shelterLeft > 0);
  }

  private carryOut(step: Exclude<Step, 'save'>): void {
    const { other, shelterLeft } = this;
    if (step === 'take') {
      this.owner.load(other);
      // That was no change of its writer.
      this.endWait?.();
      this.writtenAt = 0;
      this.last = { own: this.ownText, other, common: other };
    }
    if (step === 'part') {
      this.last = { ...this.last, other };
      this.lookAfter(shelterLeft);
    }
  }

  /** A refusal is not worth a notice: the text is still in the composer. */
  private async save(): Promise<void> {
    const { owner, ownText } = this;
    const { client } = owner;
    const { userId } = client;
    this.isSaving = true;
    const failure = await owner.save(owner.content(), this.last.common?.version).then(
      () => undefined,
      (error: unknown) => ({ isLost: isNetworkError(error) }),
    );
    this.isSaving = false;
    if (client.userId !== userId) return;
    const { other } = this;
    this.last = failure ? { ...this.last, own: null } : { own: ownText, other, common: other };
    if (failure?.isLost) this.lookAfter(client.wsConnection.isHealthy ? RETRY_PAUSE_MS : undefined);
    else if (ownText !== this.ownText) await this.flush();
  }

  /** Without a pause, only the connection brings it about. */
  private lookAfter(pause?: number): void {
    const { timers, wsConnection } = this.owner.client;
    const look = () => void this.flush();
    this.endWait?.();
    const cancel = pause === undefined ? undefined : timers.after(pause, look);
    // It closes on the way to the background, where timers stop, and opens when a save can work again.
    const stopWatching = wsConnection.state.subscribe(look);
    this.endWait = () => {
      cancel?.();
      stopWatching();
    };
  }
}
