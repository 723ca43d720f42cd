/**
 * Describes a notice on its way through the manager, and names the kinds of notice. A caller hands
 * in a payload, whose options the manager spreads flat into a record, adding an id and a time. `as
 * const` keeps each kind as its literal string, while the `type` option accepts other strings too.
 */
export const CORE_NOTIFICATION_TYPE = {
  attachmentFileMissing: 'validation:attachment:file:missing',
  attachmentIdMissing: 'validation:attachment:id:missing',
  attachmentUploadBlocked: 'validation:attachment:upload:blocked',
  attachmentUploadFailed: 'api:attachment:upload:failed',
  attachmentUploadInProgress: 'validation:attachment:upload:running',
  commandDisabled: 'validation:command:select:disabled',
  commandNotReady: 'validation:command:send:unready',
  locationCreateFailed: 'api:location:create:failed',
  messageJumpFailed: 'api:message:jump:failed',
  messageJumpToLatestFailed: 'api:message:jumpToLatest:failed',
  messageSendFailed: 'api:message:send:failed',
  messageUpdateFailed: 'api:message:update:failed',
  pollCastVoteLimit: 'validation:poll:vote:limit',
  pollCreateFailed: 'api:poll:create:failed',
  scheduledMessageBlocked: 'validation:scheduledMessage:create:blocked',
  scheduledMessageCompositionEnded: 'validation:scheduledMessage:edit:ended',
  scheduledMessageCreateFailed: 'api:scheduledMessage:create:failed',
  scheduledMessageUpdateFailed: 'api:scheduledMessage:update:failed',
} as const;

export type NotificationSeverity = 'error' | 'success' | 'info' | 'warning' | 'loading';

export interface NotificationAction {
  label: string;
  handler(): void;
}

export interface NotificationMetadata {
  reason?: string;
  entryDirection?: 'bottom' | 'left' | 'right' | 'top';
  dedupeKey?: string;
}

export interface NotificationOptions {
  /**
   * `addError` fills in 'error' unless the caller's options name another; plain `add` leaves it
   * absent.
   */
  severity?: NotificationSeverity;
  /** Words joined by colons, as a rule domain, entity, operation and outcome. */
  type?: string;
  /** Milliseconds; absent or 0, the record is never removed by time. */
  duration?: number;
  actions?: NotificationAction[];
  tags?: string[];
  originalError?: Error;
  metadata?: NotificationMetadata;
}

export interface NotificationOrigin {
  emitter: string;
  /**
   * Further keys are allowed but typed unknown, so a reader has to narrow them first.
   */
  context?: { panel?: string; entryDirection?: string; dedupeKey?: string; [other: string]: unknown };
}

export interface NotificationPayload {
  message: string;
  options?: NotificationOptions;
  origin: NotificationOrigin;
}

export interface NotificationRecord extends NotificationOptions {
  /**
   * Returned by `add`, and what `startTimeout` and `remove` take.
   */
  id: string;
  /**
   * Milliseconds, never below the previous record's: after 5000, a clock set back to 4000 still
   * gives 5000.
   */
  createdAt: number;
  message: string;
  origin: NotificationOrigin;
}
