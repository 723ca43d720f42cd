import type { PhotoLibrary } from './types';

/** A page sees no photo but those that are picked for it. */
export const photoLibrary: PhotoLibrary | undefined = undefined;
