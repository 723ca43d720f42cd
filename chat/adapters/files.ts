/*
 * Downloads, deletes and shares files on the device: a failed download is logged and rejects,
 * while a failed deletion or share is logged and answered with false.
 */
import { localFiles } from '../../platform';

const DOWNLOAD_FAILED = 'Downloading image failed...';

async function succeeds(work: Promise<void>, failure: string) {
  try {
    await work;
    return true;
  } catch (error) {
    console.warn(failure, error);
    return false;
  }
}

export async function saveFile({ fileName, fromUrl }: { fileName: string; fromUrl: string }) {
  try {
    return await localFiles.download(fromUrl, fileName);
  } catch (error) {
    console.warn(DOWNLOAD_FAILED, error);
    // Callers see the fixed message, and the first error stays reachable as its cause.
    throw new Error(DOWNLOAD_FAILED, { cause: error });
  }
}

export const deleteFile = ({ uri }: { uri: string }) =>
  succeeds(localFiles.remove(uri), 'File deletion failed...');

export const shareImage = ({ type, url }: { type?: string; url: string }) =>
  succeeds(localFiles.share(url, type), 'Sharing failed or cancelled...');
