import type { AnswerOf, Cursor, OperationName, RequestOf, ServerFrame, UploadedFile } from '../../protocol';
import { noNetworkError, RequestError } from '../../shared';
import { CanceledError } from '../http/errors';
import type { Socket, SocketHandlers, Transport, UploadOptions, UploadSource } from '../transport/Transport';
import { answers } from './answers';
import { FakeWorld } from './FakeWorld';
import { ME } from './people';

type CallName = OperationName | 'upload';

export interface FakeUpload {
  file: UploadSource;
  signal?: AbortSignal;
  /** Reports that share as sent, in percent. */
  progress(percent: number): void;
}

/** Nothing is shared between the two sides, and fields without a value vanish, as on a real wire. */
const overTheWire = <T>(value: T): T => JSON.parse(JSON.stringify(value));

/** A message service in memory, for tests and the workbench: `new DravelChat(key, { client: { transport } })`. */
export class FakeService extends FakeWorld implements Transport {
  /** Every request that was made, in order, also those that failed. */
  readonly calls: { name: OperationName; body: unknown }[] = [];
  /** Every upload that was begun; `hold('upload')` keeps them running. */
  readonly uploads: FakeUpload[] = [];
  private readonly failures = new Map<CallName, Error>();
  private readonly holds = new Map<CallName, Promise<void>>();
  private readonly socketDrops = new Set<() => void>();
  private isCut = false;

  callsOf<Name extends OperationName>(name: Name): RequestOf<Name>[] {
    return this.calls.filter((call) => call.name === name).map(({ body }) => body as RequestOf<Name>);
  }

  /** The operation fails until the result is called. */
  fail(name: CallName, error: Error = new RequestError('Something went wrong.', 400)): () => void {
    this.failures.set(name, error);
    return () => void this.failures.delete(name);
  }

  /** The operation hangs until the result is called, and is carried out only then. */
  hold(name: CallName): () => void {
    let release = () => {};
    this.holds.set(name, new Promise((resolve) => (release = resolve)));
    return () => {
      this.holds.delete(name);
      release();
    };
  }

  /** No network: sockets close and requests fail. The others go on talking. */
  cut(): void {
    this.isCut = true;
    for (const drop of [...this.socketDrops]) drop();
  }

  /** A client comes back with its next try. */
  restore(): void {
    this.isCut = false;
  }

  async request<Name extends OperationName>(name: Name, body: RequestOf<Name>): Promise<AnswerOf<Name>> {
    const request = overTheWire(body);
    this.calls.push({ name, body: request });
    await this.travel(name);
    const before = this.seq;
    const answer = answers[name](this, request) as object | undefined;
    return overTheWire({ ...answer, events: this.events.slice(before), seq: this.seq }) as AnswerOf<Name>;
  }

  /** The file's address stays its own, so that a browser can draw it. */
  async upload(file: UploadSource, _token: string, options: UploadOptions = {}): Promise<UploadedFile> {
    const { signal, onProgress } = options;
    this.uploads.push({ file, signal, progress: (percent) => onProgress?.(percent) });
    await new Promise((resolve, reject) => {
      signal?.addEventListener('abort', () => reject(new CanceledError()));
      this.travel('upload').then(resolve, reject);
    });
    return { file: file.uri, size: ('size' in file && Number(file.size)) || 1000 };
  }

  openSocket({ onOpen, onFrame, onClose }: SocketHandlers): Socket {
    let isOpen = true;
    const deliver = (frame: ServerFrame) => {
      const copy = overTheWire(frame);
      queueMicrotask(() => isOpen && onFrame(copy));
    };
    const drop = () => {
      if (!isOpen) return;
      isOpen = false;
      this.listeners.delete(deliver);
      this.socketDrops.delete(drop);
      queueMicrotask(onClose);
    };
    this.socketDrops.add(drop);
    queueMicrotask(() => (this.isCut ? drop() : isOpen && onOpen()));
    return {
      close: drop,
      send: (frame) => {
        if (!isOpen) return;
        if (frame.type === 'hello') this.listeners.add(deliver);
        deliver(frame.type === 'hello' ? this.welcome(frame.since) : { type: 'pong' });
      },
    };
  }

  private async travel(name: CallName): Promise<void> {
    if (!this.isCut) await this.holds.get(name);
    const failure = this.isCut ? noNetworkError() : this.failures.get(name);
    if (failure) throw failure;
  }

  private welcome(since?: Cursor): ServerFrame {
    return {
      type: 'welcome',
      user_id: ME.id,
      cursor: { epoch: 'made-up', seq: this.seq },
      resumed: Boolean(since),
      users: [...this.users.values()],
      relations: this.relations,
      reminders: [...this.reminders.values()],
      settings: this.settings,
      missed: since ? this.events.slice(since.seq) : [],
    };
  }
}
