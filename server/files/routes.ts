import type { IncomingMessage } from 'node:http';
import multipart, { type MultipartFile } from '@fastify/multipart';
import serveStatic from '@fastify/static';
import contentDisposition from 'content-disposition';
import type { FastifyInstance, FastifyReply } from 'fastify';
import { z } from 'zod';
import { FILES_PATH, MAX_UPLOAD_BYTES, UPLOAD_PATH } from '../../clients/protocol';
import { bearerOf } from '../circle/ChatTokens';
import type { Context } from '../context';
import { repeatWhileOpen } from '../core/clock';
import { parse, Refused } from '../core/errors';
import { ORIGINAL, type StoredFile } from './Files';
import { RESIZE_MODES } from './media';

const SWEEP_EVERY_MS = 60 * 60 * 1000;
// An animation would stand still when resized, and HEIC has no decoder here.
const RESIZABLE = new Set(['image/jpeg', 'image/png', 'image/webp', 'image/avif']);

const side = z.coerce.number().int().min(1).max(16_383).optional();
const ResizeQuery = z.object({ w: side, h: side, resize: z.enum(RESIZE_MODES).default('clip') });

const BOUNDARY = /^multipart\/form-data; *boundary=("?)([\w'()+,./:=?-]+)\1$/i;
/** Those of the file, of a few fields and of the end. */
const MAX_BOUNDARIES = 10;

const unreadable = () => new Refused(400, 'The upload must be a form with one file.');

/** The parser takes its time over every part, and goes on with those of a form that is refused already. */
function cutWhenInPieces(form: IncomingMessage) {
  const name = BOUNDARY.exec(form.headers['content-type'] ?? '')?.[2];
  if (!name) throw unreadable();
  const boundary = Buffer.from(`\r\n--${name}`);
  let count = 0;
  form.prependListener('data', (chunk: Buffer) => {
    for (let at = chunk.indexOf(boundary); at >= 0; at = chunk.indexOf(boundary, at + 1)) {
      count += 1;
      if (count <= MAX_BOUNDARIES) continue;
      form.destroy();
      // The parser still gets what has arrived.
      chunk.fill(0);
    }
  });
}

/** The parser ends a file that is over the limit as though it were whole. */
async function* wholeContent({ file }: MultipartFile): AsyncIterable<Buffer> {
  try {
    yield* file;
  } catch {
    throw new Refused(400, 'The upload broke off. Try again.');
  }
  if (file.truncated) throw new Refused(413, 'That file is too large. The limit is 100 MB.');
}

/** Whatever the bytes are, they never run as a page of the app. */
function describe(reply: FastifyReply, { name, media_type }: StoredFile) {
  // Browsers guess the encoding of a plain name. Beside a fallback that differs, the true one is sent as UTF-8.
  const fallback = name.replace(/[^ -~]/g, '_');
  reply.type(media_type ?? 'application/octet-stream').headers({
    'content-disposition': contentDisposition(name, { fallback, type: media_type ? 'inline' : 'attachment' }),
    'content-security-policy': "sandbox; default-src 'none'; media-src 'self'; style-src 'unsafe-inline'",
    'cross-origin-resource-policy': 'cross-origin',
    // No longer than a read message lives, or a deleted photo would outlast it in the browser.
    'cache-control': 'private, max-age=43200, immutable',
  });
}

async function sendFile(
  { files, shares, addressOf }: Context,
  id: string,
  query: unknown,
  reply: FastifyReply,
) {
  const file = files.find(id);
  if (!file) throw new Refused(404, 'That file is no longer there.');
  const size = parse(ResizeQuery, query);
  const resizes = (size.w || size.h) && RESIZABLE.has(file.media_type ?? '');
  const address = addressOf(reply.request.raw);
  const resized =
    resizes &&
    // A damaged picture may still show in a browser, which is more forgiving.
    (await files.resized(file, size, address, () => shares.requireRead(address)).catch(() => undefined));
  describe(reply, resized ? { ...file, media_type: 'image/webp' } : file);
  if (!Buffer.isBuffer(resized)) return reply.sendFile(`${file.id}/${resized || ORIGINAL}`);
  shares.hold(reply, address, resized);
  return reply.send(resized);
}

export async function serveFiles(app: FastifyInstance, context: Context) {
  const { files, tokens, clock } = context;
  await app.register(async (scope) => {
    await scope.register(multipart, {
      limits: { fileSize: MAX_UPLOAD_BYTES, files: 1, fields: 4, fieldSize: 1024 },
    });
    await scope.register(serveStatic, {
      root: files.folder,
      serve: false,
      cacheControl: false,
      contentType: false,
    });

    scope.post(UPLOAD_PATH, async (request) => {
      const { userId } = await tokens.verify(bearerOf(request));
      const bytes = Math.min(Number(request.headers['content-length'] ?? MAX_UPLOAD_BYTES), MAX_UPLOAD_BYTES);
      // Before the form is read: one that is left half read stalls, and its sender never sees the refusal.
      return files.withRoomFor(userId, bytes, async () => {
        cutWhenInPieces(request.raw);
        const part = await request.file().catch(() => undefined);
        if (!part) throw unreadable();
        const { name } = part.fields;
        const given = name && 'value' in name ? name.value : part.filename;
        return files.store(userId, typeof given === 'string' ? given : '', wholeContent(part));
      });
    });

    // The name is for people: only the id is looked at.
    scope.get<{ Params: { id: string } }>(`${FILES_PATH}:id/*`, (request, reply) =>
      sendFile(context, request.params.id, request.query, reply),
    );

    repeatWhileOpen(scope, clock, SWEEP_EVERY_MS, () => files.sweep(() => clock.agesUpTo()));
  });
}
