/*
 * Plays both push services for a test on a single HTTP server. The `post` in `options` brings each
 * request here with the real address packed into the path, and `answer` goes by that address to
 * the sign-in, the phone or the browser branch. The push branches check the sender and let the
 * matching receiver choose the status. `start` has to come before a push, since it writes the
 * account file and opens the port that `post` looks up.
 */
import {
  createDecipheriv,
  createECDH,
  generateKeyPairSync,
  hkdfSync,
  randomBytes,
  randomUUID,
} from 'node:crypto';
import { once } from 'node:events';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { createServer, type IncomingHttpHeaders } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { buffer } from 'node:stream/consumers';
import { importJWK, jwtVerify } from 'jose';
import type { PushNotice, PushProvider } from '../../clients/protocol';
import { publicPost } from '../links/publicFetch';
import type { PushOptions } from '../push/Push';

const WEB_ORIGIN = 'https://web.push.apple.com';
const SIGN_IN = 'https://oauth2.googleapis.com/token';
const SEND = 'https://fcm.googleapis.com/v1/projects/family/messages:send';
const ACCOUNT = 'vinto@family.example';
const MAX_PUSH_BYTES = 4096;

type Answer = [status: number, body?: object];

/** One browser or phone, as its push service knows it. */
export class PushReceiver {
  readonly received: (PushNotice & { keepSeconds: number })[] = [];
  /** The statuses of the next answers. A promise holds its answer back. */
  readonly answers: (number | Promise<number>)[] = [];
  attempts = 0;
  /** Gets a browser's decrypted text, or a phone's data with the key of which only the last push waits for a phone. */
  handOver?: (payload: string | Record<string, string>, collapseKey?: string) => unknown;
  readonly address = `${WEB_ORIGIN}/${randomUUID()}`;
  private readonly pair = createECDH('prime256v1');
  private readonly auth = randomBytes(16);
  readonly token: string;

  /** A browser takes only what is signed with the `serverKey` that it subscribed under. */
  constructor(
    readonly provider: PushProvider,
    public serverKey = '',
  ) {
    // `generateKeys` also creates the private half, which `decrypt` needs later.
    const keys = { p256dh: this.pair.generateKeys('base64url'), auth: this.auth.toString('base64url') };
    this.token = provider === 'firebase' ? randomUUID() : JSON.stringify({ endpoint: this.address, keys });
  }

  /** For `createDevice`. */
  get device() {
    return { id: this.token, push_provider: this.provider, push_provider_name: 'vinto-test' };
  }

  get texts() {
    return this.received.map(({ title, body }) => `${title}: ${body}`);
  }

  /** As in RFC 8291, and without the library that encrypted it. */
  decrypt(body: Buffer) {
    // The body starts with 16 bytes of salt, 4 of record size and 1 of key length, which makes 21.
    // The sender's public key takes 65 more, up to 86, and the rest is encrypted.
    const [salt, sender, sealed] = [body.subarray(0, 16), body.subarray(21, 86), body.subarray(86)];
    const derive = (from: Buffer, by: Buffer, info: string | Buffer, size: number) =>
      Buffer.from(hkdfSync('sha256', from, by, info, size));
    // The receiver's key comes before the sender's; in the other order both sides would derive
    // different secrets.
    const info = Buffer.concat([Buffer.from('WebPush: info\0'), this.pair.getPublicKey(), sender]);
    const secret = derive(this.pair.computeSecret(sender), this.auth, info, 32);
    const key = derive(secret, salt, 'Content-Encoding: aes128gcm\0', 16);
    const nonce = derive(secret, salt, 'Content-Encoding: nonce\0', 12);
    // The last 16 bytes are the GCM tag. `final` throws if it does not match, so a changed or
    // wrongly encrypted body yields no text.
    const cipher = createDecipheriv('aes-128-gcm', key, nonce).setAuthTag(sealed.subarray(-16));
    const plain = Buffer.concat([cipher.update(sealed.subarray(0, -16)), cipher.final()]);
    // A byte of 2 ends the text and only zeros may follow as padding, so the last 2 is the right
    // one even if the text contains another.
    return plain.subarray(0, plain.lastIndexOf(2)).toString();
  }

  /**
   * Counts each attempt, then uses up one queued status, or 200 if none is queued. With another
   * status nothing is handed over or recorded.
   */
  async take(payload: string | Record<string, string>, keepSeconds: number, collapseKey?: string) {
    this.attempts++;
    const status = await (this.answers.shift() ?? 200);
    if (status !== 200) return status;
    await this.handOver?.(payload, collapseKey);
    // A browser's text is the notice itself; a phone's data carries it as JSON under `notice`.
    this.received.push({
      ...JSON.parse(typeof payload === 'string' ? payload : payload.notice!),
      keepSeconds,
    });
    return status;
  }
}

/** A browser's push service and Android's, on loopback. Both check who sends. */
export class FakePushService {
  /**
   * Also the number of the one valid access token: after the second sign-in only "pass-2" is
   * accepted, and "pass-1" gets 401.
   */
  signIns = 0;
  private readonly receivers: PushReceiver[] = [];
  private readonly account = generateKeyPairSync('rsa', { modulusLength: 2048 });
  private readonly folder = mkdtempSync(path.join(tmpdir(), 'vinto-push-'));
  /**
   * Whatever throws in `answer`, such as a bad signature or a body that cannot be decrypted,
   * becomes a 403.
   */
  private readonly http = createServer(async (request, response) => {
    const address = decodeURIComponent(request.url!.slice(1));
    const [status, body] = await this.answer(address, request.headers, await buffer(request)).catch(
      (): Answer => [403],
    );
    // The location leads back to the same path, so a queued redirect status has somewhere to
    // point.
    response.writeHead(status, { location: request.url }).end(JSON.stringify(body));
  });

  /** For the server, which then reaches this service under the real ones' addresses. */
  readonly options = {
    firebaseAccountFile: path.join(this.folder, 'account.json'),
    // The port is looked up at each call, as it is unknown until the server listens. `isAllowed`
    // comes last to win over one in `limits`.
    post: (url, request, limits) => {
      const { port } = this.http.address() as AddressInfo;
      const here = new URL(`http://127.0.0.1:${port}/${encodeURIComponent(url.href)}`);
      return publicPost(here, request, { ...limits, isAllowed: () => true });
    },
  } satisfies PushOptions;

  static async start() {
    const service = new FakePushService();
    const private_key = service.account.privateKey.export({ type: 'pkcs8', format: 'pem' });
    const account = { project_id: 'family', client_email: ACCOUNT, private_key, token_uri: SIGN_IN };
    writeFileSync(service.options.firebaseAccountFile, JSON.stringify(account));
    await once(service.http.listen(0, '127.0.0.1'), 'listening');
    return service;
  }

  subscribe(provider: PushProvider, serverKey?: string) {
    const receiver = new PushReceiver(provider, serverKey);
    this.receivers.push(receiver);
    return receiver;
  }

  close() {
    // `close` alone would wait for connections that are still busy with a held-back answer.
    this.http.close().closeAllConnections();
    rmSync(this.folder, { recursive: true, force: true });
  }

  private async answer(address: string, headers: IncomingHttpHeaders, body: Buffer): Promise<Answer> {
    if (address === SIGN_IN) return this.signIn(new URLSearchParams(`${body}`));
    if (body.length > MAX_PUSH_BYTES) return [413];
    return address === SEND ? this.toPhone(headers, body) : this.toBrowser(address, headers, body);
  }

  private async signIn(form: URLSearchParams): Promise<Answer> {
    await jwtVerify(form.get('assertion')!, this.account.publicKey, { issuer: ACCOUNT, audience: SIGN_IN });
    return [200, { access_token: `pass-${++this.signIns}`, expires_in: 3600 }];
  }

  private async toPhone({ authorization }: IncomingHttpHeaders, body: Buffer): Promise<Answer> {
    if (authorization !== `Bearer pass-${this.signIns}`) return [401];
    const { token, data, notification, android } = JSON.parse(`${body}`).message;
    // The real one takes it too, but it would not start the app on a sleeping phone.
    if (notification || android.priority !== 'HIGH') return [400];
    const receiver = this.receivers.find((each) => each.token === token);
    // `ttl` is a text with a unit: "3600s" is read as 3600.
    const { ttl, collapse_key } = android;
    // An unknown token and a queued 404 look the same to the sender: both say UNREGISTERED.
    const status = (await receiver?.take(data, Number.parseInt(ttl, 10), collapse_key)) ?? 404;
    return [status, status === 404 ? { error: { details: [{ errorCode: 'UNREGISTERED' }] } } : {}];
  }

  private async toBrowser(address: string, headers: IncomingHttpHeaders, body: Buffer): Promise<Answer> {
    const receiver = this.receivers.find((each) => each.address === address);
    if (!receiver) return [404];
    // The key is an uncompressed point: one marker byte, 32 bytes of x, then y. A JWK wants the
    // two apart.
    const point = Buffer.from(receiver.serverKey, 'base64url');
    const [x, y] = [point.toString('base64url', 1, 33), point.toString('base64url', 33)];
    const key = await importJWK({ kty: 'EC', crv: 'P-256', x, y }, 'ES256');
    await jwtVerify(headers.authorization!.match(/t=([^,]+)/)![1]!, key, { audience: WEB_ORIGIN });
    // Decrypting comes before `take`, so an unreadable body counts as no attempt and uses up no
    // queued answer.
    return [await receiver.take(receiver.decrypt(body), Number(headers.ttl))];
  }
}
