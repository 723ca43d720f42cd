/*
 * Draws whole messages in a browser and checks what their gallery shows while pictures load, fail,
 * are reloaded or come back with a reused row. Remote pictures are replaced by a plain element
 * whose load and error handlers the test calls itself, so the moment of each outcome is under its
 * control. Local pictures are still drawn as real `img` elements, which is how the tests tell a
 * local file from the service's copy. Later tests cover the count on the last tile, the order of
 * the media and what a press on a video does.
 */
import type { ImageErrorEvent, ImageLoadEvent, ImageProps, ImageURISource } from 'react-native';
import { page } from 'vitest/browser';
import { generateRandomId, type MessageAttachment } from '../../../clients/chat';
import { makeAttachment, makeLocalAttachment, makeMessage, people } from '../../../clients/chat/testing';
import { renderMessage } from '../../testing';
import { replaceHandlers } from '../../testing/fakeSound';

const { image, video } = makeAttachment;
const shimmer = page.getByLabelText('Image Loading Indicator');
const failure = page.getByLabelText('Image Loading Error Indicator');
const block = page.getByTestId('gallery-container');

/**
 * A new id in each address keeps pictures apart, since one that has loaded before is expected to
 * be drawn without a shimmer.
 */
const storedAddress = () => `https://circle.example/files/${generateRandomId()}/a.jpg?oh=900&ow=1200`;
const messageOf = (...attachments: MessageAttachment[]) =>
  makeMessage({ attachments, id: 'photos', text: '', user: people.anna });
/**
 * The replaced remote picture is a `div`, so it is not among these.
 */
const painted = () => [...block.element().querySelectorAll('img')];

/** Remote pictures load when the test says so. */
async function show(...attachments: MessageAttachment[]) {
  // Holds the props of the remote picture that was drawn last. With several pictures in the
  // message, `load` and `fail` therefore reach just that one.
  let asked: ImageProps | undefined;
  function ImageComponent(props: ImageProps) {
    asked = props;
    return <div data-testid="remote" data-uri={(props.source as ImageURISource).uri} />;
  }
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const view = await renderMessage(
    { groupStyles: ['single'], message: messageOf(...attachments) },
    { components: { ImageComponent } },
  );
  return {
    ...view,
    // The handler is looked up at the time of the call, so after a redraw it belongs to the
    // picture now shown. Before any remote picture is drawn the call does nothing.
    fail: () => asked?.onError?.({ nativeEvent: { error: 'Gone' } } as ImageErrorEvent),
    load: () => asked?.onLoad?.({} as ImageLoadEvent),
  };
}

afterEach(() => vi.restoreAllMocks());

test('a picture has its place while it loads, when it fails and when it is loaded again', async () => {
  const { fail, load } = await show(image({ height: 1080, image_url: storedAddress(), width: 1920 }));
  const place = block.element().getBoundingClientRect();
  // The ratio is 1920 ÷ 1080 = 1.78, so at a width of 256 the height is 256 ÷ 1.78 = 144.
  expect(place).toMatchObject({ height: 144, width: 256 });
  await expect.element(shimmer).toBeVisible();

  fail();
  await failure.click();
  await expect.element(shimmer).toBeVisible();
  load();
  await expect.element(shimmer).not.toBeInTheDocument();
  expect(failure.query()).toBeNull();
  // The block is measured again after the whole round of failing and reloading, because a change
  // of size would move the messages around it.
  expect(block.element().getBoundingClientRect()).toEqual(place);
});

test('a press goes to the picture under its shimmer, which may be gone before the finger is', async () => {
  await show(image({ image_url: storedAddress() }));
  await expect.element(shimmer).toBeVisible();
  const { height, left, top, width } = shimmer.element().getBoundingClientRect();
  // `elementFromPoint` passes over elements without pointer events, so it finds what a real press
  // in the middle of the shimmer would hit.
  const pressed = document.elementFromPoint(left + width / 2, top + height / 2);
  expect([block.element().contains(pressed), shimmer.element().contains(pressed)]).toEqual([true, false]);
});

test('a reused row does not pass the failure of one picture on to another', async () => {
  const good = image({ image_url: storedAddress() });
  const { fail, load, redraw } = await show(good);
  await expect.element(shimmer).toBeVisible();
  load();
  await expect.element(shimmer).not.toBeInTheDocument();
  // The second picture takes over the row of the first. Its failure has to be gone again when the
  // first address returns.
  redraw({ message: messageOf(image({ image_url: storedAddress() })) });
  await expect.element(shimmer).toBeVisible();
  fail();
  await expect.element(failure).toBeVisible();
  redraw({ message: messageOf(good) });
  await expect.element(failure).not.toBeInTheDocument();
});

test('a picture that loads just as its shimmer is due is not left under it', async () => {
  const timers = vi.spyOn(window, 'setTimeout');
  const { load } = await show(image({ image_url: storedAddress() }));
  await expect.element(shimmer).toBeVisible();
  // Picks out the callbacks that were set with a delay of 150 ms, so that they can be run again at
  // a moment the test chooses.
  const due = timers.mock.calls.filter(([, ms]) => ms === 150);
  timers.mockRestore();
  // Without a callback the loop below would do nothing and the test would pass without having
  // tried the late timer.
  expect(due).not.toHaveLength(0);

  load();
  // Runs the callbacks after the load, as happens when a timer comes due just too late to be
  // cleared. None of them may bring the shimmer back.
  for (const [fire] of due) (fire as () => void)();
  await expect.element(shimmer).not.toBeInTheDocument();
});

test('a picture that was loaded does not shimmer when its row comes back', async () => {
  const [seen, unseen] = [storedAddress(), storedAddress()];
  const { load, redraw } = await show(image({ image_url: seen }), image({ image_url: seen }));
  load();
  // Takes the row away entirely, so what is known about the first address has to outlast its
  // views.
  redraw(null);
  redraw({ message: messageOf(image({ image_url: seen }), image({ image_url: unseen })) });

  // Waiting for the shimmer of the new picture first gives the other one the same time to show its
  // own. Counting at once could find none and prove nothing.
  await expect
    .element(page.getByTestId('gallery-row-1').getByLabelText('Image Loading Indicator'))
    .toBeVisible();
  expect(shimmer.elements()).toHaveLength(1);
});

describe('an own photo', () => {
  async function sendPhoto(local = makeLocalAttachment()) {
    const view = await show(local);
    // The element itself is kept, so that a test can tell a view that lived on from a new one with
    // the same picture.
    const element = painted()[0];
    vi.spyOn(view.service, 'upload').mockResolvedValue({ file: storedAddress(), size: 1 });
    // `localMetadata` stays out of the message, as the message now stands for the stored photo.
    const { localMetadata, ...stored } = await view.client.uploadManager.upload(local);
    const message = messageOf(stored);
    view.redraw({ message });
    // From here on the service's copy is being drawn but has not loaded, which is the state the
    // tests below start from.
    await expect
      .element(page.getByTestId('remote'))
      .toHaveAttribute('data-uri', expect.stringContaining('resize=crop'));
    return { ...view, element, localUri: localMetadata.file.uri, message };
  }

  test("stays in view until the service's copy has loaded", async () => {
    const { element, load } = await sendPhoto();
    expect(painted()).toHaveLength(1);
    // Compared by identity: a view that was made anew could flash even though it shows the same
    // file.
    expect(painted()[0]).toBe(element);

    load();
    await expect.poll(painted).toEqual([]);
  });

  test('is there in the first frame of a row that comes back, and stays if the copy fails', async () => {
    const { fail, localUri, message, redraw } = await sendPhoto();
    redraw(null);
    redraw({ message });
    // Read without waiting, because a retrying assertion would also pass if the picture came a
    // frame late.
    expect(painted().map(({ src }) => src)).toEqual([localUri]);

    fail();
    await expect.element(page.getByTestId('remote')).not.toBeInTheDocument();
    // The local file still shows the photo, so neither the offer to reload nor a shimmer may cover
    // it.
    expect([painted().length, failure.query(), shimmer.query()]).toEqual([1, null, null]);
  });

  test('offers to load again when neither its file nor the copy can be read', async () => {
    // This address cannot be decoded as a picture, so the local file fails by itself and `fail`
    // adds the failure of the copy.
    const { fail } = await sendPhoto(makeLocalAttachment('finished', { uri: 'data:image/jpeg,damaged' }));
    fail();
    await expect.element(failure).toBeVisible();
  });
});

// With seven pictures 7 − 4 = 3 are left over, which gives "+3". With four nothing is left over
// and the tile has no text.
test.each([
  [4, ''],
  [7, '+3'],
])('of %i pictures four get a tile, the last with the text "%s"', async (count, text) => {
  await show(...Array.from({ length: count }, (_, seed) => image({ seed })));
  expect(painted()).toHaveLength(4);
  expect(block.element().textContent).toBe(text);
  const last = page.getByTestId('gallery-row-1-item-1');
  await expect.element(last).toHaveAccessibleName(`Picture ${text}`.trim());
  expect(last.element().textContent).toBe(text);
});

test('videos follow the pictures, and without a player a press opens them outside', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  // The video is passed first on purpose, yet the picture is expected in the first row.
  await show(video(), image());
  // Replacing the player after the drawing is early enough, because the tile asks for it when it
  // is pressed.
  replaceHandlers({ Video: null });

  await expect
    .element(page.getByTestId('gallery-row-0').getByRole('button', { name: 'Picture' }))
    .toBeVisible();
  await page.getByTestId('gallery-row-1').getByRole('button', { name: 'Video' }).click();
  await expect.poll(() => open.mock.calls.map(([url]) => url)).toEqual([video().asset_url]);
  expect(page.getByTestId('image-gallery').query()).toBeNull();
});
