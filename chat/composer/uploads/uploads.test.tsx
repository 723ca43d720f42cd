import { expect, onTestFinished, test, vi } from 'vitest';
import { type Locator, page } from 'vitest/browser';
import type { PickedFile } from '../../../clients/chat';
import { ME, makeLocalAttachment, makeMessage, makePickedFile } from '../../../clients/chat/testing';
import { turnOnHighContrast } from '../../../testing/highContrast';
import { givePhone, renderInChannel } from '../../testing';
import { MessageComposer } from '../MessageComposer';
import { box, renderComposer } from '../testing/renderComposer';

/**
 * Locators look their elements up anew at each use, so they can be made before anything is
 * rendered and shared by the tests.
 */
const send = page.getByRole('button', { name: 'Send' });
const tiles = page.getByTestId('image-attachment-upload-preview');
const remove = page.getByRole('button', { name: 'Remove attachment' });

/**
 * The literal false is what tells a real pick from a cancelled one in the result's type, hence 'as
 * const'.
 */
const picking = (assets: PickedFile[]) => vi.fn(async () => ({ assets, cancelled: false as const }));
const photos = (count: number) =>
  Array.from({ length: count }, (_, n) => makePickedFile({ name: `${n}.jpg` }));

test('picked photos upload, can be cancelled, and are sent once all are there', async () => {
  givePhone({ pickImage: picking(photos(3)) });
  const { service } = await renderComposer({ props: { shouldRenderAttachmentPicker: false } });
  // Without the hold the uploads might end before Send is seen disabled, and the removal would
  // have nothing to abort.
  const release = service.hold('upload');
  await page.getByTestId('attach-button').click();
  await expect.element(tiles).toHaveLength(3);
  await expect.element(send).toBeDisabled();

  await remove.first().click();
  // The first tile is 0.jpg, so its request is the one to be aborted, and 1.jpg and 2.jpg are left
  // to send.
  expect(service.uploads[0]?.signal?.aborted).toBe(true);
  release();
  await send.click();
  const titles = () => service.callsOf('sendMessage')[0]?.content.attachments?.map(({ title }) => title);
  await expect.poll(titles).toEqual(['1.jpg', '2.jpg']);
  await expect.element(tiles).toHaveLength(0);
});

test('a press on the middle of a photo, or on the speed of a sound, takes neither out', async () => {
  const { composer } = await renderComposer();
  const song = makeLocalAttachment('finished', { name: 'a.mp3', type: 'audio/mpeg' });
  composer.attachmentManager.upsertAttachments([makeLocalAttachment('finished'), song]);
  // A click lands on the middle of the tile, which the reach of the cross must not cover. Two
  // crosses left at the end show that nothing was removed.
  await tiles.click();
  await page.getByRole('button', { name: 'x1.0' }).click();
  await expect.element(page.getByRole('button', { name: 'x1.5' })).toBeVisible();
  await expect.element(remove).toHaveLength(2);
});

test('a sound stands in the middle of its card, which is as high as that of a file', async () => {
  const { composer } = await renderComposer();
  const song = makeLocalAttachment('finished', { name: 'a.mp3', type: 'audio/mpeg' });
  composer.attachmentManager.upsertAttachments([song]);
  const middleOf = (part: Locator) => {
    const { bottom, top } = part.element().getBoundingClientRect();
    return (top + bottom) / 2;
  };
  const play = page.getByRole('button', { name: 'Play Pause Button' });
  await expect.element(play).toBeVisible();
  const card = page.getByTestId('audio-attachment-upload-preview');
  // Polled because the layout may still settle after the button appears; a difference below one
  // pixel allows for rounding.
  await expect.poll(() => Math.abs(middleOf(play) - middleOf(card))).toBeLessThan(1);
});

test("in a system's high contrast the cross on a photo stands out from its ground", async () => {
  await turnOnHighContrast();
  const { composer } = await renderComposer();
  composer.attachmentManager.upsertAttachments([makeLocalAttachment('finished')]);
  await expect.element(remove).toBeVisible();
  // Computed colours are compared, not the theme's tokens, because high contrast can replace what
  // the styles ask for.
  const cross = remove.element().querySelector('[stroke]')!;
  expect(getComputedStyle(remove.element()).backgroundColor).not.toBe(getComputedStyle(cross).stroke);
});

test('at a real keyboard, a caption can be typed as soon as a photo is added', async () => {
  const { kit } = await renderComposer();
  await kit.uploadNewFile(makePickedFile());
  await expect.element(box).toHaveFocus();
});

test('a file shows whole on a narrow phone', async () => {
  await page.viewport(320, 640);
  // The page outlives the test, so its size is put back even when an expectation fails.
  onTestFinished(() => page.viewport(390, 844));
  const { kit } = await renderComposer();
  await kit.uploadNewFile(makePickedFile({ name: 'form.pdf', type: 'application/pdf' }));
  const row = page.getByTestId('attachment-upload-preview-list');
  await expect.element(row.getByText('form.pdf')).toBeVisible();
  // The difference is what sticks out sideways; 0 means that there is nothing to scroll.
  await expect.poll(() => row.element().scrollWidth - row.element().clientWidth).toBe(0);
});

test('many songs leave the text box on the screen, and the last of them in sight', async () => {
  const { composer } = await renderComposer();
  const songs = Array.from({ length: 10 }, (_, n) =>
    makeLocalAttachment('finished', { name: `${n}.mp3`, type: 'audio/mpeg' }),
  );
  composer.attachmentManager.upsertAttachments(songs);
  await expect.element(page.getByText('9.mp3')).toBeInViewport();
  // A ratio of 1 asks for the whole text box, while a part of the last song is enough above.
  await expect.element(box).toBeInViewport({ ratio: 1 });
});

test('with little room, as above an open keyboard, what is written stays in sight', async () => {
  await page.viewport(360, 260);
  onTestFinished(() => page.viewport(390, 844));
  const { channel } = await renderInChannel(<MessageComposer />);
  channel.messageComposer.setQuotedMessage(makeMessage());
  channel.messageComposer.attachmentManager.upsertAttachments([makeLocalAttachment('finished')]);
  await box.fill('1\n2\n3\n4\n5');
  // The photo need only exist, as it may be scrolled out of sight; the text box and Send must be
  // wholly visible.
  await expect.element(tiles).toBeInTheDocument();
  await expect.element(box).toBeInViewport({ ratio: 1 });
  await expect.element(send).toBeInViewport({ ratio: 1 });
});

test.each(['dismissed', 'left with its screen'])('an edit that is %s stops its uploads', async (way) => {
  const { kit, service, unmount } = await renderComposer();
  service.hold('upload');
  kit.setEditingState(makeMessage({ user: ME }));
  // The upload goes to the composer that is active when it is called, so the edit has to be in
  // place first.
  await expect.poll(() => kit.editing).toBeDefined();
  // Not awaited: the upload is held, so waiting for it here would block the test.
  void kit.uploadNewFile(makePickedFile());
  await expect.poll(() => service.uploads).toHaveLength(1);
  if (way === 'dismissed') kit.clearEditingState();
  else unmount();
  await expect.poll(() => service.uploads[0]?.signal?.aborted).toBe(true);
});

test('a video that failed is tried again from its tile', async () => {
  const { composer, kit, service } = await renderComposer();
  const mend = service.fail('upload');
  // A still that can be loaded; without one the video would be drawn as a file.
  const still = makePickedFile().uri;
  await kit.uploadNewFile(
    makePickedFile({ duration: 65_000, name: 'a.mp4', thumb_url: still, type: 'video/mp4' }),
  );
  // From here uploads succeed, so the retry counts one success. Only then does the pill return,
  // with 65_000 ms as 1m 5s.
  mend();
  await page.getByRole('button', { name: 'Retry Upload' }).click();
  await expect.poll(() => composer.attachmentManager.successfulUploadsCount).toBe(1);
  await expect.element(page.getByText('1m 5s')).toBeVisible();
});

test('a photo that is refused is marked, and cannot be tried again', async () => {
  const { composer } = await renderComposer();
  composer.attachmentManager.upsertAttachments([makeLocalAttachment('blocked')]);
  await expect.element(tiles.getByTestId('inline-not-supported-indicator')).toBeVisible();
  // query() looks once and does not wait, which is sound here because the mark of the same tile is
  // already visible.
  expect(page.getByRole('button', { name: 'Retry Upload' }).query()).toBeNull();
});

test('a full composer opens no picker, yet a failed photo in it can be tried again', async () => {
  const pickImage = picking(photos(10));
  givePhone({ pickImage });
  const { composer, kit, notices, service } = await renderComposer();
  const mend = service.fail('upload');
  // The first pick fills all ten places, and failed uploads keep theirs. The second finds no room,
  // so the picker has one call and a notice appears.
  await kit.pickAndUploadImageFromNativePicker();
  await kit.pickAndUploadImageFromNativePicker();
  expect(pickImage.mock.calls).toEqual([[{ maxNumberOfFiles: 10 }]]);
  expect(notices()).toContain('Maximum number of files reached');

  mend();
  await page.getByRole('button', { name: 'Retry Upload' }).last().click();
  await expect.poll(() => composer.attachmentManager.successfulUploadsCount).toBe(1);
});

test('the row follows an added photo to its end, and closes up after a removal', async () => {
  givePhone({ pickImage: picking(photos(8)) });
  const { kit } = await renderComposer();
  await kit.pickAndUploadImageFromNativePicker();
  await expect.element(tiles).toHaveLength(8);
  const row = page.getByTestId('attachment-upload-preview-list').element();
  const roomToEnd = () => Math.round(row.scrollWidth - row.clientWidth - row.scrollLeft);
  // Gives false until the row has scrolled, so 0 proves both that it moved and that it reached the
  // end.
  await expect.poll(() => row.scrollLeft > 0 && roomToEnd()).toBe(0);

  const width = row.scrollWidth;
  await remove.last().click();
  // The row must end up narrower by the 88 of the removed cell. It takes a moment, as a spacer
  // holds the old width while the row scrolls back.
  await expect.poll(() => row.scrollWidth).toBe(width - 88);
  // The row goes by the offset that it was told last, which may be a step short of the end.
  await expect.poll(roomToEnd).toBeLessThanOrEqual(16);
});

test('a file tells how its upload stands', async () => {
  // At these sizes the first file is refused as too large, while the second is let through and
  // fails at the service.
  const pdf = (size: number) => makePickedFile({ name: 'Tickets.pdf', size, type: 'application/pdf' });
  givePhone({ pickDocument: picking([pdf(900_000_000), pdf(2_000_000)]) });
  const { kit, service } = await renderComposer();
  const files = page.getByTestId('file-attachment-upload-preview');
  const mend = service.fail('upload');
  await kit.pickFile();
  await expect.element(files.first()).toHaveTextContent('File too large');
  await expect.element(files.last()).toHaveTextContent('Network error');

  mend();
  const release = service.hold('upload');
  // The refused file offers no retry, so this name fits one button only.
  await page.getByRole('button', { name: 'Retry Upload' }).click();
  // The failed attempt was the first request and the retry is the second; the refused file made
  // none.
  await expect.poll(() => service.uploads).toHaveLength(2);
  // Half of 2,000,000 bytes reads as 1.0 MB of 2.0 MB.
  service.uploads[1]?.progress(50);
  await expect.element(files.last()).toHaveTextContent('1.0 MB / 2.0 MB');
  release();
  // The pattern is tied to the end of the text, so no indicator line may follow the size.
  await expect.element(files.last()).toHaveTextContent(/pdf2 MB$/);
});

test('a shot video shows its still with its length', async () => {
  const video = makePickedFile({ duration: 65_000, thumb_url: makePickedFile().uri, type: 'video/mp4' });
  const takePhoto = vi.fn(async () => ({ ...video, cancelled: false as const }));
  givePhone({ takePhoto });
  const { kit } = await renderComposer();
  await kit.takeAndUploadImage('video');
  // The hook also passes compressImageQuality, which is undefined here and ignored by this
  // matcher.
  expect(takePhoto).toHaveBeenCalledWith({ mediaType: 'video' });
  await expect.element(tiles).toBeVisible();
  await expect.element(page.getByText('1m 5s')).toBeVisible();
});

test('a blocked camera and a broken picker are told; a cancelled pick is not', async () => {
  givePhone({
    pickDocument: () => Promise.reject(new Error('No activity')),
    pickImage: async () => ({ cancelled: true }),
    takePhoto: async () => ({ askToOpenSettings: true, cancelled: true }),
  });
  // The rejected document picker must not make pickFile reject; it ends as the first notice. The
  // cancelled pick before it adds none.
  const { kit, notices } = await renderComposer();
  await kit.pickAndUploadImageFromNativePicker();
  await kit.pickFile();
  expect(await kit.takeAndUploadImage('image')).toEqual({ askToOpenSettings: true });
  expect(notices()).toEqual([
    'The file could not be added. Please try again.',
    'Allow the camera in the settings of your phone.',
  ]);
});

test('compressed copies are uploaded in the order of picking, and a picture that resists goes as it is', async () => {
  // The marks sit in the fragment of each uri, which tells the copies apart without changing what
  // is loaded.
  const assets = ['#slow', '#broken', '#quick'].map((mark) =>
    makePickedFile({ uri: makePickedFile().uri + mark }),
  );
  givePhone({
    async compressImage({ uri }) {
      if (uri.endsWith('#broken')) throw new Error('Not a picture');
      // Waiting a frame lets the quick one finish first, so the order below cannot come from the
      // order of finishing.
      if (uri.endsWith('#slow')) await new Promise(requestAnimationFrame);
      return `${uri}-small`;
    },
    pickImage: picking(assets),
  });
  const { composer, kit, service } = await renderComposer({ props: { compressImageQuality: 0.5 } });
  await kit.pickAndUploadImageFromNativePicker();
  const marks = service.uploads.map(({ file }) => file.uri.split('#').at(-1));
  expect(marks).toEqual(['slow-small', 'broken', 'quick-small']);
  // The previews keep the picked uris, although the uploads use the compressed ones.
  const previews = composer.attachmentManager.attachments.map(
    ({ localMetadata }) => localMetadata.previewUri,
  );
  expect(previews).toEqual(assets.map(({ uri }) => uri));
});

test('a large photo is drawn from a small copy, and one that cannot be read still gets its retry badge', async () => {
  const canvas = new OffscreenCanvas(3000, 2000);
  // A canvas without a context cannot be turned into a blob, so one is asked for though nothing is
  // drawn.
  canvas.getContext('2d');
  const uris = [await canvas.convertToBlob(), new Blob(['broken'])].map((blob) => URL.createObjectURL(blob));
  givePhone({ pickImage: picking(uris.map((uri) => makePickedFile({ uri }))) });
  const { kit, service } = await renderComposer();
  // Both uploads fail, so the unreadable picture needs its badge as much as the readable one.
  service.fail('upload');
  await kit.pickAndUploadImageFromNativePicker();
  await expect.element(page.getByRole('button', { name: 'Retry Upload' })).toHaveLength(2);
  // The natural width is that of the image actually loaded: 768 instead of 3000 shows that a
  // smaller copy is in use.
  await expect.poll(() => tiles.first().element().querySelector('img')?.naturalWidth).toBe(768);
});
