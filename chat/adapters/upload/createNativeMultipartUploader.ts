/*
 * Wraps a native upload module in a function that sends one request and shapes the native answer
 * into a plain response. Cancelling comes in through the abort signal, and the `isRunning` flag
 * decides whether an abort still has to be told to the native side. The steps run in order: check
 * the signal, attach the abort handler, subscribe to progress, upload. The `finally` block then
 * undoes the handler and the subscription on success, failure and cancelling alike.
 */
import { CanceledError } from '../../../clients/chat';
import {
  eventsOfUploader,
  type NativeUploaderEvents,
  type NativeUploaderModule,
  type NativeUploadHeader,
} from '../../../platform';
import type { NativeMultipartRequest, NativeMultipartResponse, UploadSignal } from '../../root/native/types';

const PROGRESS_EVENT = 'dravelMultipartUploadProgress';
export const NO_RESPONSE = 'Native multipart upload did not return a response';

export type NativeMultipartUploader = (
  request: NativeMultipartRequest & { uploadId: string },
) => Promise<NativeMultipartResponse>;

const toUploadHeaders = (headers: Record<string, string>): NativeUploadHeader[] =>
  Object.entries(headers).map(([name, value]) => ({ name, value }));

/**
 * An empty list gives undefined just as a missing one does. Of two headers with the same name the
 * later one wins.
 */
const fromUploadHeaders = (headers?: NativeUploadHeader[] | null) =>
  headers?.length ? Object.fromEntries(headers.map(({ name, value }) => [name, value])) : undefined;

/** Returns its undo. An older signal has one slot in place of listeners, and whoever held that is called first. */
function addAbortHandler(signal: UploadSignal, handler: () => void): () => void {
  if (signal.addEventListener) {
    signal.addEventListener('abort', handler, { once: true });
    return () => signal.removeEventListener?.('abort', handler);
  }
  const previous = signal.onabort;
  const chained = (event: Event) => {
    previous?.call(signal, event);
    handler();
  };
  signal.onabort = chained;
  return () => {
    // Puts the old handler back only while this one still holds the slot, so a handler set by
    // somebody else in the meantime is kept.
    if (signal.onabort === chained) signal.onabort = previous;
  };
}

/** Sends one request through the native module, with its progress and its cancelling. Absent without a module. */
export function createNativeMultipartUploader(
  module: NativeUploaderModule | null | undefined,
  options: { eventEmitter?: NativeUploaderEvents } = {},
): NativeMultipartUploader | undefined {
  if (!module) return undefined;
  const events = options.eventEmitter ?? eventsOfUploader(module);
  const cancel = async (uploadId: string) => module.cancelUpload(uploadId);

  return async ({ headers, method, onProgress, parts, progress = {}, signal, timeoutMs, uploadId, url }) => {
    const throwIfAborted = () => {
      if (signal?.aborted) throw new CanceledError();
    };
    throwIfAborted();

    let isRunning = false;
    const detach =
      signal &&
      addAbortHandler(signal, () => {
        // The flag falls with the first abort, so a slot that is called twice cancels once. A
        // failed cancel is swallowed, because the caller learns the outcome from the upload's own
        // promise.
        if (isRunning) cancel(uploadId).catch(() => {});
        isRunning = false;
      });
    let subscription: { remove(): void } | undefined;
    try {
      throwIfAborted();
      subscription =
        onProgress &&
        events.addListener(PROGRESS_EVENT, ({ loaded, total, uploadId: id }) => {
          // Uploads share one event name, so a report is matched to its request by id.
          if (id === uploadId) onProgress({ loaded, total: typeof total === 'number' ? total : undefined });
        });
      isRunning = true;
      const list = toUploadHeaders(headers);
      const answer = await module.uploadMultipart(uploadId, url, method, list, parts, progress, timeoutMs);
      throwIfAborted();
      if (!answer) throw new Error(NO_RESPONSE);
      return {
        body: answer.body,
        headers: fromUploadHeaders(answer.headers),
        status: answer.status,
        statusText: typeof answer.statusText === 'string' ? answer.statusText : undefined,
      };
    } catch (error) {
      // An abort outranks the error that the native side raised because of it.
      throwIfAborted();
      throw error;
    } finally {
      subscription?.remove();
      detach?.();
    }
  };
}
