/*
 * Runs the thread screen, with its message list and composer, against the fake chat service. The
 * tests make requests fail, put the app in the background or swap the thread, and then compare the
 * page with the thread's own state. `setUp` opens the channel first, because `addThread` waits for
 * the parent message to arrive in that channel's paginator.
 */
import { StrictMode } from 'react';
import { page } from 'vitest/browser';
import { FAMILY_CID } from '../../../clients/chat/testing';
import { MessageComposer } from '../../composer/MessageComposer';
import { connectClient, render, setInFront } from '../../testing';
import { MessageList } from '../list/MessageList';
import { Thread, type ThreadProps } from './Thread';

async function setUp() {
  const { client, open, service } = await connectClient();
  const channel = await open();
  const reply = (parent_id: string, text: string) => service.say(FAMILY_CID, 'ben', { parent_id, text });
  async function addThread(text: string, count: number) {
    const { id } = service.say(FAMILY_CID, 'rose', text);
    const replies = Array.from({ length: count }, (_, index) => reply(id, `${text} ${index + 1}`));
    // With a count of 0 this passes even before the message has arrived, because of the fallback
    // to 0. The next poll covers that case, and only after it is the `!` below justified.
    await expect.poll(() => channel.messagePaginator.getItem(id)?.reply_count ?? 0).toBe(count);
    await expect.poll(() => channel.messagePaginator.getItem(id)).toBeDefined();
    const thread = client.threads.ensure({ channel, parentMessage: channel.messagePaginator.getItem(id)! });
    return { replies, thread };
  }
  return { addThread, client, reply, service };
}

/**
 * In development StrictMode runs each effect, its clean-up and the effect again on mounting. The
 * counts of requests and of `onThreadDismount` calls below therefore also show that this doubling
 * has no effect.
 */
const screenOf = (props: ThreadProps) => (
  <StrictMode>
    <Thread {...props}>
      <MessageList />
      <MessageComposer />
    </Thread>
  </StrictMode>
);

const footer = page.getByTestId('thread-footer-component');
const shows = (text: string) => expect.element(page.getByText(text, { exact: true })).toBeInViewport();
/**
 * `anna` is the user of the connected client.
 */
const unreadOf = ({ state }: ThreadProps['thread']) => state.getLatestValue().read.anna?.unreadMessageCount;

test('the parent and the count stand above the replies, which come with one request', async () => {
  const { addThread, client, reply, service } = await setUp();
  const { thread } = await addThread('Picnic', 0);
  render(screenOf({ thread }), { client });
  await expect.element(footer).toHaveTextContent(/Picnic.*0 Replies/);
  reply(thread.id, 'Yes');
  await shows('Yes');
  await shows('1 Reply');
  await shows('Also send to channel');
  // The one `getThread` answer has to bring the replies too, so no `queryMessages` may follow.
  expect([service.callsOf('getThread').length, service.callsOf('queryMessages').length]).toEqual([1, 0]);
});

test('a failed first page leaves only the error, and a press asks again', async () => {
  const { addThread, client, service } = await setUp();
  const { thread } = await addThread('Picnic', 2);
  // Keeps the expected warning out of the output and lets the test check it. `onTestFinished`
  // restores the console even if an expectation fails.
  const warnings = vi.spyOn(console, 'warn').mockImplementation(() => {});
  onTestFinished(() => warnings.mockRestore());
  service.fail('getThread');
  // Only this failure is ended later. `getThread` goes on failing, so the press must get the
  // replies through `queryMessages` alone.
  const mend = service.fail('queryMessages');
  render(screenOf({ thread }), { client });
  await shows('Error loading replies...');
  expect(page.getByTestId('auto-complete-text-input').query()).toBeNull();
  expect(warnings).toHaveBeenCalledWith('Thread reload failed', expect.any(Error));
  mend();
  await page.getByTestId('loading-error').click();
  await shows('Picnic 2');
});

test('a failed reload is made up for when the app is back in front', async () => {
  const { addThread, client, service } = await setUp();
  const { thread } = await addThread('Picnic', 2);
  const warnings = vi.spyOn(console, 'warn').mockImplementation(() => {});
  onTestFinished(() => warnings.mockRestore());
  const mend = service.fail('getThread');
  // The connection stays open in the background, so the recovery below must come from the return
  // to the front and not from a reconnection.
  render(screenOf({ thread }), { chat: { closeConnectionOnBackground: false }, client });
  // The replies arrive although `getThread` fails, but the thread stays marked as stale until a
  // reload succeeds.
  await expect.poll(() => thread.messagePaginator.items).toHaveLength(2);
  expect(thread.state.getLatestValue().isStateStale).toBe(true);
  setInFront(false);
  // Lets a frame pass in the background, so that leaving and returning are two separate changes.
  await new Promise(requestAnimationFrame);
  mend();
  setInFront(true);
  await expect.poll(() => thread.state.getLatestValue().isStateStale).toBe(false);
});

test('only the thread that is shown, with the app in front, is read', async () => {
  const { addThread, client, reply } = await setUp();
  const [{ thread: first }, { thread: second }] = [await addThread('Picnic', 1), await addThread('Sofa', 1)];
  const [given, later] = [vi.fn(), vi.fn()];
  const view = render(screenOf({ onThreadDismount: given, thread: first }), {
    chat: { closeConnectionOnBackground: false },
    client,
  });
  await shows('Picnic 1');
  // Swaps the thread and the callback at once, without unmounting the screen.
  view.rerender(screenOf({ onThreadDismount: later, thread: second }));
  await shows('Sofa 1');
  await expect.poll(() => unreadOf(second)).toBe(0);

  reply(first.id, 'Unseen');
  await expect.poll(() => unreadOf(first)).toBe(1);
  setInFront(false);
  await new Promise(requestAnimationFrame);
  reply(second.id, 'Meanwhile');
  await shows('Meanwhile');
  // The reply is drawn on the page, but it stays unread while the app is in the background.
  expect(unreadOf(second)).toBe(1);
  setInFront(true);
  await expect.poll(() => unreadOf(second)).toBe(0);

  // A change of thread is no dismount. At the real one the callback from the first drawing is
  // called, once, and not the one handed in later.
  expect(given).not.toHaveBeenCalled();
  view.unmount();
  await expect.poll(() => given.mock.calls.length).toBe(1);
  expect(later).not.toHaveBeenCalled();
});

test('a thread that is opened at a reply stays there', async () => {
  const { addThread, client } = await setUp();
  const { replies, thread } = await addThread('Picnic', 200);
  // Index 49 is `Picnic 50`, as the texts count from 1. It lies 150 replies before the newest, so
  // a jump to the end would take it out of view.
  await thread.messagePaginator.jumpToMessage(replies[49]!.id);
  render(screenOf({ thread }), { client });
  // Waits until the reload on opening is over, since that is what could move the list away from
  // the reply.
  await expect.poll(() => thread.state.getLatestValue().isStateStale).toBe(false);
  await shows('Picnic 50');
});
