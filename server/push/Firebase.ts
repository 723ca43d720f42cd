import { createPrivateKey, type KeyObject } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { SignJWT } from 'jose';
import { z } from 'zod';
import { nsToDate, type PushNotice, type TimestampNS } from '../../clients/protocol';
import { type Clock, HOUR, SECOND } from '../core/clock';
import { type Carrier, failureOf, type Handling, type Post, parseJson } from './carrier';

const SCOPE = 'https://www.googleapis.com/auth/firebase.messaging';
const GRANT = 'urn:ietf:params:oauth:grant-type:jwt-bearer';

const ACCOUNT = z.object({
  project_id: z.string(),
  client_email: z.string(),
  private_key: z.string(),
  token_uri: z.url({ protocol: /^https$/ }),
});
const PASS = z.object({ access_token: z.string(), expires_in: z.number() });
const FAILURE = z.object({
  error: z.object({ details: z.array(z.object({ errorCode: z.string().optional() })) }),
});

/** The longest that it takes: the app asks whether what comes late is still news. */
const KEPT_SECONDS = 28 * 24 * 3600;
/**
 * Firebase throws away all that waits for a phone out of reach once it is a hundred. Of pushes with one collapse key
 * only the last waits, but many of these are held back.
 */
const MAX_WAITING = 50;

type Account = z.infer<typeof ACCOUNT> & { key: KeyObject };

function readAccount(file: string): Account {
  try {
    const account = ACCOUNT.parse(JSON.parse(readFileSync(file, 'utf8')));
    return { ...account, key: createPrivateKey(account.private_key) };
  } catch {
    // Not the parser's own words, which may quote the key.
    throw new Error(`${file} cannot be read as the key file of a Firebase service account.`);
  }
}

/** Android's push service, under the service account of the family's own project. */
export class Firebase implements Carrier {
  readonly isSealed = false;
  readonly isLossy = true;
  private readonly account: Account;
  private pass?: { token: string; until: TimestampNS };
  private signingIn?: Promise<string>;

  constructor(
    private readonly post: Post,
    private readonly clock: Clock,
    accountFile: string,
  ) {
    this.account = readAccount(accountFile);
  }

  checkToken(token: string) {
    return token;
  }

  async send(token: string, notice: PushNotice, { keepSeconds = KEPT_SECONDS, unconfirmed }: Handling) {
    // Only data at high priority wake a sleeping phone, and leave it to the app what to show.
    const data = { notice: JSON.stringify(notice) };
    // A ring does not wait for long.
    const collapse_key = unconfirmed > MAX_WAITING && notice.kind !== 'ring' ? 'newest' : undefined;
    const message = { token, data, android: { priority: 'HIGH', ttl: `${keepSeconds}s`, collapse_key } };
    const project = encodeURIComponent(this.account.project_id);
    const { status, body } = await this.post(
      new URL(`https://fcm.googleapis.com/v1/projects/${project}/messages:send`),
      { authorization: `Bearer ${await this.heldPass()}`, 'content-type': 'application/json' },
      JSON.stringify({ message }),
    );
    if (status < 300) return 'sent';
    if (status === 401) {
      this.pass = undefined;
      throw new Error('Firebase no longer takes its pass.');
    }
    const details = FAILURE.safeParse(parseJson(body)).data?.error.details;
    if (details?.some(({ errorCode }) => errorCode === 'UNREGISTERED')) return 'gone';
    throw failureOf('Firebase', status);
  }

  private heldPass(): string | Promise<string> {
    if (this.pass && this.pass.until > this.clock.uptime()) return this.pass.token;
    this.signingIn ??= this.signIn().finally(() => {
      this.signingIn = undefined;
    });
    return this.signingIn;
  }

  private async signIn() {
    const { client_email, token_uri, key } = this.account;
    const now = this.clock.now();
    const assertion = await new SignJWT({ scope: SCOPE })
      .setProtectedHeader({ alg: 'RS256', typ: 'JWT' })
      .setIssuer(client_email)
      .setAudience(token_uri)
      .setIssuedAt(nsToDate(now))
      .setExpirationTime(nsToDate(now + HOUR))
      .sign(key);
    const { status, body } = await this.post(
      new URL(token_uri),
      { 'content-type': 'application/x-www-form-urlencoded' },
      `${new URLSearchParams({ grant_type: GRANT, assertion })}`,
    );
    const { data } = PASS.safeParse(parseJson(body));
    if (!data) throw failureOf("The sign-in of Firebase's service account", status);
    this.pass = { token: data.access_token, until: this.clock.uptime() + (data.expires_in - 60) * SECOND };
    return data.access_token;
  }
}
