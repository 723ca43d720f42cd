import { asError, generateRandomId } from '../../shared';
import { isScrapedContent } from '../attachments';
import type { ChatChannel } from '../channels/ChatChannel';
import type { DravelChat } from '../DravelChat';
import { isCanceledError } from '../http/errors';
import { gistOf } from '../messages/gist';
import type { Outgoing } from '../messages/MessageOperations';
import { CORE_NOTIFICATION_TYPE, type NotificationOptions } from '../notifications/types';
import { PollComposer } from '../polls/PollComposer';
import type { Command, Message, MessageAttachment } from '../records';
import { publish } from '../store/publish';
import { StateStore, type Unsubscribe } from '../store/StateStore';
import type { ChatThread } from '../threads/ChatThread';
import { needsUpload, withUploadState } from '../uploads/localAttachment';
import { AttachmentManager } from './AttachmentManager';
import { type ComposerConfig, createComposerConfig } from './composerConfig';
import {
  type Composition,
  composeDraft,
  composeEdit,
  composeMessage,
  composePollMessage,
  readDraft,
  splitText,
  toOutgoing,
} from './composition';
import { DraftSync, type KeptDraft } from './DraftSync';
import { LinkPreviewsManager } from './LinkPreviewsManager';
import { TextComposer } from './TextComposer';

export interface MessageComposerState {
  quotedMessage?: Message | null;
  editedMessage?: Message | null;
  showReplyInChannel: boolean;
  /** A poll that was created, and goes with the next message. */
  pollId?: string;
}

export interface MessageComposerOptions {
  client: DravelChat;
  /** The message to edit. */
  composition?: Message;
  /** Where the writing goes: a channel, a thread, or the place of that message. */
  compositionContext: Message | { channel: ChatChannel; thread?: ChatThread };
}

const TOO_LONG = 'validation:message:text:limit';

/** What is being written in one channel or thread, or one message that is being edited. */
export class MessageComposer {
  readonly id = generateRandomId();
  readonly client: DravelChat;
  readonly channel: ChatChannel;
  readonly threadId?: string;
  readonly state = new StateStore<MessageComposerState>({ showReplyInChannel: false });
  readonly configState: StateStore<ComposerConfig>;
  /** Changes on every change of the composition. */
  readonly editingAuditState = new StateStore({ revision: 0 });
  readonly textComposer = new TextComposer(this);
  readonly attachmentManager = new AttachmentManager(this);
  readonly linkPreviewsManager = new LinkPreviewsManager(this);
  readonly pollComposer = new PollComposer(() => publish(this.state, { pollId: undefined }));
  private readonly config: ReturnType<typeof createComposerConfig>;
  private readonly thread?: ChatThread;
  /** An editing composer keeps no draft. */
  private readonly drafts?: DraftSync;
  /** The edit that stands here has come back from a failed save, or gave way to something else. */
  private isEditWaiting = false;
  private loaded = '';

  constructor({ client, composition, compositionContext: context }: MessageComposerOptions) {
    this.client = client;
    this.config = createComposerConfig(client);
    this.configState = this.config.store;
    if ('channel' in context) {
      this.channel = context.channel;
      this.thread = context.thread;
      this.threadId = context.thread?.id;
      this.drafts = this.createDraftSync();
      this.followQuotedMessage();
    } else {
      this.channel = client.channel('messaging', context.cid.slice(context.cid.indexOf(':') + 1));
      this.threadId = context.parent_id;
    }
    this.watchParts();
    // Last: what is uploaded has to be in the draft before it is forgotten there.
    client.unsentFiles.follow(this, !this.drafts);
    if (composition) this.initState({ composition });
  }

  static constructTag(message: Message): string {
    return `message:${message.id}`;
  }

  get editedMessage(): Message | undefined {
    return this.state.getLatestValue().editedMessage ?? undefined;
  }

  get quotedMessage(): Message | undefined {
    return this.state.getLatestValue().quotedMessage ?? undefined;
  }

  /** Set while the service holds a draft for this composer. */
  get draftId(): string | undefined {
    return this.drafts && this.place.draft.getLatestValue().draft?.message ? this.id : undefined;
  }

  get compositionIsEmpty(): boolean {
    // An edit cannot take its message's quote away, so that is nothing the member has put here.
    const quotes = this.quotedMessage && !this.editedMessage;
    return (
      !this.textComposer.text.trim() && !this.attachmentManager.attachments.length && !quotes && !this.pollId
    );
  }

  get hasSendableData(): boolean {
    const { attachments, blockedUploadsCount } = this.attachmentManager;
    const hasContent =
      Boolean(this.textComposer.text.trim() || this.pollId) || attachments.length > blockedUploadsCount;
    return hasContent && !this.isWaitingForUploads;
  }

  /** Follows the configuration, the drafts of other phones and the edited message. Its release saves the draft at once. */
  registerSubscriptions(): Unsubscribe {
    const undos = [this.config.follow(), this.registerDraftEventSubscriptions(), this.followEditedMessage()];
    if (this.drafts) void this.client.unsentFiles.bringBack(this);
    return () => {
      for (const undo of undos) undo();
      void this.drafts?.flush();
    };
  }

  registerDraftEventSubscriptions(): Unsubscribe {
    return this.drafts?.follow() ?? (() => {});
  }

  /** Begins editing that message afresh. */
  initState({ composition }: { composition: Message }): void {
    this.cancelUploads();
    this.load(composition, composition);
  }

  /** Goes on with what waits here for that message, unless that says something else by now; else begins afresh. */
  resumeEdit({ composition }: { composition: Message }): void {
    const { hydrator } = this.client;
    const [before, now] = [this.editedMessage ?? {}, composition].map((each) =>
      gistOf(hydrator.content(each)),
    );
    if (!this.isEditWaiting || before !== now) this.initState({ composition });
    this.isEditWaiting = false;
  }

  /** The member has left the edit, and it does not come back. One that waits does. */
  leaveEdit(): void {
    if (!this.isEditWaiting) this.cancelUploads();
  }

  /** Something else takes the edit's place on the screen. What was changed waits; what still uploaded can be retried. */
  setEditAside(): void {
    if (!this.editedMessage || this.isEditWaiting) return;
    const { attachments } = this.attachmentManager;
    this.isEditWaiting = this.written !== this.loaded && !this.compositionIsEmpty;
    this.cancelUploads();
    if (!this.isEditWaiting) return;
    const stopped = attachments.filter((each) => !this.attachmentManager.attachments.includes(each));
    this.attachmentManager.upsertAttachments(stopped.map((each) => withUploadState(each, 'failed')));
  }

  setQuotedMessage(message?: Message | null): void {
    if (message) this.textComposer.clearCommand();
    this.state.partialNext({ quotedMessage: message ?? undefined });
  }

  toggleShowReplyInChannel(): void {
    this.state.partialNext({ showReplyInChannel: !this.state.getLatestValue().showReplyInChannel });
  }

  /** Takes in the saved draft, unless something was typed meanwhile. Without a connection there simply is none. */
  async getDraft(): Promise<void> {
    if (this.thread?.state.getLatestValue().isStateStale) await this.thread.reload().catch(() => {});
    this.drafts?.takeRemote();
  }

  /** For the outbox: a draft that had not reached the service when the app ended. */
  resumeDraft(draft: KeptDraft): void {
    this.drafts?.resume(draft);
  }

  isCommandDisabled(_command: Command): boolean {
    return Boolean(this.editedMessage || this.quotedMessage);
  }

  /** True when the command is disabled; the user has then been told why. */
  refuseCommand(command: Command): boolean {
    if (!this.isCommandDisabled(command)) return false;
    const reason = this.editedMessage ? 'editing' : 'quoted_message';
    this.notify(CORE_NOTIFICATION_TYPE.commandDisabled, 'Command not available', { metadata: { reason } });
    return true;
  }

  /** Makes the poll of `pollComposer` on the service, for the next `send`. A failure raises a notification. */
  async createPoll(): Promise<void> {
    try {
      if (this.editedMessage) throw new Error('A poll needs a message of its own.');
      this.state.partialNext({ pollId: await this.pollComposer.create(this.channel) });
    } catch (thrown) {
      const error = asError(thrown);
      const options = { originalError: error, metadata: { reason: error.message } };
      if (!isCanceledError(error))
        this.notify(CORE_NOTIFICATION_TYPE.pollCreateFailed, error.message, options);
      throw error;
    }
  }

  /** Empties the composer at once. A new message that fails stays in the list; an edit that fails comes back here. */
  async send(): Promise<void> {
    if (!this.hasSendableData) throw this.refusal();
    return this.editedMessage ? this.saveEdit(this.editedMessage) : this.sendNew();
  }

  /** Also ends an edit, and cancels the uploads. */
  clear(): void {
    this.cancelUploads();
    this.pollComposer.initState();
    this.empty();
    if (this.drafts) void this.channel.stopTyping(this.threadId);
  }

  /** Tells the user of a failure or refusal that concerns this composer. */
  notify(type: string, message: string, options?: NotificationOptions): void {
    const origin = { emitter: 'MessageComposer', context: { composer: this } };
    this.client.notifications.addError({ message, origin, options: { ...options, type } });
  }

  private get written(): string {
    // One local file looks like another until it has an address.
    const files = this.attachmentManager.attachments.map(({ localMetadata }) => localMetadata.id);
    return [gistOf(this.client.hydrator.content(composeMessage(this))), ...files].join();
  }

  private get place(): ChatChannel | ChatThread {
    return this.thread ?? this.channel;
  }

  private get pollId(): string | undefined {
    return this.state.getLatestValue().pollId;
  }

  private get isWaitingForUploads(): boolean {
    const { pendingUploadsEnabled } = this.configState.getLatestValue().attachments;
    return !pendingUploadsEnabled && this.attachmentManager.isHoldingBack;
  }

  private get mostLetters(): number | undefined {
    return this.configState.getLatestValue().text.maxLengthOnSend;
  }

  private refusal(): Error {
    const { attachmentUploadInProgress, commandNotReady } = CORE_NOTIFICATION_TYPE;
    const told = (type: string, message: string) => {
      this.notify(type, message);
      return new Error(message);
    };
    if (this.isWaitingForUploads)
      return told(attachmentUploadInProgress, 'Wait until all attachments have uploaded');
    if (this.textComposer.command) return told(commandNotReady, 'Command not ready to be sent');
    return new Error('There is nothing to send.');
  }

  private async sendNew(): Promise<void> {
    const message = this.pollId ? composePollMessage(this, this.pollId) : composeMessage(this);
    const [text, rest] = splitText(message.text ?? '', this.mostLetters);
    const outgoing = toOutgoing(this, { ...message, text });
    // What cannot go stays, or it would seem to have been sent.
    const attachments = this.attachmentManager.blocked;
    const { show_in_channel } = message;
    // First, so that there is no moment in which the device keeps neither the draft nor the message.
    const sending = this.deliver('send', outgoing);
    this.empty({
      attachments,
      ...(rest && { ...this.textComposer.mentionFields, show_in_channel, text: rest }),
    });
    if (rest) this.notify(TOO_LONG, 'Too long for one message. The rest is still in the text box.');
    await sending;
  }

  private async saveEdit(edited: Message): Promise<void> {
    const outgoing = toOutgoing(this, composeEdit(this, edited));
    const { length = 0 } = outgoing.localMessage.text ?? '';
    if (this.mostLetters && length > this.mostLetters) {
      const surplus = `${length - this.mostLetters}`;
      const message = `Too long for one message, by ${surplus} characters.`;
      this.notify(TOO_LONG, message, { metadata: { reason: surplus } });
      throw new Error(message);
    }
    // The edit's composer leaves the screen, so what cannot go stays in the one that takes its place.
    const { blocked } = this.attachmentManager;
    const place = this.channel.threads.get(this.threadId ?? '') ?? this.channel;
    if (blocked.length > 0) place.messageComposer.attachmentManager.upsertAttachments(blocked);
    this.empty();
    try {
      await this.deliver('update', outgoing);
    } catch (error) {
      if (!this.editedMessage) this.takeBack(outgoing.localMessage, edited);
      throw error;
    }
  }

  private takeBack(edit: Message, edited: Message): void {
    const attachments = edit.attachments?.map((each) =>
      needsUpload(each) ? withUploadState(each, 'failed') : each,
    );
    this.load({ ...edit, attachments }, edited);
    this.isEditWaiting = true;
  }

  private async deliver(operation: 'send' | 'update', outgoing: Outgoing): Promise<void> {
    try {
      await this.channel.messageOperations[operation](outgoing);
    } catch (thrown) {
      const error = asError(thrown);
      const { messageSendFailed, messageUpdateFailed } = CORE_NOTIFICATION_TYPE;
      const type = operation === 'send' ? messageSendFailed : messageUpdateFailed;
      if (!isCanceledError(error)) this.notify(type, error.message, { originalError: error });
      throw error;
    }
  }

  private load(composition: Composition, editedMessage?: Message): void {
    const { text = '', attachments = [], quoted_message, show_in_channel = false } = composition;
    this.isEditWaiting = false;
    this.textComposer.load(composition);
    this.attachmentManager.load(attachments.filter((attachment) => !isScrapedContent(attachment)));
    this.linkPreviewsManager.load(text, attachments);
    this.state.partialNext({
      editedMessage,
      quotedMessage: quoted_message,
      showReplyInChannel: show_in_channel,
    });
    this.loaded = this.written;
  }

  private empty(left: Composition = {}): void {
    publish(this.state, { pollId: undefined });
    this.load(left);
    void this.drafts?.flush();
  }

  /** Those of an edited message that is still on its way belong to that message. */
  private cancelUploads(): void {
    const unfinished = (attachments: MessageAttachment[] = []) =>
      attachments.filter(needsUpload).map(({ localMetadata }) => localMetadata.id);
    const spared = unfinished(this.editedMessage?.attachments);
    this.attachmentManager.removeAttachments(
      unfinished(this.attachmentManager.attachments).filter((id) => !spared.includes(id)),
    );
  }

  private watchParts(): void {
    const changed = () => {
      this.drafts?.noteChange();
      this.editingAuditState.next({ revision: this.editingAuditState.getLatestValue().revision + 1 });
    };
    let { text, command } = this.textComposer;
    this.textComposer.state.subscribe(() => {
      if (text === this.textComposer.text && command === this.textComposer.command) return;
      ({ text, command } = this.textComposer);
      this.linkPreviewsManager.follow(text);
      changed();
    });
    for (const { state } of [this, this.attachmentManager, this.linkPreviewsManager])
      state.subscribe(changed);
  }

  /** Words that their author has changed or taken back are not quoted any longer. */
  private followQuotedMessage(): void {
    this.channel.on('message.updated', ({ message }) => {
      if (message.id !== this.quotedMessage?.id) return;
      this.setQuotedMessage(message.type === 'deleted' ? undefined : message);
    });
    this.channel.on('message.removed', ({ message_ids }) => {
      if (message_ids.includes(this.quotedMessage?.id ?? '')) this.setQuotedMessage();
    });
  }

  /** No edit of a deleted message can be saved. One that went by age keeps its edit, whose words nobody took back. */
  private followEditedMessage(): Unsubscribe {
    const subscription = this.channel.on('message.updated', ({ message }) => {
      if (message.type === 'deleted' && message.id === this.editedMessage?.id) this.clear();
    });
    return () => subscription.unsubscribe();
  }

  private createDraftSync(): DraftSync {
    const { client, channel, threadId } = this;
    return new DraftSync({
      client,
      remote: this.place.draft,
      content: () => composeDraft(this),
      save: async (message, follows) => {
        const draft = { cid: channel.cid ?? '', parent_id: threadId, message, follows };
        const { events } = await client.api.write('saveDraft', draft);
        return events.flatMap((event) => (event.type === 'draft.updated' ? event.draft : []))[0];
      },
      keep: (draft, isSaved) => {
        const quoted_message = channel.messages.get(draft.message?.quoted_message_id ?? '')?.record;
        client.outbox.keepDraft(this, { ...draft, quoted_message }, isSaved);
      },
      load: (draft) => this.load(readDraft(this, draft)),
    });
  }
}
