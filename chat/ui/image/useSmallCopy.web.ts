import pLimit from 'p-limit';
import { useEffect, useReducer } from 'react';
import type { useSmallCopy as usePhoneSmallCopy } from './useSmallCopy';

// The widest tile of a message, on a screen with three pixels to the point.
const COPY_WIDTH = 768;

// Kept for as long as the photos are, so that the copy made for the composer is there when the message is sent.
const copies = new Map<string, string>();

// One at a time: a decoded photo takes some 50 MB.
const inTurn = pLimit(1);

async function shrink(uri: string): Promise<string> {
  const original = await (await fetch(uri)).blob();
  const bitmap = await createImageBitmap(original, { resizeQuality: 'medium', resizeWidth: COPY_WIDTH });
  const canvas = new OffscreenCanvas(bitmap.width, bitmap.height);
  canvas.getContext('bitmaprenderer')?.transferFromImageBitmap(bitmap);
  return URL.createObjectURL(await canvas.convertToBlob({ type: original.type }));
}

/**
 * A browser shows no new frame, and so no typed letter, while it decodes a whole photo in order to draw it. The copy
 * is made aside; until it is there the address is absent.
 */
export const useSmallCopy: typeof usePhoneSmallCopy = (uri) => {
  const [, redraw] = useReducer((draws: number) => draws + 1, 0);
  const shown = uri?.startsWith('blob:') ? copies.get(uri) : uri;

  useEffect(() => {
    if (!uri || shown) return;
    let isWanted = true;
    void inTurn(async () => {
      if (isWanted && !copies.has(uri)) copies.set(uri, await shrink(uri).catch(() => uri));
      if (isWanted) redraw();
    });
    return () => {
      isWanted = false;
    };
  }, [shown, uri]);

  return shown;
};
