import {
  type CircleAnswerOf,
  type CircleOperationName,
  type CircleRequestOf,
  isGatewayStatus,
  type MeRecord,
  type PersonRecord,
  type PushNotice,
} from '../../clients/protocol';
import { TEXTS } from '../texts';
import { type Answer, isMeRecord, isText, parseRecord } from './answers';
import { ServerError } from './ServerError';
import type { Saved } from './saved';

const ANSWER_HEAD_MS = 12_000;

interface ServerOptions {
  /** The base of every operation's path; empty when the app has no server. */
  address: string;
  device: string;
  saved: Saved;
}

export type Server = ReturnType<typeof createServer>;

/** The fields are the server's, and what they hold is looked at before it is believed. */
type Unproven<Name extends CircleOperationName> = { [Field in keyof CircleAnswerOf<Name>]?: unknown };

const noConnection = () => new ServerError(0, TEXTS.errors.noConnection);

/** The time limit covers the answer's head, not the reading of its body. */
async function send(url: string, init: RequestInit) {
  const abort = new AbortController();
  const timer = setTimeout(() => abort.abort(), ANSWER_HEAD_MS);
  try {
    return await fetch(url, { ...init, signal: abort.signal });
  } catch {
    throw noConnection();
  } finally {
    clearTimeout(timer);
  }
}

/** A success without what was asked for is none: a hotel's login page answers 200 as well. */
const senseless = (status = 200) => new ServerError(status, TEXTS.errors.unknown);

function textOf(value: unknown) {
  if (!isText(value)) throw senseless();
  return value;
}

const listOf = <T>(value: unknown): T[] => (Array.isArray(value) ? value : []);

async function answerOf(response: Response): Promise<Answer> {
  const text = await response.text().catch(() => undefined);
  const answer = parseRecord(text);
  if (!response.ok) {
    const sentence = isText(answer?.error) ? answer.error : TEXTS.errors.unknown;
    throw new ServerError(response.status, sentence, answer?.was_removed === true);
  }
  if (text === undefined) throw noConnection();
  if (!answer) throw senseless(response.status);
  return answer;
}

/** The client of the circle's HTTP server. Every operation raises `ServerError`, and nothing is tried again. */
export function createServer({ address, device, saved }: ServerOptions) {
  let hidden: { tag: string | null; ids: string[] } | undefined;

  async function ask<Name extends CircleOperationName>(
    name: Name,
    body?: CircleRequestOf<Name>,
    headers?: Record<string, string>,
  ) {
    if (!address) throw new ServerError(0, TEXTS.errors.noServer);
    // Without the session the server would take a member for signed out.
    const session = await saved.session().catch(() => {
      throw new ServerError(0, TEXTS.errors.unreadable);
    });
    return send(`${address}/${name}`, {
      method: body ? 'POST' : 'GET',
      headers: {
        'content-type': 'application/json',
        ...(session && { authorization: `Bearer ${session}` }),
        ...headers,
      },
      body: body && JSON.stringify(body),
    });
  }

  const request = async <Name extends CircleOperationName>(name: Name, body?: CircleRequestOf<Name>) =>
    (await answerOf(await ask(name, body))) as Unproven<Name>;

  async function enter(admission: Promise<Unproven<'join'>>) {
    const { session } = await admission;
    await saved.setSession(textOf(session));
  }

  return {
    async config(): Promise<{ dravelKey?: string }> {
      const { dravelKey } = await request('config');
      return { dravelKey: isText(dravelKey) ? dravelKey : undefined };
    },
    pushKey: async () => textOf((await request('config')).pushKey),
    join: (name: string) => enter(request('join', { name, device })),
    setup: (key: string, name: string) => enter(request('setup', { key, name, device })),
    recover: (code: string) => enter(request('recover', { code, device })),
    async me(): Promise<MeRecord> {
      const answer = await request('me');
      if (!isMeRecord(answer)) throw senseless();
      return answer;
    },
    async hidden() {
      const known = hidden;
      const response = await ask('hidden', undefined, known?.tag ? { 'if-none-match': known.tag } : {});
      if (known && response.status === 304) return known.ids;
      const answer: Unproven<'hidden'> = await answerOf(response);
      const ids = listOf<string>(answer.ids);
      hidden = { tag: response.headers.get('etag'), ids };
      return ids;
    },
    /** What this phone was sent and should still show, without that of which the ids are given. */
    pushes: async (arrived: string[]) =>
      listOf<Required<PushNotice>>((await request('pushes', { arrived })).notices),
    people: async () => listOf<PersonRecord>((await request('people')).people),
    accept: (id: string) => request('accept', { id }),
    decline: (id: string) => request('decline', { id }),
    remove: (id: string) => request('remove', { id }),
    code: async (id: string) => textOf((await request('code', { id })).code),
    signOut: () => request('signout', {}),
  };
}

/** The windows of one browser share the stored session, which may have become somebody else's. */
export async function chatTokenFrom(
  server: Pick<Server, 'me'>,
  userId: string,
  onOtherUser?: () => void,
): Promise<string> {
  const { chatToken, id } = await server.me().catch((error) => {
    throw isGatewayStatus(error.status) ? noConnection() : error;
  });
  if (id !== userId) {
    onOtherUser?.();
    throw new ServerError(401, TEXTS.errors.otherUser);
  }
  if (!chatToken) throw new ServerError(403, TEXTS.errors.notLetIn);
  return chatToken;
}
