/*
 * Takes a photo or a video with the phone's camera and turns the answer into a named shot or a
 * cancelled result. Access is asked for first, then the camera opens, and then the shot is
 * measured and named. A shot recovered after a restart joins at that last step.
 */
import mime from 'mime/lite';
import type { PickedFile } from '../../clients/chat';
import { clamp } from '../../common';
import { type ChosenFile, type MediaKind, pickers } from '../../platform';
import type { CaptureResult, TakePhotoOptions } from '../root/native/types';
import { isVideo, lastPathSegment, toPickedMedia, withPreviews } from './pickedFiles';

const KINDS: Record<Required<TakePhotoOptions>['mediaType'], MediaKind[]> = {
  image: ['images'],
  mixed: ['images', 'videos'],
  video: ['videos'],
};

/**
 * A time of 10:20:30.123Z becomes 10_20_30_123Z, which leaves the extension's dot as the only one.
 * The extension comes from the address, or else from the type; with neither, the name has none.
 */
function nameOfShot(shot: PickedFile) {
  const prefix = isVideo(shot) ? 'video_recording_' : 'image_';
  const stamp = new Date().toISOString().replace(/[.:]/g, '_');
  const extension = /\.(\w+)$/.exec(lastPathSegment(shot.uri))?.[1] ?? mime.getExtension(shot.type);
  return prefix + stamp + (extension ? `.${extension}` : '');
}

async function toShot(chosen?: ChosenFile): Promise<CaptureResult> {
  if (!chosen) return { cancelled: true };
  // Without the camera's name for it, the address tells the type.
  const taken = toPickedMedia({ ...chosen, name: undefined });
  const { height, name, size, type, uri, width } = taken;
  const isPhoto = !isVideo(taken);
  // Only a side of exactly 0 cancels; a photo of unknown size goes on to be measured.
  if (isPhoto && (width === 0 || height === 0)) return { cancelled: true };

  // A camera may tell a photo's size before turning it upright, so it is measured anew.
  const [shot = taken] = await withPreviews(
    [isPhoto ? { name, size, type, uri } : taken],
    'Error get image size of picture caputred from camera ',
  );
  return { ...shot, cancelled: false, name: nameOfShot(shot) };
}

export async function takePhoto({
  compressImageQuality = 1,
  mediaType = 'image',
}: TakePhotoOptions = {}): Promise<CaptureResult> {
  try {
    const access = await pickers.askForCamera();
    // Only `blocked` asks for the settings; a plain refusal just cancels.
    if (access === 'blocked') return { askToOpenSettings: true, cancelled: true };
    if (access === 'refused') return { cancelled: true };
    const [chosen] = await pickers.camera(KINDS[mediaType], clamp(compressImageQuality, 0, 1));
    // The `await` keeps a failure of `toShot` inside this `try`. An empty list leaves `chosen`
    // undefined, which counts as cancelled.
    return await toShot(chosen);
  } catch (error) {
    console.warn('Error while taking a photo', error);
    return { cancelled: true };
  }
}

/** What was taken since then, if the phone had ended the app behind its camera. */
export const recoverPhoto = async (since: number): Promise<CaptureResult> =>
  toShot(await pickers.lostShot(since));
