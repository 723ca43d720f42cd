/*
 * Runs the hook on blob addresses made in the test, once with a picture that can be shrunk and
 * once with data that cannot be decoded.
 */
import { pictures } from '../../../platform';
import { renderHook } from '../../testing';
import { useSmallCopy } from './useSmallCopy';

const follow = (uri: string) => renderHook(() => useSmallCopy(uri)).result;

test('a local photo is never drawn whole, and its copy is at hand for the next view', async () => {
  const canvas = new OffscreenCanvas(2000, 1000);
  canvas.getContext('2d');
  const photo = URL.createObjectURL(await canvas.convertToBlob({ type: 'image/jpeg' }));

  // A width of 2000 shrinks to 768, so the height of 1000 becomes 384.
  const first = follow(photo);
  expect(first.current).toBeUndefined();
  await expect.poll(() => first.current).toBeDefined();
  expect(await pictures.measure(first.current!)).toEqual({ height: 384, width: 768 });
  // The second view finds the finished copy on its first render, without waiting.
  expect(follow(photo).current).toBe(first.current);
});

test('what cannot be copied keeps its address', async () => {
  const unreadable = URL.createObjectURL(new Blob(['no picture']));
  const shown = follow(unreadable);
  await expect.poll(() => shown.current).toBe(unreadable);
});
