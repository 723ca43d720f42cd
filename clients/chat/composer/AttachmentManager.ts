import { asError, isNetworkError } from '../../shared';
import { CanceledError, isCanceledError } from '../http/errors';
import { CORE_NOTIFICATION_TYPE } from '../notifications/types';
import { persist } from '../offline/persist';
import type { LocalAttachment, MessageAttachment, UploadState } from '../records';
import { StateStore } from '../store/StateStore';
import { restoreAttachment, withUploadState } from '../uploads/localAttachment';
import type { Persist } from '../uploads/UploadManager';
import type { MessageComposer } from './MessageComposer';

const idOf = (attachment: LocalAttachment) => attachment.localMetadata.id;
const isBlocked = ({ localMetadata }: LocalAttachment) => localMetadata.uploadState === 'blocked';

export class AttachmentManager {
  readonly state = new StateStore<{ attachments: LocalAttachment[] }>({ attachments: [] });

  constructor(private readonly composer: MessageComposer) {}

  get attachments(): LocalAttachment[] {
    return this.state.getLatestValue().attachments;
  }

  /** Those that the service refuses, and that no message can take along. */
  get blocked(): LocalAttachment[] {
    return this.attachments.filter(isBlocked);
  }

  get sendable(): LocalAttachment[] {
    return this.attachments.filter((each) => !isBlocked(each));
  }

  get availableUploadSlots(): number {
    return Math.max(0, this.limits.max_attachments - this.attachments.length);
  }

  /** Whether the message has to wait for an upload. Without a connection both wait, and the member need not. */
  get isHoldingBack(): boolean {
    const running = this.attachments.filter(({ localMetadata }) => localMetadata.uploadState === 'uploading');
    // The first to meet that speaks for all: on a dead line each takes half a minute, and only a few run at once.
    return running.length > 0 && !running.some(({ localMetadata }) => localMetadata.hasLostConnection);
  }

  get isUploadEnabled(): boolean {
    const mayUpload = this.composer.channel.state.ownCapabilities?.includes('upload-file') ?? false;
    return mayUpload && this.availableUploadSlots > 0;
  }

  get pendingUploadsCount(): number {
    return this.count('pending');
  }

  get uploadsInProgressCount(): number {
    return this.count('uploading');
  }

  get successfulUploadsCount(): number {
    return this.count('finished');
  }

  get failedUploadsCount(): number {
    return this.count('failed');
  }

  get blockedUploadsCount(): number {
    return this.count('blocked');
  }

  /**
   * Adds a new attachment and uploads it, or uploads a known one again, for however long the connection is missing. It
   * never rejects: how it went stands in the attachment's upload state, and a failure becomes a notification.
   */
  async uploadFile(attachment: LocalAttachment): Promise<void> {
    if (!this.admits(attachment)) return;
    const id = idOf(attachment);
    this.upsertAttachments([withUploadState(attachment, 'uploading')]);
    try {
      const uploaded = await this.composer.client.uploadManager.upload(attachment, this.persistFor(id));
      if (this.stateOf(id) === 'uploading') this.upsertAttachments([uploaded]);
    } catch (error) {
      if (this.stateOf(id) === 'uploading') this.fail(attachment, asError(error));
    }
  }

  /** Whether one more attachment fits. When none does, the user has been told. */
  hasRoom(): boolean {
    if (this.availableUploadSlots) return true;
    this.composer.notify('validation:attachment:count:limit', 'Maximum number of files reached');
    return false;
  }

  /** Adds or replaces by local id, without uploading. */
  upsertAttachments(attachments: LocalAttachment[]): void {
    const byId = new Map([...this.attachments, ...attachments].map((each) => [idOf(each), each]));
    this.state.next({ attachments: [...byId.values()] });
  }

  /** A running upload is cancelled without a notice. */
  removeAttachments(localIds: string[]): void {
    const attachments = this.attachments.filter((each) => !localIds.includes(idOf(each)));
    if (attachments.length === this.attachments.length) return;
    this.state.next({ attachments });
    for (const id of localIds) this.composer.client.uploadManager.cancel(id);
  }

  /** Replaces the list. Running uploads go on, since a message that was just sent waits for them. */
  load(attachments: MessageAttachment[]): void {
    if (!attachments.length && !this.attachments.length) return;
    this.state.next({ attachments: attachments.map(restoreAttachment) });
  }

  private get limits() {
    return this.composer.client.settings.getLatestValue();
  }

  private count(state: UploadState): number {
    return this.attachments.filter(({ localMetadata }) => localMetadata.uploadState === state).length;
  }

  private find(id: string): LocalAttachment | undefined {
    return this.attachments.find((each) => idOf(each) === id);
  }

  private stateOf(id: string): UploadState | undefined {
    return this.find(id)?.localMetadata.uploadState;
  }

  /** Tells the user why, when the answer is no. */
  private admits(attachment: LocalAttachment): boolean {
    const { id, file } = attachment.localMetadata;
    const { attachmentIdMissing, attachmentFileMissing, attachmentUploadBlocked } = CORE_NOTIFICATION_TYPE;
    if (!id) {
      this.composer.notify(attachmentIdMissing, 'The attachment has no id.');
    } else if (!file.uri) {
      this.composer.notify(attachmentFileMissing, 'The attachment has no file.');
    } else if (!this.stateOf(id) && !this.hasRoom()) {
      return false;
    } else if (file.size > this.limits.max_upload_bytes) {
      const reason = 'size_limit';
      const { localMetadata } = withUploadState(attachment, 'blocked');
      this.upsertAttachments([
        { ...attachment, localMetadata: { ...localMetadata, uploadPermissionCheck: { reason } } },
      ]);
      this.composer.notify(attachmentUploadBlocked, 'The file is too large.', { metadata: { reason } });
    } else {
      return true;
    }
    return false;
  }

  /** A file outlasts a missing connection as its message would. Only what does not go up by itself has failed. */
  private persistFor(id: string): Persist {
    const { client } = this.composer;
    return async (attempt, signal) => {
      // On a dead line the first try takes half a minute to fail.
      const stopFollowing = client.wsConnection.state.subscribeWithSelector(
        ({ isBroken }) => isBroken,
        (isBroken) => isBroken && this.noteLostConnection(id),
      );
      try {
        return await attempt();
      } catch (error) {
        if (!isNetworkError(error)) throw error;
      } finally {
        stopFollowing();
      }
      this.noteLostConnection(id);
      const uploaded = await persist(client, attempt, () => !signal.aborted);
      if (!uploaded) throw new CanceledError();
      return uploaded;
    };
  }

  private noteLostConnection(id: string): void {
    const held = this.find(id);
    if (held)
      this.upsertAttachments([
        { ...held, localMetadata: { ...held.localMetadata, hasLostConnection: true } },
      ]);
  }

  private fail(attachment: LocalAttachment, error: Error): void {
    this.upsertAttachments([withUploadState(attachment, 'failed')]);
    if (isCanceledError(error)) return;
    this.composer.notify(CORE_NOTIFICATION_TYPE.attachmentUploadFailed, error.message, {
      originalError: error,
      // The kit sets the reason into a sentence of its own, in lower case.
      metadata: { reason: isNetworkError(error) ? undefined : error.message },
    });
  }
}
