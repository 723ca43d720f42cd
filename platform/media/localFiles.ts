import { File, Paths } from 'expo-file-system';
import { shareAsync } from 'expo-sharing';
import type { LocalFiles } from './types';

export const localFiles: LocalFiles = {
  async download(url, fileName) {
    // Encoded, a name cannot lead out of the cache folder, unless it is nothing but dots.
    if (/^\.*$/.test(fileName)) throw new Error('That is no name for a file.');
    const target = new File(Paths.cache, encodeURIComponent(fileName));
    return (await File.downloadFileAsync(url, target, { idempotent: true })).uri;
  },
  async remove(uri) {
    const file = new File(uri);
    if (file.exists) file.delete();
  },
  share: (uri, mimeType) => shareAsync(uri, { mimeType, UTI: mimeType }),
};
