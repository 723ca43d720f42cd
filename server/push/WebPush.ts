import { createECDH, ECDH } from 'node:crypto';
import { generateRequestDetails } from 'web-push';
import { z } from 'zod';
import type { PushNotice } from '../../clients/protocol';
import { Refused } from '../core/errors';
import { hashOf } from '../core/secrets';
import { type Carrier, failureOf, type Handling, type Post, parseJson } from './carrier';

export interface WebPushOptions {
  /** Further push services, each with the hosts below it. */
  hosts?: string[];
  /** Where a push service can reach the admin: a "mailto:" or "https:" address. */
  contact?: string;
}

/** Those of Chrome, Firefox, Safari and Edge. */
const PUSH_HOSTS = [
  'fcm.googleapis.com',
  'push.services.mozilla.com',
  'push.apple.com',
  'notify.windows.com',
];
/** A browser shows a message's push even if it has been read elsewhere by then. */
const KEPT_SECONDS = 24 * 3600;
const NO_CONTACT = 'mailto:admin@example.org';
const CURVE = 'prime256v1';

const bytes = (count: number) => z.string().refine((text) => Buffer.from(text, 'base64url').length === count);

export function isPrivateKey(text: string) {
  try {
    createECDH(CURVE).setPrivateKey(text, 'base64url');
    // A shorter one would do here, but not for signing.
    return Buffer.from(text, 'base64url').length === 32;
  } catch {
    return false;
  }
}

function isOnCurve(point: string) {
  try {
    return Boolean(ECDH.convertKey(point, CURVE, 'base64url'));
  } catch {
    return false;
  }
}

const SUBSCRIPTION = z.object({
  endpoint: z.string().max(2048).refine(URL.canParse),
  keys: z.object({ p256dh: bytes(65).refine(isOnCurve), auth: bytes(16) }),
});

/** Standard web push. The library only encrypts and signs: its own sender would go to any address. */
export class WebPush implements Carrier {
  readonly isSealed = true;
  readonly isLossy = false;
  readonly publicKey: string;
  private readonly hosts: string[];
  private readonly subject: string;

  constructor(
    private readonly post: Post,
    private readonly privateKey: string,
    { hosts = [], contact = NO_CONTACT }: WebPushOptions,
  ) {
    const pair = createECDH(CURVE);
    pair.setPrivateKey(privateKey, 'base64url');
    this.publicKey = pair.getPublicKey('base64url');
    this.hosts = [...PUSH_HOSTS, ...hosts];
    this.subject = contact;
  }

  checkToken(token: string) {
    const subscription = this.read(token);
    if (!subscription) throw new Refused(400, "Vinto does not know this browser's push service.");
    return JSON.stringify(subscription);
  }

  async send(token: string, notice: PushNotice, { keepSeconds = KEPT_SECONDS }: Handling) {
    // The admin may have taken its host off the list since.
    const subscription = this.read(token);
    if (!subscription) return 'gone';
    const { subject, publicKey, privateKey } = this;
    const { headers, body } = generateRequestDetails(subscription, JSON.stringify(notice), {
      vapidDetails: { subject, publicKey, privateKey },
      TTL: keepSeconds,
      urgency: 'high',
      // The service keeps only the last push of a topic, so a ring that ended never follows its end.
      topic: hashOf(token + notice.cid).slice(0, 32),
    });
    const url = new URL(subscription.endpoint);
    const { status } = await this.post(url, headers, body);
    if (status === 404 || status === 410) return 'gone';
    if (status >= 300) throw failureOf(url.hostname, status);
    return 'sent';
  }

  /** Only the parsed address is kept, since parsers disagree on odd texts. */
  private read(token: string) {
    const { data } = SUBSCRIPTION.safeParse(parseJson(token));
    if (!data) return undefined;
    const { protocol, port, username, password, hostname, href } = new URL(data.endpoint);
    const isKnown = this.hosts.some((host) => hostname === host || hostname.endsWith(`.${host}`));
    if (protocol !== 'https:' || port || username || password || !isKnown) return undefined;
    return { endpoint: href, keys: data.keys };
  }
}
