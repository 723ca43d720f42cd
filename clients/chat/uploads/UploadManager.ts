import type { UploadedFile } from '../../protocol';
import { isNetworkError } from '../../shared';
import { getUrlWithoutParams, isLocalUploadAttachment, isLocalUrl } from '../attachments';
import { CanceledError, isCanceledError } from '../http/errors';
import { FileTypes, type LocalAttachment, type LocalFile, type Message } from '../records';
import { StateStore } from '../store/StateStore';
import { statusOf } from '../transport/Api';
import type { UploadOptions, UploadSource } from '../transport/Transport';
import { needsUpload, withUploadState } from './localAttachment';
import { Turnstile } from './Turnstile';

// A browser opens six connections to a server, and messages must still get through.
const MOST_PARALLEL_UPLOADS = 3;

export interface UploadManagerState {
  /** By local id, while the upload runs or waits for its turn or the connection. Progress is in percent. */
  uploads: Record<string, { uploadProgress?: number }>;
}

type SendFile = (file: UploadSource, options: UploadOptions) => Promise<UploadedFile>;

/** Makes one or several attempts, until one succeeds or none is to follow. */
export type Persist = (
  attempt: () => Promise<LocalAttachment>,
  signal: AbortSignal,
) => Promise<LocalAttachment>;

interface Upload {
  controller: AbortController;
  done: Promise<LocalAttachment>;
}

function withUploaded(local: LocalAttachment, main: UploadedFile, thumbnail?: UploadedFile): LocalAttachment {
  const { asset_url: _asset, thumb_url: _thumb, ...rest } = withUploadState(local, 'finished');
  const pickedSize = { width: local.original_width, height: local.original_height };
  // A video's still is drawn upright, while pickers may tell the size before turning.
  const size = [main, thumbnail, pickedSize].find((known) => known?.width && known.height);
  // A picture that nobody could measure would be an empty tile. As a file it can at least be saved.
  const type = local.type === FileTypes.Image && !size ? FileTypes.File : local.type;
  return {
    ...rest,
    type,
    ...(type === FileTypes.Image ? { image_url: main.file } : { asset_url: main.file }),
    ...(thumbnail && { thumb_url: thumbnail.file }),
    ...(size && { original_width: size.width, original_height: size.height }),
    custom: { ...local.custom, file_size: main.size },
  };
}

/** Runs the uploads of all composers. An upload outlives its composer, so that a sent message can wait for it. */
export class UploadManager {
  readonly state = new StateStore<UploadManagerState>({ uploads: {} });
  private readonly running = new Map<string, Upload>();
  // A message that is sent again still holds the attachments of its first try.
  private readonly finished = new WeakMap<LocalFile, LocalAttachment>();
  private readonly localCopies = new Map<string | undefined, string>();
  private readonly turnstile = new Turnstile(MOST_PARALLEL_UPLOADS);

  constructor(private readonly sendFile: SendFile) {}

  /** Gives the attachment with its remote addresses. An upload that runs already is joined. */
  upload(attachment: LocalAttachment, persist: Persist = (attempt) => attempt()): Promise<LocalAttachment> {
    const { id, file } = attachment.localMetadata;
    const finished = this.finished.get(file);
    if (finished?.localMetadata.id === id) return Promise.resolve(finished);
    return (this.running.get(id) ?? this.start(attachment, persist)).done;
  }

  /** The message with all of its attachments uploaded. */
  async finishUploads(message: Message): Promise<Message> {
    if (!message.attachments?.some(needsUpload)) return message;
    const uploads = message.attachments.map((each) => (needsUpload(each) ? this.upload(each) : each));
    return { ...message, attachments: await Promise.all(uploads) };
  }

  /** The file on this phone from which an address was uploaded, in whatever size the address asks for it. */
  localCopyOf(url: string): string | undefined {
    return isLocalUrl(url) ? undefined : this.localCopies.get(getUrlWithoutParams(url));
  }

  /** For one that can't be read any more. */
  forgetLocalCopy(file: string): void {
    for (const [url, copy] of this.localCopies) if (copy === file) this.localCopies.delete(url);
  }

  cancel(localId: string): void {
    const upload = this.running.get(localId);
    if (!upload) return;
    this.forget(localId);
    upload.controller.abort();
  }

  cancelUploadsOf({ attachments = [] }: Pick<Message, 'attachments'>): void {
    for (const each of attachments.filter(isLocalUploadAttachment)) this.cancel(each.localMetadata.id);
  }

  cancelAll(): void {
    for (const id of [...this.running.keys()]) this.cancel(id);
  }

  private start(attachment: LocalAttachment, persist: Persist): Upload {
    const { id } = attachment.localMetadata;
    const controller = new AbortController();
    const { signal } = controller;
    const attempt = () =>
      this.turnstile
        .run(() => this.transfer(attachment, signal), signal)
        .catch((error) => {
          // The next one begins at the first byte.
          if (!signal.aborted) this.report(id, undefined);
          throw error;
        });
    const done = new Promise<LocalAttachment>((resolve, reject) => {
      signal.addEventListener('abort', () => reject(new CanceledError()));
      persist(attempt, signal).then(resolve, reject);
    }).finally(() => signal.aborted || this.forget(id));
    const upload = { controller, done };
    this.running.set(id, upload);
    this.report(id, undefined);
    return upload;
  }

  private async transfer(attachment: LocalAttachment, signal: AbortSignal): Promise<LocalAttachment> {
    const { id, file } = attachment.localMetadata;
    const onProgress = (percent: number) => signal.aborted || this.report(id, Math.floor(percent));
    // The small still goes first: were it to fail after the video, the video would have to travel again.
    const thumbnail = await this.sendThumbnail(file, signal);
    if (signal.aborted) throw new CanceledError();
    const main = await this.send(file, { signal, onProgress });
    if (signal.aborted) throw new CanceledError();
    onProgress(100);
    const uploaded = withUploaded(attachment, main, thumbnail);
    this.finished.set(file, uploaded);
    return uploaded;
  }

  private async sendThumbnail({ thumb_url }: LocalFile, signal: AbortSignal) {
    if (!thumb_url || !isLocalUrl(thumb_url)) return undefined;
    try {
      return await this.send({ uri: thumb_url, name: 'thumbnail.jpg', type: 'image/jpeg' }, { signal });
    } catch (error) {
      // Where there is no room for the still, the video would travel in vain.
      const isHopeless = statusOf(error) === 413;
      if (isHopeless || isCanceledError(error) || isNetworkError(error)) throw error;
      // A video without its still is better than none.
      return undefined;
    }
  }

  private async send(file: UploadSource, options: UploadOptions): Promise<UploadedFile> {
    const uploaded = await this.sendFile(file, options);
    this.localCopies.set(getUrlWithoutParams(uploaded.file), file.uri);
    return uploaded;
  }

  private report(id: string, uploadProgress: number | undefined): void {
    const { uploads } = this.state.getLatestValue();
    if (uploads[id] && uploads[id].uploadProgress === uploadProgress) return;
    this.state.next({ uploads: { ...uploads, [id]: { uploadProgress } } });
  }

  private forget(id: string): void {
    const { [id]: _, ...uploads } = this.state.getLatestValue().uploads;
    this.running.delete(id);
    this.state.next({ uploads });
  }
}
