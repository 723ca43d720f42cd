import { moduleOf } from '../optionalModules';
import type { LocalFiles } from './types';

export const localFiles: LocalFiles = {
  async download(url, fileName) {
    // Encoded, a name cannot lead out of the cache folder, unless it is nothing but dots.
    if (/^\.*$/.test(fileName)) throw new Error('That is no name for a file.');
    const { File, Paths } = moduleOf('fileSystem');
    const target = new File(Paths.cache, encodeURIComponent(fileName));
    return (await File.downloadFileAsync(url, target, { idempotent: true })).uri;
  },
  async remove(uri) {
    const { File } = moduleOf('fileSystem');
    const file = new File(uri);
    if (file.exists) file.delete();
  },
  share: async (uri, mimeType) => moduleOf('sharing').shareAsync(uri, { mimeType, UTI: mimeType }),
};
