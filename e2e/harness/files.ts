import sharp from 'sharp';
import type { Person } from './Person';

interface GivenFile {
  buffer: Buffer;
  mimeType: string;
  name: string;
}

/** Adds files, or the one at a path, to the open chat's composer; `way` is a button of the attach sheet. */
export async function attach(person: Person, way: string, files: GivenFile[] | string) {
  await person.press('Add a photo, video or file');
  const [chooser] = await Promise.all([person.page.waitForEvent('filechooser'), person.press(way)]);
  await chooser.setFiles(files);
}

/** A photo in one colour, and named after it. */
export async function photo(background: string): Promise<GivenFile> {
  const buffer = await sharp({ create: { background, channels: 3, height: 1500, width: 2000 } })
    .jpeg()
    .toBuffer();
  return { buffer, mimeType: 'image/jpeg', name: `${background}.jpg` };
}
