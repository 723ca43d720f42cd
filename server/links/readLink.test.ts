/*
 * Puts up throwaway web sites on this machine, has links to them read, and checks the card or
 * refusal that comes back and what the site was asked. Calling `readLink` directly lets a test
 * pass its own address rule, so that loopback can count as public; `server.call` takes the way of
 * a member's request instead. One server serves all the tests, and places for reading are kept per
 * person, so a test must let its reads end before later ones need them. The address rule is also
 * tested by itself, without a site.
 */
import { createServer, type RequestListener, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import os from 'node:os';
import sharp from 'sharp';
import { startTestServer, type TestServer } from '../testing';
import { isPublicAddress } from './publicFetch';
import { type LinkOptions, readLink } from './readLink';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

/**
 * `readLink` turns whatever goes wrong into this one answer, so a test that needs to know where a
 * read stopped looks at `asked` as well.
 */
const UNREADABLE = { status: 422, message: 'That link could not be read.' };
// The test's site stands on 127.0.0.1 and plays the public one; its neighbours stay private.
const AS_PUBLIC: LinkOptions = { isAllowed: (ip) => ip === '127.0.0.1' };
/**
 * Without options the rule falls back to `isPublicAddress`, which refuses the loopback sites of
 * these tests.
 */
const read = (url: string, options?: LinkOptions) => readLink(server.server!.context, 'ann', url, options);

/**
 * Must be called inside a running test, since `onTestFinished` takes the site down with it. A
 * request is noted before it is answered, so an empty `asked` proves that none arrived.
 */
async function site(answer: RequestListener) {
  const asked: string[] = [];
  const http = createServer((request, response) => {
    asked.push(request.url!);
    answer(request, response);
  });
  await new Promise<void>((resolve) => http.listen(0, '0.0.0.0', resolve));
  // Closing alone would wait for the answers that some tests leave open on purpose.
  onTestFinished(() => void http.close().closeAllConnections());
  const { port } = http.address() as AddressInfo;
  return { url: `http://127.0.0.1:${port}`, port, asked };
}

const page =
  (html: string | Buffer): RequestListener =>
  (_, response) =>
    response.setHeader('content-type', 'text/html').end(html);

test('reads a page behind a redirect and keeps its picture as a file of ours', async () => {
  // Twice as wide as high: clipped to fit 1024 by 1024 it becomes 1024 by 512, the size that the
  // link to the kept file must name.
  const photo = await sharp({ create: { width: 2048, height: 1024, channels: 3, background: 'red' } })
    .png()
    .toBuffer();
  const html = `<title>Other</title><meta property="og:title" content=" Tom &amp;\n Ann ">
    <meta name="description" content="A cake"><meta property="og:image" content="cake.png">`;
  // The picture's relative address must be resolved against /food/, where the redirect ended.
  // Resolved against the start it would be /cake.png, which answers with the page, and the card
  // would have no picture.
  const { url } = await site((request, response) => {
    if (request.url === '/') return response.writeHead(302, { location: '/food/' }).end();
    return request.url === '/food/cake.png' ? response.end(photo) : page(html)(request, response);
  });
  const link = await read(url, AS_PUBLIC);
  // The card keeps the address that was asked for, not the one behind the redirect. The og:title
  // wins over the title element, with its entity decoded and its white space collapsed.
  expect(link).toMatchObject({ og_scrape_url: url, title: 'Tom & Ann', text: 'A cake' });
  expect(link.image_url).toMatch(/^\/files\/.*oh=512&ow=1024$/);
});

test('reads a page in its own character set', async () => {
  // Web decoders take iso-8859-1 to mean windows-1252, where byte 0x92 is a curly apostrophe; in
  // the strict set it would be a control character. The header names no character set, so the meta
  // tag has to decide.
  const html = '<meta charset="iso-8859-1"><title>Tom\x92s Grüße</title>';
  const { url } = await site(page(Buffer.from(html, 'latin1')));
  expect((await read(url, AS_PUBLIC)).title).toBe('Tom’s Grüße');
});

test('follows a redirect to an address that is written in UTF-8', async () => {
  // Node writes header text as latin1, one byte per character. Giving it the UTF-8 bytes as
  // characters (ü becomes the two bytes C3 BC) puts raw UTF-8 on the wire.
  const location = Buffer.from('/grüße').toString('latin1');
  const { url } = await site((request, response) => {
    if (request.url === '/') response.writeHead(301, { location }).end();
    else page(`<title>${decodeURI(request.url!)}</title>`)(request, response);
  });
  expect((await read(url, AS_PUBLIC)).title).toBe('/grüße');
});

test('reads a site that is given by its name, even if its character set is unknown', async () => {
  const { port } = await site(page('<meta charset="elvish"><title>Grüße</title>'));
  // The name may resolve to both addresses, and the lookup fails if a single one of them is
  // refused, so the rule has to allow both.
  const isAllowed = (ip: string) => ip === '127.0.0.1' || ip === '::1';
  expect((await read(`http://localhost:${port}/`, { isAllowed })).title).toBe('Grüße');
});

// Each case stops at a later point: the status fails in `publicFetch`, the type is refused before
// parsing, and the last page is parsed but yields neither title, text nor picture.
test.each([
  ['an error page', 404, 'text/html', '<title>Not found</title>'],
  ['what is no page', 200, 'application/pdf', '<title>Bill</title>'],
  ['a page that says nothing of itself', 200, 'text/html', '<p>Hello</p>'],
])('%s gives no preview', async (_what, status, type, body) => {
  const { url } = await site((_, response) => response.writeHead(status, { 'content-type': type }).end(body));
  await expect(read(url, AS_PUBLIC)).rejects.toMatchObject(UNREADABLE);
});

test("a member's request is held to public addresses", async () => {
  const { url, asked } = await site(page('<title>Router</title>'));
  await expect(server.call(await server.admin(), 'readLink', { url })).rejects.toMatchObject(UNREADABLE);
  expect(asked).toEqual([]);
});

test('an address that a message cannot name is not read, since its card would keep the message back', async () => {
  // The status is what matters here: `readLink` itself would answer 422, so a 400 shows that the
  // address was turned down before it got there.
  const asking = server.call(await server.admin(), 'readLink', { url: 'https://files.example/C:\\pie' });
  await expect(asking).rejects.toMatchObject({ status: 400 });
});

// `new URL` already turns 2130706433 (127 × 2^24 + 1) and 0x7f.1 into 127.0.0.1. The mapped IPv6
// form is unwrapped by `ipaddr.process`, and only localhost gets as far as the guarded lookup.
test.each(['127.0.0.1', 'localhost', '2130706433', '0x7f.1', '[::ffff:127.0.0.1]', '0.0.0.0'])(
  'never asks the private host %s',
  async (host) => {
    const { port, asked } = await site(page('<title>Router</title>'));
    await expect(read(`http://${host}:${port}/`)).rejects.toMatchObject(UNREADABLE);
    expect(asked).toEqual([]);
  },
);

test('follows neither a redirect nor a picture into a private network', async () => {
  const inside = await site(page('<title>Router</title>'));
  const secret = `http://127.0.0.2:${inside.port}/`;
  const redirecting = await site((_, response) => response.writeHead(301, { location: secret }).end());
  const picturing = await site(page(`<title>Hi</title><meta property="og:image" content="${secret}">`));
  await expect(read(redirecting.url, AS_PUBLIC)).rejects.toMatchObject(UNREADABLE);
  // A refused redirect fails the whole read, while a refused picture is only left out of the card.
  expect(await read(picturing.url, AS_PUBLIC)).toEqual({ og_scrape_url: picturing.url, title: 'Hi' });
  expect(inside.asked).toEqual([]);
});

test.each([
  ['10.1.2.3', false],
  ['169.254.169.254', false],
  ['100.64.0.1', false],
  ['fd00::1', false],
  ['64:ff9b::a00:1', false],
  ['::127.0.0.1', false],
  ['::7f00:1', false],
  ['93.184.216.34', true],
  ['2a00:1450::1', true],
])('%s is public: %s', (ip, expected) => expect(isPublicAddress(ip)).toBe(expected));

test("the machine's own public addresses are not public, nor its IPv6 neighbours", () => {
  const eth0 = ['93.184.216.34', '2a00:1450::1'].map((address) => ({ address }) as os.NetworkInterfaceInfo);
  const interfaces = vi.spyOn(os, 'networkInterfaces').mockReturnValue({ eth0 });
  onTestFinished(() => interfaces.mockRestore());
  // IPv4 must match in full, so .35 stays public beside .34. IPv6 is compared by its first 64
  // bits: 2a00:1450::2 shares them with the machine, while 2a00:1450:1::1 differs in the third
  // group.
  const ips = ['93.184.216.34', '::ffff:93.184.216.34', '2a00:1450::2', '93.184.216.35', '2a00:1450:1::1'];
  expect(ips.filter(isPublicAddress)).toEqual(['93.184.216.35', '2a00:1450:1::1']);
});

// The first two parse as URLs and fail on their protocol. The last makes `new URL` throw, which
// must end in the same refusal.
test.each(['file:///etc/passwd', 'data:text/html,<title>x</title>', 'no address'])('refuses %s', (url) =>
  expect(read(url)).rejects.toMatchObject(UNREADABLE),
);

test('gives up on a page that stalls or goes round, and stops reading one that never ends', async () => {
  const stalling = await site((_, response) => response.write('<title>'));
  // Leads back to itself, so the read gives up after six requests: the first and five redirects.
  const circling = await site((_, response) => response.writeHead(302, { location: '/' }).end());
  const endless = await site((_, response) => {
    // Each piece overfills the buffer, so `drain` follows once it has emptied and pours the next.
    // The reader breaks off at 4 MiB, after about 42 pieces.
    const pour = () => response.write(' '.repeat(100_000));
    response.setHeader('content-type', 'text/html').on('drain', pour).write('<title>Long</title>');
    pour();
  });
  await expect(read(stalling.url, { ...AS_PUBLIC, timeoutMs: 100 })).rejects.toMatchObject(UNREADABLE);
  await expect(read(circling.url, AS_PUBLIC)).rejects.toMatchObject(UNREADABLE);
  expect((await read(endless.url, AS_PUBLIC)).title).toBe('Long');
});

// The nested tags take only 3,000 characters, far below the limit on a page's size, so it has to
// be their depth that ends the parsing. The title before them must survive.
test.each([
  ['endlessly nested tags', '<b>'.repeat(1000)],
  ['endless attributes', `<b ${Array.from({ length: 150_000 }, (_, at) => `a${at}`).join(' ')}>`],
])('a page of %s is read no further, since that would hold up the whole server', async (_, hostile) => {
  const rest = '<meta name="description" content="Too far down">';
  const { url } = await site(page(`<title>Deep</title>${hostile}${rest}`));
  expect(await read(url, AS_PUBLIC)).toEqual({ og_scrape_url: url, title: 'Deep' });
});

test('a large page is parsed in strides, between which the others get their turn', async () => {
  const { shares } = server.server!.context;
  // 50,000 tags of 13 characters make 650,000, so more than 30 turns means strides of about 21,000
  // characters at most on average.
  const { url } = await site(page(`<title>Long</title>${'<p class="a">'.repeat(50_000)}`));
  const takeTurn = vi.spyOn(shares, 'takeTurn');
  onTestFinished(() => takeTurn.mockRestore());
  expect((await read(url, AS_PUBLIC)).title).toBe('Long');
  expect(takeTurn.mock.calls.length).toBeGreaterThan(30);
});

test('only so many links of one person are read at once, and those of another beside them', async () => {
  const held: ServerResponse[] = [];
  const slow = await site((_, response) => held.push(response));
  const quick = await site(page('<title>Hi</title>'));
  const all = Promise.allSettled(Array.from({ length: 20 }, () => read(slow.url, AS_PUBLIC)));
  // Twenty reads are begun, but only the eight that one person may have at once reach the site.
  // The rest wait for a place.
  await expect.poll(() => held.length).toBe(8);
  expect((await readLink(server.server!.context, 'ben', quick.url, AS_PUBLIC)).title).toBe('Hi');
  expect(held).toHaveLength(8);
  // Breaking off a held answer fails its read and frees a place, so the next waiting one arrives
  // and is broken off too. Without this, the reads would keep Ann's places until they time out.
  while (slow.asked.length < 20 || held.length > 0) {
    held.pop()?.destroy();
    await new Promise(setImmediate);
  }
  await all;
});

test('a small file that unpacks to a huge picture is left alone', async () => {
  // Unpacked it takes 6000 × 6000 × 3 bytes, or 108 MB. The link is the picture itself, so nothing
  // else is left to show and the whole read is refused.
  const huge = await sharp({ create: { width: 6000, height: 6000, channels: 3, background: 'red' } })
    .jpeg({ quality: 1, progressive: true })
    .toBuffer();
  const { url } = await site((_, response) => response.setHeader('content-type', 'image/jpeg').end(huge));
  await expect(read(url, AS_PUBLIC)).rejects.toMatchObject(UNREADABLE);
});
