import { makePickedFile } from '../testing';
import { toLocalAttachment } from './localAttachment';

test.each([
  ['image/*', 'image'],
  ['image/svg+xml', 'file'],
  ['audio/ogg', 'audio'],
])('a picked file of the type %s goes as %s', (type, kind) => {
  expect(toLocalAttachment(makePickedFile({ type })).type).toBe(kind);
});

test('a sound tells its length in seconds', () => {
  const { custom, duration } = toLocalAttachment(makePickedFile({ duration: 62_500, type: 'audio/mpeg' }));
  expect([duration, custom?.duration]).toEqual([62.5, 62.5]);
});
