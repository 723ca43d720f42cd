import type { LocalFiles } from './types';

// A blob's address carries no name, and the share sheet wants one.
const names = new Map<string, string>();

async function fetchBlob(url: string) {
  const response = await fetch(url);
  if (!response.ok) throw new Error(`The server answered ${response.status}.`);
  return response.blob();
}

// A browser tells nobody when it has read what it saves.
const SAVING_MS = 60_000;

function save(file: File) {
  const href = URL.createObjectURL(file);
  Object.assign(document.createElement('a'), { download: file.name, href }).click();
  setTimeout(() => URL.revokeObjectURL(href), SAVING_MS);
}

async function share(uri: string, mimeType?: string) {
  const blob = await fetchBlob(uri);
  const type = mimeType ?? blob.type;
  const file = new File([blob], names.get(uri) ?? type.replace('/', '.'), { type });
  if (!navigator.canShare?.({ files: [file] })) return save(file);
  await navigator.share({ files: [file] }).catch((error: Error) => {
    // A browser refuses once the press is a few seconds old, as it is after a long download.
    if (error.name !== 'NotAllowedError') throw error;
    save(file);
  });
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
  share,
};
