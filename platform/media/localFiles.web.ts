import { fetchBlob, shareFile } from './browserFiles';
import type { LocalFiles } from './types';

// A blob's address carries no name, and the share sheet wants one.
const names = new Map<string, string>();

export const localFiles: LocalFiles = {
  async download(url, fileName) {
    const uri = URL.createObjectURL(await fetchBlob(url));
    names.set(uri, fileName);
    return uri;
  },
  async remove(uri) {
    names.delete(uri);
    URL.revokeObjectURL(uri);
  },
  async share(uri, mimeType) {
    const blob = await fetchBlob(uri);
    const type = mimeType ?? blob.type;
    await shareFile(new File([blob], names.get(uri) ?? type.replace('/', '.'), { type }));
  },
};
