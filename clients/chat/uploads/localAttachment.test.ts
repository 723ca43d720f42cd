import { makePickedFile } from '../testing';
import { toLocalAttachment } from './localAttachment';

test.each([
  ['image/*', 'image'],
  ['image/svg+xml', 'file'],
  ['audio/ogg', 'audio'],
])('a picked file of the type %s goes as %s', (type, kind) => {
  expect(toLocalAttachment(makePickedFile({ type })).type).toBe(kind);
});
