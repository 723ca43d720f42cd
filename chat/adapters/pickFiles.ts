/*
 * Turns what the user chose in one of the phone's pickers into a `PickResult`, with previews added
 * to the files on the way.
 */
import type { PickedFile } from '../../clients/chat';
import { type ChosenFile, pickers } from '../../platform';
import type { PickImageOptions, PickResult } from '../root/native/types';
import { toPickedDocument, toPickedMedia, withPreviews } from './pickedFiles';

async function pick(
  choice: Promise<ChosenFile[]>,
  toPicked: (chosen: ChosenFile) => PickedFile,
  failure: string,
): Promise<PickResult> {
  // `choice` is awaited inside the try, so a picker that rejects ends like an empty choice: as
  // cancelled, with a warning.
  try {
    const assets = await withPreviews((await choice).map(toPicked));
    return assets.length ? { assets, cancelled: false } : { cancelled: true };
  } catch (error) {
    console.warn(failure, error);
    return { cancelled: true };
  }
}

export const pickImage = ({ maxNumberOfFiles }: PickImageOptions = {}) =>
  pick(pickers.library(maxNumberOfFiles), toPickedMedia, 'Error while picking image');

export const pickDocument = () => pick(pickers.documents(), toPickedDocument, 'Error while picking document');
