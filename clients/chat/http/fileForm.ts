import type { UploadSource } from '../transport/Transport';

export type ReadFile = (uri: string) => Promise<Blob>;

const fetchFile: ReadFile = async (uri) => (await fetch(uri)).blob();

const isPhone = () => typeof navigator !== 'undefined' && navigator.product === 'ReactNative';

async function readBlob({ uri, type }: UploadSource, read: ReadFile): Promise<Blob> {
  try {
    const blob = await read(uri);
    return blob.slice(0, blob.size, type);
  } catch {
    throw new Error('The file can no longer be read. Choose it again.');
  }
}

/** A form with the one entry "file". A phone's form reads the file itself; every other needs its bytes. */
export async function fileForm(file: UploadSource, read = fetchFile): Promise<FormData> {
  const { uri, name, type } = file;
  const form = new FormData();
  if (isPhone()) {
    // A phone's form percent-encodes the file's name, so the true one goes ahead of the file.
    form.append('name', name);
    form.append('file', { uri, name, type } as unknown as Blob);
  } else form.append('file', await readBlob(file, read), name);
  return form;
}
