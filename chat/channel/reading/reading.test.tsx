import type { ComponentType, PropsWithChildren } from 'react';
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
import { ReadTracker } from './ReadTracker';
import type { Report } from './reading';

const Screen = ({ children }: PropsWithChildren) => <View style={{ height: 700 }}>{children}</View>;

/** As if nobody had touched the device for ten minutes. */
function leaveAlone() {
  const { now } = Date;
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now() + 10 * 60_000);
  onTestFinished(() => clock.mockRestore());
}

/** The recycling list can still be on its way to its end, and would take the reader along. */
async function scrollUp() {
  const scroller = page.getByTestId(/^message-fla(t|sh)-list$/).element();
  scroller.dispatchEvent(new WheelEvent('wheel'));
  const offset = scroller.scrollTop - 300;
  for (let still = 0; still < 10; still = Math.abs(scroller.scrollTop - offset) < 1 ? still + 1 : 0) {
    scroller.scrollTop = offset;
    await painted();
  }
}

function makeChat() {
  const service = new FakeService();
  const cid = service.addChat({ with: ['ben'] });
  return { cid, history: fillHistory(service, cid, 40), service };
}

test('a list that came after its screen leaves unread what a reconnection brings to an abandoned device', async () => {
  const { cid, service } = makeChat();
  const { channel, client, rerender } = await renderInChannel(null, { cid, service });
  rerender(<MessageList />);
  await expect.poll(() => channel.messagePaginator.isViewingLive).toBe(true);
  leaveAlone();

  const recovered = new Promise((resolve) => client.on('connection.recovered', resolve));
  service.cut();
  await expect.poll(() => client.wsConnection.isHealthy).toBe(false);
  service.say(cid, 'ben', 'Is anybody there?');
  service.restore();
  await recovered;
  await expect.element(page.getByText('Is anybody there?')).toBeInViewport();
  expect(channel.countUnread()).toBe(1);
  window.dispatchEvent(new PointerEvent('pointermove'));
  await expect.poll(() => channel.countUnread()).toBe(0);
});

type OfScreenOrTracker = 'arrived' | 'opened' | 'presence' | 'reconnected';

/** What a list has to report, each by what makes it do so. */
const OCCASIONS: Record<Exclude<Report['type'], OfScreenOrTracker>, () => unknown> = {
  'on screen': () => {},
  dismissed: () => page.getByTestId('unread-messages-notification-dismiss-button').click(),
  touched: scrollUp,
  'went to newest': () => page.getByTestId('scroll-to-bottom-button').click(),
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

describe.each(lists)('a thread in %s', (_, List) => {
  const unreadOf = ({ state }: ChatThread) => state.getLatestValue().read.anna?.unreadMessageCount;

  async function openThread() {
    const { cid, history, service } = makeChat();
    const parent_id = history.at(-1)!.id;
    const reply = (text: string) => service.say(cid, 'ben', { parent_id, text });
    for (let count = 1; count <= 30; count++) reply(`Reply ${count}`);
    const { channel, client } = await openChannel({ cid, service });
    const parentMessage = channel.messagePaginator.getItem(parent_id)!;
    const thread = client.threads.ensure({ channel, parentMessage });
    render(
      <Screen>
        <Thread thread={thread}>
          <List />
        </Thread>
      </Screen>,
      { client },
    );
    await expect.element(page.getByText('Reply 30')).toBeInViewport();
    await expect.poll(() => unreadOf(thread)).toBe(0);
    return { reply, thread };
  }

  test('is read as it comes, but not while a call covers it or the device is left alone', async () => {
    const { reply, thread } = await openThread();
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
    const { reply, thread } = await openThread();
    await scrollUp();
    reply('Below');
    await expect.poll(() => unreadOf(thread)).toBe(1);
    await page.getByTestId('scroll-to-bottom-button').click();
    await expect.element(page.getByText('Below')).toBeInViewport();
    await expect.poll(() => unreadOf(thread)).toBe(0);
  });
});
