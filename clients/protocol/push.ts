/** Who carries a push. A browser's token is its subscription as JSON. */
export type PushProvider = 'firebase' | 'webpush';

/** A device at a push service. `id` is its token. */
export interface PushAddress {
  id: string;
  /** A `PushProvider`. One that this server has not is refused with a sentence. */
  push_provider: string;
  push_provider_name: string;
}

/** What a push says, ready to be shown. `public/sw.js` reads it too, without the help of types. */
export interface PushNotice {
  /** By which a phone confirms it. A browser's has none, nor has that of an older server. */
  id?: string;
  /** A ring ends as "missed", or as "settled" when its person accepted or declined it. */
  kind: 'message' | 'ring' | 'missed' | 'settled';
  /** The person whom it is for. */
  to: string;
  /** Of the chat or the call. A notice takes the place of the one before it with the same cid. */
  cid: string;
  title: string;
  body: string;
  /** When it happened, in milliseconds. An older server does not say it. */
  at?: number;
}
