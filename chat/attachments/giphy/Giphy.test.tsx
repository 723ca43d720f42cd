/*
 * Renders messages with a single animated-image attachment in a real browser and checks the card's
 * picture, its size, its presses and its action buttons. Attachments come from a helper that gives
 * the rendition and the still picture different addresses, so the drawn source tells which one was
 * chosen.
 */
import { page } from 'vitest/browser';
import type { MessageAttachment } from '../../../clients/chat';
import { makeAttachment, makeMessage } from '../../../clients/chat/testing';
import { renderMessage } from '../../testing';

const [still = '', moving = ''] = [1, 2].map((seed) => makeAttachment.image({ seed }).image_url);
const sized = (width: string | number, height: string | number): MessageAttachment => ({
  giphy: { fixed_height: { height, url: moving, width } },
  thumb_url: still,
  type: 'giphy',
});
const show = (attachment: MessageAttachment, options?: Parameters<typeof renderMessage>[1]) =>
  renderMessage({ message: makeMessage({ attachments: [attachment], text: '' }) }, options);
const card = page.getByTestId('giphy-attachment');

// Each row gives an attachment, the expected source and the expected width and height. A rendition
// of 512 by 200 is halved to 256 by 100 to fit the card. Rows without a usable size expect the
// fallback of 256 by 192, and the first row passes its size as strings.
test.each<[string, MessageAttachment, string, number[]]>([
  ['its rendition', sized('200', '150'), moving, [200, 150]],
  ['one that is a link too', { ...sized(200, 150), og_scrape_url: 'https://a.example' }, moving, [200, 150]],
  ['one wider than a card', sized(512, 200), moving, [256, 100]],
  ['one without that rendition', { ...sized(1, 1), giphy: {} }, still, [256, 192]],
  ['one of unknown size', { image_url: still, type: 'imgur' }, still, [256, 192]],
])('draws %s', async (_, attachment, uri, size) => {
  await show(attachment);
  const { height, width } = card.element().getBoundingClientRect();
  expect([width, height]).toEqual(size);
  expect(card.element().querySelector('img')?.getAttribute('src')).toBe(uri);
  await expect.element(card).toHaveTextContent('GIPHY');
});

// The rendition still has an address here, but the card asks for a still or an image address
// before it draws anything.
test('renditions alone draw nothing', async () => {
  await show({ ...sized(200, 150), thumb_url: undefined });
  expect(card.query()).toBeNull();
});

test("a press is the message's", async () => {
  const onPressMessage = vi.fn();
  await show(sized(200, 150), { props: { onPressMessage } });
  await card.click();
  await expect.poll(() => onPressMessage.mock.lastCall?.[0].emitter).toBe('giphy');
});

test('an action goes to the service once, also at a double tap, unless it has no name', async () => {
  const actions = [
    { name: '', text: 'Shuffle', value: 'shuffle' },
    { name: 'choice', text: 'Send', value: 'send' },
    { name: 'choice', text: 'Cancel', value: 'cancel' },
  ];
  const { channel } = await show({ ...sized(200, 150), actions });
  // The promise never settles, so the first action stays under way for the rest of the test and
  // the second click of the double tap must be refused.
  const sendAction = vi.spyOn(channel, 'sendAction').mockReturnValue(new Promise(() => {}));
  await expect.element(page.getByTestId('giphy-action-attachment')).toHaveTextContent('Only visible to you');
  await page.getByTestId('shuffle-action-button').click();
  await page.getByTestId('send-action-button').dblClick();
  // Another value is not held back by the pending one, so this call is expected too.
  await page.getByTestId('cancel-action-button').click();
  expect(sendAction.mock.calls.map(([, action]) => action)).toEqual([
    { choice: 'send' },
    { choice: 'cancel' },
  ]);
});
