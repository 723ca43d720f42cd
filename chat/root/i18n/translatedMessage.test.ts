/*
 * Runs getTranslatedMessage with French over messages with and without a fitting translation, and
 * compares the whole result, so that the fields beside the text must come through unchanged.
 */
import { getTranslatedMessage } from './translatedMessage';

test.each([
  ['a translation', { i18n: { fr_text: 'Salut' } }, 'Salut'],
  ['an empty translation', { i18n: { fr_text: '' } }, ''],
  ['only another language', { i18n: { de_text: 'Hallo' } }, 'Hello'],
  ['no translations', {}, 'Hello'],
  ['a translation, but deleted', { i18n: { fr_text: 'Salut' }, type: 'deleted' }, 'Hello'],
])('a message with %s', (_, fields, text) => {
  // Modules run in strict mode, so a write to the frozen input would throw and fail the test.
  const message = Object.freeze({ text: 'Hello', ...fields });
  const translated = getTranslatedMessage(message, 'fr');

  expect(translated).toEqual({ ...message, text });
  expect(translated).not.toBe(message);
});
