import { randomUUID } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import type { AttachmentRecord } from '../../clients/protocol';
import type { TestPerson, TestServer } from '../../server/testing';
import { photo } from './files';

/** Eight seconds without sound, 320 × 180. */
export const VIDEO_FILE = 'testing/steps.webm';

/** Lets somebody without a screen put pictures and videos into a chat. */
export function albumOf(server: TestServer, sender: TestPerson, cid: string) {
  const upload = (content: Buffer) => server.upload(sender, new Uint8Array(content));
  return {
    /** One in that colour, or a JPEG of the same size. */
    photo: async (content: string | Buffer): Promise<AttachmentRecord> => ({
      custom: { mime_type: 'image/jpeg' },
      image_url: await upload(typeof content === 'string' ? (await photo(content)).buffer : content),
      original_height: 1500,
      original_width: 2000,
      type: 'image',
    }),
    video: async (content?: Buffer): Promise<AttachmentRecord> => ({
      asset_url: await upload(content ?? (await readFile(VIDEO_FILE))),
      custom: { mime_type: 'video/webm' },
      original_height: 180,
      original_width: 320,
      type: 'video',
    }),
    /** Gives the message's id. */
    async send(...attachments: AttachmentRecord[]) {
      const id = randomUUID();
      await server.call(sender, 'sendMessage', { cid, content: { attachments }, id });
      return id;
    },
  };
}
