/*
 * Runs the image gallery in a real browser and checks what a reader would see: positions,
 * rectangles, focus and the state of video elements. Most tests start from open, which fills the
 * gallery's store and raises the overlay; the first two press a tile in a rendered message
 * instead. Gestures are sent as pointer or touch input, and since slides move over time, their
 * place is polled until it comes to rest.
 */
import { type PropsWithChildren, StrictMode } from 'react';
import { cdp, commands, page, userEvent } from 'vitest/browser';
import type { ChatEvent, Message, MessageAttachment } from '../../../clients/chat';
import { FAMILY_CID, makeAttachment, makeMessage, people } from '../../../clients/chat/testing';
import { drag, flick } from '../../../testing/drag';
import { interruptAudio } from '../../root/audio/interruptAudio';
import { useOverlayContext } from '../../root/contexts/OverlayContext';
import type { PlaybackStatus, VideoProps } from '../../root/native/mediaTypes';
import { readerPresence } from '../../root/readerPresence';
import { flushSync, givePhone, renderHook, renderMessage, setOnline } from '../../testing';
import { replaceHandlers } from '../../testing/fakeSound';
import type { RenderOptions } from '../../testing/render';
import { openChannel } from '../../testing/renderInChannel';
import { ModalImageGallery } from './galleryPlaces';
import { useImageGalleryContext } from './ImageGalleryContext';

const { file, image, link, video } = makeAttachment;
const { innerHeight: HEIGHT, innerWidth: WIDTH } = window;
const MIDDLE = [WIDTH / 2, HEIGHT / 2] as const;
const STEPS = new URL('../../../testing/steps.webm', import.meta.url).href;

const gallery = page.getByTestId('image-gallery');
const slides = page.getByTestId('image-gallery-slides');
const button = (name: string) => gallery.getByRole('button', { exact: true, name });
/**
 * Each photo has a width of its own, so photos(3) gives 1200, 1201 and 1202.
 */
const photos = (length: number) => Array.from({ length }, (_, seed) => image({ seed, width: 1200 + seed }));
/**
 * The query sets the addresses apart while the file behind them stays the same.
 */
const film = (name = 'a') => video({ asset_url: `${STEPS}?${name}` });
const messageOf = (...attachments: MessageAttachment[]) => makeMessage({ attachments, text: '' });
const showsPosition = (text: string) =>
  expect.element(gallery.getByText(text, { exact: true })).toBeVisible();
const videos = () => [...gallery.element().querySelectorAll('video')];

/** Of the slide in the middle of the window, in whole points. */
function slideRect() {
  // With no slide in the middle the measurements become NaN, which equals no expected number, so a
  // poll goes on waiting.
  const slide = document.elementFromPoint(...MIDDLE)?.closest('[aria-label="Image Item"]');
  const { left = Number.NaN, top = Number.NaN, width = Number.NaN } = slide?.getBoundingClientRect() ?? {};
  // Math.round(-0.3) is -0, which toEqual tells apart from 0. Adding 0 turns it into a plain 0.
  return { left: Math.round(left) + 0, top: Math.round(top) + 0, width: Math.round(width) };
}
const AT_REST = { left: 0, top: 0, width: WIDTH };

/**
 * Opens the gallery on the slide with index at, and returns the store with a function that sends
 * events through the channel. Entries in more win over the channel's render options, the wrapper
 * included.
 */
async function open(messages: Message[], at = 0, more: RenderOptions = {}) {
  const { channel, options } = await openChannel();
  const { result } = renderHook(() => ({ ...useImageGalleryContext(), ...useOverlayContext() }), {
    ...options,
    ...more,
  });
  const { imageGalleryStateStore: store, setOverlay } = result.current;
  // The address fits no attachment on purpose: the slide is chosen by the index on the next line.
  // Both are set before the overlay is raised, so the gallery finds its content on its first draw.
  store.openImageGallery({ channel, messages, selectedAttachmentUrl: 'matches none' });
  store.currentIndex = at;
  setOverlay('gallery');
  // The slides must have reached the top of the window before a test measures or touches them.
  await expect.poll(() => slides.query()?.getBoundingClientRect().top).toBe(0);
  const tell = (event: ChatEvent) => channel.events.emit(event);
  return { channel, store, tell };
}

/** Two real fingers, each that far from the point between them. */
async function pinch([x, y]: readonly [number, number], from: number, to: number) {
  // The tests run in a frame that may be scaled, while the touch events are placed in the
  // coordinates of the page around it. A point is therefore scaled and then moved by the frame's
  // corner.
  const frame = window.frameElement!.getBoundingClientRect();
  const scale = frame.width / WIDTH;
  // One finger stands above the point and one below it, so the zoom asked for is to divided by
  // from: 20 to 340 asks for 17 times.
  const fingers = (spread: number) =>
    [-1, 1].map((side, id) => ({ id, x: frame.x + x * scale, y: frame.y + (y + side * spread) * scale }));
  await cdp().send('Input.dispatchTouchEvent', { touchPoints: fingers(from), type: 'touchStart' });
  // Twelve even steps make it a movement and not a jump. From 20 to 340 the first step lands at
  // about 46.7 and the last at 340.
  for (let move = 1; move <= 12; move++) {
    const touchPoints = fingers(from + ((to - from) * move) / 12);
    await cdp().send('Input.dispatchTouchEvent', { touchPoints, type: 'touchMove' });
  }
  await cdp().send('Input.dispatchTouchEvent', { touchPoints: [], type: 'touchEnd' });
}

afterEach(() => vi.restoreAllMocks());

describe('opening', () => {
  test("a tile's own picture shows until the large one has come, and the tile gets the focus back", async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    const stored = image({ image_url: `${location.origin}/files/1/a.jpg?oh=900&ow=1200` });
    const message = makeMessage({ attachments: [image(), stored], text: '', user: people.ben });
    // Writes its source into the page, so that the picture in the tile and the one in the gallery
    // can be compared as text.
    const ImageComponent = ({ source }: { source?: unknown }) => <i data-uri={JSON.stringify(source)} />;
    await renderMessage({ message }, { components: { ImageComponent } });
    const tile = page.getByRole('button', { exact: true, name: 'Picture' }).last();
    // Read before the press, while the tile is certain to be the one on show.
    const small = tile.element().querySelector('i')?.dataset.uri;
    await tile.click();

    await showsPosition('2 of 2');
    // What arrives in the chat meanwhile stays unread.
    expect(readerPresence.isThere()).toBe(false);
    await expect.element(gallery).toHaveTextContent(people.ben.name ?? '');
    expect(gallery.element().querySelector('i')?.dataset.uri).toBe(small);
    await userEvent.tab({ shift: true });
    await expect.element(button('Show all')).toHaveFocus();
    await userEvent.keyboard('{Escape}');
    await expect.element(gallery).not.toBeInTheDocument();
    expect(readerPresence.isThere()).toBe(true);
    await expect.element(tile).toHaveFocus();
  });

  test('the first draw holds the pressed picture alone, and no tile of the chat is drawn anew', async () => {
    const VideoThumbnail = vi.fn(() => null);
    const message = makeMessage({ attachments: [...photos(3), film()], text: '' });
    await renderMessage({ message }, { components: { VideoThumbnail } });
    const slideCount = () => gallery.getByLabelText('Image Item').elements().length;
    // The observer reports on every change, but a promise settles only once, so the count kept is
    // that of the first change after which the gallery exists.
    const firstDraw = new Promise((resolve) => {
      const observer = new MutationObserver(() => gallery.query() && resolve(slideCount()));
      observer.observe(document.body, { childList: true, subtree: true });
      onTestFinished(() => observer.disconnect());
    });
    // Drops the calls made while the message was first drawn, so that only a redraw caused by
    // opening would count.
    VideoThumbnail.mockClear();
    await page.getByRole('button', { exact: true, name: 'Picture' }).first().click();

    expect(await firstDraw).toBe(1);
    await expect.poll(slideCount).toBe(3);
    expect(VideoThumbnail).not.toHaveBeenCalled();
  });

  test('only pictures and videos count, and closing empties the store', async () => {
    // Four attachments go in over two messages, and two remain: the image and the film. The first
    // message has no user, which brings up the name checked below.
    const { store } = await open([
      { ...messageOf(file(), image(), link()), user: undefined },
      messageOf(film()),
    ]);
    await showsPosition('1 of 2');
    await expect.element(gallery).toHaveTextContent('Unknown User');
    await button('Close').click();
    await expect
      .poll(() => store.state.getLatestValue())
      .toEqual({ assets: [], currentIndex: 0, messages: [] });
  });

  test('of 200 photos seven are drawn, and the current one fills the window', async () => {
    await open([messageOf(...photos(200))], 150);
    await showsPosition('151 of 200');
    await expect.poll(() => gallery.getByLabelText('Image Item').elements()).toHaveLength(7);
    expect(page.getByTestId('image-gallery-pager').element().children).toHaveLength(10);
    const spacer = page.getByTestId('gallery-pager-leading-spacer').element();
    // The spacer holds the room of 146 slides, each eight window widths plus 32. In a window 400
    // wide that is 146 times 3232, or 471872. clientWidth is the layout width, which a transform
    // does not change.
    expect(spacer.clientWidth).toBe(146 * (8 * WIDTH + 32));
    expect(slideRect()).toEqual(AT_REST);
  });

  test('strict mode, which tries the effects of a new view, does not empty it', async () => {
    // In development, strict mode runs an effect, its clean-up and the effect again on mount. A
    // clean-up that emptied the store at once would lose the pictures here.
    const wrapper = ({ children }: PropsWithChildren) => (
      <StrictMode>
        {children}
        <ModalImageGallery />
      </StrictMode>
    );
    await open([messageOf(...photos(2))], 1, { wrapper });
    await showsPosition('2 of 2');
  });

  test('a picture that cannot be fetched says so, and is tried again when the network is back', async () => {
    // This address holds no data, so loading fails without any network.
    await open([messageOf(image({ image_url: 'data:,' }))]);
    const notice = gallery.getByText("This picture can't be shown.");
    await expect.element(notice).toBeVisible();
    setOnline(false);
    // flushSync has the new state drawn before the next line, which must see the notice gone. It
    // then returns, because the second attempt fails as well.
    flushSync(() => setOnline(true));
    expect(notice.query()).toBeNull();
    await expect.element(notice).toBeVisible();
  });
});

describe('gestures', () => {
  // The columns are the pointer, the starting index, the distance and the position at the end. A
  // drag of 60 is too short and springs back, and on the last slide there is nothing further to
  // turn to.
  test.each([
    ['finger', 1, -250, '3 of 3'],
    ['mouse', 1, 250, '1 of 3'],
    ['finger', 1, -60, '2 of 3'],
    ['finger', 2, -250, '3 of 3'],
  ] as const)('a %s that drags slide %i by %i ends on %s', async (pointer, at, by, position) => {
    await open([messageOf(...photos(3))], at);
    // Centres the drag in the window: for -250 it runs from 125 right of the middle to 125 left of
    // it.
    const from = WIDTH / 2 - by / 2;
    await drag(pointer, [from, 300], [from + by, 300]);
    await expect.poll(slideRect).toEqual(AT_REST);
    await showsPosition(position);
  });

  test('each of four quick swipes turns a page', async () => {
    await open([messageOf(...photos(6))]);
    await expect.poll(slideRect).toEqual(AT_REST);
    // The next swipe does not wait for the slide to rest, so each one has to count while the last
    // may still be moving.
    for (let swipes = 0; swipes < 4; swipes++) await flick([275, 300], [115, 300]);
    await showsPosition('5 of 6');
  });

  test('a swipe that a busy page hears of as one move still turns the page', async () => {
    await open([messageOf(...photos(2))]);
    // Only a press and a release are sent, with no move between them, so the distance must be
    // taken from the release.
    await commands.mouse([340, 300, 'down'], [60, 300, 'up']);
    await showsPosition('2 of 2');
  });

  test('a drag down fades the background, and closes only past a quarter of the height', async () => {
    await open([messageOf(...photos(2))]);
    const background = gallery.getByRole('slider', { name: 'Image Gallery' }).element();
    // About an eighth of the height is half of the way to closing, hence an opacity near 0.5. A
    // precision of 0.5 digits allows a difference of about 0.16. The later drag goes past a third
    // of the height, and that one closes.
    await drag('finger', [200, 300], [200, 308 + HEIGHT / 8], () =>
      expect.poll(() => Number(getComputedStyle(background).opacity)).toBeCloseTo(0.5, 0.5),
    );
    await expect.poll(slideRect).toEqual(AT_REST);
    await drag('finger', [200, 300], [200, 340 + HEIGHT / 3]);
    await expect.element(gallery).not.toBeInTheDocument();
  });

  test('a pinch zooms about its fingers, and goes no further than eight times or below once', async () => {
    await open([messageOf(image({ height: 2000, width: 900 }))]);
    // Each pinch asks for 17 times, so the limit of eight is what stops it.
    for (let pinches = 0; pinches < 2; pinches++) await pinch([100, HEIGHT / 2], 20, 340);
    // The point under the fingers stays where it is: 100 from the left edge becomes 800 at eight
    // times, so the left edge lies at 100 - 800 = -700.
    await expect.poll(slideRect).toMatchObject({ left: -700, width: 8 * WIDTH });
    for (let pinches = 0; pinches < 2; pinches++) await pinch(MIDDLE, 340, 20);
    await expect.poll(slideRect).toEqual(AT_REST);
  });

  test('the strip is a layer of its own only while nothing is zoomed', async () => {
    await open([messageOf(...photos(2))]);
    // The hint is read from the computed style: it must go while a picture is zoomed, and come
    // back once paging has brought an unzoomed one.
    const hint = () => getComputedStyle(page.getByTestId('image-gallery-pager').element()).willChange;
    expect(hint()).toBe('transform');
    await pinch(MIDDLE, 40, 120);
    await expect.poll(hint).toBe('auto');
    await userEvent.keyboard('{ArrowRight}');
    await expect.poll(hint).toBe('transform');
  });

  test('a zoomed picture moves up to its edge before the next one comes, unzoomed', async () => {
    await open([messageOf(...photos(2))]);
    await userEvent.dblClick(slides);
    // Doubling about the middle puts the left edge at half the width minus the whole width, or
    // -WIDTH / 2.
    await expect.poll(slideRect).toMatchObject({ left: -WIDTH / 2, width: 2 * WIDTH });
    await drag('finger', [340, 400], [80, 400]);
    // At -WIDTH the right edge of the doubled picture meets that of the window. The first drag
    // stops there, and only the same drag made again turns the page.
    await expect.poll(slideRect).toMatchObject({ left: -WIDTH, width: 2 * WIDTH });
    await showsPosition('1 of 2');
    await drag('finger', [340, 400], [80, 400]);
    await showsPosition('2 of 2');
    await expect.poll(slideRect).toEqual(AT_REST);
  });

  test('a tap moves the bars out of the window and back', async () => {
    await open([messageOf(image())]);
    // The first tap hides the bars and the second brings them back. Hidden means that Close has
    // moved up past the top edge and Share down below the bottom one.
    for (const isShown of [false, true]) {
      await slides.click();
      await expect.poll(() => button('Close').element().getBoundingClientRect().top >= 8).toBe(isShown);
      await expect.poll(() => button('Share').element().getBoundingClientRect().top < HEIGHT).toBe(isShown);
    }
  });
});

test('the grid fills its rows, and a tile jumps to its picture', async () => {
  await open([messageOf(...photos(6))], 0, { overlay: { numberOfImageGalleryGridColumns: 4 } });
  await page.getByTestId('image-gallery-grid-button').click();
  // With four columns, the fifth tile is the first of the second row. It is a quarter of the
  // window wide, less one point on either side.
  const tile = page.getByLabelText('Grid Image').nth(4);
  expect(tile.element().getBoundingClientRect()).toMatchObject({ left: 1, width: WIDTH / 4 - 2 });
  await tile.click();
  await showsPosition('5 of 6');
  await expect.element(tile).not.toBeInTheDocument();
  await expect.poll(slideRect).toEqual(AT_REST);
});

test('what is deleted goes, the picture on show stays, and an emptied gallery closes', async () => {
  const [first, second, third] = [messageOf(...photos(2)), messageOf(...photos(2)), messageOf(image())];
  // The messages hold 2, 2 and 1 pictures, so index 3 is the last picture of the second message.
  // Removing the first message leaves three pictures, with the same one now at 2 of 3.
  const { store, tell } = await open([first, second, third], 3);
  const cid = FAMILY_CID;
  tell({ cid, message_ids: [first.id], type: 'message.removed' });
  await showsPosition('2 of 3');
  await expect.poll(slideRect).toEqual(AT_REST);
  expect(store.assets[store.currentIndex]?.messageId).toBe(second.id);

  // Takes away the picture before the one on show, which must then move from 2 of 3 to 1 of 2
  // without changing its address.
  const attachments = second.attachments?.slice(1);
  tell({ cid, message: { ...second, attachments }, type: 'message.updated' });
  await showsPosition('1 of 2');
  expect(store.assets[store.currentIndex]?.uri).toBe(attachments?.[0]?.image_url);

  tell({ cid, message: { ...second, type: 'deleted' }, type: 'message.updated' });
  await showsPosition('1 of 1');
  // Removing the channel takes the last picture with it, and an empty gallery has to close by
  // itself.
  tell({ cid, type: 'channel.removed' });
  await expect.element(gallery).not.toBeInTheDocument();
});

describe('videos', () => {
  const time = gallery.getByLabelText('Progress Duration');

  test('one plays from its button, is marked played once, and stands at its beginning after its end', async () => {
    const message = messageOf(film());
    const { channel } = await open([message]);
    const mark = vi.spyOn(channel, 'markMessagePlayed').mockResolvedValue({});
    await expect.element(time).toHaveTextContent('00:08');
    const [element] = videos();
    // The rate goes from 1 to 1.5 before anything plays, and must hold through each start and
    // pause below.
    await button('x1.0').click();
    for (const paused of [false, true, false]) {
      await button('Play or pause').click();
      expect(element).toMatchObject({ paused, playbackRate: 1.5 });
    }
    // Playback has started twice by now, yet the message is marked only once.
    expect(mark.mock.calls).toEqual([[message.id]]);

    // Jumps to just before the end of an eight-second film and lets it run out. It must then be
    // paused at its beginning, with the label showing the full length again.
    element!.currentTime = 7.9;
    await expect.poll(() => [element?.paused, element?.currentTime]).toEqual([true, expect.closeTo(0, 1)]);
    await expect.element(time).toHaveTextContent('00:08');
  });

  test.each([false, true])('dragging the bar seeks, and playing stays %s', async (autoPlayVideo) => {
    // A browser may refuse to play sound before the reader has touched the page. This click counts
    // as that touch, so autoplay can start.
    await userEvent.click(document.body, { force: true });
    await open([messageOf(film())], 0, { overlay: { autoPlayVideo } });
    await expect.poll(() => videos()[0]?.duration).toBe(8);
    const bar = gallery.getByLabelText('Image Gallery Footer').getByRole('slider').element();
    const { left, top, width } = bar.getBoundingClientRect();
    // The bar is dragged to 55 percent, which is 4.4 of 8 seconds and so past the 4 checked below.
    // The film pauses during the drag, and afterwards plays again only if it was playing before.
    await drag('mouse', [left + 2, top], [left + width * 0.55, top], () =>
      expect(videos()[0]?.paused).toBe(true),
    );
    await expect.poll(() => videos()[0]?.currentTime).toBeGreaterThan(4);
    expect(videos()[0]?.paused).toBe(!autoPlayVideo);
  });

  test('paging on and a call both pause it, and only neighbours have a player', async () => {
    await open([messageOf(film('a'), film('b'), film('c'))]);
    await button('Play or pause').click();
    // On the first slide only it and the next have a video element. After paging to the second all
    // three do, and each must be paused.
    expect(videos().map(({ paused }) => paused)).toEqual([false, true]);
    await userEvent.keyboard('{ArrowRight}');
    await expect.poll(() => videos().map(({ paused }) => paused)).toEqual([true, true, true]);
    await button('Play or pause').click();
    expect(videos()[1]?.paused).toBe(false);
    interruptAudio();
    expect(videos()[1]?.paused).toBe(true);
  });

  test("a view of the app's own follows its inputs, and may report whole records", async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const Video = vi.fn((_: VideoProps) => null);
    givePhone({ Video });
    await open([messageOf(film())]);
    await expect.poll(() => Video).toHaveBeenCalled();
    const loaded = { durationMillis: 40_000, isLoaded: true, isPlaying: true, positionMillis: 10_000 };
    // Calls the handler from the latest draw, as an earlier one could belong to outdated props,
    // and has the result drawn before returning.
    const report = (status: Partial<PlaybackStatus>) =>
      flushSync(() => Video.mock.lastCall?.[0].onPlaybackStatusUpdate?.(status as PlaybackStatus));

    await button('Play or pause').click();
    expect(Video.mock.lastCall?.[0]).toMatchObject({ paused: false, rate: 1 });
    report(loaded);
    await expect.element(time).toHaveTextContent('00:10');
    // The end puts the film back at its beginning, where the label shows the whole length of 40
    // seconds and not a position.
    report({ ...loaded, didJustFinish: true });
    await expect.element(time).toHaveTextContent('00:40');
    report({ error: 'Broken', isLoaded: false });
    await expect.element(button('Save video')).toBeVisible();
  });

  test('one that the browser refuses to start is not shown as playing', async () => {
    await open([messageOf(film())]);
    await expect.element(time).toHaveTextContent('00:08');
    // Only the first start is refused. The player must fall back to paused, so that the second
    // press starts it; if it still counted as playing, that press would pause it instead.
    vi.spyOn(HTMLMediaElement.prototype, 'play').mockRejectedValueOnce(
      new DOMException('', 'NotAllowedError'),
    );
    await button('Play or pause').click();
    await button('Play or pause').click();
    await expect.poll(() => videos()[0]?.paused).toBe(false);
  });

  test('one of which only the sound can be decoded says that it cannot be shown', async () => {
    const sound = `data:audio/wav;base64,UklGRsQAAABXQVZFZm10IBAAAAABAAEAQB8AAEAfAAABAAgAZGF0YaAAAACA${'gICA'.repeat(53)}`;
    await open([messageOf(video({ asset_url: sound }))]);
    await expect.element(button('Save video')).toBeVisible();
    // The element itself reports no error, since the sound decodes well, so the gallery has to
    // notice by other means that there is no picture. The play button must be gone too.
    expect([videos()[0]?.error, button('Play or pause').query()]).toEqual([null, null]);
  });
});

describe('sharing', () => {
  // Replaces the phone's functions with ones that record their calls. The ids 42 and 77 of user
  // and message reappear in the expected file names.
  async function openWithPhone(attachment: MessageAttachment) {
    const phone = {
      deleteFile: vi.fn(async () => true),
      saveFile: vi.fn(async ({ fileName }: { fileName: string }) => `file:///cache/${fileName}`),
      shareImage: vi.fn(async () => true),
      Video: null,
    };
    replaceHandlers(phone);
    await open([makeMessage({ attachments: [attachment], id: '77', user: { id: '42' } })]);
    return phone;
  }
  // The address has no file ending, so the ending of the saved name must come from the MIME type,
  // or be jpg when there is none.
  const remote = (mime_type?: string) => image({ custom: { mime_type }, image_url: `${location.origin}/a` });

  test.each([
    ['image/png', '42-77-0.png', 'image/png'],
    [undefined, '42-77-0.jpg', 'image/jpeg'],
    ['video/quicktime', '42-77-0.mov', 'video/quicktime'],
  ])('%s is saved as %s, shared and deleted', async (mimeType, name, type) => {
    const { deleteFile, shareImage } = await openWithPhone(remote(mimeType));
    await button('Share').click();
    // Deleting is the step that is polled, because the file must outlast the sharing. Once it has
    // been seen, the share call can be checked without waiting.
    await expect.poll(() => deleteFile.mock.calls).toEqual([[{ uri: `file:///cache/${name}` }]]);
    expect(shareImage.mock.calls).toEqual([[{ type, url: `file:///cache/${name}` }]]);
  });

  test('a local file is neither saved nor deleted, whatever its name holds', async () => {
    // The name contains http, so a search for it anywhere in the address would wrongly take this
    // for a remote file.
    const url = 'file:///photos/http-tour.mp4';
    const { deleteFile, saveFile, shareImage } = await openWithPhone(video({ asset_url: url }));
    await button('Share').click();
    expect(shareImage.mock.calls).toEqual([[{ type: 'video/mp4', url }]]);
    expect([saveFile.mock.calls, deleteFile.mock.calls]).toEqual([[], []]);
  });

  test('after a failed download the button returns, and while the sheet is up it does nothing', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    const { saveFile, shareImage } = await openWithPhone(remote());
    saveFile.mockRejectedValueOnce(new Error('No network'));
    shareImage.mockReturnValue(new Promise(() => {}));
    // The first press fails to save. The second saves and opens a sheet that never closes, so the
    // third does nothing: two saves and one share.
    for (let press = 0; press < 3; press++) await button('Share').click();
    expect([saveFile.mock.calls.length, shareImage.mock.calls.length]).toEqual([2, 1]);
  });
});
