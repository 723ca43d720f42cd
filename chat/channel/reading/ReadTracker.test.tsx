import type { ComponentType, PropsWithChildren, ReactNode } from 'react';
import { View } from 'react-native';
import { page } from 'vitest/browser';
import type { ChatThread } from '../../../clients/chat';
import { FakeService, fillHistory } from '../../../clients/chat/testing';
import { painted } from '../../../testing/painted';
import * as kit from '../../index';
import { coverScreens } from '../../root/readerPresence';
import { openChannel, render, renderInChannel } from '../../testing';
import { MessageList } from '../list/MessageList';
import { Thread } from '../thread/Thread';
import { ReadTracker, ShownList } from './ReadTracker';
import type { Report } from './reading';

const Screen = ({ children }: PropsWithChildren) => <View style={{ height: 700 }}>{children}</View>;

const LIST_ON_SCREEN = (
  <Screen>
    <MessageList />
  </Screen>
);

/** As if nobody had touched the device for ten minutes. */
function leaveAlone() {
  const { now } = Date;
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now() + 10 * 60_000);
  onTestFinished(() => clock.mockRestore());
}

const scrollerOfList = () => page.getByTestId(/^message-fla(t|sh)-list$/).element();

/** The recycling list can still be on its way to its end, and would take the reader along. */
async function scrollUp() {
  const scroller = scrollerOfList();
  scroller.dispatchEvent(new WheelEvent('wheel'));
  const offset = scroller.scrollTop - 300;
  for (let still = 0; still < 10; still = Math.abs(scroller.scrollTop - offset) < 1 ? still + 1 : 0) {
    scroller.scrollTop = offset;
    await painted();
  }
  // Rows that were measured meanwhile can hide from the recycling list that it was the reader who went up.
  scroller.scrollTop = offset - 100;
  await painted();
}

/** One that fades out may still stand there. */
const goToNewest = () => page.getByTestId('scroll-to-bottom-button').last().click();

async function goUpAndBack() {
  await scrollUp();
  await goToNewest();
}

function makeChat() {
  const service = new FakeService();
  const cid = service.addChat({ with: ['ben'] });
  return { cid, history: fillHistory(service, cid, 40), service };
}

const unreadOf = ({ state }: ChatThread) => state.getLatestValue().read.anna?.unreadMessageCount;

/** A thread of thirty replies, which it opens and reads. */
async function openThread(list?: ReactNode) {
  const { cid, history, service } = makeChat();
  const parent_id = history.at(-1)!.id;
  const reply = (text: string) => service.say(cid, 'ben', { parent_id, text });
  for (let count = 1; count <= 30; count++) reply(`Reply ${count}`);
  const { channel, client } = await openChannel({ cid, service });
  const parentMessage = channel.messagePaginator.getItem(parent_id)!;
  const thread = client.threads.ensure({ channel, parentMessage });
  render(
    <Screen>
      <Thread thread={thread}>{list}</Thread>
    </Screen>,
    { client },
  );
  await expect.poll(() => unreadOf(thread)).toBe(0);
  return { reply, thread };
}

async function miss(
  { client, service }: Awaited<ReturnType<typeof openChannel>>,
  cid: string,
  ...texts: string[]
) {
  const recovered = new Promise((resolve) => client.on('connection.recovered', resolve));
  service.cut();
  await expect.poll(() => client.wsConnection.isHealthy).toBe(false);
  for (const text of texts) service.say(cid, 'ben', text);
  service.restore();
  await recovered;
}

test('a list that came after its screen leaves unread what a reconnection brings to an abandoned device', async () => {
  const { cid, service } = makeChat();
  const chat = await renderInChannel(null, { cid, service });
  const { channel, rerender } = chat;
  rerender(<MessageList />);
  await expect.poll(() => channel.messagePaginator.isViewingLive).toBe(true);
  leaveAlone();

  await miss(chat, cid, 'Is anybody there?');
  await expect.element(page.getByText('Is anybody there?')).toBeInViewport();
  expect(channel.countUnread()).toBe(1);
  window.dispatchEvent(new PointerEvent('pointermove'));
  await expect.poll(() => channel.countUnread()).toBe(0);
});

test('what is missed above the screen stays unread, also after a reconnection that brought nothing', async () => {
  const { cid, service } = makeChat();
  const chat = await renderInChannel(LIST_ON_SCREEN, { cid, service });
  await expect.poll(() => chat.channel.messagePaginator.isViewingLive).toBe(true);
  await miss(chat, cid);
  // As many as the last time are others all the same.
  for (const time of ['first', 'second']) {
    const missed = Array.from({ length: 20 }, (_, index) => `The ${time} time ${index + 1}`);
    await miss(chat, cid, ...missed);
    await expect.element(page.getByText(missed[19]!)).toBeInViewport();
    await expect.element(page.getByText('20 unread', { exact: true })).toBeVisible();
    expect(chat.channel.countUnread()).toBe(20);
    await page.getByTestId('unread-messages-notification-button').click();
    await expect.element(page.getByText(missed[0]!, { exact: true })).toBeInViewport();
    await goToNewest();
    await expect.poll(() => chat.channel.countUnread()).toBe(0);
  }
});

test('what came in the night is read once it is seen, though all that was read before has gone by age', async () => {
  const { cid, history, service } = makeChat();
  const chat = await renderInChannel(<MessageList />, { cid, service });
  await expect.poll(() => chat.channel.messagePaginator.isViewingLive).toBe(true);
  leaveAlone();
  service.say(cid, 'ben', 'Good morning');
  for (const { id } of history) service.remove(id);
  await miss(chat, cid);
  expect(chat.channel.countUnread()).toBe(1);
  window.dispatchEvent(new PointerEvent('pointermove'));
  await expect.poll(() => chat.channel.countUnread()).toBe(0);
});

test('the notice leads back to what was missed, also before the service has heard of what was just read', async () => {
  const { cid, service } = makeChat();
  const { channel, client } = await renderInChannel(LIST_ON_SCREEN, { cid, service });
  await expect.poll(() => channel.messagePaginator.isViewingLive).toBe(true);
  const uncover = coverScreens();
  for (const text of ['One', 'Two', 'Three']) service.say(cid, 'ben', text);
  await expect.element(page.getByText('Three')).toBeInViewport();
  service.cut();
  await expect.poll(() => client.wsConnection.isHealthy).toBe(false);
  uncover();
  await expect.poll(() => channel.countUnread()).toBe(0);
  for (let count = 1; count <= 20; count++) service.say(cid, 'ben', `Missed ${count}`);
  const hear = service.hold('markRead');
  service.restore();
  await expect.element(page.getByText('Missed 20')).toBeInViewport();
  hear();
  await expect.element(page.getByText('20 unread', { exact: true })).toBeVisible();
});

test('the own mark follows each own message, whose row stood there before the service had it', async () => {
  const { cid, service } = makeChat();
  const { channel } = await renderInChannel(<MessageList />, { cid, service });
  await expect.poll(() => channel.messagePaginator.isViewingLive).toBe(true);
  const letGo = service.hold('sendMessage');
  channel.messageComposer.textComposer.handleChange({
    selection: { end: 0, start: 0 },
    text: 'My own words',
  });
  void channel.messageComposer.send();
  await expect.element(page.getByText('My own words')).toBeInViewport();
  await painted();
  letGo();
  const readUpTo = () => channel.state.getLatestValue().read.anna?.last_read_message_id;
  await expect.poll(() => channel.messagePaginator.getItem(readUpTo() ?? '')?.text).toBe('My own words');
});

test.each<[string, (service: FakeService, cid: string) => unknown]>([
  ['with the button', goUpAndBack],
  ['on another phone', (service, cid) => service.read(cid, 'anna')],
])(
  'what comes after a message that was marked unread, and read again %s, is read as ever',
  async (_, read) => {
    const { cid, history, service } = makeChat();
    const { channel } = await renderInChannel(<MessageList />, { cid, service });
    await channel.markUnread({ message_id: history.at(-1)!.id });
    expect(channel.countUnread()).toBe(1);
    await read(service, cid);
    await expect.poll(() => channel.countUnread()).toBe(0);
    service.say(cid, 'ben', 'And now?');
    await expect.element(page.getByText('And now?')).toBeInViewport();
    await expect.poll(() => channel.countUnread()).toBe(0);
  },
);

type OfScreenOrTracker = 'arrived' | 'opened' | 'presence' | 'reconnected' | 'touched';

test('of two lists over one chat, the one that shows what comes marks it in its own way', async () => {
  const { cid, service } = makeChat();
  const [upper, lower] = [vi.fn(), vi.fn()];
  const half = (key: string, markRead: typeof upper) => (
    <View key={key} style={{ height: 300 }}>
      <MessageList markRead={markRead} />
    </View>
  );
  const both = [half('upper', upper), half('lower', lower)];
  const { channel, rerender } = await renderInChannel(both, { cid, service });
  await expect.poll(() => channel.messagePaginator.isViewingLive).toBe(true);
  const scroller = page.getByTestId('message-flat-list').first().element();
  scroller.scrollTop = -300;
  await painted();
  service.say(cid, 'ben', 'Below');
  await expect.poll(() => lower).toHaveBeenCalled();
  expect(upper).not.toHaveBeenCalled();
  expect(channel.messagePaginator.unreadStateSnapshot.getLatestValue().unreadCount).toBe(0);

  rerender([half('upper', upper)]);
  scroller.scrollTop = 0;
  await expect.poll(() => channel.messagePaginator.isViewingLive).toBe(true);
  service.say(cid, 'ben', 'Here');
  await expect.poll(() => upper).toHaveBeenCalled();
  expect(channel.countUnread()).toBe(2);
});

describe('an app that draws the messages itself', () => {
  test.each([
    [true, 0],
    [false, 1],
  ])('tells that the newest is seen: %s, and of what it missed %i stays unread', async (isSeen, unread) => {
    const { cid, service } = makeChat();
    const chat = await renderInChannel(null, { cid, service });
    const { channel } = chat;
    channel.messagePaginator.setViewingLive(isSeen);
    service.say(cid, 'ben', 'Marked by the app');
    await expect.poll(() => channel.countUnread()).toBe(1);
    channel.getClient().messageDeliveryReporter.throttledMarkRead(channel);
    await miss(chat, cid, 'Missed');
    expect(channel.countUnread()).toBe(unread);
    expect(channel.messagePaginator.isViewingLive).toBe(isSeen);
  });

  test('has replies read as they come, while somebody is there', async () => {
    const { reply, thread } = await openThread();
    const uncover = coverScreens();
    for (const text of ['One', 'Two']) reply(text);
    await expect.poll(() => unreadOf(thread)).toBe(2);
    uncover();
    expect(unreadOf(thread)).toBe(0);
    reply('Three');
    await expect.poll(() => thread.messagePaginator.latestMessage?.text).toBe('Three');
    await expect.poll(() => unreadOf(thread)).toBe(0);
  });
});

/** What a list has to report, each by what makes it do so. */
const OCCASIONS: Record<Exclude<Report['type'], OfScreenOrTracker>, () => unknown> = {
  'on screen': () => {},
  dismissed: () => page.getByTestId('unread-messages-notification-dismiss-button').click(),
  'went to newest': goUpAndBack,
};

/** Whatever form of the message list the kit hands out. */
const lists = Object.entries(kit).filter(([name]) => /^Message(?!Action|Reaction)\w*List$/.test(name)) as [
  string,
  ComponentType,
][];

test.each(lists)('%s reports all that a list has to', async (_, List) => {
  const { cid, service } = makeChat();
  for (let count = 0; count < 40; count++) service.say(cid, 'ben', `Unread ${count}`);
  const report = vi.spyOn(ReadTracker.prototype, 'report');
  onTestFinished(() => report.mockRestore());
  await renderInChannel(
    <Screen>
      <List />
    </Screen>,
    { cid, service },
  );
  for (const [type, occur] of Object.entries(OCCASIONS)) {
    await occur();
    await expect.poll(() => report.mock.calls.map(([told]) => told.type)).toContain(type);
  }
});

describe.each(lists)('a chat that opens at its first unread message in %s', (_, List) => {
  async function openAtFirst(unread: number, ...last: string[]) {
    const { cid, service } = makeChat();
    for (let count = 1; count <= unread; count++) service.say(cid, 'ben', `Unread ${count}`);
    for (const text of last) service.say(cid, 'ben', text);
    const props = { initialScrollToFirstUnreadMessage: true };
    const { channel } = await renderInChannel(
      <Screen>
        <List />
      </Screen>,
      { cid, props, service },
    );
    await expect.element(page.getByText('Unread 1', { exact: true })).toBeInViewport();
    return channel;
  }

  test('is read at once when all of them are on screen', async () => {
    const channel = await openAtFirst(3);
    await expect.poll(() => channel.countUnread()).toBe(0);
  });

  async function rest() {
    for (let frame = 0; frame < 30; frame++) await painted();
  }

  test('is not read while only the beginning of its last one shows', async () => {
    const channel = await openAtFirst(2, 'A long letter\n'.repeat(40));
    await rest();
    expect(channel.countUnread()).toBe(3);
    await showLastBubble();
    await expect.poll(() => channel.countUnread()).toBe(0);
  });

  /** Only just: its author and time stay below the screen. */
  async function showLastBubble() {
    const bottomOf = (element: Element) => element.getBoundingClientRect().bottom;
    for (let step = 0; step < 10; step++) {
      const bubbles = page.getByTestId('message-content-wrapper').elements();
      scrollerOfList().scrollTop += Math.max(...bubbles.map(bottomOf)) - bottomOf(scrollerOfList());
      await painted();
    }
  }

  async function scrollDown() {
    for (let step = 0; step < 10; step++) {
      scrollerOfList().scrollTop += 200;
      await painted();
    }
  }

  /** At once: on a busy machine the runner's own click waits for long until the button has zoomed in. */
  async function pressButton() {
    const button = page.getByTestId('scroll-to-bottom-button').last();
    await expect.element(button).toBeVisible();
    (button.element() as HTMLElement).click();
  }

  test.each([
    ['its end has been seen', scrollDown],
    ['the button leads there', pressButton],
  ])('is otherwise read once %s', async (_, goDown) => {
    const see = vi.spyOn(ShownList.prototype, 'see');
    onTestFinished(() => see.mockRestore());
    const channel = await openAtFirst(20);
    await rest();
    expect(channel.countUnread()).toBe(20);
    // The recycling list begins at its end.
    expect(see.mock.calls.filter(([{ showsNewest }]) => showsNewest)).toEqual([]);
    await goDown();
    await expect.poll(() => channel.countUnread()).toBe(0);
  });
});

describe.each(lists)('a thread in %s', (_, List) => {
  async function showReplies() {
    const opened = await openThread(<List />);
    await expect.element(page.getByText('Reply 30')).toBeInViewport();
    return opened;
  }

  test('is read as it comes, but not while a call covers it or the device is left alone', async () => {
    const { reply, thread } = await showReplies();
    const say = async (text: string) => {
      reply(text);
      await expect.element(page.getByText(text)).toBeInViewport();
    };
    await say('Seen');
    await expect.poll(() => unreadOf(thread)).toBe(0);
    const uncover = coverScreens();
    await say('Under the call');
    expect(unreadOf(thread)).toBe(1);
    uncover();
    await expect.poll(() => unreadOf(thread)).toBe(0);
    leaveAlone();
    await say('Abandoned');
    expect(unreadOf(thread)).toBe(1);
  });

  test('is not read below the screen', async () => {
    const { reply, thread } = await showReplies();
    await scrollUp();
    reply('Below');
    await expect.poll(() => unreadOf(thread)).toBe(1);
    // Not by the button: the recycling list may be on its way there already.
    const showNewest = () => {
      scrollerOfList().scrollTop = scrollerOfList().scrollHeight;
      return page.getByText('Below').query()?.getBoundingClientRect().bottom;
    };
    await expect.poll(showNewest).toBeLessThan(innerHeight);
    await expect.poll(() => unreadOf(thread)).toBe(0);
  });
});
