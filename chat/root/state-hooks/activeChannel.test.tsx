/*
 * Checks which channel and paginator the hooks choose with and without a thread, and which rows a
 * jump redraws. Both tests start from `openChannel`, whose `screen` goes into the channel provider
 * and whose `messages` supply real ids to jump to.
 */
import { directCid } from '../../../clients/chat/testing';
import { connectClient, createDrawCounter, render, renderHook } from '../../testing';
import { type ChannelContextValue, ChannelProvider } from '../contexts/ChannelContext';
import { ThreadProvider } from '../contexts/ThreadContext';
import { useChannel, useIsTargetedMessage, useMessagePaginator } from './activeChannel';

/**
 * `screen` holds nothing but the channel and is cast to the full context value, so what is
 * rendered under it can read no other field.
 */
async function openChannel() {
  const { client, open } = await connectClient();
  const channel = await open();
  const messages = channel.messagePaginator.state.getLatestValue().items!;
  return { channel, client, messages, open, screen: { channel } as ChannelContextValue };
}

test("inside a thread the thread's channel and paginator are the active ones", async () => {
  const { channel, client, open, screen } = await openChannel();
  // The thread belongs to a second channel; with the screen's own channel, a hook that ignored the
  // thread would pass as well.
  const other = await open(directCid('ben'));
  const thread = client.threads.ensure({
    channel: other,
    parentMessage: other.messagePaginator.latestMessage!,
  });
  // Called without a thread, the provider is still there but holds undefined, which is the case
  // where the hooks fall back to the screen's channel.
  const activeIn = (shown?: typeof thread) =>
    renderHook(() => ({ channel: useChannel(), paginator: useMessagePaginator() }), {
      wrapper: ({ children }) => (
        <ChannelProvider value={screen}>
          <ThreadProvider value={{ allowThreadMessagesInChannel: false, thread: shown }}>
            {children}
          </ThreadProvider>
        </ChannelProvider>
      ),
    }).result.current;

  const [inside, outside] = [activeIn(thread), activeIn()];
  expect(inside.channel).toBe(other);
  expect(inside.paginator).toBe(thread.messagePaginator);
  expect(outside.channel).toBe(channel);
  expect(outside.paginator).toBe(channel.messagePaginator);
});

/**
 * Only a targeted row shows text, so the host's whole text is the id of the one message that the
 * jump points at.
 */
const Row = ({ id }: { id: string }) => (useIsTargetedMessage(id) ? id : null);

test('a jump redraws only the message that it leaves and the one that it reaches', async () => {
  const { channel, messages, screen } = await openChannel();
  const [a, b] = [messages[0]!.id, messages[1]!.id];
  const { Counted, takeDraws } = createDrawCounter();
  const { host } = render(
    <ChannelProvider value={screen}>
      {messages.map(({ id }) => (
        <Counted id={id} key={id}>
          <Row id={id} />
        </Counted>
      ))}
    </ChannelProvider>,
  );
  const jumpTo = async (id: string) => {
    await channel.messagePaginator.jumpToMessage(id, {
      focusReason: 'jump-to-message',
      focusSignalTtlMs: 3000,
    });
    await expect.poll(() => host.textContent).toBe(id);
  };
  await jumpTo(a);
  // Throws away the draws of mounting and of the first jump, so that the count below covers the
  // second jump alone.
  takeDraws();

  await jumpTo(b);

  expect(takeDraws()).toEqual({ [a]: 1, [b]: 1 });
});
