import type { PushNotice } from '../../clients/protocol';
import type { Posted } from '../links/publicFetch';

export type Post = (url: URL, headers: Record<string, string>, body: string | Buffer) => Promise<Posted>;

export interface Handling {
  /** How long the service keeps the push for a device that is out of reach, if not as long as others. */
  keepSeconds?: number;
  /** How many the device has not confirmed, this one included. */
  unconfirmed: number;
}

/** One kind of push service. */
export interface Carrier {
  /** Whether only the device can read what is sent. */
  isSealed: boolean;
  /** Whether a push that was taken can go lost unseen. Then the device is to confirm it. */
  isLossy: boolean;
  /** Gives the form of a client's token that is stored, or refuses it. */
  checkToken(token: string): string;
  /** Rejects with `Declined` where trying again is of no use. Any other failure may pass. */
  send(token: string, notice: PushNotice, handling: Handling): Promise<'sent' | 'gone'>;
}

export class Declined extends Error {}

/** Never holds an address or an answer's body: either may name a device's token. */
export function failureOf(who: string, status: number): Error {
  const text = `${who} answered ${status}.`;
  return status === 408 || status === 429 || status >= 500 ? new Error(text) : new Declined(text);
}

export function parseJson(text: string | Buffer): unknown {
  try {
    return JSON.parse(String(text));
  } catch {
    return undefined;
  }
}
