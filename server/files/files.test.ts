import { existsSync, mkdirSync, readdirSync, readlinkSync } from 'node:fs';
import { request } from 'node:http';
import { connect } from 'node:net';
import path from 'node:path';
import {
  BufferTarget,
  EncodedAudioPacketSource,
  EncodedPacket,
  EncodedVideoPacketSource,
  Mp4OutputFormat,
  OggOutputFormat,
  Output,
  WebMOutputFormat,
} from 'mediabunny';
import sharp from 'sharp';
import { MAX_UPLOAD_BYTES, type Refusal, UPLOAD_PATH, type UploadedFile } from '../../clients/protocol';
import { startTestServer, TestClock, type TestPerson, type TestServer } from '../testing';
import { MAX_UNHELD_BYTES } from './Files';

let server: TestServer;
let clock: TestClock;
let ann: TestPerson;
beforeEach(async () => {
  clock = new TestClock();
  server = await startTestServer({ clock });
  ann = await server.admit('Ann');
  return () => server.close();
});

async function upload(name: string, content: string | Uint8Array, { type = '', token = ann.chatToken } = {}) {
  const body = new FormData();
  body.append('file', new Blob([content as BlobPart], { type }), name);
  const headers = { authorization: `Bearer ${token}` };
  const answer = await fetch(server.url + UPLOAD_PATH, { method: 'POST', headers, body });
  return { status: answer.status, ...((await answer.json()) as UploadedFile & Refusal) };
}

const get = (address: string, headers = {}) => fetch(server.url + address, { headers });
const stored = () => readdirSync(path.join(server.dataFolder, 'files'));

const photoOf = (side: number) =>
  sharp({ create: { width: side, height: side, channels: 3, background: 'red' } })
    .jpeg()
    .toBuffer();

/** Taken with the phone held upright: 800 × 400 on the sensor, 400 × 800 on screen. */
const turnedPhoto = () =>
  sharp({ create: { width: 800, height: 400, channels: 3, background: 'red' } })
    .withMetadata({ orientation: 6 })
    .jpeg()
    .toBuffer();

test.each([
  ['', [800, 400]],
  ['&w=100&h=100&resize=clip', [50, 100]],
  ['&w=100&h=100&resize=crop', [100, 100]],
  ['&w=200', [200, 400]],
  ['&w=4000&h=4000', [400, 800]],
  ['&w=4000&h=4000&resize=fill', [400, 800]],
])('a photo is measured upright, and "%s" gives %j', async (query, expected) => {
  const { file, width, height } = await upload('Oma’s 80th #1.jpg', await turnedPhoto());
  expect([width, height]).toEqual([400, 800]);
  expect(file).toMatch(/\?oh=800&ow=400$/);
  for (const _time of ['made', 'kept']) {
    const answer = await get(file + query);
    const picture = await sharp(await answer.arrayBuffer()).metadata();
    expect([picture.width, picture.height]).toEqual(expected);
    expect(answer.headers.get('content-type')).toBe(`image/${picture.format}`);
  }
});

test.each([
  ['png', 5100, 5100, 'w=16000', 'png', 5100],
  ['jpeg', 8192, 100, 'w=16000', 'webp', 4096],
  ['png', 8192, 100, 'w=16000&h=16000&resize=scale', 'webp', 4096],
] as const)(
  'a %s of %i × %i asked for with "%s" comes as a %s, %i wide',
  async (kind, width, height, ...rest) => {
    const [query, ...expected] = rest;
    const flat = sharp({ create: { width, height, channels: 3, background: 'red' } }).toFormat(kind);
    const { file } = await upload('flat', await flat.toBuffer());
    const picture = await sharp(await (await get(`${file}&${query}`)).arrayBuffer()).metadata();
    expect([picture.format, picture.width]).toEqual(expected);
  },
);

/** 640 × 360 on the sensor. Its table of contents stands last. */
async function turnedVideo(tracks = 1) {
  const output = new Output({
    format: new Mp4OutputFormat({ fastStart: false }),
    target: new BufferTarget(),
  });
  const sources = Array.from({ length: tracks }, () => new EncodedVideoPacketSource('vp8'));
  for (const frames of sources) output.addVideoTrack(frames, { rotation: 90 });
  await output.start();
  const decoderConfig = { codec: 'vp8', codedWidth: 640, codedHeight: 360 };
  const packet = new EncodedPacket(new Uint8Array(6_000_000 / tracks), 'key', 0, 1);
  await Promise.all(sources.map((frames) => frames.add(packet, { decoderConfig })));
  await output.finalize();
  return Buffer.from(output.target.buffer!);
}

test('a video with a bloated table of contents is not worked through, and stays a plain file', async () => {
  const video = await turnedVideo();
  const padding = Buffer.alloc(8_000_000, '\0\0\0\x08free');
  const contentsAt = video.lastIndexOf('moov') - 4;
  video.writeUInt32BE(video.readUInt32BE(contentsAt) + padding.length, contentsAt);
  const { status, width } = await upload('clip', Buffer.concat([video, padding]));
  expect([status, width]).toEqual([200, undefined]);
});

test('a video of more tracks than anybody films is not worked through either', async () => {
  const { status, width } = await upload('clip', await turnedVideo(200));
  expect([status, width]).toEqual([200, undefined]);
});

test('a video is measured upright and served in ranges', async () => {
  const { file, width, height } = await upload('clip', await turnedVideo());
  expect([width, height]).toEqual([360, 640]);
  const part = await get(file, { range: 'bytes=4-7' });
  expect([part.status, part.headers.get('content-type'), await part.text()]).toEqual([
    206,
    'video/mp4',
    'ftyp',
  ]);
});

test.each([
  ['audio/ogg', new OggOutputFormat()],
  ['audio/mp4', new Mp4OutputFormat()],
  ['audio/webm', new WebMOutputFormat()],
])('a file with nothing but sound is served as %s', async (type, format) => {
  const output = new Output({ format, target: new BufferTarget() });
  const sound = new EncodedAudioPacketSource('opus');
  output.addAudioTrack(sound);
  await output.start();
  const description = Buffer.from('OpusHead\x01\x01\0\0\x80\xbb\0\0\0\0\0', 'latin1');
  const decoderConfig = { codec: 'opus', description, numberOfChannels: 1, sampleRate: 48_000 };
  await sound.add(new EncodedPacket(Uint8Array.of(0xf8, 0xff, 0xfe), 'key', 0, 0.02), { decoderConfig });
  await output.finalize();
  const { file } = await upload('song', new Uint8Array(output.target.buffer!));
  expect((await get(file)).headers.get('content-type')).toBe(type);
});

test.each([
  ['page.html', 'text/html', '<script>alert(1)</script>'],
  ['app.js', 'text/javascript', 'alert(1)'],
  ['photo.png', 'image/png', '<html><script>alert(1)</script>'],
  [
    'drawing.svg',
    'image/svg+xml',
    '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9" onload="alert(1)"/>',
  ],
  ['../../empty', '', ''],
])('%s can only be downloaded', async (name, type, content) => {
  const answer = await get(`${(await upload(name, content, { type })).file}?w=5`);
  expect(await answer.text()).toBe(content);
  expect(Object.fromEntries(answer.headers)).toMatchObject({
    'content-type': 'application/octet-stream',
    'x-content-type-options': 'nosniff',
    'content-disposition': expect.stringMatching(/^attachment/),
    'content-security-policy': expect.stringMatching(/^sandbox;/),
  });
});

test('many sizes of one photo do not hold up another one', async () => {
  const [large, other] = [
    await upload('large.jpg', await photoOf(4000)),
    await upload('other.jpg', await photoOf(400)),
  ];
  let made = 0;
  const sizes = Array.from({ length: 20 }, (_, at) =>
    get(`${large.file}&w=${1000 + at}`).then(async (answer) => {
      await answer.arrayBuffer();
      made += 1;
    }),
  );
  await Promise.any(sizes);
  expect((await get(`${other.file}&w=100`)).headers.get('content-type')).toBe('image/webp');
  expect(made).toBeLessThan(10);
  await Promise.all(sizes);
});

test.each([
  ['a new photo of the same person is made before their earlier ones', 'Ann', 20, 0],
  ["a new photo is made in its sender's turn, whatever is asked for of somebody else's", 'Max', 10, 10],
])('%s', async (_, name, before, after) => {
  const other = await (name === 'Ann' ? ann : server.admit(name));
  const photo = await photoOf(4000);
  const files: string[] = [];
  while (files.length < before + after)
    files.push((await upload('old.jpg', photo, { token: other.chatToken })).file);
  const { file } = await upload('new.jpg', photo);
  const made: string[] = [];
  const ask = (address: string) =>
    get(`${address}&w=1000`)
      .then((answer) => answer.arrayBuffer())
      .then(() => made.push(address));
  const early = files.slice(0, before).map(ask);
  await Promise.any(early);
  const asked = [ask(file), ...files.slice(before).map(ask)];
  await Promise.all([...early, ...asked]);
  expect(made.indexOf(file)).toBeLessThan(8);
});

test('whoever leaves large pictures unread gets originals, which wait on the disk and not in memory', async () => {
  const { file } = await upload('a.jpg', await photoOf(400));
  const resized = vi.spyOn(server.server!.context.files, 'resized');
  const lines = [1, 2].map(() => connect(server.port, '127.0.0.1').pause());
  for (const line of lines) {
    // More than the system takes off the server's hands.
    resized.mockResolvedValueOnce(Buffer.alloc(9_000_000));
    line.write(`GET ${file}&w=300 HTTP/1.1\r\nHost: vinto\r\n\r\n`);
  }
  await expect.poll(() => resized.mock.calls.length).toBe(2);
  const kind = () => get(`${file}&w=100`).then((answer) => answer.headers.get('content-type'));
  expect(await kind()).toBe('image/jpeg');
  for (const line of lines) line.destroy();
  await expect.poll(kind).toBe('image/webp');
});

test.runIf(process.platform === 'linux')(
  'whoever asks for several files on one connection and hangs up leaves none of them open',
  async () => {
    const { file } = await upload('long.txt', new Uint8Array(10_000_000));
    const linkOf = (fd: string) => existsSync(`/proc/self/fd/${fd}`) && readlinkSync(`/proc/self/fd/${fd}`);
    const open = () =>
      readdirSync('/proc/self/fd').filter((fd) => String(linkOf(fd)).startsWith(server.dataFolder)).length;
    const before = open();
    const line = connect(server.port, '127.0.0.1').pause();
    line.write(`GET ${file} HTTP/1.1\r\nHost: vinto\r\n\r\n`.repeat(5));
    await expect.poll(open).toBeGreaterThan(before);
    line.destroy();
    await expect.poll(open).toBe(before);
  },
);

test('a browser keeps a file no longer than a read message lives', async () => {
  const answer = await get((await upload('a.txt', 'a')).file);
  expect(answer.headers.get('cache-control')).toContain(`max-age=${12 * 3600},`);
});

test("one person's unused uploads are bounded, and those of yesterday give way", async () => {
  const { db, files } = server.server!.context;
  const [sent, unsent] = [await server.upload(ann), await server.upload(ann)];
  await db.write(() => {
    files.hold('message:1', [sent]);
    db.run('UPDATE files SET size = ?', MAX_UNHELD_BYTES - 3000);
  });
  await files.withRoomFor(ann.id, 2900, async () => {
    expect(await upload('a', 'a')).toMatchObject({ status: 413 });
  });
  await server.upload(ann);
  await expect(server.upload(ann)).rejects.toThrow('too much without sending');
  const others = await server.upload(await server.admit('Ben'));

  await clock.advance(25 * 3_600_000);
  await server.refresh(ann);
  await server.upload(ann);
  const answers = await Promise.all([sent, others, unsent].map((address) => get(address)));
  expect(answers.map(({ status }) => status)).toEqual([200, 200, 404]);
});

test('a download keeps the accents of its name', async () => {
  const answer = await get((await upload('Räume.pdf', '%PDF', { type: 'application/pdf' })).file);
  expect(answer.headers.get('content-disposition')).toBe(
    `attachment; filename="R_ume.pdf"; filename*=UTF-8''R%C3%A4ume.pdf`,
  );
});

test('a name that is no text counts as none', async () => {
  const part = (about: string, content: string) =>
    `--b\r\nContent-Disposition: form-data; ${about}\r\n\r\n${content}\r\n`;
  const name = part('name="name"\r\nContent-Type: application/json', '{"toString":1}');
  const answer = await fetch(server.url + UPLOAD_PATH, {
    method: 'POST',
    headers: {
      authorization: `Bearer ${ann.chatToken}`,
      'content-type': 'multipart/form-data; boundary=b',
    },
    body: `${name}${part('name="file"; filename="a.txt"', 'a')}--b--\r\n`,
  });
  expect(await answer.json()).toMatchObject({ file: expect.stringMatching(/\/file$/) });
});

test('a form of many parts is cut off, since the parser takes its time over each', async () => {
  const uploading = (parts: number) =>
    fetch(server.url + UPLOAD_PATH, {
      method: 'POST',
      headers: {
        authorization: `Bearer ${ann.chatToken}`,
        'content-type': 'multipart/form-data; boundary="b"',
      },
      body: `--b\r\nContent-Disposition: form-data; name="file"; filename="a"\r\n\r\n${'\r\n--b\r\n\r\n'.repeat(parts)}\r\n--b--\r\n`,
    });
  await expect(uploading(100)).rejects.toThrow();
  await expect.poll(stored).toEqual([]);
  expect((await uploading(3)).status).toBe(200);
});

test('only members upload, and bad requests get a sentence', async () => {
  const removed = await server.admit('Bob');
  await server.remove(removed);
  for (const token of ['', (await server.join('Eve')).session, removed.chatToken]) {
    expect((await upload('a.txt', 'a', { token })).status).toBe(401);
  }
  const { file } = await upload('a.jpg', await turnedPhoto());
  const answers = await Promise.all([
    server.request(UPLOAD_PATH, ann.chatToken, { file: 'a' }),
    server.request(`${file}&w=-1`),
    server.request(`${file}&w=1&resize=../x`),
    server.request('/files/..%2F/token-key'),
    server.request(`/files/${'0'.repeat(40)}/a.jpg`),
  ]);
  expect(answers.map(({ status }) => status)).toEqual([400, 400, 400, 404, 404]);
  for (const { body } of answers) expect(body.error).toMatch(/\.$/);
});

// The largest upload takes its time on a busy machine.
test('an upload that is too large or cancelled leaves nothing behind', async () => {
  expect(await upload('big', new Uint8Array(MAX_UPLOAD_BYTES + 1))).toMatchObject({ status: 413 });
  expect(stored()).toEqual([]);

  const headers = {
    authorization: `Bearer ${ann.chatToken}`,
    'content-type': 'multipart/form-data; boundary=b',
  };
  const running = request(server.url + UPLOAD_PATH, { method: 'POST', headers }).on('error', () => {});
  running.write(
    `--b\r\nContent-Disposition: form-data; name="file"; filename="a"\r\n\r\n${'x'.repeat(100_000)}`,
  );
  await expect.poll(stored).toHaveLength(1);
  running.destroy();
  await expect.poll(stored).toEqual([]);
}, 120_000);

test('a file goes with its last holder, and one that nobody took after 30 days', async () => {
  const { db, files } = server.server!.context;
  const [shared, unused] = [(await upload('a', 'a')).file, (await upload('b', 'b')).file];
  await db.write(() => {
    files.hold('message:1', [shared]);
    files.hold('message:2', [shared]);
  });
  await db.write(() => files.hold('message:1', []));
  await clock.advance(31 * 24 * 3600 * 1000);
  expect([(await get(shared)).status, (await get(unused)).status]).toEqual([200, 404]);
  await db.write(() => files.hold('message:2', []));
  expect([(await get(shared)).status, stored()]).toEqual([404, []]);
});

test('a start clears away what a crash left half stored, and nothing else', async () => {
  const { file } = await upload('a.txt', 'Kept');
  const whole = stored();
  await server.stop();
  mkdirSync(path.join(server.dataFolder, 'files', 'cut-short'));
  await server.start();
  await expect.poll(stored).toEqual(whole);
  expect(await (await get(file)).text()).toBe('Kept');
});
