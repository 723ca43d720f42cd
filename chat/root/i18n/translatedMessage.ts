/*
 * Finds a stored translation under the language followed by "_text", so "fr" reads "fr_text", and
 * lays it over the text of a message. The hook does the same with the language of the translation
 * context.
 */
import { useMemo } from 'react';
import type { I18nRecord } from '../../../clients/chat';
import { useTranslationContext } from './TranslationContext';

interface Translatable {
  i18n?: I18nRecord;
  text?: string;
  type?: string;
}

export const getTranslatedText = (translations: I18nRecord | undefined, language: string) =>
  translations?.[`${language}_text`];

/** A copy whose text is the stored translation, where there is one and the message is not deleted. */
export function getTranslatedMessage<M extends Translatable>(message: M, language: string): M;
export function getTranslatedMessage<M extends Translatable>(
  message: M | null | undefined,
  language: string,
): M | undefined;
export function getTranslatedMessage(message: Translatable | null | undefined, language: string) {
  if (!message) return undefined;
  const text = message.type === 'deleted' ? undefined : getTranslatedText(message.i18n, language);
  // The check is for undefined and not for a falsy value, so an empty translation replaces the
  // text. Both branches copy, but only one level deep: `i18n` is still shared with the input.
  return text === undefined ? { ...message } : { ...message, text };
}

export function useTranslatedMessage<M extends Translatable>(message: M): M;
export function useTranslatedMessage<M extends Translatable>(message?: M | null): M | undefined;
export function useTranslatedMessage(message?: Translatable | null) {
  const { userLanguage } = useTranslationContext();
  // Without the memo each render would make a new copy, and whatever depends on its identity would
  // run again.
  return useMemo(() => getTranslatedMessage(message, userLanguage), [message, userLanguage]);
}
