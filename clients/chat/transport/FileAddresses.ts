/*
 * Turns the file paths that the service stores into whole addresses and back, leaving foreign
 * addresses as they are in both directions.
 */
import { type AttachmentRecord, FILES_PATH } from '../../protocol';

const ADDRESS_FIELDS = ['image_url', 'thumb_url', 'asset_url'] as const;

/**
 * Works on a copy, so the caller's record stays unchanged; empty or missing fields are skipped.
 */
export function mapAddresses(attachment: AttachmentRecord, map: (url: string) => string): AttachmentRecord {
  const mapped = { ...attachment };
  for (const field of ADDRESS_FIELDS) if (mapped[field]) mapped[field] = map(mapped[field]);
  return mapped;
}

/** The service names its own files by path, and views need whole addresses. */
export class FileAddresses {
  constructor(private readonly baseURL: string) {}

  readonly toAbsolute = (url: string): string => (url.startsWith(FILES_PATH) ? this.baseURL + url : url);

  readonly toStored = (url: string): string =>
    url.startsWith(this.baseURL + FILES_PATH) ? url.slice(this.baseURL.length) : url;
}
