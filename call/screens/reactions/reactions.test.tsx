/*
 * Checks the reactions button and its picker in a browser, from opening to what the call service
 * is asked to send. The button sits in a row 500 below the top, which leaves room for the column
 * above it, and the row's start padding sets its horizontal place.
 */
import { View } from 'react-native';
import { page } from 'vitest/browser';
import { button, buttonNames, showCall } from '../../testing';
import { ReactionsButton, type ReactionsButtonProps } from './ReactionsButton';

const picker = page.getByTestId('reactions-picker');

const inBar = (props?: ReactionsButtonProps, gap = 100) => (
  <View style={{ flexDirection: 'row', marginTop: 500, paddingStart: gap }}>
    <ReactionsButton {...props} />
  </View>
);

test('the picker stands on the button, also when that has moved', async () => {
  const { rerender } = await showCall(inBar());
  // Gives the first layout report time to arrive, so that the change after it is one of position
  // alone.
  await new Promise(requestAnimationFrame);
  rerender(inBar({}, 200));
  await button('Send a reaction').click();
  await expect.element(picker).toBeVisible();
  const { bottom, height, left, width } = picker.element().getBoundingClientRect();
  // Seven emoji at a width of 44 make 4 + 7 × (4 + 35.2) = 278.4, and the bottom edge meets the
  // button's top at 500.
  expect([left, bottom, width, height]).toEqual(
    [200, 500, 44, 278.4].map((value) => expect.closeTo(value, 1)),
  );
  expect(picker.element().textContent).toBe('🤣👍🚀👎🎉🙌✋');
});

test('an emoji that is pressed twice is sent once, without its icon, and the picker closes', async () => {
  const { service } = await showCall(inBar());
  await button('Send a reaction').click();
  await button('✋').dblClick();
  await expect.element(picker).not.toBeInTheDocument();
  expect(service.asked('sendReaction').map(({ reaction }) => reaction)).toEqual([
    { type: 'raised-hand', emoji_code: ':raised-hand:', custom: {} },
  ]);
});

test('a refused reaction is logged, and the picker closes all the same', async () => {
  const supportedReactions = [{ type: 'reaction', emoji_code: ':cake:', custom: {}, icon: '🎂' }] as const;
  const { logs, service } = await showCall(inBar({ supportedReactions }));
  // The service refuses the request, yet closing does not wait for the answer.
  service.refusals.sendReaction = 'No.';
  await button('Send a reaction').click();
  await button('🎂').click();
  await expect.element(picker).not.toBeInTheDocument();
  expect(logs).toContain('error: Error on onClose-sendReaction');
});

test('an open picker outlasts the right to react, and a press on the dimmer sends nothing', async () => {
  const { service } = await showCall(inBar());
  await button('Send a reaction').click();
  await expect.element(picker).toBeVisible();
  // Takes away the button but not the picker, whose open state lives outside the restricted part.
  service.setCapabilities([]);
  await expect.element(button('Send a reaction')).not.toBeInTheDocument();
  await button('Close reactions').click();
  await expect.poll(buttonNames).toEqual([]);
  expect(service.asked('sendReaction')).toEqual([]);
});

test('a handler takes the place of the picker', async () => {
  const onPressHandler = vi.fn();
  await showCall(inBar({ onPressHandler }));
  await button('Send a reaction').click();
  // The handler is called once without arguments, and no picker is there.
  expect([onPressHandler.mock.calls, picker.query()]).toEqual([[[]], null]);
});
