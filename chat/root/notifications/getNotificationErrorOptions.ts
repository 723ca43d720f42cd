/** Whatever was caught, as the error field of a notification. */
export function getNotificationErrorOptions(error: unknown): { originalError?: Error } {
  if (error instanceof Error) return { originalError: error };
  const message = typeof error === 'object' && error && 'message' in error ? error.message : error;
  return typeof message === 'string' ? { originalError: new Error(message) } : {};
}
