import { z } from 'zod';
import { FILES_PATH } from '../../clients/protocol';

export const id = z.string().min(1).max(200);
export const ids = z.array(id).max(200);
/** An id that a client makes up. */
export const newId = z.string().regex(/^[\w.:!@-]{1,128}$/);
export const limit = z.int().min(1).max(300);
export const messageLimit = z.int().min(0).max(300);
export const cursor = z
  .string()
  .regex(/^\d{1,20}$/)
  .optional();

export const inChannel = z.object({ cid: id });
export const onMessage = z.object({ message_id: id });

function isSafeAddress(address: string) {
  if (/[\p{Cc}\\]/u.test(address)) return false;
  if (!address.startsWith(FILES_PATH)) return /^https?:\/\//i.test(address) && URL.canParse(address);
  return new URL(address, 'http://localhost').pathname.startsWith(FILES_PATH);
}

/** Other people's phones load and open these: a file of this service or a web address, never a script or a local file. */
export const address = z.string().max(4096).refine(isSafeAddress, 'That address cannot be sent.');
export const picture = z.literal('').or(address);
