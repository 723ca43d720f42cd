import path from 'node:path';
import { z } from 'zod';
import type { PushNotice } from '../../clients/protocol';
import type { Caller } from '../circle/ChatTokens';
import type { Clock } from '../core/clock';
import type { Database } from '../core/Database';
import { PUSH_KEY_FILE } from '../core/dataFolder';
import { Refused } from '../core/errors';
import { keptKey } from '../core/secrets';
import { isPublicAddress, publicPost } from '../links/publicFetch';
import type { Carrier, Post } from './carrier';
import { Firebase } from './Firebase';
import { Outbox } from './Outbox';
import { type Subject, Unconfirmed } from './Unconfirmed';
import { isPrivateKey, WebPush, type WebPushOptions } from './WebPush';

export interface PushOptions extends WebPushOptions {
  /** The key file of a service account. Without it Android phones get no push. */
  firebaseAccountFile?: string;
  /** Tests lead the requests to a push service of their own. */
  post?: typeof publicPost;
}

export interface PushDevice extends Caller {
  token: string;
  provider: string;
}

export interface Letter extends Pick<PushNotice, 'kind' | 'title' | 'body'> {
  at: number;
  /** Take the place of `body` where nobody on the way can read them. */
  words?: string;
  /** How long it is news, if not for long. */
  keepSeconds?: number;
}

const NAME = z.string().min(1).max(200);
export const PUSH_ADDRESS = z.object({
  id: z.string().min(1).max(4096),
  push_provider: NAME,
  push_provider_name: NAME,
});

const ANSWER_MS = 10_000;
const MAX_ANSWER_BYTES = 16 * 1024;

/** Says a message's words only where nobody on the way can read them. */
function toNotice(
  { kind, title, body, words, at }: Letter,
  { userId }: Caller,
  cid: string,
  isSealed: boolean,
) {
  return { kind, to: userId, cid, title, body: (isSealed && words) || body, at };
}

/** The members' devices, and the way to them. Each phone has one, and signing out drops it. */
export class Push {
  readonly outbox: Outbox;
  /** What a browser subscribes under. */
  readonly publicKey: string;
  /**
   * Writes what there is to tell this person of it by now, if anything. Set by `servePush`, since messages and calls
   * build on push.
   */
  write: (subject: Subject, reader: Caller) => Letter | undefined = () => undefined;
  readonly unconfirmed: Unconfirmed;
  private readonly carriers = new Map<string, Carrier>();
  private readonly requests = new Set<AbortController>();
  private isClosed = false;

  constructor(
    private readonly db: Database,
    clock: Clock,
    dataFolder: string,
    private readonly options: PushOptions = {},
  ) {
    const keyFile = path.join(dataFolder, PUSH_KEY_FILE);
    const { key } = keptKey(keyFile, 32);
    if (!isPrivateKey(key))
      throw new Error(
        `${keyFile} is damaged. Put it back from a backup, or delete it: phones then get notifications again once they open Vinto.`,
      );
    const webPush = new WebPush(this.post, key, options);
    this.outbox = new Outbox(clock);
    this.unconfirmed = new Unconfirmed(db);
    this.publicKey = webPush.publicKey;
    this.carriers.set('webpush', webPush);
    if (options.firebaseAccountFile)
      this.carriers.set('firebase', new Firebase(this.post, clock, options.firebaseAccountFile));
  }

  /** Inside a write. Replaces the phone's former token, and takes this one from whoever had it. */
  register(phoneId: string, { id, push_provider, push_provider_name }: z.infer<typeof PUSH_ADDRESS>) {
    const carrier = this.carriers.get(push_provider);
    if (!carrier) throw new Refused(501, 'The admin has not set up notifications for this kind of phone.');
    const sql = 'REPLACE INTO devices SELECT ?, id, ?, ? FROM sessions WHERE id = ?';
    this.db.run(sql, carrier.checkToken(id), push_provider, push_provider_name, phoneId);
  }

  /** `condition` may name `person_id` and `phoneId`. */
  devicesWhere(condition: string, ...values: unknown[]): PushDevice[] {
    return this.db.all(
      `SELECT devices.id AS token, push_provider AS provider, session_id AS phoneId, person_id AS userId
       FROM devices JOIN sessions ON sessions.id = session_id WHERE ${condition}`,
      ...values,
    );
  }

  /** Beside everything else, and written anew before every attempt. */
  send({ phoneId }: Caller, subject: Subject) {
    this.outbox.add(`${phoneId} ${subject.cid}`, async () => {
      const [device] = this.devicesWhere('phoneId = ?', phoneId);
      const letter = device && this.write(subject, device);
      if (letter) await this.deliver(device, subject, letter);
    });
  }

  /** Inside a write. Takes the ids of the pushes that reached the phone, and gives the others that are still news. */
  confirm(phone: Caller, ids: string[]): Required<PushNotice>[] {
    for (const id of ids) this.unconfirmed.remove(phone, id);
    return this.unconfirmed
      .list(phone)
      .flatMap(({ id, ...subject }) => {
        const letter = this.write(subject, phone);
        if (!letter) this.unconfirmed.remove(phone, id);
        return letter ? { ...toNotice(letter, phone, subject.cid, true), id } : [];
      })
      .sort((a, b) => a.at - b.at);
  }

  /** What is not out by now is lost. */
  close() {
    this.isClosed = true;
    for (const request of this.requests) request.abort();
    return this.outbox.close();
  }

  private async deliver(device: PushDevice, subject: Subject, letter: Letter) {
    const { token, provider, phoneId } = device;
    const { keepSeconds } = letter;
    const carrier = this.carriers.get(provider);
    if (!carrier) return;
    const notice = toNotice(letter, device, subject.cid, carrier.isSealed);
    // Before it goes out, since the phone may ask for it at once.
    const { id, unconfirmed = 0 } = carrier.isLossy
      ? await this.db.write(() => this.unconfirmed.add(phoneId, subject))
      : {};
    if ((await carrier.send(token, { ...notice, id }, { keepSeconds, unconfirmed })) === 'gone')
      await this.db.write(() => this.db.run('DELETE FROM devices WHERE id = ?', token));
  }

  private readonly post: Post = async (url, headers, body) => {
    if (this.isClosed) throw new Error('The server is stopping.');
    const request = new AbortController();
    const timer = setTimeout(() => request.abort(), ANSWER_MS);
    const limits = { signal: request.signal, maxBytes: MAX_ANSWER_BYTES, isAllowed: isPublicAddress };
    this.requests.add(request);
    try {
      return await (this.options.post ?? publicPost)(url, { headers, body }, limits);
    } finally {
      clearTimeout(timer);
      this.requests.delete(request);
    }
  };
}
