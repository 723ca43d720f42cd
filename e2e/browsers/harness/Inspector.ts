/*
 * Steers a WebKit window over a WebSocket. Commands for the page travel as text inside an outer
 * message to the current target, and `take` unpacks the answers and hands them to the waiting
 * `send` by id. `Inspector.of` has to be used to get an instance, since it waits for the first
 * target, without which no command has an address. `evaluate`, `goTo`, `screenshot` and `close`
 * all build on `send`.
 */
import { once } from 'node:events';
import { vi } from 'vitest';
import { WebSocket } from 'ws';

interface Reply<Result> {
  id: number;
  result?: Result;
  error?: { message: string };
}

/**
 * Only the fields that belong to the given `method` are there, so `take` checks the method before
 * it reads any.
 */
interface Notice {
  method?: string;
  params: { targetInfo: { targetId: string }; newTargetId: string; message: string };
}

interface Evaluation {
  wasThrown: boolean;
  result: { value?: unknown; objectId?: string; description?: string };
}

const LIMIT = { timeout: 30_000, interval: 100 };

/** One window of WebKit, through the protocol of its remote inspector. */
export class Inspector {
  /**
   * Waiting calls by message id. An entry goes once its answer has come.
   */
  private readonly replies = new Map<number, (reply: Reply<never>) => void>();
  private targetId = '';
  private lastId = 0;

  private constructor(private readonly socket: WebSocket) {
    socket.on('message', (data) => this.take(JSON.parse(String(data))));
    // Without a listener, Node would throw a socket's `error` event as an uncaught exception.
    socket.on('error', () => {});
  }

  /** Waits until the browser's `number`th window since its start is open. */
  static async of(port: number, number: number) {
    const address = `127.0.0.1:${port}/socket/1/${number}/WebPage`;
    await vi.waitFor(async () => {
      const windows = await fetch(`http://127.0.0.1:${port}`);
      if (!(await windows.text()).includes(`/socket/1/${number}/`))
        throw new Error('WebKit opens no window.');
    }, LIMIT);
    const inspector = new Inspector(new WebSocket(`ws://${address}`, { perMessageDeflate: false }));
    await vi.waitUntil(() => inspector.targetId, LIMIT);
    return inspector;
  }

  async send<Result>(method: string, params: object): Promise<Result> {
    // The outer and the inner message share this id, but only the inner answer settles the call.
    const id = ++this.lastId;
    const message = JSON.stringify({ id, method, params });
    // The resolver is stored before the message is sent, so no answer can come too early. The
    // timer needs no clearing: rejecting a settled promise does nothing.
    const reply = new Promise<Reply<Result>>((resolve, reject) => {
      this.replies.set(id, resolve);
      setTimeout(reject, LIMIT.timeout, new Error(`WebKit does not answer ${method}.`)).unref();
    });
    const targetId = this.targetId;
    this.socket.send(
      JSON.stringify({ id, method: 'Target.sendMessageToTarget', params: { targetId, message } }),
    );
    const { result, error } = await reply;
    if (error) throw new Error(`WebKit: ${error.message}`);
    return result!;
  }

  /** Gives the awaited value of an expression, which may do what the page may only at a press. */
  async evaluate(expression: string): Promise<unknown> {
    // Each answer takes 40 ms, so only a promise is asked after.
    const { result, wasThrown } = await this.send<Evaluation>('Runtime.evaluate', {
      expression: `((value) => (value instanceof Promise ? value : JSON.stringify({ value })))(${expression})`,
      emulateUserGesture: true,
    });
    if (wasThrown) throw new Error(result.description);
    // A plain value comes back as text without an `objectId`: `1 + 1` gives `{"value":2}`, and
    // undefined gives `{}`, which reads as undefined again. An `objectId` means that the value is
    // a promise.
    if (!result.objectId) return JSON.parse(String(result.value)).value;
    const awaited = await this.send<Evaluation>('Runtime.awaitPromise', {
      promiseObjectId: result.objectId,
      returnByValue: true,
    });
    if (awaited.wasThrown) throw new Error(awaited.result.description);
    return awaited.result.value;
  }

  /** Waits until the new page is loaded. */
  async goTo(url: string) {
    // The mark disappears with the old document. Without it, the old page could pass for the new
    // one, as it is already complete.
    await this.evaluate('void (window.isOld = true)');
    await this.send('Page.navigate', { url });
    const isLoaded = `!window.isOld && location.href !== 'about:blank' && document.readyState === 'complete'`;
    await vi.waitFor(async () => {
      if (!(await this.evaluate(isLoaded))) throw new Error(`WebKit does not load ${url}.`);
    }, LIMIT);
  }

  async screenshot() {
    const area = { x: 0, y: 0, width: 390, height: 844, coordinateSystem: 'Viewport' };
    const { dataURL } = await this.send<{ dataURL: string }>('Page.snapshotRect', area);
    return Buffer.from(dataURL.split(',')[1]!, 'base64');
  }

  /** As the window's own button does. */
  async close() {
    // Listening starts before the command is sent, or the event could be missed.
    const closed = once(this.socket, 'close');
    // The answer may not come any more.
    this.send('Runtime.evaluate', { expression: 'close()' }).catch(() => {});
    await closed;
  }

  private take({ method, params }: Notice) {
    // The first target is kept, so ones created later do not take over.
    if (method === 'Target.targetCreated') this.targetId ||= params.targetInfo.targetId;
    // A navigation may move the page to a new target, and commands have to follow it there.
    if (method === 'Target.didCommitProvisionalTarget') this.targetId = params.newTargetId;
    // Answers to the outer messages carry no method and end here.
    if (method !== 'Target.dispatchMessageFromTarget') return;
    const reply: Reply<never> = JSON.parse(params.message);
    this.replies.get(reply.id)?.(reply);
    this.replies.delete(reply.id);
  }
}
