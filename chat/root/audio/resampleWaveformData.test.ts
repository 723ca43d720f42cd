/*
 * Checks the resampling of amplitude lists against small worked examples and a sweep of lengths.
 * Shrinking must keep both ends and the extremes, stretching must repeat values in order, and a
 * list that already fits must come back as the same array.
 */
import { downSample, resampleWaveformData, upSample } from './resampleWaveformData';

const SPEECH = [0.1, 0.2, 0.9, 0.2, 0.2, 0.5, 0.5, 0, 0.5, 0.3];

test.each([
  [0, SPEECH],
  [1, [expect.closeTo(0.34)]],
  [2, [0.1, 0.3]],
  [4, [0.1, 0.9, 0, 0.3]],
])('down to %i values, the ends, the peak and the pause are what stays', (length, expected) => {
  // For 4 values, the inner eight split into two buckets of four: the first gives its peak 0.9,
  // the second its pause 0.
  expect(downSample(SPEECH, length)).toEqual(expected);
});

test('every length is met exactly', () => {
  for (let count = 1; count < 400; count++) {
    const data = Array.from({ length: count }, (_, index) => (index % 7) / 7);
    for (const length of [20, 23, 100]) {
      const fitted = resampleWaveformData(data, length);
      expect([fitted.length, fitted[0], fitted.at(-1)]).toEqual([length, data[0], data.at(-1)]);
    }
  }
  expect(resampleWaveformData(SPEECH, SPEECH.length)).toBe(SPEECH);
});

test('stretching repeats the first values once more, and leaves alone what it cannot stretch', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  onTestFinished(() => warn.mockRestore());
  // 8 over 3 is 2, remainder 2, so the first two values appear three times and the last twice.
  expect(upSample([1, 2, 3], 8)).toEqual([1, 1, 1, 2, 2, 2, 3, 3]);
  expect(upSample([], 8)).toEqual([]);
  expect(upSample(SPEECH, 8)).toBe(SPEECH);
  expect(warn).toHaveBeenCalledTimes(2);
});
