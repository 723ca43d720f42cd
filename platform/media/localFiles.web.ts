import type { LocalFiles } from './types';

// A blob's address carries no name, and the share sheet wants one.
const names = new Map<string, string>();

async function fetchBlob(url: string) {
  const response = await fetch(url);
  if (!response.ok) throw new Error(`The server answered ${response.status}.`);
  return response.blob();
}

async function share(uri: string, mimeType?: string) {
  const blob = await fetchBlob(uri);
  const type = mimeType ?? blob.type;
  await navigator.share({ files: [new File([blob], names.get(uri) ?? type.replace('/', '.'), { type })] });
}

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
  ...('share' in navigator && { share }),
};
