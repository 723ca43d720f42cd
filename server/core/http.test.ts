/*
 * Sends bad, slow, piled-up and cross-origin requests to a server and checks the answer, or that
 * the connection is cut. Where only the answer matters they go through `inject`, without a
 * network; pace, pipelining and one large body need a real connection. The last test builds a bare
 * app with `createHttp` and `serveWebApp` around a folder of its own.
 */
import { once } from 'node:events';
import { mkdirSync, writeFileSync } from 'node:fs';
import { createConnection } from 'node:net';
import path from 'node:path';
import { startFamily } from '../testing/family';
import { createHttp, serveWebApp } from './http';

const json = 'application/json';

test('bad input gets a sentence and a 4xx', async () => {
  const { server } = await startFamily();
  // The two long names are stopped at different places: 10,000,000 characters exceed the body
  // limit of 131,072 bytes and give 413, while 10,000 fit and only fail the check of the field,
  // which gives 400.
  const cases: [url: string, type: string, body: string, status: number][] = [
    ['/api/nothing', json, '{}', 404],
    ['/api/chat/constructor', json, '{}', 404],
    ['/%zz', json, '{}', 400],
    ['/api/join', json, 'name=Eve', 400],
    ['/api/join', json, '', 400],
    ['/api/join', json, 'null', 400],
    ['/api/join', json, '[]', 400],
    ['/api/join', json, '{"name":"Eve","__proto__":{"admin":true}}', 400],
    ['/api/join', 'text/xml', '<name/>', 415],
    ['/api/join', json, JSON.stringify({ name: 'x'.repeat(10_000_000) }), 413],
    ['/api/join', json, JSON.stringify({ name: 'x'.repeat(10_000) }), 400],
    ['/api/join', json, '{"name":"  "}', 400],
    ['/api/join', json, '{"name":"a\\u0000b"}', 400],
    ['/api/join', json, '{"name":"Eve","device":7}', 400],
    ['/api/setup', json, '{"name":"Eve","key":["x"]}', 400],
    ['/api/recover', json, '{"code":{}}', 400],
  ];
  for (const [url, type, payload, status] of cases) {
    const answer = await server.server!.app.inject({
      method: 'POST',
      url,
      headers: { 'content-type': type },
      payload,
    });
    // The pattern asks for one line of 7 to 102 characters, from a capital to a full stop, so a
    // raw parser message or a stack would fail.
    expect([answer.statusCode, answer.json()], `${url} ${payload.slice(0, 40)}`).toEqual([
      status,
      { error: expect.stringMatching(/^[A-Z][^\n]{5,100}\.$/) },
    ]);
  }
});

test('a body of 10 MB is answered over a real connection too', async () => {
  const { server } = await startFamily();
  const body = JSON.stringify({ name: 'x'.repeat(10_000_000) });
  // The answer may come while the body is still being sent. If the connection were reset then,
  // `fetch` would reject instead of giving the 413.
  const answer = await fetch(`${server.url}/api/join`, {
    method: 'POST',
    headers: { 'content-type': json },
    body,
  });
  expect([answer.status, await answer.json()]).toEqual([413, { error: 'That is too large to send.' }]);
});

test.each(['/api/join', '/api/chat/upload'])(
  'a body for %s may come slowly, but not drop by drop',
  async (url) => {
    const { server } = await startFamily();
    // Has to come before the request, whose arrival starts the interval that measures its pace.
    // Other timers stay real.
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
    onTestFinished(() => void vi.useRealTimers());
    const line = createConnection(server.port, '127.0.0.1').on('error', () => {});
    const type = url.endsWith('join') ? json : 'multipart/form-data; boundary=b';
    line.write(
      `POST ${url} HTTP/1.1\r\nHost: vinto\r\nContent-Type: ${type}\r\nContent-Length: 100000\r\n\r\n`,
    );
    const [{ socket }] = await once(server.server!.app.server, 'request');
    // The least pace is 32,768 bytes a minute, so 40,000 pass and 100 do not. The poll waits until
    // the server has read them, or they would count for the next minute. Both together stay below
    // the announced 100,000, so the request is never complete.
    const isCutAfterMinuteWith = async (bytes: number) => {
      const expected = socket.bytesRead + bytes;
      line.write(' '.repeat(bytes));
      await expect.poll(() => socket.bytesRead).toBe(expected);
      vi.advanceTimersByTime(60_000);
      return socket.destroyed;
    };
    expect(await isCutAfterMinuteWith(40_000)).toBe(false);
    expect(await isCutAfterMinuteWith(100)).toBe(true);
  },
);

test.each(['GET / HTTP/1.1', 'GET /%zz HTTP/1.1', 'GET / HTTP/1.1\r\nExpect: more'])(
  'whoever asks for "%s" again and again without waiting for an answer is cut off',
  async (start) => {
    const { server } = await startFamily();
    const line = createConnection(server.port, '127.0.0.1').on('error', () => {});
    // One request is answered while up to 32 wait; the next to arrive then ends the connection.
    // The three beginnings reach that queue by different ways: the usual hook, the handler of
    // unreadable addresses and the one for `Expect`.
    line.write(`${start}\r\nHost: vinto\r\n\r\n`.repeat(200));
    // Without `resume` the unread answers would hold back the end of the stream, and `close` would
    // not come.
    await new Promise((resolve) => line.resume().on('close', resolve));
  },
);

test('a browser of another origin may ask with a bearer', async () => {
  const { server } = await startFamily();
  const { statusCode, headers } = await server.server!.app.inject({
    method: 'OPTIONS',
    url: '/api/me',
    headers: {
      origin: 'http://localhost:8081',
      'access-control-request-method': 'GET',
      'access-control-request-headers': 'authorization,content-type',
    },
  });
  // A browser sends this question without the bearer, so it must be answered before anything asks
  // for one.
  expect(statusCode).toBe(204);
  expect(headers).toMatchObject({
    'access-control-allow-origin': '*',
    'access-control-allow-headers': 'authorization,content-type',
  });
});

test('the browser app is served under its content policy, and nothing beside its folder', async () => {
  const { server } = await startFamily();
  const web = path.join(server.dataFolder, 'web');
  mkdirSync(path.join(web, 'assets'), { recursive: true });
  for (const file of ['index.html', 'assets/app-1.js']) writeFileSync(path.join(web, file), file);
  const app = await createHttp();
  await serveWebApp(app, web);

  const page = await app.inject('/');
  expect([page.body, page.headers['cache-control']]).toEqual(['index.html', 'no-cache']);
  expect(page.headers['content-security-policy']).toContain("script-src 'self';");
  // Over plain HTTP this directive would send the browser to HTTPS for the app's own scripts.
  expect(page.headers['content-security-policy']).not.toContain('upgrade-insecure-requests');
  expect((await app.inject('/assets/app-1.js')).headers['cache-control']).toContain('immutable');
  for (const url of ['/..%2ftoken-key', '/%2e%2e/token-key', '/assets/gone.js', '/%00']) {
    const { statusCode, headers } = await app.inject(url);
    // Without `no-store` on errors, a missing asset would be kept for a year like a real one.
    expect([Math.floor(statusCode / 100), headers['cache-control']], url).toEqual([4, 'no-store']);
  }
});
