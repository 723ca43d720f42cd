import type { AnswerOf, OperationName, RequestOf, Seq, UploadedFile, Written } from '../../protocol';
import {
  asError,
  isForbidden,
  isNetworkError,
  NoTokenError,
  notConnectedError,
  RequestError,
  type TokenSource,
} from '../../shared';
import type { DravelChat } from '../DravelChat';
import type { Transport, UploadOptions, UploadSource } from './Transport';

type NamesAnswering<Shape> = {
  [Name in OperationName]: AnswerOf<Name> extends Shape ? Name : never;
}[OperationName];
export type WriteName = NamesAnswering<Written>;
export type ReadName = NamesAnswering<{ seq: Seq }>;

export interface Session {
  tokens: TokenSource;
  /** Settles with the first connection. */
  ready: Promise<unknown>;
}

export const statusOf = (error: unknown): unknown =>
  error instanceof Error && 'status' in error ? error.status : undefined;

/** The chat or thread is gone, or the user has left it. */
export function isOfLostChat(error: unknown): boolean {
  const status = statusOf(error);
  return status === 403 || status === 404;
}

/** No answer came, or that of a service which is busy or restarting: the same request may well succeed later. */
export function mayPass(error: unknown): boolean {
  const status = Number(statusOf(error));
  return isNetworkError(error) || status === 429 || status >= 500;
}

/** The service's operations, in the name of the connected user. */
export class Api {
  session?: Session;

  constructor(
    private readonly client: DravelChat,
    private readonly transport: Transport,
  ) {}

  request<Name extends OperationName>(name: Name, body: RequestOf<Name>): Promise<AnswerOf<Name>> {
    return this.authorized((token) => this.transport.request(name, body, token));
  }

  /** The stores hold the change before the promise settles. */
  async write<Name extends WriteName>(name: Name, body: RequestOf<Name>): Promise<AnswerOf<Name>> {
    const answer = await this.request(name, body);
    this.client.sync.applyAnswer(answer.events);
    return answer;
  }

  /** `apply` takes the answer into the stores; what happened while it was under way is laid over it. */
  read<Name extends ReadName, Result>(
    name: Name,
    body: RequestOf<Name>,
    apply: (answer: AnswerOf<Name>) => Result,
  ): Promise<Result> {
    return this.client.sync.query(() => this.request(name, body), apply);
  }

  async upload(file: UploadSource, options?: UploadOptions): Promise<UploadedFile> {
    const uploaded = await this.authorized((token) => this.transport.upload(file, token, options));
    return { ...uploaded, file: this.client.addresses.toAbsolute(uploaded.file) };
  }

  private async authorized<Answer>(send: (token: string) => Promise<Answer>): Promise<Answer> {
    const { session } = this;
    if (!session) throw notConnectedError();
    // With the cursor of an offline store, nothing has to wait for a first connection that may be long in coming.
    if (!this.client.sync.cursor) await session.ready;
    const token = await this.getToken(session);
    const answer = await send(token).catch(async (error) => {
      if (statusOf(error) !== 401) throw error;
      session.tokens.discard(token);
      return send(await this.getToken(session)).catch((refusal) => {
        if (statusOf(refusal) === 401) this.noteSignedOut();
        throw refusal;
      });
    });
    // A late answer must not reach the stores of whoever is connected next.
    if (session !== this.session) throw notConnectedError();
    return answer;
  }

  /** To someone who was connected, a provider must say so plainly: it may just be restarting. */
  private async getToken({ tokens }: Session): Promise<string> {
    try {
      return await tokens.get();
    } catch (error) {
      if (!isForbidden(error)) throw new NoTokenError();
      this.noteSignedOut();
      throw new RequestError(asError(error).message, 401);
    }
  }

  /** The socket outlives its token. A new one is turned away too, and so the app hears of it. */
  private noteSignedOut(): void {
    this.client.wsConnection.reconnect();
  }
}
