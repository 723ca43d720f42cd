/*
 * Hands the gallery's current asset to the native share dialog. A local file is shared as it is,
 * while a remote one is first saved to a file that is deleted once sharing ends, whether or not it
 * succeeded. One share runs at a time, and failures end as console warnings.
 */
import { useRef, useState } from 'react';
import { isLocalUrl } from '../../../clients/chat';
import {
  isFileSystemAvailable,
  isShareImageAvailable,
  NativeHandlers,
} from '../../root/native/NativeHandlers';
import { useStableCallback } from '../../root/useStableCallback';
import { useImageGalleryContext } from './ImageGalleryContext';
import type { ImageGalleryAsset } from './ImageGalleryStateStore';

// No program opens a file that ends in one of these subtypes.
const ENDINGS = new Map([
  ['image/*', 'jpg'],
  ['image/svg+xml', 'svg'],
  ['video/*', 'mp4'],
  ['video/3gpp', '3gp'],
  ['video/quicktime', 'mov'],
  ['video/x-matroska', 'mkv'],
]);

function fileNameOf({ messageId, mime_type = '', user }: ImageGalleryAsset, index: number) {
  // The table comes first, so video/quicktime gives mov; image/png gives png by its subtype, and a
  // missing type gives jpg.
  const ending = ENDINGS.get(mime_type) ?? (mime_type.split('/')[1] || 'jpg');
  return `${user?.id || 'ChatPhoto'}-${messageId}-${index}.${ending}`;
}

export const canShare = () => isShareImageAvailable() && isFileSystemAvailable();

/** Shares the current asset. One that is on the service is saved for that, and deleted afterwards. */
export function useShareAsset() {
  const { imageGalleryStateStore: store } = useImageGalleryContext();
  const [savingInProgress, setSavingInProgress] = useState(false);
  // A ref changes at once, whereas state waits for a render, so a quick second press is refused
  // here.
  const isSharing = useRef(false);

  async function shareAsset(asset: ImageGalleryAsset, index: number) {
    const { deleteFile, saveFile, shareImage } = NativeHandlers;
    if (!shareImage || !deleteFile) return;
    const type = asset.mime_type || 'image/jpeg';
    if (isLocalUrl(asset.uri)) return shareImage({ type, url: asset.uri });
    if (!saveFile) return;

    setSavingInProgress(true);
    const uri = await saveFile({ fileName: fileNameOf(asset, index), fromUrl: asset.uri });
    // The saving state covers only the download, not the time the share dialog is open.
    setSavingInProgress(false);
    try {
      await shareImage({ type, url: uri });
    } finally {
      await deleteFile({ uri });
    }
  }

  const share = useStableCallback(async () => {
    const asset = store.assets[store.currentIndex];
    if (!asset || isSharing.current) return;
    isSharing.current = true;
    await shareAsset(asset, store.currentIndex).catch(console.warn);
    // A rejected save skips the reset inside shareAsset, so the button would stay disabled without
    // this one.
    setSavingInProgress(false);
    isSharing.current = false;
  });

  return { savingInProgress, share };
}
