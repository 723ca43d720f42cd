/*
 * Draws attachments in a browser and checks which view each kind gets, what a press opens or
 * reports, and when a changed attachment is drawn again. Most tests go through `show`, which puts
 * the attachments into a message without text. Opening is observed on a mocked `window.open`, so
 * that no page is loaded. The spies are restored after each test.
 */
import { useState } from 'react';
import { Text } from 'react-native';
import { page } from 'vitest/browser';
import type { MessageAttachment } from '../../clients/chat';
import { makeAttachment, makeMessage } from '../../clients/chat/testing';
import { drag } from '../../testing/drag';
import { slowHand } from '../../testing/slowHand';
import { renderInChannel, renderMessage } from '../testing';
import { replaceHandlers } from '../testing/fakeSound';
import { Attachment } from './Attachment';
import { getFileIconName } from './files/getFileIconName';
import { URLPreview } from './links/URLPreview';

const { file, image, link, video, voiceRecording } = makeAttachment;

const show = (attachments: MessageAttachment[], options?: Parameters<typeof renderMessage>[1]) =>
  renderMessage({ groupStyles: ['single'], message: makeMessage({ attachments, text: '' }) }, options);
const watchOpening = () => vi.spyOn(window, 'open').mockReturnValue(null);

afterEach(() => vi.restoreAllMocks());

test.each([
  ['a file', file(), 'file-attachment', 'Train tickets.pdf2.4 MB', 'https://files.example/tickets.pdf'],
  [
    'a video without a player',
    video(),
    'file-attachment',
    'first-steps.mp40:42',
    'https://files.example/first-steps.mp4',
  ],
  [
    'a recording without a player',
    voiceRecording(),
    'file-attachment',
    'audio_recording.aac0:12',
    'https://files.example/recording.aac',
  ],
  [
    'a link',
    link({ title_link: 'https://other.example' }),
    'card-attachment',
    'https://recipes.example/apple-pie',
    'https://recipes.example/apple-pie',
  ],
  [
    'a picture with a title link',
    image({ title_link: 'lake.example' }),
    'card-attachment',
    'lake.example',
    'http://lake.example/',
  ],
])('%s is a card that opens', async (_, attachment, testId, text, address) => {
  const open = watchOpening();
  // Takes both players away, so that the video and the recording fall through to the file card.
  replaceHandlers({ Sound: null, Video: null });
  await show([attachment]);

  await expect.element(page.getByTestId(testId)).toHaveTextContent(text);
  await page.getByTestId(testId).click();
  // Polled, because the opening may follow a little after the click has returned.
  await expect.poll(() => open.mock.calls.map(([url]) => url)).toEqual([address]);
});

test.each(['finger', 'mouse'])('a double tap of a %s opens a file once', async (pointer) => {
  const open = watchOpening();
  await show([file()]);
  const card = page.getByTestId('file-attachment');
  if (pointer === 'mouse') await card.dblClick();
  else {
    const tap = slowHand();
    await tap(await tap(card), 300);
  }
  await expect.poll(() => open.mock.calls).toHaveLength(1);
  // Shows that the card only ignored the second tap of a pair and still opens on a later press.
  await card.click();
  await expect.poll(() => open.mock.calls).toHaveLength(2);
});

// In the first address the two slashes look like the start of a host, but a script would read them
// as a comment that ends at the encoded line break.
test.each([
  ['file-attachment', file({ asset_url: 'javascript://%0Aalert(1)' })],
  ['card-attachment', link({ og_scrape_url: 'javascript:alert(1)' })],
])('a script behind a %s is not run', async (testId, attachment) => {
  const open = watchOpening();
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  await show([attachment]);

  await page.getByTestId(testId).click();
  // Waiting for the warning shows that the press has been dealt with. Otherwise the check that
  // nothing was opened could pass too early.
  await expect.poll(() => warn.mock.lastCall?.[0]).toContain("Don't know how to open URI");
  expect(open).not.toHaveBeenCalled();
});

test("the app's handler hears of a press and decides whether the link opens", async () => {
  const open = watchOpening();
  const onPressMessage = vi.fn();
  await show([link()], { props: { onPressMessage } });

  await page.getByTestId('card-attachment').click();
  expect(onPressMessage.mock.calls).toMatchObject([
    [{ additionalInfo: { url: link().og_scrape_url }, emitter: 'urlPreview' }],
  ]);
  expect(open).not.toHaveBeenCalled();
  // With a handler from the app the link stays closed until that handler calls `defaultHandler`,
  // which the test does here by hand.
  await onPressMessage.mock.lastCall?.[0].defaultHandler();
  expect(open).toHaveBeenCalledOnce();
});

test.each([
  ['full', 240],
  ['compact', 72],
] as const)('a %s link card keeps its measures under long texts', async (urlPreviewType, height) => {
  // Ten characters repeated 40 times make 400, far more than a card of 256 pixels can show on its
  // lines.
  const long = 'apple pie '.repeat(40);
  await show([link({ og_scrape_url: `https://a.example/${long}`, text: long, title: long })], {
    props: { urlPreviewType },
  });
  expect(page.getByTestId('card-attachment').element().getBoundingClientRect()).toMatchObject({
    height,
    width: 256,
  });
});

// The address 'data:,' holds no picture, so loading fails without a network and the error
// indicator is drawn in its place.
test.each([
  ['fileAttachment', file(), page.getByTestId('file-attachment')],
  ['urlPreview', link(), page.getByTestId('card-attachment')],
  ['gallery', image(), page.getByTestId('gallery-container')],
  ['failed-image', image({ image_url: 'data:,' }), page.getByLabelText('Image Loading Error Indicator')],
])('a long press reaches the message as "%s" and opens nothing', async (emitter, attachment, target) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const open = watchOpening();
  const onLongPressMessage = vi.fn();
  await show([attachment], { props: { onLongPressMessage } });
  await expect.element(target).toBeVisible();

  const { x, y } = target.element().getBoundingClientRect();
  const point = [x + 30, y + 30] as const;
  // Start and end are the same point, so this is a press without movement, and the callback waits
  // until the message has heard of it.
  await drag('mouse', point, point, () => vi.waitUntil(() => onLongPressMessage.mock.lastCall, 10_000));
  expect(onLongPressMessage.mock.calls).toMatchObject([[{ emitter }]]);
  expect(open).not.toHaveBeenCalled();
});

// Only an equality test that answers true holds the old card, and only while the file stays the
// same. In the last row the address changes too, so the card is drawn again despite the test.
test.each([
  [{ title: 'b.pdf' }, undefined, 'b.pdf'],
  [{ title: 'b.pdf' }, (): boolean => false, 'b.pdf'],
  [{ title: 'b.pdf' }, (): boolean => true, 'a.pdf'],
  [{ asset_url: 'https://files.example/b.pdf', title: 'b.pdf' }, (): boolean => true, 'b.pdf'],
])(
  'after the change %o, with the equality test %s, the card shows %s',
  async (change, isAttachmentEqual, title) => {
    function Changing() {
      const [attachment, setAttachment] = useState(() => file({ title: 'a.pdf' }));
      return (
        <>
          <Text onPress={() => setAttachment({ ...attachment, ...change })}>Holds {attachment.title}</Text>
          <Attachment attachment={attachment} />
        </>
      );
    }
    await renderInChannel(<Changing />, { props: { isAttachmentEqual } });
    await page.getByText('Holds a.pdf').click();
    // The parent's own text shows that the change has arrived. Without this wait, a card that
    // still says 'a.pdf' would prove nothing.
    await expect.element(page.getByText('Holds b.pdf')).toBeVisible();
    await expect.element(page.getByTestId('file-attachment')).toHaveTextContent(title);
  },
);

// No kind matches, so the attachment reaches the last branch of the choice.
test('an attachment of an unknown kind says so', async () => {
  await show([{ type: 'hologram' }]);
  await expect.element(page.getByText('Unsupported Attachment')).toBeVisible();
});

// The names 'constructor' and '__proto__' exist on ordinary objects, so a careless lookup by key
// would find something for them. They must end at the general icon like any unknown type.
test.each([
  ['application/pdf', 'PDF'],
  ['audio/AMR-WB', 'Audio'],
  ['video/quicktime', 'Video'],
  ['text/plain', 'Code'],
  ['AUDIO/MPEG', 'OtherFileIcon'],
  ['constructor', 'OtherFileIcon'],
  ['__proto__', 'OtherFileIcon'],
  [undefined, 'OtherFileIcon'],
])('the type %s has the icon %s', (mimeType, icon) => {
  expect(getFileIconName(mimeType)).toBe(icon);
});

test("a link card draws its cover with the caller's image component", async () => {
  const ImageComponent = () => <Text>Own cover</Text>;
  const attachment = { image_url: 'https://a.example/c.jpg', og_scrape_url: 'https://a.example', title: 'A' };
  await renderInChannel(<URLPreview attachment={attachment} ImageComponent={ImageComponent} />);
  await expect.element(page.getByText('Own cover')).toBeInTheDocument();
});
