import { Button } from 'react-native';
import { page } from 'vitest/browser';
import { FakeService, fillHistory } from '../../../clients/chat/testing';
import { flick } from '../../../testing/drag';
import { painted } from '../../../testing/painted';
import { MessageComposer } from '../../composer/MessageComposer';
import { useMessageOperations } from '../../message/useMessageOperations';
import { useMessagePaginator } from '../../root/state-hooks/activeChannel';
import { renderInChannel, setInFront } from '../../testing';
import { MessageList } from './MessageList';

const MISSED = 60;

function ReactionButton() {
  const { sendReaction } = useMessageOperations();
  const { latestMessage } = useMessagePaginator();
  return <Button onPress={() => void sendReaction('love', latestMessage!.id)} title="React" />;
}

/** A chat that came back to the front with many new messages, at the newest of them. */
async function openAfterPocket() {
  const service = new FakeService();
  const cid = service.addChat({ with: ['ben'] });
  fillHistory(service, cid, 40);
  const chat = await renderInChannel(
    <>
      <ReactionButton />
      <MessageList />
      <MessageComposer />
    </>,
    { cid, service },
  );
  const { messagePaginator } = chat.channel;
  await expect.poll(() => messagePaginator.isViewingLive).toBe(true);
  setInFront(false);
  for (let count = 1; count <= MISSED; count++) service.say(cid, 'ben', `Missed ${count}`);
  setInFront(true);
  await expect.element(page.getByText(`Missed ${MISSED}`, { exact: true })).toBeInViewport();
  await expect.poll(() => messagePaginator.isViewingLive).toBe(true);
  return { ...chat, say: (text: string) => service.say(cid, 'ben', text) };
}

const textBox = page.getByRole('textbox');

async function answer() {
  await textBox.fill('Here I am');
  await page.getByTestId('send-button').click();
}

async function scrollBy(points: number) {
  const list = page.getByTestId('message-flat-list').element();
  list.dispatchEvent(new WheelEvent('wheel'));
  list.scrollTop += points;
  await painted();
}

function isFirstShown() {
  const [first] = page.getByText('Missed 1', { exact: true }).elements();
  return first !== undefined && first.getBoundingClientRect().top > 0;
}

const notice = page.getByTestId('unread-messages-notification');
const goToFirst = () => page.getByTestId('unread-messages-notification-button').click();

async function rest() {
  for (let frame = 0; frame < 30; frame++) await painted();
}

/** The runner's own click would first scroll the list to a message that still moves, and leave it there. */
function press() {
  const message = page.getByText(`Missed ${MISSED - 3}`, { exact: true }).element();
  const { height, width, x, y } = message.getBoundingClientRect();
  const middle = [x + width / 2, y + height / 2] as const;
  return flick(middle, middle);
}

test.each<[string, () => unknown]>([
  ['types', () => textBox.fill('Here')],
  ['writes', answer],
  ['reacts', () => page.getByRole('button', { name: 'React' }).click()],
])('who comes back and %s has read the chat, and what is answered, too', async (_, act) => {
  const { channel, say } = await openAfterPocket();
  expect(channel.countUnread()).toBe(MISSED);
  await act();
  await expect.poll(() => channel.countUnread()).toBe(0);
  await expect.element(notice).toBeVisible();

  say('There you are');
  await expect.element(page.getByText('There you are')).toBeInViewport();
  await expect.poll(() => channel.countUnread()).toBe(0);
});

test.each<[string, () => unknown]>([
  ['scrolls', () => scrollBy(-200)],
  ['presses a message', press],
  ['is led to the first', goToFirst],
])('who comes back and %s has not read what was never on screen', async (_, act) => {
  const { channel } = await openAfterPocket();
  await act();
  await rest();
  expect(channel.countUnread()).toBe(MISSED);
});

test('who comes back and scrolls up to the first has read the chat', async () => {
  const { channel } = await openAfterPocket();
  for (let step = 0; step < 30 && !isFirstShown(); step++) await scrollBy(-200);
  await expect.poll(() => channel.countUnread()).toBe(0);
});

test('who closes the notice on the way down is rid of it, and reads the rest at the end', async () => {
  const { channel } = await openAfterPocket();
  await goToFirst();
  await expect.poll(isFirstShown).toBe(true);
  await rest();
  for (let step = 0; step < 3; step++) await scrollBy(200);
  await page.getByTestId('unread-messages-notification-dismiss-button').click();
  await scrollBy(200);
  await rest();
  expect(notice.query()).toBeNull();
  expect(channel.countUnread()).toBe(MISSED);
  for (let step = 0; step < 30; step++) await scrollBy(200);
  await expect.poll(() => channel.countUnread()).toBe(0);
});

test.each([
  ['on ten minutes ago', 10],
  ['on before its clock was put back', -60],
])('what comes to a screen that somebody left %s is read once they are back', async (_, minutes) => {
  const service = new FakeService();
  const cid = service.addChat({ with: ['ben'] });
  const { channel } = await renderInChannel(<MessageList />, { cid, service });
  const say = async (text: string) => {
    service.say(cid, 'ben', text);
    await expect.element(page.getByText(text)).toBeInViewport();
  };
  await say('Are you coming?');
  await expect.poll(() => channel.countUnread()).toBe(0);
  const { now } = Date;
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now() + minutes * 60_000);
  onTestFinished(() => clock.mockRestore());

  await say('We are waiting');
  await say('Hello?');
  expect(channel.countUnread()).toBe(2);
  window.dispatchEvent(new PointerEvent('pointermove'));
  await expect.poll(() => channel.countUnread()).toBe(0);
});
