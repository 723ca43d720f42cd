/*
 * Checks what happens to a chat's read state, loading and position as its screen opens, closes,
 * loses the connection or is replaced. The tests use a real client on a fake service whose answers
 * can be held back or made to fail, which fixes the order of events. Unread messages are looked at
 * in three places: the client's count, the service's count, and the snapshot that the screen
 * shows. Many checks poll, because the service hears of a change later than the client.
 */
import { Text } from 'react-native';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { ChannelPaginator, type ChatChannel } from '../../../clients/chat';
import { FAMILY_CID, type FakeService, fillHistory, ME } from '../../../clients/chat/testing';
import { painted } from '../../../testing/painted';
import { useChannelContext } from '../../root/contexts/ChannelContext';
import { connectClient, openChannel, render, renderHook, renderInChannel, setInFront } from '../../testing';
import { MessageList } from '../list/MessageList';
import { Channel, type ChannelProps } from '../screen/Channel';
import { useMarkRead } from '../useMarkRead';

/**
 * What was unread at the opening. It outlives the reading, after which `countUnread()` is already
 * 0.
 */
const snapshotOf = (channel: ChatChannel) => channel.messagePaginator.unreadStateSnapshot.getLatestValue();
const focusOf = (channel: ChatChannel) => channel.messagePaginator.messageFocusSignal.getLatestValue().signal;
/**
 * Counted from the read state on the service, so a 0 proves that the reading arrived there and not
 * only in the client.
 */
const unreadOnService = (service: FakeService, cid = FAMILY_CID) =>
  service.unreadOf(service.readOf(cid, ME.id)).length;
const content = <Text>Inside</Text>;

/**
 * Returns the spy so that a test can still check what was warned of.
 */
function silenceWarnings() {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  onTestFinished(() => warn.mockRestore());
  return warn;
}

/** The family's chat, which this phone knows only by its id. */
async function connectUnloaded() {
  const connected = await connectClient();
  const channel = connected.client.channel('messaging', 'family');
  const show = (props?: ChannelProps) =>
    render(
      <Channel channel={channel} {...props}>
        {content}
      </Channel>,
      { client: connected.client },
    );
  return { ...connected, channel, show };
}

/**
 * Opens a chat with 120 messages, more than one page holds. `history` runs from the oldest to the
 * newest: index 3 lies far back, and `at(-1)` is the latest.
 */
async function openLongChat(props?: ChannelProps) {
  const { service } = await connectClient();
  const cid = service.addChat({ with: ['max'] });
  const history = fillHistory(service, cid, 120);
  return { ...(await openChannel({ cid, props, service })), cid, history };
}

async function reconnect(
  { client, service }: Awaited<ReturnType<typeof connectClient>>,
  meanwhile: () => void,
) {
  // Listens before the cut, so that the event cannot be missed.
  const recovered = new Promise((resolve) => client.on('connection.recovered', resolve));
  service.cut();
  // `meanwhile` must run with the connection down, else its message would simply arrive live.
  await expect.poll(() => client.wsConnection.isHealthy).toBe(false);
  meanwhile();
  service.restore();
  await recovered;
}

describe('opening', () => {
  test('a loaded chat is read at once, asks for nothing, and still shows what was unread', async () => {
    const { channel, service, unmount } = await renderInChannel(content);

    // Not polled: the client's own count falls at once, while the service is told afterwards.
    expect(channel.countUnread()).toBe(0);
    expect(snapshotOf(channel).unreadCount).toBe(2);
    await expect.poll(() => unreadOnService(service)).toBe(0);
    // One call in all, from loading the chat. Showing it adds none.
    expect(service.callsOf('watchChannel')).toHaveLength(1);
    expect(service.callsOf('queryMessages')).toEqual([]);
    expect(channel.state.active).toBe(true);
    unmount();
    expect(channel.state.active).toBe(false);
  });

  test('a chat that the list has loaded is complete in its first frame', async () => {
    const { client, service } = await connectClient();
    const list = new ChannelPaginator({
      client,
      filters: { members: { $in: [ME.id] }, type: 'messaging' },
      id: 'chats',
      requestOptions: { presence: true, state: true, watch: true },
      sort: [{ direction: -1, field: 'last_message_at' }],
    });
    // Fills the client's channels as the list would, before any screen is there.
    await list.reload();
    render(
      <Channel channel={client.channel('messaging', 'family')}>
        <MessageList />
      </Channel>,
      { client },
    );

    // Looked up directly, without waiting, since a later frame would hide a flash of loading.
    expect(page.getByText('I finish at four').query()).toBeVisible();
    expect(page.getByText('2 unread messages').query()).toBeVisible();
    expect(service.callsOf('watchChannel')).toEqual([]);
  });

  test('a chat that is known to be empty is not loaded again', async () => {
    const { service } = await connectClient();
    // An empty list of messages must not be taken for one that was never loaded.
    const { channel } = await renderInChannel(content, { cid: service.addChat({ with: ['max'] }), service });

    expect(channel.messagePaginator.isLoading).toBe(false);
    expect(service.callsOf('queryMessages')).toEqual([]);
  });

  test('a chat that was not loaded yet is counted, and read, once it is', async () => {
    const { channel, service, show } = await connectUnloaded();
    show({ initialScrollToFirstUnreadMessage: true });

    await expect.poll(() => unreadOnService(service)).toBe(0);
    expect(snapshotOf(channel).unreadCount).toBe(2);
    // With two unread messages, the first of them is the second from the end.
    expect(focusOf(channel)?.messageId).toBe(service.messagesOf(FAMILY_CID).at(-2)?.id);
  });

  test('a chat that the app loads itself, once it is shown, is counted and read then', async () => {
    const { channel, service, show } = await connectUnloaded();
    show({ initializeOnMount: false });
    // With `initializeOnMount` off the screen leaves the loading to the app, which does it on the
    // next line.
    expect(service.callsOf('watchChannel')).toEqual([]);
    await channel.watch();

    await expect.poll(() => unreadOnService(service)).toBe(0);
    expect(snapshotOf(channel).unreadCount).toBe(2);
  });

  test('a chat that was left in old history opens at what came meanwhile', async () => {
    const props = { initialScrollToFirstUnreadMessage: true };
    const { channel, cid, history, options, service } = await openLongChat(props);
    const { messagePaginator } = channel;
    const visit = render(<MessageList />, options);
    await messagePaginator.jumpToMessage(history[3]!.id);
    // With the signal left in place, the chat would open again in old history, as the test of
    // `keepsFocus` below shows.
    messagePaginator.clearMessageFocusSignal();
    const news = service.say(cid, 'max', 'News');
    // The screen is open but shows old history, so the new message is not read.
    await expect.poll(() => channel.countUnread()).toBe(1);
    visit.unmount();

    // Holds back the answer so that the return to the newest messages is seen before the load
    // ends. The jump to the first unread message comes after it.
    const release = service.hold('watchChannel');
    render(<MessageList />, options);
    await expect.poll(() => messagePaginator.isViewingLive).toBe(true);
    release();
    await expect.poll(() => focusOf(channel)?.messageId).toBe(news.id);
    await expect.element(page.getByText('1 unread message')).toBeVisible();
    await expect.poll(() => unreadOnService(service, cid)).toBe(0);
  });

  test('a chat that is left before it has loaded stays unread', async () => {
    const { channel, service, show } = await connectUnloaded();
    const release = service.hold('watchChannel');
    // Leaves while the load is still held, so that it ends without a screen.
    show().unmount();
    release();

    // Waits for the load to be over, as a count taken earlier would prove nothing.
    await expect.poll(() => channel.initialized).toBe(true);
    expect(channel.countUnread()).toBe(2);
  });

  test('a chat that loads in the background is read when the app is back', async () => {
    const { channel, service, show } = await connectUnloaded();
    const release = service.hold('watchChannel');
    show();
    setInFront(false);
    release();
    // The snapshot is taken even in the background. Only the reading waits for the app to be in
    // front.
    await expect.poll(() => snapshotOf(channel).unreadCount).toBe(2);
    expect(channel.countUnread()).toBe(2);

    setInFront(true);
    await expect.poll(() => unreadOnService(service)).toBe(0);
  });

  test.each([
    { name: 'markReadOnMount is off', props: { markReadOnMount: false }, isProvisional: false },
    { name: 'the channel is provisional', props: {}, isProvisional: true },
  ])('nothing is marked read when $name', async ({ isProvisional, props }) => {
    const { channel, options } = await openChannel({ props });
    // Set before the render, because the screen decides on mounting whether to read.
    channel.isProvisional = isProvisional;
    render(content, options);

    // Shows that the screen has taken up the channel, so the 2 below is not merely a count from
    // before it did.
    await expect.poll(() => channel.state.active).toBe(true);
    expect(channel.countUnread()).toBe(2);
  });

  test.each([
    { configured: undefined, pageSize: 25 },
    { configured: 40, pageSize: 40 },
  ])('pages hold $pageSize messages when $configured are configured', async ({ configured, pageSize }) => {
    const { channel, client, options } = await openChannel();
    client.config.set({ messagePaginator: { pageSize: configured } });
    // Starts from 40 in both cases, so the case without a configured size passes only if mounting
    // sets 25 and does not keep what it finds.
    channel.messagePaginator.pageSize = 40;
    render(content, options);

    expect(channel.messagePaginator.pageSize).toBe(pageSize);
  });

  test.each([
    { keepsFocus: false, opensAtHead: true },
    { keepsFocus: true, opensAtHead: false },
  ])('left in history, with a focus: $keepsFocus, it opens at the newest page: $opensAtHead', async (row) => {
    const { channel, history, options } = await openLongChat({ initialScrollToFirstUnreadMessage: true });
    await channel.messagePaginator.jumpToMessage(history[3]!.id);
    // A focus that is still set means somebody asked for that message, so the position is kept.
    // Without it the chat returns to its newest page.
    if (!row.keepsFocus) channel.messagePaginator.clearMessageFocusSignal();
    render(content, options);

    expect(channel.messagePaginator.isActiveIntervalAtHead).toBe(row.opensAtHead);
  });

  test('a failed jump to the first unread message is told of in this screen', async () => {
    const { channel, client, options } = await openChannel({
      props: { initialScrollToFirstUnreadMessage: true },
    });
    vi.spyOn(channel.messagePaginator, 'jumpToTheFirstUnreadMessage').mockRejectedValue(new Error('Gone'));
    render(content, options);

    // The tag holds the chat's cid, which ties the notice to this chat.
    await expect
      .poll(() => client.notifications.notifications)
      .toMatchObject([
        {
          origin: { emitter: 'Channel' },
          tags: [expect.stringContaining(FAMILY_CID)],
          type: 'channel:jumpToFirstUnread:failed',
        },
      ]);
  });
});

describe('a first page that fails', () => {
  // Brings the screen to its error state and then lets the service work again, so that the next
  // attempt succeeds. The warning is expected, hence silenced and checked.
  async function showFailed() {
    const warn = silenceWarnings();
    const setup = await connectUnloaded();
    const mend = setup.service.fail('watchChannel');
    setup.show();
    await expect.element(page.getByTestId('loading-error')).toBeVisible();
    expect(warn).toHaveBeenCalledWith('Channel watch request failed with error:', expect.any(Error));
    mend();
    return setup;
  }

  test('is loaded by a press, and the opening goes on', async () => {
    const { channel, service } = await showFailed();
    await page.getByTestId('loading-error').click();

    await expect.element(page.getByText('Inside')).toBeVisible();
    await expect.poll(() => unreadOnService(service)).toBe(0);
    expect(snapshotOf(channel).unreadCount).toBe(2);
  });

  test('is loaded when the connection is back', async () => {
    // Nothing happens during the cut: the recovery alone has to load the page.
    await reconnect(await showFailed(), () => {});
    await expect.element(page.getByText('Inside')).toBeVisible();
  });

  test('a later page that fails leaves the screen as it is', async () => {
    const { channel, options, service } = await openLongChat();
    render(content, options);
    // Set only after the first page is there, so it hits the request for older messages.
    service.fail('queryMessages');

    await expect(channel.messagePaginator.toTail()).rejects.toThrow();
    await expect.element(page.getByText('Inside')).toBeVisible();
  });
});

describe('when the connection recovers', () => {
  async function showLongChat() {
    const setup = await openLongChat();
    const { channel, cid, options, service } = setup;
    // The app must keep its connection in the background, as the test itself cuts and restores it.
    render(<MessageList />, { ...options, chat: { closeConnectionOnBackground: false } });
    const isLive = () => channel.messagePaginator.isViewingLive;
    await expect.poll(isLive).toBe(true);

    // The list counts its scroll position from the newest message at 0, and older ones lie at
    // negative values. It waits until the paginator agrees: live at 0, not live anywhere above.
    async function scrollUpBy(distance: number) {
      page.getByTestId('message-flat-list').element().scrollTop = -distance;
      await expect.poll(isLive).toBe(distance === 0);
    }
    return {
      ...setup,
      // One message arrives at the service during the cut, so the client learns of it only by
      // recovering.
      missMessage: () => reconnect(setup, () => service.say(cid, 'max', 'Missed')),
      scrollUpBy,
    };
  }

  type Setup = Awaited<ReturnType<typeof showLongChat>>;
  // `unread` is what the client should count after exactly one missed message.
  const cases: { name: string; prepare: (setup: Setup) => unknown; unread: number }[] = [
    { name: 'the newest messages are shown', prepare() {}, unread: 0 },
    { name: 'the app is in the background', prepare: () => setInFront(false), unread: 1 },
    {
      name: 'old history is shown',
      prepare: ({ channel, history }) => channel.messagePaginator.jumpToMessage(history[3]!.id),
      unread: 1,
    },
    {
      name: 'the user has marked a message unread',
      // Marking the newest message leaves 1 unread, and the missed one makes 2. The recovery must
      // not undo the user's mark.
      prepare: ({ channel, history }) => channel.markUnread({ message_id: history.at(-1)!.id }),
      unread: 2,
    },
  ];

  test.each(cases)('and $name, $unread stay unread', async ({ prepare, unread }) => {
    const setup = await showLongChat();
    await prepare(setup);
    await setup.missMessage();
    // Gives a wrong reading twenty frames in which to happen. The poll below stops at the first
    // match, so without this pause it could pass too early.
    for (let frame = 0; frame < 20; frame++) await painted();

    await expect.poll(() => setup.channel.countUnread()).toBe(unread);
  });

  test('a reader further up has read what was missed only after scrolling to it', async () => {
    const { channel, cid, missMessage, scrollUpBy, service } = await showLongChat();
    await scrollUpBy(600);
    await missMessage();
    // Coming back online is not enough, as the missed message lies below what is on the screen.
    expect(channel.countUnread()).toBe(1);

    await scrollUpBy(0);
    await expect.poll(() => unreadOnService(service, cid)).toBe(0);
  });
});

test('without read events, a chat is read on this phone only', async () => {
  // Mounting must not read the chat here, so that the call of the hook's function below is the
  // only cause.
  const { channel, options, service } = await openChannel({ props: { markReadOnMount: false } });
  // Switches the service's read events off and leaves the local count on.
  channel.configState.partialNext({ readEvents: { enabled: false, localUnreadCountEnabled: true } });
  renderHook(() => useMarkRead(channel), options).result.current();

  expect(channel.countUnread()).toBe(0);
  expect(service.callsOf('markRead')).toEqual([]);
});

test('going to the background ends the own typing', async () => {
  const { channel, service } = await renderInChannel(content);
  channel.keystroke();
  setInFront(false);

  // The client drops the typing state at once, and the stop event follows to the service.
  expect(channel.isTyping).toBe(false);
  await expect.poll(() => service.callsOf('sendTyping').at(-1)?.type).toBe('typing.stop');
});

describe('a replaced channel', () => {
  // Gives the open channel a successor, with unsent text in its composer. `isSuccessorActive`
  // stands for another screen that already shows the successor.
  async function showReplaced({ isSuccessorActive }: { isSuccessorActive: boolean }) {
    const { channel, open, options } = await openChannel();
    const successor = await open('messaging:trip');
    if (isSuccessorActive) successor.activate();
    // Reads the channel from the context, which is how the content of the screen learns of the
    // swap.
    const { result } = renderHook(() => useChannelContext().channel, options);
    channel.messageComposer.textComposer.handleChange({ selection: { end: 0, start: 0 }, text: 'Half a' });
    channel.state.partialNext({ supersededBy: successor });
    return { channel, result, successor };
  }

  test('gives way, and stays away although the screen makes its successor active', async () => {
    const { channel, result, successor } = await showReplaced({ isSuccessorActive: false });

    // Both are asked in one poll, so they must hold at the same moment. The unsent text does not
    // hold the swap back here, as the successor was not active elsewhere.
    await expect.poll(() => successor.state.active && result.current === successor).toBe(true);
    expect(channel.state.active).toBe(false);
  });

  test('stays while something is being written and the successor is shown elsewhere', async () => {
    const { channel, result, successor } = await showReplaced({ isSuccessorActive: true });
    // Leaves a frame for a swap that should not come, before checking that the channel is the
    // same.
    await new Promise(requestAnimationFrame);
    expect(result.current).toBe(channel);

    // Emptying the text removes the reason to stay, and the swap follows without another change to
    // `supersededBy`.
    channel.messageComposer.textComposer.handleChange({ selection: { end: 0, start: 0 }, text: '' });
    await expect.poll(() => result.current === successor).toBe(true);
  });
});
