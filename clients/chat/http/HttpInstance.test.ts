import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import { fileForm } from './fileForm';
import { HttpInstance } from './HttpInstance';
import type { RequestConfig, UploadProgressEvent } from './types';

const server = createServer(async (request, response) => {
  const body = await text(request);
  if (request.url === '/echo') response.end(JSON.stringify({ body, headers: request.headers }));
  if (request.url === '/refused') response.writeHead(403).end('{"error":"Not for you."}');
  if (request.url === '/gateway') response.writeHead(502).end('<html>Bad gateway</html>');
  if (request.url === '/broken') response.writeHead(500).end('<html>Error</html>');
  if (request.url === '/portal') response.end('<html>Log in to the hotel network</html>');
  if (request.url === '/cut') request.socket.destroy();
});
let http: HttpInstance;

beforeAll(() => once(server.listen(0, '127.0.0.1'), 'listening'));
beforeEach(() => {
  http = new HttpInstance(`http://127.0.0.1:${(server.address() as AddressInfo).port}/`);
});
afterAll(() => {
  server.closeAllConnections();
  server.close();
});

test('sends a record as JSON and a file as a form', async () => {
  expect(await http.request({ url: '/echo', data: { a: 1 }, headers: { authorization: 'x' } })).toMatchObject(
    {
      body: '{"a":1}',
      headers: { authorization: 'x', 'content-type': 'application/json' },
    },
  );
  const data = await fileForm({ uri: 'data:,hello', name: 'a.csv', type: 'text/csv' });
  const { body } = await http.request<{ body: string }>({ url: '/echo', data });
  expect(body).toMatch(/name="file"; filename="a.csv"\s+Content-Type: text\/csv\s+hello/);
});

test.each([
  ['/refused', 403, 'Not for you.'],
  ['/broken', 500, 'Something went wrong.'],
  ['/gateway', 0, 'No connection. Check your internet and try again.'],
  ['/portal', 200, 'Something went wrong.'],
  ['/cut', 0, 'No connection. Check your internet and try again.'],
])('%s fails with status %i and a sentence', async (url, status, message) => {
  await expect(http.request({ url })).rejects.toMatchObject({ status, message });
});

test('a silent server counts as no network', async () => {
  await expect(http.request({ url: '/silent', timeout: 20 })).rejects.toMatchObject({ status: 0 });
});

test.each([
  ['begun', 1000, 601],
  ['begun', 45, 45],
  ['begun', 0, 31],
  ['not begun', 1000, 30],
])(
  'an upload that has %s is silent: it may be under way for %i s, and is given up after %i',
  async (what, lasts, end) => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    const begun = Date.now();
    const secondsSince = () => Math.round((Date.now() - begun) / 1000);
    const adapter = ({ onUploadProgress }: RequestConfig) => {
      // All of a photo, as where the system still has room for it from the one before.
      const event = { loaded: 1_000_000, total: 1_000_000 } as UploadProgressEvent;
      if (what === 'begun') setTimeout(() => onUploadProgress?.(event), 1000);
      return new Promise<never>(() => {});
    };
    const given = http.request({ url: '/silent', adapter, mayBeUnderWay: () => secondsSince() < lasts });
    const ended = given.catch(({ status }) => [status, secondsSince()]);
    await vi.advanceTimersByTimeAsync(700_000);
    expect(await ended).toEqual([0, end]);
  },
);

test.each([
  ['its own transport', undefined],
  ['an adapter', () => new Promise<never>(() => {})],
])('cancelling reads the same through %s', async (_, adapter) => {
  const controller = new AbortController();
  const request = http.request({ url: '/silent', signal: controller.signal, adapter });
  controller.abort();
  await expect(request).rejects.toMatchObject({
    name: 'CanceledError',
    code: 'ERR_CANCELED',
    __CANCEL__: true,
    message: 'Request aborted',
  });
});

test('whoever follows an upload hears each report once, by either name and from an adapter too', async () => {
  const [first, second] = [vi.fn(), vi.fn()];
  const adapter = async (config: RequestConfig) => {
    for (const listener of [config.onUploadProgress, config.uploadProgress])
      listener?.({ loaded: 1 } as UploadProgressEvent);
    return { config, data: '{}', headers: {}, request: undefined, status: 200, statusText: '' };
  };
  await http.request({ url: '/echo', adapter, uploadProgress: second });
  await http.request({ url: '/echo', adapter, onUploadProgress: first, uploadProgress: second });
  expect([first, second].map(({ mock }) => mock.calls.length)).toEqual([1, 2]);
});

test('the answer of an adapter is parsed and judged', async () => {
  const answer = {
    data: '{"error":"Too large."}',
    status: 413,
    statusText: '',
    headers: {},
    request: undefined,
  };
  http.addRequestInterceptor((config) => ({ ...config, adapter: async () => ({ ...answer, config }) }));
  await expect(http.request({ url: '/echo' })).rejects.toMatchObject({ status: 413, message: 'Too large.' });
});
