import { asTimestampNS, type TimestampNS } from '../../../clients/chat';

export const mapTimestampToStorable = (time?: TimestampNS | null) => time ?? null;

export const mapStorableToTimestamp = (stored: number | null) =>
  stored === null ? undefined : asTimestampNS(stored);

export const mapStorableToRequiredTimestamp = (stored: number | null) => asTimestampNS(stored ?? 0);

/** An absent value stays absent, and null becomes the text "null". */
export const toJson = (value: unknown): string | undefined => JSON.stringify(value);

/** The fallback is for a column that is NULL or empty. */
export const fromJson = <Fallback>(text: string | null, fallback: Fallback) =>
  text ? JSON.parse(text) : fallback;
