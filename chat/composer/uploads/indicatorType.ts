/*
 * Maps an upload state to the kind of indicator that the previews show for it.
 */
import type { UploadState } from '../../../clients/chat';

export const ProgressIndicatorTypes = {
  IN_PROGRESS: 'in_progress',
  NOT_SUPPORTED: 'not_supported',
  RETRY: 'retry',
} as const;

export type ProgressIndicatorType = (typeof ProgressIndicatorTypes)[keyof typeof ProgressIndicatorTypes];

/**
 * Partial, because a state may lack an entry: 'finished' gives undefined, and callers have to
 * handle that.
 */
const BY_STATE: Partial<Record<UploadState, ProgressIndicatorType>> = {
  blocked: ProgressIndicatorTypes.NOT_SUPPORTED,
  failed: ProgressIndicatorTypes.RETRY,
  uploading: ProgressIndicatorTypes.IN_PROGRESS,
};

/** Nothing for an upload that has not begun or has gone well. */
export const getIndicatorTypeForFileState = (uploadState: UploadState) => BY_STATE[uploadState];
