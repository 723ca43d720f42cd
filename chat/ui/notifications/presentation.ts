import type { NotificationRecord } from '../../../clients/chat';
import type { EntryDirection } from '../../root/animations/types';

/** Of a notification with one line of text. */
export const PILL_HEIGHT = 48;

const isDirection = (value: unknown): value is EntryDirection =>
  value === 'bottom' || value === 'left' || value === 'right' || value === 'top';

export const getEntryDirection = ({ metadata, origin }: NotificationRecord): EntryDirection | undefined =>
  [metadata?.entryDirection, origin.context?.entryDirection].find(isDirection);

/** Notifications with the same key replace each other in place, without leaving and entering. */
export const getPresentationKey = ({
  message,
  metadata,
  origin,
  severity,
  type,
}: NotificationRecord): string =>
  type ??
  metadata?.dedupeKey ??
  origin.context?.dedupeKey ??
  [origin.emitter, severity, message].filter(Boolean).join(':');
