import { Button } from 'react-native';
import { page } from 'vitest/browser';
import { FakeService, fillHistory } from '../../../clients/chat/testing';
import { flick } from '../../../testing/drag';
import { MessageComposer } from '../../composer/MessageComposer';
import { useMessageOperations } from '../../message/useMessageOperations';
import { useMessagePaginator } from '../../root/state-hooks/activeChannel';
import { renderInChannel, setInFront } from '../../testing';
import { MessageList } from './MessageList';

const MISSED = 40;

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

/** Under load the list is still on its way to what was missed, and must get there all the same. */
const scroll = () => page.getByTestId('message-flat-list').element().dispatchEvent(new WheelEvent('wheel'));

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
  ['scrolls', scroll],
  ['presses a message', press],
])('who comes back and %s has read the chat, and what is answered, too', async (_, act) => {
  const { channel, say } = await openAfterPocket();
  expect(channel.countUnread()).toBe(MISSED);
  await act();
  await expect.poll(() => channel.countUnread()).toBe(0);
  await expect.element(page.getByTestId('unread-messages-notification')).toBeVisible();

  say('There you are');
  await expect.element(page.getByText('There you are')).toBeInViewport();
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
