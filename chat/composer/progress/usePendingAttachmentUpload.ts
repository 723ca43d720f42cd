/*
 * Turns the upload manager's store into the state of one upload, in the form that
 * useSyncExternalStore reads.
 */
import { useMemo, useSyncExternalStore } from 'react';
import type { StateStore, UploadManagerState } from '../../../clients/chat';
import { useChatContext } from '../../root/contexts/ChatContext';

export interface PendingAttachmentUpload {
  isUploading: boolean;
  /** In percent; absent while it is not known. */
  uploadProgress?: number;
}

const IDLE: PendingAttachmentUpload = { isUploading: false };
const COMPLETE: PendingAttachmentUpload = { isUploading: true, uploadProgress: 100 };
const NEARLY_DONE_PERCENT = 90;
const HOLD_MS = 350;

const NO_UPLOAD = { read: () => IDLE, subscribe: () => () => {} };

/**
 * Keeps the last status in the closure, so `read` returns the same object until something changes,
 * as useSyncExternalStore requires.
 */
function followUpload(store: StateStore<UploadManagerState>, localId: string) {
  let status = IDLE;
  let entry: UploadManagerState['uploads'][string] | undefined;
  let lastProgress = 0;

  function take({ uploads }: UploadManagerState) {
    // Changes to other uploads leave this entry the same object and cause no redraw.
    if (uploads[localId] === entry) return false;
    entry = uploads[localId];
    // An upload last seen at 95 percent ends as complete, one last seen at 40 goes straight to
    // idle.
    const ended = lastProgress >= NEARLY_DONE_PERCENT ? COMPLETE : IDLE;
    status = entry ? { isUploading: true, uploadProgress: entry.uploadProgress } : ended;
    lastProgress = entry ? (entry.uploadProgress ?? lastProgress) : 0;
    return true;
  }

  function subscribe(onChange: () => void) {
    let hold: ReturnType<typeof setTimeout> | undefined;
    const endHold = () => {
      status = IDLE;
      onChange();
    };
    const follow = (state: UploadManagerState) => {
      if (!take(state)) return;
      // An upload that starts again during the hold must not be set to idle by the old timer.
      clearTimeout(hold);
      if (status === COMPLETE) hold = setTimeout(endHold, HOLD_MS);
      onChange();
    };
    const unsubscribe = store.subscribe(follow);
    // It may have ended since the view was drawn.
    follow(store.getLatestValue());
    return () => {
      unsubscribe();
      clearTimeout(hold);
      // With the timer gone, nothing else would end the hold, and the next reader would find it
      // complete.
      if (status === COMPLETE) status = IDLE;
    };
  }

  // Gives the first render the current state, before anything subscribes.
  take(store.getLatestValue());
  return { read: () => status, subscribe };
}

/** Follows one upload. One that ends near its goal shows as complete for a moment, so that the ring can close. */
export function usePendingAttachmentUpload(localId?: string): PendingAttachmentUpload {
  const store = useChatContext().client.uploadManager.state;
  const upload = useMemo(() => (localId ? followUpload(store, localId) : NO_UPLOAD), [localId, store]);
  return useSyncExternalStore(upload.subscribe, upload.read);
}
