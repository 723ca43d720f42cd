/*
 * Gets a new channel picture from the camera or the device's library through the native handlers.
 * Both functions resolve to a file or to undefined, and when access was refused they offer the way
 * to the device settings. They store nothing; the caller decides what to do with the file.
 */
import type { PickedFile } from '../../../clients/chat';
import { openAppSettings, showAlert } from '../../../platform';
import { isVideo } from '../../adapters/pickedFiles';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { compressedImageURI } from '../../root/native/compressedImageURI';
import { NativeHandlers } from '../../root/native/NativeHandlers';
import { ask } from '../../root/questions';
import { useChannelEditDetailsContext } from '../state/ChannelEditDetailsContext';

/** The two ways to a new picture. Each resolves to nothing when none was picked. */
export function useEditChannelImage() {
  const { t } = useTranslationContext();
  const { compressImageQuality } = useChannelEditDetailsContext();

  function offerSettings(title: string, text: string) {
    // A page cannot open the browser's settings.
    if (!openAppSettings) showAlert(title, text);
    else
      ask(t, title, text, {
        onPress: openAppSettings,
        style: 'default',
        text: t('common.openSettings.label', 'Open Settings'),
      });
  }

  async function takePhoto(): Promise<PickedFile | undefined> {
    // The quality falls back to 1 when it is null or undefined; a given 0 is kept. Where the
    // platform has no such handler, the result is undefined.
    const photo = await NativeHandlers.takePhoto?.({
      compressImageQuality: compressImageQuality ?? 1,
      mediaType: 'image',
    });
    // Covers two cases: a photo that was taken, and an undefined result from a missing handler.
    // Past this line the photo is known to be cancelled.
    if (!photo?.cancelled) return photo;
    if (photo.askToOpenSettings) {
      offerSettings(
        t('common.cameraPermission.title', 'Allow camera access in device settings'),
        t(
          'channelDetails.editImageSheet.cameraPermission.text',
          'The camera is used to take the channel image.',
        ),
      );
    }
    return undefined;
  }

  async function pickImageFromNativePicker(): Promise<PickedFile | undefined> {
    const result = await NativeHandlers.pickImage?.({ maxNumberOfFiles: 1 });
    if (result?.cancelled && result.askToOpenSettings) {
      offerSettings(
        t('common.galleryPermission.title', 'Allow access to your Gallery'),
        t(
          'channelDetails.editImageSheet.galleryPermission.text',
          'Gallery access is used to choose the channel image.',
        ),
      );
    }
    // Undefined for a cancelled pick, a missing handler or an empty asset list.
    const picked = result?.cancelled ? undefined : result?.assets[0];
    // The library offers videos too.
    if (!picked || isVideo(picked)) return undefined;
    // Reached by images alone, since videos returned above. The asset is copied with its uri
    // replaced, so its other fields still describe the file as picked.
    return { ...picked, uri: await compressedImageURI(picked, compressImageQuality) };
  }

  return { pickImageFromNativePicker, takePhoto };
}
