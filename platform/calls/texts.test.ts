import { deviceFailure } from './deviceFailure';
import { deviceText } from './deviceText';

test.each([
  ['MK', 'Mk X1'],
  ['Bz', 'Mk Bz X1'],
])('a phone of the brand %s is called %s', (Brand, text) => {
  expect(deviceText({ Manufacturer: 'Mk', Brand, Model: 'X1' })).toBe(text);
});

test.each([
  ['NotAllowedError', /^Vinto may not use the camera\. Allow it in the settings/],
  ['NotFoundError', /^No camera was found/],
  ['NotReadableError', /Close other apps/],
])('a camera that fails with %s gets its own advice', (name, advice) => {
  expect(deviceFailure('camera', { name }, 'the settings').message).toMatch(advice);
});
