import {
  asError,
  FileTypes,
  type LocalAttachment,
  type PickedFile,
  toLocalAttachment,
} from '../../../clients/chat';
import { openAppSettings } from '../../../platform';
import { useMessageComposer } from '../../root/contexts/MessageComposerContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { compressedImageURI } from '../../root/native/compressedImageURI';
import { inCommonFormat } from '../../root/native/inCommonFormat';
import { NativeHandlers } from '../../root/native/NativeHandlers';
import type { PickResult } from '../../root/native/types';
import { useStableCallback } from '../../root/useStableCallback';

/** A picture that cannot be compressed goes as it is. Its preview stays the original. */
async function toAttachment(picked: PickedFile, quality?: number): Promise<LocalAttachment> {
  // The pickers have converted what they give, but an asset of the photo library comes as it is kept.
  const common = await inCommonFormat(picked);
  const attachment = toLocalAttachment(common);
  if (attachment.type !== FileTypes.Image) return attachment;
  const uri = await compressedImageURI(common, quality).catch(() => common.uri);
  if (uri === picked.uri) return attachment;
  // With a size of 0 the upload finds the real one.
  const file = { ...attachment.localMetadata.file, size: 0, uri };
  return { ...attachment, localMetadata: { ...attachment.localMetadata, file, previewUri: picked.uri } };
}

/** The ways to add files. Each adds to the composer that was active when it was called, and never rejects. */
export function useFilePicking(compressImageQuality?: number) {
  const composer = useMessageComposer();
  const { attachmentManager } = composer;
  const { t } = useTranslationContext();

  async function upload(files: PickedFile[], quality?: number) {
    // All are prepared first, so that they stand in the order in which they were picked.
    const attachments = await Promise.all(files.map((file) => toAttachment(file, quality)));
    await Promise.all(attachments.map((attachment) => attachmentManager.uploadFile(attachment)));
  }

  async function ask<Result>(open: () => Promise<Result> | undefined): Promise<Result | undefined> {
    if (!attachmentManager.hasRoom()) return undefined;
    try {
      return await open();
    } catch (error) {
      const text = t('messageInput.pickFailed.error', 'The file could not be added. Please try again.');
      composer.notify('browser:attachment:pick:failed', text, { originalError: asError(error) });
      return undefined;
    }
  }

  async function pick(open: () => Promise<PickResult> | undefined, quality?: number) {
    const result = await ask(open);
    if (result && !result.cancelled) await upload(result.assets, quality);
  }

  function offerSettings() {
    const text = t('messageInput.cameraBlocked.error', 'Allow the camera in the settings of your phone.');
    const label = t('messageInput.openSettings.label', 'Open Settings');
    const actions = openAppSettings && [{ handler: openAppSettings, label }];
    composer.notify('permission:camera:access:blocked', text, { actions });
  }

  return {
    pickAndUploadImageFromNativePicker: useStableCallback(() => {
      const maxNumberOfFiles = attachmentManager.availableUploadSlots;
      return pick(() => NativeHandlers.pickImage?.({ maxNumberOfFiles }), compressImageQuality);
    }),

    pickFile: useStableCallback(() => pick(() => NativeHandlers.pickDocument?.())),

    takeAndUploadImage: useStableCallback(async (mediaType: 'image' | 'video') => {
      // The camera compresses by itself.
      const shot = await ask(() => NativeHandlers.takePhoto?.({ compressImageQuality, mediaType }));
      if (!shot) return undefined;
      if (shot.cancelled) {
        if (shot.askToOpenSettings) offerSettings();
        return { askToOpenSettings: shot.askToOpenSettings };
      }
      const { cancelled: _, ...file } = shot;
      await upload([file]);
      return undefined;
    }),

    uploadNewFile: useStableCallback((asset: PickedFile) => upload([asset], compressImageQuality)),
  };
}
