import {
  type DraftRecord,
  type MessageContent,
  nowNs,
  nsToMs,
  type Seq,
  type TimestampNS,
} from '../../protocol';
import { type Cancel, isNetworkError } from '../../shared';
import type { DravelChat } from '../DravelChat';
import { gistOf } from '../messages/gist';
import type { StateStore, Unsubscribe } from '../store/StateStore';
import { isOfLostChat } from '../transport/Api';

const TYPING_PAUSE_MS = 1000;
const RETRY_PAUSE_MS = 3000;

export type DraftContent = Pick<DraftRecord, 'message' | 'quoted_message'>;

/** What the service does not have yet, as the device keeps it. Without a message, the draft was sent or thrown away. */
export interface KeptDraft extends DraftContent {
  known?: string[];
  written_at: TimestampNS;
  /** The service has it after all, and says what becomes of it. */
  is_saved?: boolean;
}

interface DraftOwner {
  client: DravelChat;
  /** The service's draft as the client last heard of it. */
  remote: StateStore<{ draft?: DraftRecord }>;
  /** Nothing while there is nothing worth keeping. */
  content(): MessageContent | undefined;
  /** Gives the service's record of it. */
  save(content: MessageContent | undefined, follows?: Seq): Promise<DraftRecord | undefined>;
  /** The device keeps whatever the service has not. */
  keep(draft: KeptDraft, isSaved: boolean): void;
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
  /** The words of that one and of all that was saved since. An answer may be lost, and its save arrive all the same. */
  known: string[];
}

type Step = 'rest' | 'save' | 'take' | 'part';

/** A quote that its author takes back makes no other text of it. */
const wordsOf = (message: MessageContent) => gistOf({ ...message, quoted_message_id: undefined });
const knownFrom = (draft?: DraftRecord) => (draft?.message ? [wordsOf(draft.message)] : []);

const countFiles = ({ attachments = [] }: MessageContent) => attachments.length;

const goesOn = (start: MessageContent, whole: MessageContent): boolean =>
  Boolean(start.text && whole.text?.startsWith(start.text)) && countFiles(start) <= countFiles(whole);

/** The other phone had this text in its box, and its writer changed it there. */
const isMadeOf = (common: DraftRecord | undefined, { follows }: DraftRecord): boolean =>
  common !== undefined && follows !== undefined && follows >= common.version;

const isForeign = (known: string[], other?: DraftRecord): boolean =>
  Boolean(other?.message && !known.includes(wordsOf(other.message)));

const isWrittenSince = (writtenAt: TimestampNS, other?: DraftRecord): boolean =>
  Boolean(other?.message && other.created_at > writtenAt);

/**
 * What is to become of the composer's text and the service's draft. Of two that know nothing of each other the later one
 * wins, but what was written lately is sheltered from another phone's draft: its writer may only be thinking.
 */
function nextStep(
  own: MessageContent | undefined,
  other: DraftRecord | undefined,
  last: Compared,
  { writtenAt, isSheltered }: { writtenAt: TimestampNS; isSheltered: boolean },
): Step {
  const hasParted = last.common !== last.other;
  const isNews = other?.message !== last.other?.message;
  if (JSON.stringify(own) !== last.own) {
    const isFromElsewhere = isForeign(last.known, other);
    // Once the text here is sent, the one from elsewhere takes its place.
    if (!own) return hasParted || isFromElsewhere ? 'take' : 'save';
    const isLater = isNews && isFromElsewhere && isWrittenSince(writtenAt, other);
    return isLater && !isSheltered ? 'take' : 'save';
  }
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
  private last: Compared = { known: [] };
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

  /** Takes in what was written here before a restart, unless another phone has written since. */
  resume({ known = [], written_at, ...draft }: KeptDraft): void {
    const { other } = this;
    const isOutdated = isForeign(known, other) && (!draft.message || isWrittenSince(written_at, other));
    if (!isOutdated) {
      this.owner.load(draft);
      this.writtenAt = written_at;
      this.last = { own: null, other, common: other, known };
    }
    this.keep();
    void this.flush();
  }

  noteChange(): void {
    this.writtenAt = nowNs();
    this.keep();
    this.lookAfter(TYPING_PAUSE_MS);
  }

  /** Saves without waiting for the typing to pause. */
  async flush(): Promise<void> {
    if (this.isSaving) return;
    this.endWait?.();
    const step = this.nextStep();
    const { userId, wsConnection } = this.owner.client;
    if (step !== 'save') this.carryOut(step);
    // A request may find its way before the socket, which tells first what another phone has written.
    else if (!wsConnection.isHealthy && !wsConnection.isResting) this.lookAfter();
    else if (userId) await this.save();
  }

  private get ownText(): string | undefined {
    return JSON.stringify(this.owner.content());
  }

  private get other(): DraftRecord | undefined {
    return this.owner.remote.getLatestValue().draft;
  }

  private get shelterLeft(): number {
    return this.owner.client.timers.timing.draftShelter - nsToMs(nowNs() - this.writtenAt);
  }

  private nextStep(): Step {
    const { other, last, writtenAt } = this;
    return nextStep(this.owner.content(), other, last, { writtenAt, isSheltered: this.shelterLeft > 0 });
  }

  private keep(isLost = false): void {
    const { own, other, common, known } = this.last;
    const isSaved = this.ownText === own && common === other;
    this.owner.keep({ message: this.owner.content(), known, written_at: this.writtenAt }, isSaved || isLost);
  }

  private carryOut(step: Exclude<Step, 'save'>): void {
    const { other, shelterLeft } = this;
    if (step === 'take') {
      this.owner.load(other);
      // That was no change of its writer.
      this.endWait?.();
      this.writtenAt = 0;
      this.last = { own: this.ownText, other, common: other, known: knownFrom(other) };
      this.keep();
    }
    if (step === 'part') {
      this.last = { ...this.last, other };
      this.keep();
      this.lookAfter(shelterLeft);
    }
  }

  /** A refusal is not worth a notice: the text is still in the composer. */
  private async save(): Promise<void> {
    const { owner, ownText } = this;
    const { client } = owner;
    const { userId } = client;
    const content = owner.content();
    this.isSaving = true;
    const known = content ? [...this.last.known, wordsOf(content)] : this.last.known;
    this.last = { ...this.last, known: [...new Set(known)] };
    const { saved, failure } = await owner.save(content, this.last.common?.version).then(
      (saved) => ({ saved, failure: undefined }),
      (failure: unknown) => ({ saved: undefined, failure }),
    );
    this.isSaving = false;
    if (client.userId !== userId) return;
    if (failure) {
      this.last = { ...this.last, own: null };
      if (isOfLostChat(failure)) this.keep(true);
      if (isNetworkError(failure)) this.lookAfter(client.wsConnection.isHealthy ? RETRY_PAUSE_MS : undefined);
      else if (ownText !== this.ownText) await this.flush();
    } else {
      // Another phone's may have followed at once.
      const common = this.other?.version === saved?.version ? this.other : saved;
      this.last = { own: ownText, other: common, common, known: knownFrom(common) };
      this.keep();
      await this.flush();
    }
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
