import type { PictureInPicture } from './types';

/** A page never shrinks to a small window. */
export const pictureInPicture: PictureInPicture = {
  isActive: () => false,
  onChange: () => () => {},
  allowAutoEnter() {},
  exit() {},
};
