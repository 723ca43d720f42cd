/*
 * Runs the attachment helpers on tables of inputs and on built attachments, with no client or
 * connection involved.
 */
import {
  getAttachmentPreviewUrl,
  getDurationLabelFromDuration,
  getFileSizeDisplayText,
  isFileAttachment,
  isImageAttachment,
  isLocalUrl,
} from './attachments';
import { makeAttachment, makeLocalAttachment } from './testing/builders';

// The colon is part of the match, so httpdocs/a.jpg stays local, and the case of the scheme does
// not count.
test.each([
  ['https://vinto.example/files/a.jpg', false],
  ['HTTP://vinto.example/files/a.jpg', false],
  ['file:///photos/http-notes.jpg', true],
  ['blob:https://vinto.example/1234', true],
  ['content://media/1', true],
  ['httpdocs/a.jpg', true],
  ['', false],
])('%s is local: %s', (url, isLocal) => expect(isLocalUrl(url)).toBe(isLocal));

// 999,999 is divided twice, since 999.999 is already past the limit of 999.95; stopping there
// would round to 1000 KB.
test.each([
  [0, '0 B'],
  ['2400000', '2.4 MB'],
  [999_999, '1 MB'],
  [undefined, ''],
  ['many', ''],
])('%s bytes read "%s"', (bytes, text) => expect(getFileSizeDisplayText(bytes)).toBe(text));

// Parts of a second are cut off, not rounded: 7900 ms gives 7.
test.each([
  [0, '0:00'],
  [7900, '0:07'],
  [725_000, '12:05'],
  [3_723_000, '1:02:03'],
])('%s ms read "%s"', (ms, text) => expect(getDurationLabelFromDuration(ms)).toBe(text));

test('a link preview is no image, and a list of types narrows files', () => {
  expect(isImageAttachment(makeAttachment.link())).toBe(false);
  expect(isFileAttachment(makeAttachment.file(), [])).toBe(true);
  expect(isFileAttachment(makeAttachment.file(), ['text/plain'])).toBe(false);
});

test('an upload from this phone is shown from its file', () => {
  const local = makeLocalAttachment('finished', { uri: 'file:///a.jpg' });
  expect(getAttachmentPreviewUrl(local, 'https://remote')).toBe('file:///a.jpg');
  expect(getAttachmentPreviewUrl({}, '', 'https://second')).toBe('https://second');
});
