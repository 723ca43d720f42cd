import { useEffect, useState } from 'react';
import type { useSmallCopy as usePhoneSmallCopy } from './useSmallCopy';

// One at a time: a decoded photo takes some 50 MB.
let queue: Promise<unknown> = Promise.resolve();

async function shrink(uri: string, side: number): Promise<Blob> {
  const original = await (await fetch(uri)).blob();
  // Twice the side, so that a wide picture still covers the square sharply.
  const resizeWidth = Math.ceil(2 * side * devicePixelRatio);
  const bitmap = await createImageBitmap(original, { resizeQuality: 'medium', resizeWidth });
  const canvas = new OffscreenCanvas(bitmap.width, bitmap.height);
  canvas.getContext('bitmaprenderer')?.transferFromImageBitmap(bitmap);
  return canvas.convertToBlob();
}

/**
 * A browser shows no new frame, and so no typed letter, while it decodes a whole photo in order to draw it. The copy
 * is made aside; until it is there the address is absent.
 */
export const useSmallCopy: typeof usePhoneSmallCopy = (uri, side) => {
  const [copy, setCopy] = useState<{ address: string; of: string }>();
  const local = uri?.startsWith('blob:') ? uri : undefined;

  useEffect(() => {
    if (!local) return;
    let isWanted = true;
    let made: string | undefined;
    queue = queue.then(async () => {
      const small = isWanted ? await shrink(local, side).catch(() => undefined) : undefined;
      if (!isWanted) return;
      made = small && URL.createObjectURL(small);
      setCopy({ address: made ?? local, of: local });
    });
    return () => {
      isWanted = false;
      if (made) URL.revokeObjectURL(made);
    };
  }, [local, side]);

  if (!local) return uri;
  return copy?.of === local ? copy.address : undefined;
};
