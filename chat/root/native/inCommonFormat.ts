import type { PickedFile } from '../../../clients/chat';
import { pictures } from '../../../platform';

export const UNKNOWN_TYPE = 'application/octet-stream';
const HEIF = /^image\/hei[cf]$/i;
const JPEG_QUALITY = 0.9;

/** Phones keep photos as HEIF, which most browsers cannot show. One that cannot be converted goes as a plain file. */
export async function inCommonFormat(file: PickedFile): Promise<PickedFile> {
  if (!HEIF.test(file.type)) return file;
  try {
    const uri = await pictures.jpeg(file.uri, JPEG_QUALITY);
    return { ...file, name: `${file.name.replace(/\.hei[cf]$/i, '')}.jpg`, type: 'image/jpeg', uri };
  } catch (error) {
    console.warn('A photo could not be converted', error);
    return { ...file, type: UNKNOWN_TYPE };
  }
}
