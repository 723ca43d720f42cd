import { NOTICE_DURATION_MS } from '../constants';

/** Whatever was caught, as the error field of a notification. */
export function getNotificationErrorOptions(error: unknown): { originalError?: Error } {
  if (error instanceof Error) return { originalError: error };
  const message = typeof error === 'object' && error && 'message' in error ? error.message : error;
  return typeof message === 'string' ? { originalError: new Error(message) } : {};
}

/** The options of the passing notice that tells of a failure. */
export const failureOptions = (type: string, error: unknown) =>
  ({ ...getNotificationErrorOptions(error), duration: NOTICE_DURATION_MS, severity: 'error', type }) as const;
