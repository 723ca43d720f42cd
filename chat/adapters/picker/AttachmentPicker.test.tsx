/*
 * Drives the attachment picker in a browser through its buttons and tiles, and compares what it
 * shows with the composer's attachments, the calls to the service and the calls to the phone's
 * handlers. `openPicker` registers the handlers, renders a composer and opens the sheet; a test
 * passes in the handlers it is about. The first group covers selecting, paging, converting and
 * refused access, the second opening, shutting, the panes and the bar by itself. Whether the sheet
 * is open is read from the composer's bottom padding.
 */
import { page, userEvent } from 'vitest/browser';
import { makePhotoLibrary, makePickedFile } from '../../../clients/chat/testing';
import { pictures } from '../../../platform';
import type { ChannelProps } from '../../channel/screen/Channel';
import { box, renderComposer } from '../../composer/testing/renderComposer';
import { ThreadProvider } from '../../root/contexts/ThreadContext';
import type { NativeHandlerRegistration } from '../../root/native/NativeHandlers';
import { givePhone, renderInChannel } from '../../testing';
import { AttachmentPickerSelectionBar } from './AttachmentPickerSelectionBar';

/**
 * Without `exact` the name 'Files' would match 'Open Files' as well, and 'Poll' would match
 * 'Create Poll'.
 */
const button = (name: string) => page.getByRole('button', { exact: true, name });
const tiles = page.getByTestId('attachment-picker-item');
const grid = page.getByTestId('attachment-picker-list');
const composerBar = page.getByTestId('message-composer');
/**
 * The texts of the first tiles: empty for a photo that is not selected, otherwise its number in
 * the selection. A video has its length in front of the number.
 */
const marks = (count: number) =>
  tiles
    .elements()
    .slice(0, count)
    .map((tile) => tile.textContent);
const CANCELLED = { cancelled: true } as const;

async function openPicker(handlers: NativeHandlerRegistration = {}, props?: ChannelProps) {
  // A test's handlers are spread last and replace the defaults; `getPhotos: null` takes the photo
  // library away.
  givePhone({
    getPhotos: makePhotoLibrary(60),
    iOS14RefreshGallerySelection: async () => {},
    oniOS14GalleryLibrarySelectionChange: () => ({ unsubscribe() {} }),
    ...handlers,
  });
  const view = await renderComposer({ props });
  await button('Add an attachment').click();
  // A function, so that each poll reads the attachments as they are at that moment.
  const titles = () => view.composer.attachmentManager.attachments.map(({ title }) => title);
  return { ...view, titles };
}

/**
 * The shut sheet may still be mounted. Its buttons count as gone because a query by role passes
 * over what is `aria-hidden`.
 */
async function expectShut() {
  await expect.element(composerBar).toHaveStyle({ paddingBottom: '16px' });
  await expect.element(button('Files')).not.toBeInTheDocument();
}

describe('the grid', () => {
  test("its selection and the composer's previews are one list", async () => {
    const { service, titles } = await openPicker();
    // The numbers follow the order of the taps, not that of the grid: place 2 becomes 1, place 0
    // becomes 2 and place 4 becomes 3.
    for (const place of [2, 0, 4]) await tiles.nth(place).click();
    await expect.poll(titles).toEqual(['2.jpg', '0.jpg', '4.mp4']);
    // '0:113' is two texts run together: the length 0:11 and the number 3.
    expect(marks(5)).toEqual(['2', '', '1', '', '0:113']);
    expect(tiles.first().element().getBoundingClientRect()).toMatchObject({ height: 128, width: 128 });

    // The first preview is 2.jpg. Once it goes the others move up, 0.jpg from 2 to 1 and 4.mp4
    // from 3 to 2.
    await button('Remove attachment').first().click();
    await expect.poll(() => marks(5)).toEqual(['1', '', '', '', '0:112']);
    // The other direction: leaving 0.jpg out in the grid removes its preview, so the video alone
    // is left to send.
    await button('Leave out picture').click();
    await expect.element(button('Remove attachment')).toHaveLength(1);

    await button('Send').click();
    await expect
      .poll(() => service.callsOf('sendMessage')[0]?.content.attachments)
      .toMatchObject([{ title: '4.mp4' }]);
    // Sending empties the composer, and the grid has to lose its last mark with it.
    await expect.element(button('Leave out video')).not.toBeInTheDocument();
  });

  test('pages through 5,000 photos, with few tiles mounted and the selection kept', {
    timeout: 120_000,
  }, async () => {
    const getPhotos = vi.fn(makePhotoLibrary(5000));
    const { titles } = await openPicker({ getPhotos }, { numberOfAttachmentImagesToLoadPerCall: 250 });
    await tiles.first().click();
    const list = grid.element();
    // Never quite still, like a finger: the toolkit's list looks for its end only when it moves.
    let turn = 0;
    // Scrolls to the end and looks there for the last of the 5,000 pictures. It gives null until
    // that page has loaded, so polling it is what drives the paging.
    const last = () => {
      list.scrollTop = list.scrollHeight - list.clientHeight - (turn++ % 2);
      return list.querySelector('img[src$="#4999"]');
    };
    await expect.poll(last, { interval: 20, timeout: 100_000 }).not.toBeNull();
    // 5,000 photos in pages of 250 make 20 calls: the first without `after`, read here as 0, then
    // 250, 500 and so on up to 4750. A page asked for twice or left out would break the list.
    expect(getPhotos.mock.calls.map(([{ after = '0' }]) => Number(after))).toEqual(
      Array.from({ length: 20 }, (_, pageIndex) => pageIndex * 250),
    );
    expect(tiles.elements().length).toBeLessThan(150);

    await tiles.last().click();
    await expect.poll(titles).toEqual(['0.jpg', '4999.jpg']);
    // Back at the top, the photo chosen before the long scroll must still show its number.
    list.scrollTop = 0;
    await expect.element(tiles.first()).toHaveTextContent('1');
  });

  test('a full composer takes no more, and can still let one go', async () => {
    const { client, titles } = await openPicker();
    // With room for one file, the second tap raises the dialog. The third hits the tile already
    // chosen and takes its file out, which a full composer must still allow.
    client.settings.partialNext({ max_attachments: 1 });
    await tiles.nth(0).click();
    await tiles.nth(1).click();
    await expect.element(page.getByRole('alertdialog')).toHaveTextContent('Maximum number of files reached');
    await button('OK').click();
    await tiles.nth(0).click();
    await expect.poll(titles).toEqual([]);
  });

  test('a HEIF photo is added as a JPEG, once, however often it is tapped meanwhile', async () => {
    const assets = [makePickedFile({ name: 'IMG.heic', type: 'image/heic' })];
    // Holds the conversion open until the test resolves it, so both taps of the double click fall
    // before its end.
    const converted = Promise.withResolvers<string>();
    const jpeg = vi.spyOn(pictures, 'jpeg').mockReturnValue(converted.promise);
    onTestFinished(() => jpeg.mockRestore());
    const { service, titles } = await openPicker({
      getPhotos: async () => ({ assets, hasNextPage: false, iOSLimited: false }),
    });
    await tiles.dblClick();
    converted.resolve('file:///copy.jpg');
    await expect.element(tiles).toHaveTextContent('1');
    // The name follows the converted copy, from 'IMG.heic' to 'IMG.jpg', and the single entry
    // shows that the second tap added nothing.
    expect(titles()).toEqual(['IMG.jpg']);
    expect(service.uploads).toMatchObject([{ file: { type: 'image/jpeg', uri: 'file:///copy.jpg' } }]);
  });

  test('a photo that left the composer while it uploads can be chosen again', async () => {
    const { client, composer, titles } = await openPicker();
    // This upload never settles, so the file is still uploading when the composer is cleared.
    vi.spyOn(client.uploadManager, 'upload').mockReturnValue(new Promise(() => {}));
    await tiles.first().click();
    await expect.element(tiles.first()).toHaveTextContent('1');
    composer.clear();
    await expect.element(button('Leave out picture')).not.toBeInTheDocument();
    await tiles.first().click();
    await expect.poll(titles).toEqual(['0.jpg']);
  });

  test('a refusal is explained, and a limited library offers more', async () => {
    // Only the first call rejects; the ones after it give two photos.
    const getPhotos = vi.fn(makePhotoLibrary(2, true)).mockRejectedValueOnce(new Error('getPhotos Error'));
    // Replaced by the picker's own listener once it subscribes. Calling it plays the phone's
    // report of a changed selection.
    let changed = () => {};
    await openPicker({
      getPhotos,
      async iOS14RefreshGallerySelection() {
        // The larger library must be in place before the listener is told, since the restart reads
        // the photos anew.
        getPhotos.mockImplementation(makePhotoLibrary(4, true));
        changed();
      },
      oniOS14GalleryLibrarySelectionChange(onChange) {
        changed = onChange;
        return { unsubscribe() {} };
      },
    });
    await expect.element(page.getByText('You have not granted access to the photo library.')).toBeVisible();
    changed();
    await expect.element(tiles).toHaveLength(2);
    await button('Add more').click();
    await expect.element(tiles).toHaveLength(4);
  });
});

describe('the sheet', () => {
  test('shuts for the back button and for the keyboard, and always opens on the photos', async () => {
    const pickDocument = vi.fn(async () => CANCELLED);
    await openPicker({ pickDocument });
    await expect.element(composerBar).toHaveStyle({ paddingBottom: '349px' });
    // Two quick clicks on the bar lead to one pick; the pane's own button then brings the count to
    // two.
    await button('Files').dblClick();
    expect(pickDocument).toHaveBeenCalledOnce();
    await button('Open Files').click();
    expect(pickDocument).toHaveBeenCalledTimes(2);

    await userEvent.keyboard('{Escape}');
    await expectShut();
    // A query by text still finds the pane, which stays mounted in the shut sheet.
    expect(page.getByText('Select files to share').query()).not.toBeNull();

    // The files pane was the last one shown, yet the sheet comes up with the grid.
    await button('Add an attachment').click();
    await expect.element(grid).toBeVisible();
    await button('Close attachments').click();
    await expect.element(box).toHaveFocus();
    await expectShut();
  });

  test('the camera opens by itself once, and stays blocked from photo to video', async () => {
    const takePhoto = vi.fn(async (_: object) => ({ ...CANCELLED, askToOpenSettings: false }));
    await openPicker({ takePhoto });
    await button('Take a photo').click();
    await button('Record a video').click();
    await expect.element(page.getByText('Take a video and share')).toBeVisible();
    // Until here the camera was merely cancelled; from now on it also reports that access has to
    // be granted in the settings.
    takePhoto.mockResolvedValue({ ...CANCELLED, askToOpenSettings: true });
    await button('Open Camera').click();
    await button('Take a photo').click();
    await expect.element(page.getByText('You have not granted access to your camera')).toBeVisible();
    // Two calls in all: 'image' when the pane came up and 'video' from 'Open Camera'. Neither the
    // change to video nor the way back to photo opened the camera.
    expect(takePhoto.mock.calls.flat()).toMatchObject([{ mediaType: 'image' }, { mediaType: 'video' }]);
  });

  // With `getPhotos: null` the sheet has no panes, so the commands come up elsewhere; the command
  // and the focus must end up the same.
  test.each([
    ['with panes', {}],
    ['without panes', { getPhotos: null }],
  ])('a command is chosen %s, and typing goes on', async (_, handlers) => {
    const { composer } = await openPicker(handlers);
    await button('Commands').click();
    await page.getByText('Unmute', { exact: true }).click();
    await expect.element(box).toHaveFocus();
    expect(composer.textComposer.command?.name).toBe('unmute');
    await expectShut();
  });

  test('a command that is refused leaves the composer alone', async () => {
    const { composer, notices } = await openPicker();
    vi.spyOn(composer, 'isCommandDisabled').mockReturnValue(true);
    await button('Commands').click();
    // Without `exact` this would match 'Unmute' too.
    await page.getByText('Mute', { exact: true }).click();
    expect([notices(), composer.textComposer.command]).toEqual([['Command not available'], undefined]);
    await expect.element(box).not.toHaveFocus();
  });

  test("without a photo library it is the bar alone, whose buttons open the phone's pickers", async () => {
    const pickImage = vi.fn(async () => CANCELLED);
    const takePhoto = vi.fn(async () => CANCELLED);
    await openPicker({ getPhotos: null, pickImage, takePhoto });
    await expect.element(composerBar).toHaveStyle({ paddingBottom: '88px' });
    // Here both clicks count, unlike those on 'Files' in the sheet with panes.
    await button('Photos and videos').dblClick();
    expect(pickImage).toHaveBeenCalledTimes(2);
    expect(grid.query()).toBeNull();
    for (const camera of ['Take a photo', 'Record a video']) await button(camera).click();
    expect(takePhoto.mock.calls).toMatchObject([[{ mediaType: 'image' }], [{ mediaType: 'video' }]]);
    await button('Poll').click();
    await expect.element(page.getByRole('dialog', { name: 'Create Poll' })).toBeVisible();
  });

  test('the bar alone does not cover the composer of a screen that ends above a tab bar', async () => {
    await openPicker({ getPhotos: null }, { bottomInset: 50 });
    // The same padding as without an inset: the 50 is not taken off the bar.
    await expect.element(composerBar).toHaveStyle({ paddingBottom: '88px' });
  });

  test('the poll pane hands an app with a dialog of its own the way to send', async () => {
    const openPollCreationDialog = vi.fn();
    await openPicker({}, { openPollCreationDialog });
    await button('Poll').click();
    await expect.element(page.getByText('Create a poll and let everyone vote')).toBeVisible();
    // Forgets earlier calls, so that the check below sees only the one from the pane's button.
    openPollCreationDialog.mockClear();
    await button('Create Poll').click();
    expect(openPollCreationDialog.mock.calls).toEqual([[{ sendMessage: expect.any(Function) }]]);
  });

  test('a screen without it keeps no room for it', async () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    onTestFinished(() => warn.mockRestore());
    const { kit } = await renderComposer({ props: { shouldRenderAttachmentPicker: false } });
    kit.openAttachmentPicker();
    await expect.poll(() => warn.mock.calls.flat().join()).toContain('cannot open');
    await expectShut();
  });

  test('the bar offers only what the chat has, and no poll in a thread', async () => {
    // The bar is rendered by itself, without a composer around it. An empty object is enough of a
    // thread to make the poll button go.
    await renderInChannel(
      <ThreadProvider value={{ allowThreadMessagesInChannel: true, thread: {} as never }}>
        <AttachmentPickerSelectionBar />
      </ThreadProvider>,
      { props: { hasCameraPicker: false, hasCommands: false } },
    );
    // Reads the labels of all the buttons, so one too many fails the test just as a missing one
    // does.
    await expect
      .poll(() =>
        page
          .getByRole('button')
          .elements()
          .map((each) => each.ariaLabel),
      )
      .toEqual(['Photos and videos', 'Files']);
  });
});
