/*
 * Copies a text and reports through callbacks instead of a promise; an answer of false counts as a
 * failure, just like a rejection.
 */
import { copyText } from '../../platform';
import type { NativeHandlerTable } from '../root/native/types';

export const setClipboardString: NonNullable<NativeHandlerTable['setClipboardString']> = (
  text,
  { onFailure, onSuccess } = {},
) => {
  copyText(text).then(
    (copied) => (copied ? onSuccess?.() : onFailure?.(new Error('Copying to clipboard failed'))),
    (error) => {
      console.warn('Copying to clipboard failed...', error);
      onFailure?.(error);
    },
  );
};
