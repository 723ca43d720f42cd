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
import type { StateStore, Unsubscribe } from '../store/StateStore';
import { isOfLostChat } from '../transport/Api';

const TYPING_PAUSE_MS = 1000;
const RETRY_PAUSE_MS = 3000;

export type DraftContent = Pick<DraftRecord, 'message' | 'quoted_message'>;

/** What the service does not have yet, as the device keeps it. Without a message, the draft was sent or thrown away. */
export interface KeptDraft extends DraftContent {
  follows?: Seq;
  written_at: TimestampNS;
}

interface DraftOwner {
  client: DravelChat;
  /** The service's draft as the client last heard of it. */
  remote: StateStore<{ draft?: DraftRecord }>;
  /** Nothing while there is nothing worth keeping. */
  content(): MessageContent | undefined;
  save(content: MessageContent | undefined, follows?: Seq): Promise<unknown>;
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
}

type Step = 'rest' | 'save' | 'take' | 'part';

const countFiles = ({ attachments = [] }: MessageContent) => attachments.length;

const goesOn = (start: MessageContent, whole: MessageContent): boolean =>
  Boolean(start.text && whole.text?.startsWith(start.text)) && countFiles(start) <= countFiles(whole);

/** The other phone had this text in its box, and its writer changed it there. */
const isMadeOf = (common: DraftRecord | undefined, { follows }: DraftRecord): boolean =>
  common !== undefined && follows !== undefined && follows >= common.version;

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
    // Once the text here is sent, the one from elsewhere takes its place.
    if (!own && hasParted) return 'take';
    return isNews && !isSheltered && isWrittenSince(writtenAt, other) ? 'take' : 'save';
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

  /** Takes in what was written here before a restart, unless another phone has written since. */
  resume({ follows = 0, written_at, ...draft }: KeptDraft): void {
    const { other } = this;
    if (!other || other.version <= follows || !isWrittenSince(written_at, other)) {
      this.owner.load(draft);
      this.writtenAt = written_at;
      this.last = { own: null, other, common: other };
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
    const { own, other, common } = this.last;
    const isSaved = this.ownText === own && common === other;
    const draft = { message: this.owner.content(), follows: common?.version, written_at: this.writtenAt };
    this.owner.keep(draft, isSaved || isLost);
  }

  private carryOut(step: Exclude<Step, 'save'>): void {
    const { other, shelterLeft } = this;
    if (step === 'take') {
      this.owner.load(other);
      // That was no change of its writer.
      this.endWait?.();
      this.writtenAt = 0;
      this.last = { own: this.ownText, other, common: other };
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
    this.isSaving = true;
    const failure = await owner.save(owner.content(), this.last.common?.version).then(
      () => undefined,
      (error: unknown) => ({ isLost: isNetworkError(error), isOfLostChat: isOfLostChat(error) }),
    );
    this.isSaving = false;
    if (client.userId !== userId) return;
    const { other } = this;
    this.last = failure ? { ...this.last, own: null } : { own: ownText, other, common: other };
    if (!failure || failure.isOfLostChat) this.keep(failure?.isOfLostChat);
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
