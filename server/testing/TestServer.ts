import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import serveStatic from '@fastify/static';
import {
  type AnswerOf,
  API_PATH,
  type CircleAnswerOf,
  type CircleOperationName,
  type CircleRequestOf,
  OPERATIONS_PATH,
  type OperationName,
  type Refusal,
  type RequestOf,
  UPLOAD_PATH,
  type UploadedFile,
} from '../../clients/protocol';
import { type ReservedPort, reservePort } from '../../testing/reservePort';
import { DATABASE_FILE } from '../core/dataFolder';
import { createServer, type Server, type ServerOptions } from '../createServer';
import { type ServerProcess, spawnServer } from './serverProcess';

const device = 'test';

export interface TestPerson {
  id: string;
  name: string;
  session: string;
  /** Empty for someone who is not a member. */
  chatToken: string;
}

export interface TestServerOptions extends Partial<ServerOptions> {
  /** Runs the real entry as a process of its own, which `kill` can end. It takes no clock, web folder or limits. */
  childProcess?: boolean;
  /** Served below "/hosts/", beside the app. */
  hostsFolder?: string;
  /** For Node itself in the child process. */
  nodeOptions?: string[];
  /** Further settings of the child process. */
  env?: Record<string, string>;
}

/** A real server on a free port, with a temporary data folder unless one is given. */
export class TestServer {
  readonly dataFolder: string;
  /** Taken at every start. */
  setupKey: string;
  /** Its own from the first start until `close`, so that it can stop and start again. */
  private reserved?: ReservedPort;
  /** Set while it runs in this process. */
  server?: Server;
  /** Set while it runs as a child. */
  process?: ServerProcess;
  private adminPerson?: Promise<TestPerson>;

  constructor(private readonly options: TestServerOptions) {
    this.dataFolder = options.dataFolder ?? mkdtempSync(path.join(tmpdir(), 'vinto-'));
    this.setupKey = options.setupKey ?? 'the setup key of a test';
  }

  get port() {
    return this.reserved?.port ?? 0;
  }

  /** Without a path or a closing slash. */
  get url() {
    return `http://127.0.0.1:${this.port}`;
  }

  get databaseFile() {
    return path.join(this.dataFolder, DATABASE_FILE);
  }

  /** After `stop` or `kill`: on the same port and folder. */
  async start() {
    const { dataFolder, setupKey } = this;
    this.reserved ??= await reservePort();
    if (this.options.childProcess) {
      this.process = await spawnServer(
        {
          PORT: `${this.port}`,
          VINTO_DATA: dataFolder,
          VINTO_SETUP_KEY: setupKey,
          ...this.options.env,
        },
        this.options,
      );
    } else {
      const tryLimits = { tries: 100_000, waiting: 100_000 };
      this.server = await createServer({ tryLimits, ...this.options, dataFolder, setupKey });
      const root = this.options.hostsFolder;
      if (root) await this.server.app.register(serveStatic, { root, prefix: '/hosts/' });
      await this.server.listen(this.port, '127.0.0.1');
    }
  }

  async stop() {
    await this.server?.close();
    await this.process?.end('SIGTERM');
    this.server = this.process = undefined;
  }

  async kill() {
    if (!this.process) throw new Error('Only a running child process can be killed.');
    await this.process.end('SIGKILL');
    this.process = undefined;
  }

  async restart() {
    await this.stop();
    await this.start();
  }

  /** Stops it for good and deletes a temporary data folder. */
  async close() {
    await this.stop();
    this.reserved?.release();
    this.reserved = undefined;
    if (!this.options.dataFolder) rmSync(this.dataFolder, { recursive: true, force: true });
  }

  /** A GET, or with a body a POST; injected where the server runs in this process. */
  async request<Body = Record<string, unknown>>(url: string, bearer?: string, body?: unknown) {
    const method = body === undefined ? 'GET' : 'POST';
    const headers = {
      'content-type': 'application/json',
      ...(bearer && { authorization: `Bearer ${bearer}` }),
    };
    const payload = JSON.stringify(body);
    if (this.server) {
      const answer = await this.server.app.inject({ url, method, headers, payload });
      return { status: answer.statusCode, body: answer.json<Body>() };
    }
    const answer = await fetch(this.url + url, { method, headers, body: payload });
    return { status: answer.status, body: (await answer.json()) as Body };
  }

  /** An operation of the circle. A refusal rejects with its sentence and `status`. */
  api<Name extends CircleOperationName>(name: Name, session?: string, request?: CircleRequestOf<Name>) {
    return this.succeed<CircleAnswerOf<Name>>(`${API_PATH}/${name}`, session, request);
  }

  /** An operation of the message service. A refusal rejects with its sentence and `status`. */
  call<Name extends OperationName>(person: TestPerson, name: Name, request: RequestOf<Name>) {
    return this.succeed<AnswerOf<Name>>(`${OPERATIONS_PATH}/${name}`, person.chatToken, request);
  }

  /** Gives the file's address. A refusal rejects with its sentence. */
  async upload(person: TestPerson, content: BlobPart = 'A shopping list') {
    const body = new FormData();
    body.append('file', new Blob([content]), 'list.txt');
    const headers = { authorization: `Bearer ${person.chatToken}` };
    const answer = await fetch(this.url + UPLOAD_PATH, { method: 'POST', headers, body });
    const { file, error } = (await answer.json()) as UploadedFile & Refusal;
    if (!answer.ok) throw new Error(error);
    return file;
  }

  /** Sets the circle up when first asked. */
  admin(name = 'Admin'): Promise<TestPerson> {
    this.adminPerson ??= this.signIn(this.api('setup', '', { key: this.setupKey, name, device }));
    return this.adminPerson;
  }

  /** The key that a chat client is made with. */
  async serviceKey() {
    return (await this.api('config', (await this.admin()).session)).dravelKey;
  }

  /** Someone who asked to join and waits. */
  join(name: string) {
    return this.signIn(this.api('join', '', { name, device }));
  }

  async admit(name: string): Promise<TestPerson> {
    const person = await this.join(name);
    await this.api('accept', (await this.admin()).session, { id: person.id });
    await this.refresh(person);
    return person;
  }

  async remove(person: TestPerson) {
    await this.api('remove', (await this.admin()).session, { id: person.id });
  }

  /** The same person in a session of its own. */
  async secondPhone(person: TestPerson) {
    const { code } = await this.api('code', (await this.admin()).session, {
      id: person.id,
    });
    return this.signIn(this.api('recover', '', { code, device }));
  }

  /** Gives a fresh chat token and puts it into the person's record. */
  async refresh(person: TestPerson): Promise<string> {
    person.chatToken = (await this.api('me', person.session)).chatToken ?? '';
    return person.chatToken;
  }

  private async signIn(admission: Promise<CircleAnswerOf<'join'>>): Promise<TestPerson> {
    const { session } = await admission;
    const { id, name, chatToken = '' } = await this.api('me', session);
    return { id, name, session, chatToken };
  }

  private async succeed<Body>(url: string, bearer?: string, request?: unknown): Promise<Body> {
    const { status, body } = await this.request<Body & { error: string }>(url, bearer, request);
    if (status !== 200) throw Object.assign(new Error(body.error), { status });
    return body;
  }
}

export async function startTestServer(options: TestServerOptions = {}) {
  const server = new TestServer(options);
  await server.start();
  return server;
}
