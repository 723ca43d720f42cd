import { createHash, randomBytes } from 'node:crypto';
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import type { CDPSession } from 'playwright';
import { UPLOAD_PATH } from '../clients/protocol';
import { makeGroup } from './harness/familyChat';
import { attach, photo } from './harness/files';
import { setUpJourney } from './harness/journey';
import type { Member } from './harness/Vinto';

const vinto = setUpJourney();
let ann: Member;
let ben: Member;
let network: CDPSession;

// No browser can play it, so it gets no still and shows as a file, with its progress in words.
let video: string;

const UNLIMITED = -1;
const PATIENTLY = { timeout: 60_000 };

beforeAll(() => {
  const folder = mkdtempSync(path.join(tmpdir(), 'vinto-video-'));
  video = path.join(folder, 'Lake.mp4');
  writeFileSync(video, randomBytes(50_000_000));
  return () => rmSync(folder, { recursive: true });
});

beforeAll(async () => {
  [ann, ben] = await vinto.family(['Ann', 'Ben'], { touch: true });
  await makeGroup(vinto, 'Lake', [ann.account, ben.account]);
  await Promise.all([ann.openChat('Lake'), ben.openChat('Lake')]);
  network = await ann.page.context().newCDPSession(ann.page);
  await network.send('Network.enable');
});

const limitUploads = (bytesPerSecond: number) =>
  network.send('Network.emulateNetworkConditions', {
    downloadThroughput: UNLIMITED,
    latency: 0,
    offline: false,
    uploadThroughput: bytesPerSecond,
  });

const preview = () => ann.page.getByTestId('file-attachment-upload-preview');
const sendButton = () => ann.page.getByTestId('send-button');
const storedFiles = () => readdirSync(path.join(vinto.server.dataFolder, 'files'));
const digest = (content: Uint8Array) => createHash('sha256').update(content).digest('hex');

async function sentMegabytes() {
  return Number.parseFloat(await preview().getByText('/ 50.0 MB').innerText());
}

async function newestAttachments() {
  const { page } = await vinto.server.call(ben.account, 'watchChannel', { id: 'lake', message_limit: 1 });
  return page.messages.at(-1)?.attachments ?? [];
}

/** Slow enough that the upload is still running whenever the test comes to its next step. */
async function beginSlowVideo() {
  await limitUploads(1_000_000);
  await attach(ann, 'Photo or video', video);
  await expect.poll(sentMegabytes, PATIENTLY).toBeGreaterThan(0);
}

test('a large video shows its progress, and cancelling it leaves nothing behind', async () => {
  await beginSlowVideo();
  await expect.poll(sentMegabytes, PATIENTLY).toBeGreaterThan(await sentMegabytes());
  expect(await sendButton().isDisabled()).toBe(true);
  await expect.poll(storedFiles, PATIENTLY).toHaveLength(1);

  const broken = ann.page.waitForEvent('requestfailed', (request) => request.url().endsWith(UPLOAD_PATH));
  await ann.page.getByTestId('remove-upload-preview').tap();
  await broken;
  await ann.seesNo(preview());
  await expect.poll(storedFiles, PATIENTLY).toEqual([]);
});

test('a large video outlasts a lost connection and arrives whole, with its caption', async () => {
  await beginSlowVideo();
  await ann.textBox.fill('The whole afternoon');
  await ann.goOffline({ unnoticed: true });
  // It is no failure: with its caption it could be sent at once, and would wait as a message.
  await expect.poll(() => sendButton().isEnabled(), PATIENTLY).toBe(true);
  expect(await ann.page.getByText('Retry Upload').count()).toBe(0);

  await limitUploads(UNLIMITED);
  const stored = ann.page.waitForResponse((answer) => answer.url().endsWith(UPLOAD_PATH), PATIENTLY);
  await ann.goOnline();
  await stored;
  await sendButton().tap();
  await ben.sees('The whole afternoon');
  await ben.sees(ben.page.getByRole('button', { name: 'Video', exact: true }));

  const [arrived] = await newestAttachments();
  const download = await fetch(new URL(arrived?.asset_url ?? '', ben.page.url()));
  expect(digest(new Uint8Array(await download.arrayBuffer()))).toBe(digest(readFileSync(video)));
});

test('while ten photos upload one can write and take one out; the others arrive in order', async () => {
  const colors = ['red', 'blue', 'teal', 'gold', 'plum', 'pink', 'navy', 'lime', 'gray', 'tan'];
  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  await ann.page.route(`**${UPLOAD_PATH}`, (route) => held.then(() => route.continue()));
  await attach(ann, 'Photo or video', await Promise.all(colors.map(photo)));
  await ann.sees(ann.page.getByTestId('image-attachment-upload-preview').nth(9));

  await ann.textBox.pressSequentially('All of Sunday');
  await ann.page.getByTestId('remove-upload-preview').last().tap();
  expect(await sendButton().isDisabled()).toBe(true);
  release();
  await sendButton().tap();
  await ben.sees('All of Sunday');

  const titles = (await newestAttachments()).map(({ title }) => title);
  expect(titles).toEqual(colors.slice(0, -1).map((color) => `${color}.jpg`));
});
