import { TextInput } from 'react-native';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { FAMILY_CID } from '../../../clients/chat/testing';
import { flushSync, render, renderInChannel, setOnline } from '../../testing';
import { NetworkDownIndicator } from './NetworkDownIndicator';
import { ScrollToBottomButton } from './ScrollToBottomButton';
import { StickyHeader } from './StickyHeader';
import { UnreadMessagesNotification } from './UnreadMessagesNotification';

const jumpButton = page.getByTestId('unread-messages-notification-button');
const dismissButton = page.getByRole('button', { name: 'Dismiss the unread notice' });

test('whoever was turned away does not wait for a connection', async () => {
  const { client } = await renderInChannel(<NetworkDownIndicator />);
  const refusal = new Error('You are signed out. Sign in again.');
  flushSync(() => client.wsConnection.state.next({ isHealthy: false, refusal }));
  await expect.element(page.getByTestId('error-notification')).toHaveTextContent('You are signed out');
});

test('the strip tells a missing network from a missing connection, and goes when both are back', async () => {
  const { service } = await renderInChannel(<NetworkDownIndicator />);
  const strip = page.getByTestId('error-notification');
  expect(strip.query()).toBeNull();

  service.cut();
  setOnline(false);
  await expect.element(strip).toHaveTextContent('Waiting for network...');
  setOnline(true);
  await expect.element(strip).toHaveTextContent('Reconnecting...');
  service.restore();
  await expect.element(strip).not.toBeInTheDocument();
});

test('the button to the newest message shows and speaks the live unread count', async () => {
  const onPress = vi.fn();
  const { service } = await renderInChannel(<ScrollToBottomButton onPress={onPress} />);
  await page.getByRole('button', { name: 'Go to the newest message', exact: true }).click();
  expect(onPress).toHaveBeenCalledOnce();
  expect(page.getByTestId('unread-count').query()).toBeNull();

  service.say(FAMILY_CID, 'ben', 'Hello');
  await expect.element(page.getByRole('button', { name: 'Go to the newest message, 1 new' })).toBeVisible();
  await expect.element(page.getByTestId('unread-count')).toHaveTextContent('1');
});

test('going to the newest message leaves the focus in the text box', async () => {
  await renderInChannel(
    <>
      <ScrollToBottomButton />
      <TextInput autoFocus testID="text-box" />
    </>,
  );
  await page.getByTestId('scroll-to-bottom-button').click();
  await expect.element(page.getByTestId('text-box')).toHaveFocus();
});

test('the unread notice jumps to the first unread message, or marks the chat read', async () => {
  const markRead = vi.fn();
  const { channel, service } = await renderInChannel(<UnreadMessagesNotification markRead={markRead} />);
  await expect.element(jumpButton).toHaveTextContent('2 unread');

  await jumpButton.click();
  const { signal } = channel.messagePaginator.messageFocusSignal.getLatestValue();
  expect(signal?.messageId).toBe(service.messagesOf(FAMILY_CID).at(-2)?.id);
  await dismissButton.click();
  expect(markRead.mock.calls).toEqual([[]]);
});

test("the caller's handlers take the place of the notice's own work", async () => {
  const handlers = { markRead: vi.fn(), onCloseHandler: vi.fn(), onPressHandler: vi.fn() };
  const { channel } = await renderInChannel(<UnreadMessagesNotification {...handlers} />, {
    cid: 'messaging:trip',
  });
  await expect.element(jumpButton).toHaveTextContent('Unread Messages');

  await jumpButton.click();
  await dismissButton.click();
  expect(Object.values(handlers).map(({ mock }) => mock.calls.length)).toEqual([0, 1, 1]);
  expect(channel.messagePaginator.messageFocusSignal.getLatestValue().signal).toBeUndefined();
});

test.each([
  { props: { date: new Date(2020, 2, 5) }, text: 'March 5' },
  { props: { date: new Date(2020, 2, 5), dateString: 'Long ago' }, text: 'Long ago' },
  { props: { dateString: 'Long ago' }, text: '' },
])('the floating date of $props is "$text"', ({ props, text }) => {
  render(
    <div data-testid="place">
      <StickyHeader {...props} />
    </div>,
  );
  expect(page.getByTestId('place').element().textContent).toBe(text);
});
