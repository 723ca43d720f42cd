import { measureVideo } from './browserMedia';
import { pictures } from './pictures';
import type { ChosenFile, MediaKind, Pickers } from './types';

const ACCEPTED = { images: 'image/*', videos: 'video/*' };
const accepting = (kinds: MediaKind[]) => kinds.map((kind) => ACCEPTED[kind]).join(',');

async function describe(file: File): Promise<ChosenFile> {
  const uri = URL.createObjectURL(file);
  // A video that this browser cannot play can still be sent.
  const video = file.type.startsWith('video/') ? await measureVideo(uri).catch(() => undefined) : undefined;
  return { mimeType: file.type, name: file.name, size: file.size, uri, ...video };
}

// Expo's browser form fails a whole choice over one file of unknown type, and counts in seconds.
async function choose(attributes: { accept?: string; capture?: string; multiple?: '' }) {
  const input = Object.assign(document.createElement('input'), { hidden: true, type: 'file' });
  for (const [name, value] of Object.entries(attributes)) input.setAttribute(name, value);
  // Safari sends no events for an input outside the document.
  document.body.append(input);
  await new Promise((resolve) => {
    input.addEventListener('change', resolve);
    input.addEventListener('cancel', resolve);
    input.click();
  });
  input.remove();
  return Promise.all([...(input.files ?? [])].map(describe));
}

/** A browser's camera has no quality to choose. */
async function compress(shot: ChosenFile, quality: number): Promise<ChosenFile> {
  const uri = await pictures.compress(shot.uri, quality).catch(() => shot.uri);
  if (uri === shot.uri) return shot;
  const { size, type } = await (await fetch(uri)).blob();
  URL.revokeObjectURL(shot.uri);
  return { ...shot, mimeType: type, size, uri };
}

export const pickers: Pickers = {
  askForCamera: async () => 'granted',
  async camera(kinds, quality) {
    const shots = await choose({ accept: accepting(kinds), capture: 'environment' });
    return quality < 1 ? Promise.all(shots.map((shot) => compress(shot, quality))) : shots;
  },
  documents: () => choose({}),
  library: (limit) =>
    choose({ accept: accepting(['images', 'videos']), ...(limit !== 1 && { multiple: '' }) }),
  lostShot: async () => undefined,
  portrait: () => choose({ accept: ACCEPTED.images }),
};
