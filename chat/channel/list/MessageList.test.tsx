import { type ComponentType, memo, StrictMode } from 'react';
import { type AccessibilityProps, Text } from 'react-native';
import { page } from 'vitest/browser';
import { FAMILY_CID, FakeService, fillHistory } from '../../../clients/chat/testing';
import { ConversationList, type ConversationListProps } from '../../../platform';
import { drag } from '../../../testing/drag';
import { painted } from '../../../testing/painted';
import { DEFAULT_COMPONENTS } from '../../defaultComponents';
import type { MessageProps } from '../../message/Message';
import { AttachmentPickerStore } from '../../root/AttachmentPickerStore';
import { MessageInputHeightStore } from '../../root/MessageInputHeightStore';
import { finalizeCloseOverlay, openOverlay } from '../../root/overlay/overlayStore';
import { coverScreens } from '../../root/readerPresence';
import {
  connectClient,
  createDrawCounter,
  openChannel,
  render,
  renderInChannel,
  setInFront,
} from '../../testing';
import { useTheme } from '../../theme/ThemeContext';
import { Channel } from '../screen/Channel';
import { markChannelRead } from '../useMarkRead';
import { MessageList } from './MessageList';
import type { MessageListProps } from './types';

const SCREEN = 844;

const PlainMessage = ({ message }: MessageProps) => <Text style={{ height: 60 }}>{message.text}</Text>;

interface Options {
  count?: number;
  list?: MessageListProps;
  Message?: ComponentType<MessageProps>;
  opensAtFirstUnread?: boolean;
  service?: FakeService;
  unread?: number;
}

async function showChat({
  count = 300,
  list,
  Message = PlainMessage,
  opensAtFirstUnread,
  service = new FakeService(),
  unread = 0,
}: Options = {}) {
  const cid = service.addChat({ with: ['ben'] });
  const ids = fillHistory(service, cid, count).map(({ id }) => id);
  for (let index = 0; index < unread; index++) ids.push(service.say(cid, 'ben', `Unread ${index + 1}`).id);
  const chat = await renderInChannel(<MessageList {...list} />, {
    cid,
    components: { Message },
    props: { initialScrollToFirstUnreadMessage: opensAtFirstUnread },
    service,
  });
  const paginator = chat.channel.messagePaginator;
  if (count > 0 && !opensAtFirstUnread) await expect.poll(() => paginator.isViewingLive).toBe(true);

  async function send(text: string) {
    chat.channel.messageComposer.textComposer.handleChange({ selection: { end: 0, start: 0 }, text });
    await chat.channel.messageComposer.send();
    return paginator.latestMessage!.id;
  }
  async function jumpTo(index: number) {
    await paginator.jumpToMessage(ids[index]!);
    await expect.poll(() => distanceFromMiddle(ids[index]!)).toBeLessThanOrEqual(2);
  }
  return {
    ...chat,
    cid,
    ids,
    jumpTo,
    paginator,
    say: (text: string) => service.say(cid, 'ben', text).id,
    send,
  };
}

const scroller = () => page.getByTestId('message-flat-list').element();
const offset = () => Math.abs(scroller().scrollTop);
const button = page.getByTestId('scroll-to-bottom-button');
const notice = page.getByTestId('unread-messages-notification');
const boxOf = (id: string) => page.getByTestId(`message-list-item-${id}`).query()?.getBoundingClientRect();
const isAtBottom = (id: string) => Math.abs((boxOf(id)?.bottom ?? 0) - SCREEN) <= 2;

function distanceFromMiddle(id: string) {
  const box = boxOf(id);
  return box ? Math.abs((box.top + box.bottom - SCREEN) / 2) : Number.POSITIVE_INFINITY;
}

async function scrollBy(distance: number) {
  scroller().scrollTop -= distance;
  await painted();
}

async function frames(count: number) {
  for (let frame = 0; frame < count; frame++) await painted();
}

test('an empty chat shows its empty state, and its first message is read', async () => {
  const { channel, say, service } = await showChat({ count: 0 });
  await expect.element(page.getByTestId('empty-state')).toBeVisible();
  const id = say('Hello');
  await expect.poll(() => isAtBottom(id)).toBe(true);
  await expect.poll(() => service.callsOf('markRead')).toHaveLength(1);
  expect(channel.countUnread()).toBe(0);
});

describe('a new message', () => {
  test('is followed and read at the newest end, without a button or a separator', async () => {
    const { channel, say } = await showChat();
    say('One');
    await painted();
    const id = say('Two');
    await expect.poll(() => isAtBottom(id)).toBe(true);
    expect(channel.countUnread()).toBe(0);
    expect([button.query(), page.getByTestId('inline-unread-indicator').query()]).toEqual([null, null]);
  });

  test('is seen like any other when several come in each frame of a live stream', async () => {
    const { channel, paginator, say } = await showChat({ list: { isLiveStreaming: true } });
    const marked = vi.fn();
    paginator.unreadStateSnapshot.subscribe(({ unreadCount }) => unreadCount && marked());
    for (let frame = 0; frame < 20; frame++) {
      for (let count = 0; count < 4; count++) say('Hurray');
      await painted();
    }
    await expect.poll(() => channel.countUnread()).toBe(0);
    expect(marked).not.toHaveBeenCalled();
  });

  test('leaves a reader further up in place, and is read once they scroll to it', async () => {
    const { channel, ids, say } = await showChat();
    await scrollBy(400);
    const reading = ids.at(-12)!;
    const { top } = boxOf(reading)!;
    say('Hello');
    await expect.element(page.getByTestId('unread-count')).toHaveTextContent('1');
    await frames(5);
    expect(Math.abs(boxOf(reading)!.top - top)).toBeLessThanOrEqual(2);

    await scrollBy(-2000);
    await expect.poll(() => channel.countUnread()).toBe(0);
    await expect.element(page.getByText('1 unread message')).toBeVisible();
  });

  test('is not read just below the screen of a reader who still sees the one before it', async () => {
    const { channel, say } = await showChat();
    scroller().dispatchEvent(new WheelEvent('wheel'));
    await scrollBy(30);
    say('Hello');
    await expect.element(page.getByTestId('unread-count')).toHaveTextContent('1');
    say('Are you there?');
    await expect.element(page.getByTestId('unread-count')).toHaveTextContent('2');
    await scrollBy(-2000);
    await expect.poll(() => channel.countUnread()).toBe(0);
    await expect.element(page.getByText('2 unread messages')).toBeVisible();
  });

  test('is not read while the app is in the background or a call covers the chat', async () => {
    const { channel, paginator, say } = await showChat();
    setInFront(false);
    expect(paginator.isViewingLive).toBe(false);
    setInFront(true);
    expect(paginator.isViewingLive).toBe(true);

    const uncover = coverScreens();
    say('Hello');
    await frames(5);
    expect(channel.countUnread()).toBe(1);
    uncover();
    await expect.poll(() => channel.countUnread()).toBe(0);
  });

  test('has a notice that leads back to the first, where more than a screen of them passed under a call', async () => {
    const { say } = await showChat();
    const uncover = coverScreens();
    for (let count = 1; count <= 20; count++) {
      say(`Under the call ${count}`);
      await frames(3);
    }
    uncover();
    await frames(10);
    await expect.element(notice).toHaveTextContent('20 unread');
  });

  test('is not read after the user marked messages unread', async () => {
    const { channel, ids, paginator, say } = await showChat();
    paginator.unreadStateSnapshot.partialNext({ firstUnreadMessageId: ids.at(-3)! });
    const id = say('Hello');
    await expect.poll(() => isAtBottom(id)).toBe(true);
    expect(channel.countUnread()).toBe(1);
  });

  test.each([
    ['further up', 280],
    ['in history', 100],
  ])('of one’s own brings a reader %s to the newest end', async (_, index) => {
    const { jumpTo, send } = await showChat();
    await jumpTo(index);
    const id = await send('Mine');
    await expect.poll(() => isAtBottom(id)).toBe(true);
    await expect.element(button).not.toBeInTheDocument();
  });

  test('of one’s own opens no unread notice, however many there are', async () => {
    const { send } = await showChat();
    let id = '';
    for (let count = 0; count < 20; count++) id = await send(`Mine ${count}`);
    await expect.poll(() => isAtBottom(id)).toBe(true);
    await frames(3);
    expect(notice.query()).toBeNull();
  });

  test('redraws its own row and its neighbour, and a reaction one row', async () => {
    const { Counted, takeDraws } = createDrawCounter();
    // Memoised like the kit's own, or the counter would count its own draws.
    const Message = memo((props: MessageProps) => (
      <Counted id={props.message.id}>
        <DEFAULT_COMPONENTS.Message {...props} />
      </Counted>
    ));
    const { channel, ids, say, service } = await showChat({ count: 9, Message });
    await frames(10);
    takeDraws();

    const id = say('Hello');
    await expect.poll(() => service.callsOf('markRead')).toHaveLength(1);
    await frames(10);
    expect(Object.keys(takeDraws()).sort()).toEqual([ids.at(-1), id].sort());

    service.react(ids[4]!, 'ben', 'love');
    await expect.poll(() => channel.messagePaginator.getItem(ids[4]!)?.reaction_groups?.love).toBeDefined();
    await frames(10);
    expect(Object.keys(takeDraws())).toEqual([ids[4]]);
  });
});

describe('paging', () => {
  test('keeps ahead of the reader, up to the first message', async () => {
    const { ids, paginator } = await showChat();
    await scrollBy(100);
    await expect.poll(() => paginator.items!.length).toBeGreaterThan(25);
    while (boxOf(ids[0]!)?.top !== 4) await scrollBy(600);
    expect(paginator.items).toHaveLength(300);
    // The first message has its own day separator.
    expect(page.getByTestId('message-flat-list-wrapper').element().children[1]).toBeEmptyDOMElement();
  });

  test('goes down from history without a jump, and then follows the very next message', async () => {
    const { ids, jumpTo, say } = await showChat();
    await jumpTo(150);
    // The jump may be on its last pixels, and gives way only to a reader.
    scroller().dispatchEvent(new WheelEvent('wheel'));
    for (let index = 150; index < 290; index += 5) {
      const { bottom } = boxOf(ids[index]!)!;
      await scrollBy(-300);
      await painted();
      expect(Math.abs(boxOf(ids[index]!)!.bottom - (bottom - 300))).toBeLessThanOrEqual(2);
    }
    await scrollBy(-2000);
    const id = say('Hello');
    await expect.poll(() => isAtBottom(id)).toBe(true);
  });

  test('while live streaming, the newest page leaves the reader at the message before it', async () => {
    const { ids, jumpTo, paginator } = await showChat({ list: { isLiveStreaming: true } });
    paginator.configState.next({ maxLoadedItems: 100 });
    await jumpTo(240);
    const reading = paginator.items!.at(-1)!.id;
    scroller().dispatchEvent(new WheelEvent('wheel'));
    await scrollBy(-SCREEN);
    await expect.poll(() => paginator.items!.at(-1)!.id).toBe(ids.at(-1));
    await frames(20);
    expect(isAtBottom(reading)).toBe(true);
  });

  test('after a failure only a drag asks again', async () => {
    const { paginator, service } = await showChat();
    const mend = service.fail('queryMessages');
    for (let step = 0; step < 10; step++) await scrollBy(20);
    expect(service.callsOf('queryMessages')).toHaveLength(1);
    mend();
    scroller().dispatchEvent(new WheelEvent('wheel'));
    await expect.poll(() => paginator.items!.length).toBeGreaterThan(25);
  });

  test('goes on to newer messages when all that a reader in history saw has gone', async () => {
    const { ids, jumpTo, paginator } = await showChat({ count: 1000 });
    await jumpTo(10);
    await expect.poll(() => paginator.isLoading).toBe(false);
    const gone = paginator.items!.map(({ id }) => id);
    for (const id of gone) paginator.removeItem({ id });
    await expect.poll(() => paginator.items![0]?.id).toBe(ids[gone.length]);
    await expect.element(button).toBeVisible();
  });

  test('fills a window that has grown higher than the rows', async () => {
    const Message = () => <Text style={{ height: 20 }} />;
    const list = { additionalFlatListProps: { style: { maxHeight: 200 } } };
    const { paginator } = await showChat({ list, Message });
    await frames(45);
    expect(paginator.items).toHaveLength(25);
    (scroller() as HTMLElement).style.maxHeight = 'none';
    await expect.poll(() => paginator.items!.length).toBe(50);
  });

  test('pulls older pages until they fill the screen', async () => {
    const Message = () => <Text style={{ height: 10 }} />;
    const { paginator } = await showChat({ Message });
    await expect.poll(() => paginator.items!.length).toBe(100);
  });
});

describe('jumps', () => {
  test('the same message can be jumped to twice, and a page that arrives does not jump again', async () => {
    const { ids, jumpTo, paginator } = await showChat();
    await jumpTo(100);
    await frames(3);
    await scrollBy(200);
    await paginator.toTail();
    await frames(5);
    expect(distanceFromMiddle(ids[100]!)).toBeGreaterThan(190);
    await jumpTo(100);
  });

  test('a chat opens at its first unread message when asked to, and shows no others before', async () => {
    const service = new FakeService();
    const release = service.hold('queryMessages');
    const { ids } = await showChat({ opensAtFirstUnread: true, service, unread: 80 });
    await frames(3);
    expect(boxOf(ids.at(-1)!)).toBeUndefined();
    release();
    await expect.poll(() => distanceFromMiddle(ids[300]!)).toBeLessThanOrEqual(2);
    await expect.element(page.getByText('80 unread messages')).toBeVisible();
    await expect.element(notice).not.toBeInTheDocument();
  });

  test('the unread notice leads to the first unread message', async () => {
    const { ids } = await showChat({ unread: 80 });
    await page.getByTestId('unread-messages-notification-button').click();
    await expect.poll(() => distanceFromMiddle(ids[300]!)).toBeLessThanOrEqual(2);
    await expect.element(notice).not.toBeInTheDocument();
  });

  test('dismissing the unread notice reads the chat and stays at the newest message', async () => {
    const { channel, ids } = await showChat({ unread: 80 });
    await page.getByTestId('unread-messages-notification-dismiss-button').click();
    await expect.element(notice).not.toBeInTheDocument();
    await expect.poll(() => channel.countUnread()).toBe(0);
    expect(isAtBottom(ids.at(-1)!)).toBe(true);
  });

  test('the button leads from history to the newest message and keeps the unread separator', async () => {
    const { channel, jumpTo, say } = await showChat();
    await jumpTo(100);
    const id = say('Hello');
    await button.click();
    await expect.poll(() => isAtBottom(id)).toBe(true);
    await expect.element(button).not.toBeInTheDocument();
    await expect.element(page.getByText('1 unread message')).toBeVisible();
    expect(channel.countUnread()).toBe(0);
  });

  test('a failed jump to the newest message leaves the button, and what was not seen unread', async () => {
    const { channel, jumpTo, paginator, say, service } = await showChat();
    await jumpTo(100);
    say('Unseen');
    await expect.poll(() => channel.countUnread()).toBe(1);
    paginator.distrust();
    service.fail('queryMessages');
    const jump = vi.spyOn(paginator, 'jumpToTheLatestMessage');
    await button.click();
    await expect.poll(() => jump).toHaveResolvedWith(false);
    await frames(20);
    expect(channel.countUnread()).toBe(1);
    await expect.element(button).toBeVisible();
  });

  test('whoever leaves the chat while its newest messages load has read none of them', async () => {
    const { channel, jumpTo, paginator, say, service, unmount } = await showChat();
    await jumpTo(100);
    say('Unseen');
    await expect.poll(() => channel.countUnread()).toBe(1);
    paginator.distrust();
    const release = service.hold('queryMessages');
    await button.click();
    unmount();
    release();
    await expect.poll(() => paginator.hasMoreHead).toBe(false);
    await frames(3);
    expect(channel.countUnread()).toBe(1);
  });

  test('a rejected jump to the newest message does not throw the reader there later', async () => {
    const { jumpTo, paginator } = await showChat();
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    await jumpTo(100);
    vi.spyOn(paginator, 'jumpToTheLatestMessage').mockRejectedValue(new Error('No network'));
    await button.click();
    await expect
      .poll(() => warn)
      .toHaveBeenCalledWith('Jumping to the latest message failed:', expect.any(Error));
    while (paginator.hasMoreHead) await paginator.toHead();
    await frames(5);
    expect(offset()).toBeGreaterThan(10_000);
  });

  /** Jumps in a list that, like the phone's, reaches only what it has laid out: `step` rows more at each try. */
  async function jumpInSlowList(step: number) {
    const scrollToOffset = vi.fn();
    const onReached = vi.fn();
    function SlowList<Item>({ onScrollToIndexFailed, ref, ...props }: ConversationListProps<Item>) {
      function scrollToIndex({ index }: { index: number }) {
        const highestMeasuredFrameIndex = step * scrollToOffset.mock.calls.length;
        if (index <= highestMeasuredFrameIndex) onReached();
        else onScrollToIndexFailed?.({ averageItemLength: 50, highestMeasuredFrameIndex, index });
      }
      if (typeof ref === 'function')
        ref({ scrollToEnd() {}, scrollToIndex, scrollToOffset, setNativeProps() {} });
      return <ConversationList {...props} />;
    }
    const { ids, paginator } = await showChat({ list: { FlatList: SlowList } });
    await paginator.jumpToMessage(ids.at(-21)!);
    return { onReached, scrollToOffset };
  }

  test('a far row is tried for as long as the phone’s list comes nearer', async () => {
    const { onReached } = await jumpInSlowList(1);
    await expect.poll(() => onReached).toHaveBeenCalledOnce();
  });

  test('a row that the phone’s list never reaches is tried from its estimated place, and given up', async () => {
    const { scrollToOffset } = await jumpInSlowList(0);
    await expect.poll(() => scrollToOffset).toHaveBeenCalledTimes(11);
    await frames(20);
    expect(scrollToOffset).toHaveBeenCalledTimes(11);
    expect(scrollToOffset).toHaveBeenLastCalledWith({ animated: false, offset: 1000 });
  });
});

test('the unread notice goes when the chat is marked read, although no row moves', async () => {
  const { channel } = await showChat({ unread: 80 });
  await expect.element(notice).toBeVisible();
  await frames(5);
  markChannelRead(channel);
  await expect.element(notice).not.toBeInTheDocument();
});

test('the unread notice comes back when the same messages are marked unread again', async () => {
  const { channel, ids } = await showChat();
  for (let time = 1; time <= 2; time++) {
    await channel.markUnread({ message_id: ids.at(-40)! });
    await expect.element(notice).toBeVisible();
    await page.getByTestId('unread-messages-notification-dismiss-button').click();
    await expect.element(notice).not.toBeInTheDocument();
    await expect.poll(() => channel.countUnread()).toBe(0);
  }
});

test('a chat that is read on this phone only keeps the notice away once it was dismissed', async () => {
  const service = new FakeService();
  const cid = service.addChat({ with: ['ben'] });
  fillHistory(service, cid, 30);
  for (let count = 0; count < 40; count++) service.say(cid, 'ben', 'Unread');
  const { channel, options } = await openChannel({ cid, service });
  channel.configState.partialNext({ readEvents: { enabled: false, localUnreadCountEnabled: true } });
  const show = () => render(<MessageList />, { ...options, components: { Message: PlainMessage } });

  const { unmount } = show();
  await page.getByTestId('unread-messages-notification-dismiss-button').click();
  await scrollBy(100);
  await frames(5);
  expect(notice.query()).toBeNull();

  unmount();
  show();
  await expect.poll(() => channel.messagePaginator.isViewingLive).toBe(true);
  await frames(5);
  expect(notice.query()).toBeNull();
});

test('the unread notice goes with the first message that is seen as it comes', async () => {
  const { channel, say } = await showChat({ unread: 80 });
  await expect.element(notice).toBeVisible();
  say('Hello');
  await expect.element(notice).not.toBeInTheDocument();
  expect(channel.countUnread()).toBe(0);
});

async function scrollToNewest() {
  while (offset() > 0) await scrollBy(-SCREEN / 2);
}

test('the unread notice goes once the reader has read down to the newest message, and stays away', async () => {
  await showChat({ opensAtFirstUnread: true, unread: 24 });
  await expect.element(page.getByText('Unread 1', { exact: true })).toBeInViewport();
  await frames(2);
  await scrollToNewest();
  await frames(2);
  expect(notice.query()).toBeNull();
  await scrollBy(100);
  await frames(2);
  expect(notice.query()).toBeNull();
});

describe('what could not be seen stays unread until the reader has gone through it', () => {
  async function readThrough({ channel }: Awaited<ReturnType<typeof showChat>>, count: number) {
    await expect.element(notice).toHaveTextContent(`${count} unread`);
    expect(channel.countUnread()).toBe(count);
    await page.getByTestId('unread-messages-notification-button').click();
    await expect.element(page.getByText('Unread 1', { exact: true })).toBeInViewport();
    await vi.waitUntil(async () => scrollBy(-SCREEN / 2).then(() => channel.countUnread() === 0), {
      interval: 0,
      timeout: 15_000,
    });
  }

  test('when the jump to the first unread message fails', async () => {
    const service = new FakeService();
    const mend = service.fail('queryMessages');
    const chat = await showChat({ opensAtFirstUnread: true, service, unread: 40 });
    await expect.poll(() => chat.paginator.isViewingLive).toBe(true);
    mend();
    await expect.element(page.getByText('Failed to jump to the first unread message')).toBeVisible();
    const id = chat.say('One more');
    await expect.poll(() => isAtBottom(id)).toBe(true);
    await readThrough(chat, 41);
  });

  test('when the device wakes with the chat open', async () => {
    const chat = await showChat();
    chat.service.cut();
    await expect.poll(() => chat.client.wsConnection.isHealthy).toBe(false);
    for (let count = 1; count <= 40; count++) chat.say(`Unread ${count}`);
    chat.service.restore();
    await readThrough(chat, 40);
  });
});

describe("a caller's list", () => {
  test('runs from the top without inversion, and can be held still', async () => {
    const setFlatListRef = vi.fn();
    const { ids } = await showChat({ list: { inverted: false, setFlatListRef } });
    expect(boxOf(ids.at(-1)!)!.top).toBeLessThan(boxOf(ids.at(-2)!)!.top);
    setFlatListRef.mock.lastCall?.[0].setNativeProps({ scrollEnabled: false });
    expect(scroller()).toHaveStyle('overflow-y: hidden');
  });

  test('takes further list settings', async () => {
    const onEndReached = vi.fn();
    const ItemSeparatorComponent = () => <Text>Between</Text>;
    const additionalFlatListProps = {
      id: 'mine',
      ItemSeparatorComponent,
      onEndReached,
      scrollEnabled: false,
    };
    await showChat({ count: 3, list: { additionalFlatListProps } });
    expect(page.getByText('Between').elements()).toHaveLength(2);
    expect(scroller()).toHaveAttribute('id', 'mine');
    expect(scroller()).toHaveStyle('overflow-y: hidden');
    expect(onEndReached).toHaveBeenCalled();
  });

  test('keeps its own settings where a wrapper hands on nothing', async () => {
    const { paginator } = await showChat({
      list: { additionalFlatListProps: { onScroll: undefined, onScrollBeginDrag: undefined } },
    });
    await scrollBy(400);
    await expect.element(button).toBeVisible();
    expect(paginator.items!.length).toBeGreaterThan(25);
  });

  test('gives the own messages its theme', async () => {
    const Message = ({ message }: MessageProps) => {
      const { screenPadding } = useTheme().theme;
      return <Text>{`${message.text} has ${screenPadding}`}</Text>;
    };
    const { say, send } = await showChat({ list: { myMessageTheme: { screenPadding: 33 } }, Message });
    say('Theirs');
    await send('Mine');
    await expect.element(page.getByText('Mine has 33')).toBeVisible();
    expect(page.getByText('Theirs has 33').query()).toBeNull();
  });

  test('tells of each message who wrote it and when, where runs are not grouped', async () => {
    const { service } = await renderInChannel(<MessageList noGroupByUser />);
    for (const text of ['Good morning', 'Good night']) service.say(FAMILY_CID, 'ben', text);
    const row = page.getByTestId('message-wrapper').filter({ hasText: 'Good morning' });
    await expect.element(row).toHaveTextContent(/Good morningBen Berg\d+:\d+/);
    expect(row.getByTestId('user-avatar').query()).not.toBeNull();
  });

  test('does without the pieces that are unset', async () => {
    const service = new FakeService();
    const cid = service.addChat({ with: ['ben'] });
    const components = { EmptyStateIndicator: null, StickyHeader: null, TypingIndicator: null };
    const { host, rerender } = await renderInChannel(<MessageList />, { cid, components, service });
    await expect.element(page.getByTestId('empty-state')).toBeEmptyDOMElement();
    service.say(cid, 'ben', 'Hello');
    await expect.element(page.getByText('Hello', { exact: true })).toBeVisible();
    rerender(<MessageList FlatList={null} />);
    expect(host.querySelector('[data-testid="message-flat-list-wrapper"]')).toBeNull();
  });

  test('is empty, not loading, in a chat that nobody loads', async () => {
    const { client } = await connectClient();
    render(
      <Channel channel={client.channel('messaging', 'family')} initializeOnMount={false}>
        <MessageList />
      </Channel>,
      { client },
    );
    await expect.element(page.getByTestId('empty-state')).toBeVisible();
  });

  test('keeps the focus that it opens with in strict mode', async () => {
    const { channel, options } = await openChannel();
    const { id } = channel.messagePaginator.items![1]!;
    await channel.messagePaginator.jumpToMessage(id);
    const { rerender } = render(<StrictMode>{null}</StrictMode>, options);
    rerender(
      <StrictMode>
        <MessageList />
      </StrictMode>,
    );
    await painted();
    expect(channel.messagePaginator.messageFocusSignal.getLatestValue().signal?.messageId).toBe(id);
  });
});

test('when all messages go, the notice and the button go with them, and stay away from the next one', async () => {
  const { ids, paginator, say } = await showChat({ count: 1, unread: 22 });
  await scrollBy(200);
  await expect.element(button).toBeVisible();
  await expect.element(notice).toBeVisible();
  for (const id of ids) paginator.removeItem({ id });
  await expect.element(page.getByTestId('empty-state')).toBeVisible();
  expect([button.query(), notice.query()]).toEqual([null, null]);

  const id = say('Hello');
  await expect.poll(() => isAtBottom(id)).toBe(true);
  await expect.element(button).not.toBeInTheDocument();
});

test('an own message that a removal uncovers does not pull the reader down', async () => {
  const { cid, client, ids, paginator, say, service } = await showChat();
  await scrollBy(400);
  service.say(cid, client.userId!, 'From my other phone');
  const id = say('Taken back');
  await expect.poll(() => paginator.items!.at(-1)!.id).toBe(id);
  await frames(5);
  const reading = ids.at(-12)!;
  const { top } = boxOf(reading)!;
  paginator.removeItem({ id });
  await frames(20);
  expect(Math.abs(boxOf(reading)!.top - top)).toBeLessThanOrEqual(2);
});

test('a floating composer covers neither the newest message nor the button', async () => {
  const messageInputHeightStore = new MessageInputHeightStore();
  messageInputHeightStore.setHeight(100);
  const { ids } = await showChat({ list: { messageInputFloating: true, messageInputHeightStore } });
  expect(boxOf(ids.at(-1)!)?.bottom).toBe(SCREEN - 100);
  messageInputHeightStore.setHeight(160);
  await expect.poll(() => boxOf(ids.at(-1)!)?.bottom).toBe(SCREEN - 160);

  scroller().dispatchEvent(new WheelEvent('wheel'));
  await scrollBy(400);
  await expect.element(button).toBeVisible();
  expect(button.element().getBoundingClientRect().bottom).toBeLessThanOrEqual(SCREEN - 160 - 32);
});

test('the button goes when the composer turns out to be higher than what is below the screen', async () => {
  const messageInputHeightStore = new MessageInputHeightStore();
  await showChat({ list: { messageInputHeightStore } });
  await scrollBy(60);
  await expect.element(button).toBeVisible();
  messageInputHeightStore.setHeight(59);
  await frames(2);
  await expect.element(button).toBeVisible();
  messageInputHeightStore.setHeight(96);
  await expect.element(button).not.toBeInTheDocument();
});

test('a touch on the list closes the attachment picker, if one is open', async () => {
  const attachmentPickerStore = new AttachmentPickerStore();
  const closePicker = vi.fn();
  await showChat({ list: { attachmentPickerStore, closePicker } });
  const touch = () => drag('finger', [300, 300], [300, 340]);
  await touch();
  await frames(3);
  expect(closePicker).not.toHaveBeenCalled();

  attachmentPickerStore.setSelectedPicker('images');
  await touch();
  await expect.poll(() => closePicker).toHaveBeenCalledOnce();
  expect(attachmentPickerStore.state.getLatestValue().selectedPicker).toBeUndefined();
});

test('a thread shows its replies, and nothing done in it marks the channel read', async () => {
  const service = new FakeService();
  const cid = service.addChat({ with: ['ben'] });
  const parent = service.say(cid, 'ben', 'Who comes?');
  const { channel, client, options } = await openChannel({ cid, service });
  const thread = client.threads.ensure({
    channel,
    parentMessage: channel.messagePaginator.getItem(parent.id)!,
  });
  await thread.reload();
  const markRead = vi.fn();
  render(<MessageList markRead={markRead} thread={thread} />, {
    ...options,
    components: { Message: PlainMessage },
  });
  await expect.element(page.getByTestId('message-flat-list')).toBeVisible();

  const reply = () => service.say(cid, 'ben', { parent_id: parent.id, text: 'Me' }).id;
  const newest = Array.from({ length: 30 }, reply).at(-1)!;
  service.say(cid, 'ben', 'Beside the thread');
  await expect.poll(() => isAtBottom(newest)).toBe(true);
  await frames(3);
  await scrollBy(400);
  await button.click();
  await expect.poll(offset).toBe(0);
  expect(page.getByText('Beside the thread').query()).toBeNull();
  expect(markRead).not.toHaveBeenCalled();
});

test('a screen that changes its chat takes nothing of where the reader stood along', async () => {
  const service = new FakeService();
  const { channel, client, open } = await openChannel({ cid: service.addChat({ with: ['ben'] }), service });
  const cid = service.addChat({ with: ['max'] });
  const aim = fillHistory(service, cid, 200).at(-15)!.id;
  service.say(cid, client.userId!, 'Mine');
  const other = await open(cid);
  await other.messagePaginator.jumpToMessage(aim);

  const screenOf = (shown: typeof channel) => (
    <Channel channel={shown}>
      <MessageList />
    </Channel>
  );
  service.say(channel.cid!, 'ben', 'Hello');
  const { rerender } = render(screenOf(channel), { client, components: { Message: PlainMessage } });
  await expect.poll(() => channel.messagePaginator.isViewingLive).toBe(true);
  rerender(screenOf(other));
  expect(other.messagePaginator.isViewingLive).toBe(false);
  await expect.poll(() => distanceFromMiddle(aim)).toBeLessThanOrEqual(2);
  await frames(20);
  expect(distanceFromMiddle(aim)).toBeLessThanOrEqual(2);
});

test('a bounded window keeps its oldest messages only while the reader looks at them', async () => {
  const { paginator, say } = await showChat();
  paginator.configState.next({ maxLoadedItems: 25 });
  await painted();
  await scrollBy(500);
  say('While up');
  await expect.poll(() => paginator.items!.length).toBe(26);
  await scrollBy(-2000);
  say('While down');
  await expect.poll(() => paginator.items!.at(-1)!.text).toBe('While down');
  expect(paginator.items).toHaveLength(25);
});

test('screen readers get the button’s action beside the caller’s own', async () => {
  let given: AccessibilityProps | undefined;
  function Spy<Item>(props: ConversationListProps<Item>) {
    given = props;
    return <ConversationList {...props} />;
  }
  const onAccessibilityAction = vi.fn();
  const additionalFlatListProps = { accessibilityActions: [{ name: 'own' }], onAccessibilityAction };
  await showChat({ list: { additionalFlatListProps, FlatList: Spy } });
  await scrollBy(400);
  await expect
    .poll(() => given?.accessibilityActions?.map(({ name }) => name))
    .toEqual(['own', 'dravelScrollToBottom']);

  for (const { name } of given!.accessibilityActions!)
    given!.onAccessibilityAction!({ nativeEvent: { actionName: name } } as never);
  await expect.poll(offset).toBe(0);
  expect(onAccessibilityAction).toHaveBeenCalledOnce();
});

test('stands still while a message is lifted, and then catches up with what came meanwhile', async () => {
  const { channel, say } = await showChat();
  openOverlay('lifted');
  await painted();
  const id = say('Meanwhile');
  await expect.poll(offset).toBeGreaterThan(50);
  await painted();
  expect([isAtBottom(id), channel.countUnread()]).toEqual([false, 1]);

  finalizeCloseOverlay();
  await expect.poll(() => isAtBottom(id)).toBe(true);
  await expect.poll(() => channel.countUnread()).toBe(0);
});

test('the floating date uncovers the top message while the list rests, and comes back with scrolling', async () => {
  const { rerender } = await showChat();
  const date = page.getByTestId('sticky-date');
  const opacity = () => getComputedStyle(date.element()).opacity;
  await expect.poll(() => date.element().textContent).not.toBe('');
  await expect.poll(opacity).toBe('0');

  const opacityWhileScrolling = () => {
    scroller().scrollTop -= 1;
    return opacity();
  };
  await expect.poll(opacityWhileScrolling).toBe('1');
  await expect.poll(opacity).toBe('0');

  rerender(<MessageList hideStickyDateHeader />);
  expect(date.element().textContent).toBe('');
});
