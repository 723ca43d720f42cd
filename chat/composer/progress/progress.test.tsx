/*
 * Reads the drawn ring back from the page to check its filling and its spinning.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { render } from '../../testing';
import { MediaUploadProgressOverlay } from './MediaUploadProgressOverlay';

/**
 * The overlay's defaults, size 18 and stroke 3, give a radius of 9 - 1.5 = 7.5.
 */
const CIRCUMFERENCE = 2 * Math.PI * 7.5;
const overlay = (progress: number) => <MediaUploadProgressOverlay progress={progress} testID="upload" />;
const layer = () => page.getByTestId('upload-content').element();

/**
 * The first circle is the track and the second the arc. Its offset shrinks from the full
 * circumference to 0 as the ring fills.
 */
function filledPercent() {
  const arc = layer().querySelectorAll('circle')[1] as Element;
  return Math.round(100 * (1 - Number.parseFloat(getComputedStyle(arc).strokeDashoffset) / CIRCUMFERENCE));
}

test('the ring fills to the progress, never beyond the whole, and spins while it is unknown', async () => {
  const { rerender } = render(overlay(40));
  await expect.poll(filledPercent).toBe(40);
  rerender(overlay(150));
  await expect.poll(filledPercent).toBe(100);
  expect(layer().getAnimations({ subtree: true })).toHaveLength(0);
  rerender(overlay(Number.NaN));
  await expect.poll(() => layer().getAnimations({ subtree: true })).toHaveLength(1);
});
