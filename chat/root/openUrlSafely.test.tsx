/*
 * Checks which addresses reach `window.open`, in what form, and which end in a console warning
 * instead. Both functions are replaced by spies, so no window opens.
 */
import { openUrlSafely } from './openUrlSafely';

/**
 * `null` is also what a browser returns from `window.open` with `noopener`.
 */
const spyOnOpening = () => ({
  open: vi.spyOn(window, 'open').mockReturnValue(null),
  warn: vi.spyOn(console, 'warn').mockImplementation(() => {}),
});

// The stray percent sign must survive unchanged, and the colon before port 8080 must not pass for
// the end of a scheme.
test.each([
  ['https://example.com/a?b=100%', 'https://example.com/a?b=100%'],
  ['  example.com/a ', 'http://example.com/a'],
  ['example.com:8080/?next=https://other.org', 'http://example.com:8080/?next=https://other.org'],
  ['sms:+4915112', 'sms:+4915112'],
  ['mailto:rose@example.com', 'mailto:rose@example.com'],
])('%s opens %s', async (address, opened) => {
  const { open } = spyOnOpening();
  await openUrlSafely(address);
  expect(open).toHaveBeenCalledExactlyOnceWith(opened, '_blank', 'noopener');
});

// `%256A` turns into `%6A` and only then into `j`, so one round of decoding would not be enough.
test.each([
  'javascript:alert(1)',
  ' \tJaVa\nScRiPt://example.com/%0Aalert(1)',
  '\u0001javascript:alert(1)',
  '%6Aavascript%3Aalert(100%)',
  '%256Aavascript:alert(1)',
  'vbscript:x',
  'data:text/html,x',
  'blob:https://example.com/1',
  'file:///etc/passwd',
  'content://contacts/1',
  'about:blank',
  'intent://scan',
])('%j is refused with a warning', async (address) => {
  const { open, warn } = spyOnOpening();
  await openUrlSafely(address);
  expect(open).not.toHaveBeenCalled();
  expect(warn).toHaveBeenCalledExactlyOnceWith(`Don't know how to open URI: ${address.trim()}`);
});

test('no address does nothing', async () => {
  const { open, warn } = spyOnOpening();
  await openUrlSafely(undefined);
  await openUrlSafely(' ');
  expect(open).not.toHaveBeenCalled();
  expect(warn).not.toHaveBeenCalled();
});
