import { asError } from '../../clients/chat';
import { pictures } from '../../platform';

export interface VideoThumbnailResult {
  error?: string;
  uri: string | null;
}

type CreateVideoThumbnails = (uris: string[]) => Promise<VideoThumbnailResult[]>;

const NO_RESULT: VideoThumbnailResult = { error: 'Thumbnail generation returned no result', uri: null };

/** Turns a generator that answers in order into one that answers by address, asking once for each. */
export const createGenerateVideoThumbnails =
  ({ createVideoThumbnails }: { createVideoThumbnails: CreateVideoThumbnails }) =>
  async (uris: string[]): Promise<Record<string, VideoThumbnailResult>> => {
    const distinct = [...new Set(uris)];
    const results = distinct.length ? await createVideoThumbnails(distinct) : [];
    const entries = distinct.map((uri, index) => [uri, results[index] ?? NO_RESULT] as const);
    for (const [uri, { error }] of entries) {
      if (error) console.warn(`Failed to generate thumbnail for ${uri}: ${error}`);
    }
    return Object.fromEntries(entries);
  };

// One after the other, since a phone has only a few video decoders.
async function createVideoThumbnails(uris: string[]) {
  const results: VideoThumbnailResult[] = [];
  for (const uri of uris) {
    try {
      results.push({ uri: await pictures.videoStill(uri) });
    } catch (error) {
      results.push({ error: asError(error).message, uri: null });
    }
  }
  return results;
}

export const generateThumbnails = createGenerateVideoThumbnails({ createVideoThumbnails });
