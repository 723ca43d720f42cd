import mime from 'mime/lite';
import type { PickedFile } from '../../clients/chat';
import { type ChosenFile, pictures } from '../../platform';
import { inCommonFormat, UNKNOWN_TYPE } from '../root/native/inCommonFormat';
import { generateThumbnails } from './generateThumbnails';
import { measureSound } from './measureSound';

export const lastPathSegment = (uri: string) => uri.split(/[?#]/)[0]?.split('/').pop() ?? '';

export const isVideo = ({ type }: PickedFile) => type.startsWith('video/');

/** Keeps whatever else the phone told of the file. Its `type` is a kind of asset, and gives way to the MIME type. */
export function toPickedFile(chosen: ChosenFile, unknownType: string): PickedFile {
  const { mimeType, size = 0, uri } = chosen;
  const name = chosen.name || lastPathSegment(uri);
  return { ...chosen, name, size, type: mimeType || mime.getType(name) || unknownType };
}

export const toPickedMedia = (chosen: ChosenFile) =>
  toPickedFile(chosen, chosen.duration ? 'video/*' : 'image/*');
export const toPickedDocument = (chosen: ChosenFile) => toPickedFile(chosen, UNKNOWN_TYPE);

/** Without its size a picture's place in the message would change once the service has measured it. */
async function withSize(file: PickedFile, warning: string): Promise<PickedFile> {
  const picture = file.type.startsWith('image/') ? file.uri : file.thumb_url;
  if (!picture || (file.width && file.height)) return file;
  try {
    return { ...file, ...(await pictures.measure(picture)) };
  } catch (error) {
    console.warn(warning, error);
    return file;
  }
}

/** Without its length a sound could not be wound to a place before it was played. */
async function withLength(file: PickedFile): Promise<PickedFile> {
  if (file.duration || !file.type.startsWith('audio/')) return file;
  const duration = await measureSound(file.uri).catch(() => undefined);
  return duration ? { ...file, duration } : file;
}

/** Makes files fit to be shown, with the stills, sizes and lengths that the picker did not tell. A file goes on without either. */
export async function withPreviews(
  picked: PickedFile[],
  sizeWarning = 'The size of a picture could not be read',
): Promise<PickedFile[]> {
  const files: PickedFile[] = [];
  // One after the other: a decoded photo takes some 50 MB.
  for (const file of picked) files.push(await withLength(await inCommonFormat(file)));
  const stills = await generateThumbnails(files.filter(isVideo).map(({ uri }) => uri));
  return Promise.all(
    files.map((file) => withSize({ ...file, thumb_url: stills[file.uri]?.uri ?? undefined }, sizeWarning)),
  );
}
