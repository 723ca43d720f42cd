import { createHash, randomBytes, randomUUID } from 'node:crypto';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished } from 'vitest';
import type { TestServer } from '../../../server/testing';
import { familyChat } from '../../harness/familyChat';
import { photo } from '../../harness/files';
import { countUnsentFiles } from '../../harness/sound';
import { type LastingEngine, settle } from './journey';

export const PATIENTLY = { timeout: 60_000 };
/** For a test: it takes one minute, and several on a machine that is busy with much else. */
export const LONG = 600_000;
/** More than the app copies into its memory. */
export const LARGE_BYTES = 33 * 2 ** 20;

const TEXT_BOX = 'auto-complete-text-input';
const RECORDING = 'recording-active-container';
const PHOTO = 'image-attachment-upload-preview';

const digest = (content: Uint8Array) => createHash('sha256').update(content).digest('hex');

/** A file for the calling test. What follows a picture's end changes nothing but its size. */
export async function photoFile(colour: string, moreBytes = 0) {
  const { buffer, name } = await photo(colour);
  const content = Buffer.concat([buffer, randomBytes(moreBytes)]);
  const folder = mkdtempSync(path.join(tmpdir(), 'vinto-photo-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = path.join(folder, name);
  writeFileSync(file, content);
  return { file, digest: digest(content) };
}

/** Cleo in a browser that keeps its data, with the family's chat open. */
export async function openLastingChat(engine: LastingEngine, server: TestServer) {
  const { ben, cleo: account, cid } = await familyChat(server);
  const cleo = await settle(engine, server);
  await cleo.signIn(account);
  await cleo.press('Family');

  const writtenIn = (id: string) => document.querySelector<HTMLTextAreaElement>(`[data-testid=${id}]`)?.value;
  const textOf = (id: string) => document.querySelector(`[data-testid=${id}]`)?.textContent;
  const count = (id: string) => document.querySelectorAll(`[data-testid=${id}]`).length;
  const inBox = () => cleo.inPage(writtenIn, TEXT_BOX);
  const photosInBox = () => cleo.inPage(count, PHOTO);

  async function choosesPhoto(file: string, inAll = 1) {
    await cleo.attach('Photo or video', file);
    await expect.poll(photosInBox, PATIENTLY).toBe(inAll);
  }

  async function choose(text: string, action: string) {
    await cleo.longPress(text, action);
    await cleo.press(action);
  }

  /** By address, since what arrives is looked at again and again. */
  const downloads = new Map<string, Promise<Buffer>>();
  const load = async (address: string) =>
    Buffer.from(await (await fetch(new URL(address, server.url))).arrayBuffer());
  function download(address: string) {
    const content = downloads.get(address) ?? load(address);
    downloads.set(address, content);
    return content;
  }

  return {
    cleo,
    inBox,
    photosInBox,
    choosesPhoto,
    /** What was chosen or recorded, and is not sent, as far as it is written. */
    keptFiles: () => cleo.inPage(countUnsentFiles),
    /** Sent from another of Cleo's devices. */
    async said(text: string) {
      await server.call(account, 'sendMessage', { cid, id: randomUUID(), content: { text } });
      await cleo.sees(text);
    },
    halfTypes: (text: string) => cleo.type(TEXT_BOX, text),
    writes: (text: string) => cleo.type(TEXT_BOX, `${text}\n`),
    async sendsPhoto(file: string) {
      await choosesPhoto(file);
      await cleo.press('Send');
    },
    async speaks() {
      const recorded = () => cleo.inPage(textOf, RECORDING);
      await cleo.hold('Record a voice message', () => expect.poll(recorded, PATIENTLY).toMatch(/^00:(?!00)/));
      await cleo.press('Send');
    },
    async corrects(text: string, addition: string) {
      await choose(text, 'Edit Message');
      await expect.poll(inBox, PATIENTLY).toBe(text);
      await cleo.type(TEXT_BOX, `${addition}\n`);
    },
    async deletes(text: string) {
      await choose(text, 'Delete Message');
      await cleo.press('Delete');
      await cleo.seesNo(text);
    },
    /** What the others see: texts, each before the digests of its photos, and `voiceRecording` for each whole one. */
    async arrived() {
      const { page } = await server.call(ben, 'watchChannel', { id: 'family', message_limit: 30 });
      const shown = page.messages.filter(({ deleted_at }) => !deleted_at);
      const parts = shown.flatMap(({ text, attachments = [] }) => [...(text ? [text] : []), ...attachments]);
      return Promise.all(
        parts.map(async (file) => {
          if (typeof file === 'string') return file;
          const content = await download((file.image_url ?? file.asset_url)!);
          // A recording begins with its own length.
          const isWhole =
            content.toString('latin1', 0, 4) === 'RIFF' && content.readUInt32LE(4) + 8 === content.length;
          return isWhole ? file.type : digest(content);
        }),
      );
    },
  };
}
