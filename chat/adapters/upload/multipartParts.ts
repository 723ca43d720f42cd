import type { NativeMultipartPart } from '../../../platform';

type Entry = [name: string, value: unknown];

function entriesOf(body: unknown): Entry[] {
  if (typeof body !== 'object' || body === null) return [];
  // The phone's form keeps its pairs in `_parts`, and has an iterator only where one was added to it.
  const { entries, _parts } = body as { entries?: unknown; _parts?: unknown };
  const found: unknown[] = typeof entries === 'function' ? [...entries.call(body)] : [_parts].flat();
  return found.every(Array.isArray) ? (found as Entry[]) : [];
}

function toPart([fieldName, value]: Entry): NativeMultipartPart | undefined {
  if (typeof value === 'string') return { fieldName, kind: 'text', value };
  const { contentType, name, type, uri } = (value ?? {}) as Record<string, string | undefined>;
  if (typeof uri !== 'string') return undefined;
  const fileName = name || uri.split('/').filter(Boolean).pop() || 'file';
  return { fieldName, fileName, kind: 'file', mimeType: type || contentType, uri };
}

/** The parts of a form that the native uploader can send: at least one file by its address, and else only texts. */
export function getNativeMultipartParts(body: unknown): NativeMultipartPart[] | undefined {
  const parts = entriesOf(body).map(toPart);
  if (!parts.every((part) => part !== undefined)) return undefined;
  return parts.some(({ kind }) => kind === 'file') ? parts : undefined;
}
