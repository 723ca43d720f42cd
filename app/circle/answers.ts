import type { MeRecord } from '../../clients/protocol';

export type Answer = Record<string, unknown>;

export const isText = (value: unknown): value is string => typeof value === 'string' && value !== '';

export const isMeRecord = (answer: Answer): answer is Answer & MeRecord =>
  isText(answer.id) && isText(answer.status);

/** Nothing for a text that is empty, is no JSON or holds no record. */
export function parseRecord(text = ''): Answer | undefined {
  try {
    const value = JSON.parse(text);
    return typeof value === 'object' && value !== null ? value : undefined;
  } catch {
    return undefined;
  }
}
