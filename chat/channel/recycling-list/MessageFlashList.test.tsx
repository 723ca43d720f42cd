import { Component, type PropsWithChildren } from 'react';
import { Text, View } from 'react-native';
import { page } from 'vitest/browser';
import { asTimestampNS, type Message, type MessageAttachment, msToNs } from '../../../clients/chat';
import { FakeService, fillHistory, makeAttachment, makeMessage } from '../../../clients/chat/testing';
import { recyclingList } from '../../../platform';
import { painted } from '../../../testing/painted';
import { MessageInputHeightStore } from '../../root/MessageInputHeightStore';
import { NativeHandlers } from '../../root/native/NativeHandlers';
import { connectClient, render, renderInChannel, setInFront } from '../../testing';
import { ShownList } from '../reading/ReadTracker';
import { Channel } from '../screen/Channel';
import { Thread } from '../thread/Thread';
import { getItemTypeInternal } from './itemTypes';
import { MessageFlashList } from './MessageFlashList';
import type { MessageFlashListProps } from './types';

const HEIGHT = 700;

const listOf = (height = HEIGHT, props?: MessageFlashListProps) => (
  <View style={{ height }}>
    <MessageFlashList {...props} />
  </View>
);

const scroller = () => page.getByTestId('message-flash-list').element();
const button = page.getByTestId('scroll-to-bottom-button');
const boxOf = (id: string) => page.getByTestId(`message-list-item-${id}`).query()?.getBoundingClientRect();
const reachesBottom = (id: string, bottom = HEIGHT) =>
  expect.poll(() => Math.abs((boxOf(id)?.bottom ?? 0) - bottom)).toBeLessThanOrEqual(2);
const fromMiddle = (box?: DOMRect) => (box ? Math.abs(box.top + box.bottom - HEIGHT) / 2 : HEIGHT);

/** The list's glide to its end on opening can begin late, and would carry a single scroll away. */
async function restAt(offset: number) {
  for (let still = 0; still < 10; still = Math.abs(scroller().scrollTop - offset) < 1 ? still + 1 : 0) {
    scroller().scrollTop = offset;
    await painted();
  }
}

async function showChat(list?: MessageFlashListProps, { unread = 0 } = {}) {
  const service = new FakeService();
  const cid = service.addChat({ with: ['ben'] });
  const ids = fillHistory(service, cid, 300).map(({ id }) => id);
  for (let index = 0; index < unread; index++) ids.push(service.say(cid, 'ben', `Unread ${index + 1}`).id);
  const props = { initialScrollToFirstUnreadMessage: unread > 0 };
  const chat = await renderInChannel(listOf(HEIGHT, list), { cid, props, service });
  const paginator = chat.channel.messagePaginator;
  if (!unread) {
    await reachesBottom(ids.at(-1)!);
    await expect.poll(() => paginator.isViewingLive).toBe(true);
  }

  async function send(text: string) {
    chat.channel.messageComposer.textComposer.handleChange({ selection: { end: 0, start: 0 }, text });
    await chat.channel.messageComposer.send().catch(() => {});
    return paginator.latestMessage!.id;
  }
  return { ...chat, cid, ids, paginator, send };
}

/** A fault in the list's timers would pass unseen: they run outside of what React catches. */
async function rest(frames = 30) {
  for (let frame = 0; frame < frames; frame++) await painted();
}

function replace<Owner extends object>(owner: Owner, patch: Partial<Owner>) {
  const before = { ...owner };
  Object.assign(owner, patch);
  onTestFinished(() => void Object.assign(owner, before));
}

test('it opens at the newest message, follows and reads new ones, and keeps them in view in less room', async () => {
  const { channel, cid, rerender, service } = await showChat();
  expect(service.callsOf('queryMessages')).toEqual([]);
  const { id } = service.say(cid, 'ben', 'Hello');
  await reachesBottom(id);
  await expect.poll(() => channel.countUnread()).toBe(0);
  rerender(listOf(400));
  await reachesBottom(id, 400);
  await expect.element(button).not.toBeInTheDocument();

  service.type(cid, 'ben');
  await expect.element(page.getByTestId('typing-indicator-container')).toBeInViewport({ ratio: 0.9 });
});

test('while live streaming, it goes to an own message', async () => {
  const { channel, paginator } = await showChat({ isLiveStreaming: true });
  await restAt(scroller().scrollTop - 900);
  const { messageComposer } = channel;
  messageComposer.textComposer.handleChange({ selection: { end: 0, start: 0 }, text: 'Mine' });
  await messageComposer.send();
  await reachesBottom(paginator.latestMessage!.id);
});

test('an older page comes at the top and leaves the rows where they are', async () => {
  const { ids, paginator, service } = await showChat();
  const answer = service.hold('queryMessages');
  await restAt(0);
  await expect.poll(() => service.callsOf('queryMessages')).toHaveLength(1);
  const top = ids.at(-25)!;
  await expect.poll(() => boxOf(top)).toBeDefined();
  await restAt(0);
  const before = boxOf(top)!;
  answer();
  await expect.poll(() => paginator.items?.length).toBe(50);
  await expect.poll(() => scroller().scrollTop).toBeGreaterThan(500);
  await expect.poll(() => Math.abs(boxOf(top)!.top - before.top)).toBeLessThanOrEqual(2);
  // It loses its date, which must move nothing, and at most the padding that begins a run.
  expect(Math.abs(boxOf(top)!.height - before.height)).toBeLessThanOrEqual(8);
  await expect.element(button).toBeVisible();
});

test('messages that are removed take only their own rows', async () => {
  const { ids, paginator, service } = await showChat();
  const newest = () => paginator.items!.at(-1)!.id;
  service.remove(ids.at(-3)!);
  await expect.poll(() => boxOf(ids.at(-3)!)).toBeUndefined();
  await reachesBottom(newest());
  service.remove(newest());
  await reachesBottom(ids.at(-2)!);

  // Further up than where the list follows any change, and not where it loads older ones.
  await restAt(scroller().scrollTop - HEIGHT - 150);
  const reading = ids.at(-18)!;
  await expect.poll(() => boxOf(reading)).toBeDefined();
  const { top } = boxOf(reading)!;
  service.remove(paginator.items![0]!.id);
  service.remove(ids.at(-2)!);
  await rest();
  expect(Math.abs(boxOf(reading)!.top - top)).toBeLessThanOrEqual(2);

  for (const { id } of [...paginator.items!]) service.remove(id);
  await rest();
  await expect.element(page.getByTestId('message-flat-list-wrapper')).toBeVisible();
});

test('a chat opens at its first unread message when asked to', async () => {
  const { ids } = await showChat(undefined, { unread: 80 });
  await expect.poll(() => fromMiddle(boxOf(ids[300]!))).toBeLessThanOrEqual(20);
  await expect.element(page.getByText('80 unread messages')).toBeVisible();
});

test('a message that grows below takes nobody from the first unread one', async () => {
  const { ids, paginator, service } = await showChat(undefined, { unread: 20 });
  await expect.poll(() => fromMiddle(boxOf(ids[300]!))).toBeLessThanOrEqual(20);
  await rest();
  const { top } = boxOf(ids[300]!)!;
  service.edit(paginator.items!.at(-8)!.id, { text: 'Once upon a time there was a family. '.repeat(9) });
  await rest(60);
  expect(Math.abs((boxOf(ids[300]!)?.top ?? HEIGHT) - top)).toBeLessThanOrEqual(2);
});

// The package tells of passing rows only now and then.
test('what was missed is not seen by passing on the way to the newest', { repeats: 3 }, async () => {
  const see = vi.spyOn(ShownList.prototype, 'see');
  onTestFinished(() => see.mockRestore());
  const { channel, cid, service } = await showChat();
  setInFront(false);
  for (let count = 1; count <= 40; count++) service.say(cid, 'ben', `Missed ${count}`);
  await rest(10);
  setInFront(true);
  await expect.poll(() => channel.countUnread()).toBe(40);
  await rest(90);
  const seen = see.mock.calls.flatMap(([{ messages }]) => messages.map(({ text }) => text));
  expect(seen).toContain('Missed 40');
  expect(seen).not.toContain('Missed 10');
  expect(channel.countUnread()).toBe(40);
});

test('a message that fails to be sent stays at the end, and goes when it is deleted', async () => {
  const { ids, paginator, send, service } = await showChat();
  service.fail('sendMessage');
  const id = await send('Mine');
  await expect.poll(() => paginator.getItem(id)?.status).toBe('failed');
  await reachesBottom(id);
  paginator.removeItem({ id });
  await reachesBottom(ids.at(-1)!);
});

test('an answer that grows at its end stays in view', async () => {
  const { cid, service } = await showChat();
  const { id } = service.say(cid, 'ben', 'Well');
  for (let words = 1; words < 40; words++) {
    service.edit(id, { text: 'Once upon a time there was a family. '.repeat(words) });
    await painted();
  }
  await reachesBottom(id);
});

test('a glide to a new message that is cut short is completed, but nobody who scrolls up is taken back', async () => {
  const { cid, service } = await showChat();
  await rest();
  const element = scroller();
  // Only the first, since its completion may follow before the next frame.
  const glide = vi.spyOn(element, 'scroll').mockImplementationOnce(() => {
    element.scrollTop = element.scrollHeight - element.clientHeight - 40;
  });
  const { id } = service.say(cid, 'ben', 'Once upon a time there was a family. '.repeat(9));
  await expect.poll(() => glide).toHaveBeenCalled();
  await reachesBottom(id);
  element.scrollTop -= 60;
  await rest();
  await reachesBottom(id, HEIGHT + 60);

  element.scrollTop += 60;
  await rest();
  // Rows are found to be taller in the moment in which the reader goes.
  (element.firstElementChild as HTMLElement).style.paddingBottom = '100px';
  element.scrollTop -= 60;
  await rest();
  await reachesBottom(id, HEIGHT + 60);
});

test('each day begins with its date, also the oldest', async () => {
  const service = new FakeService();
  const cid = service.addChat({ with: ['ben'] });
  const { channel } = await renderInChannel(listOf(), {
    cid,
    components: { InlineDateSeparator: ({ date }) => <Text>{`[day ${date?.getDate()}]`}</Text> },
    service,
  });
  for (const [day, text] of [
    [3, 'one'],
    [3, 'two'],
    [4, 'three'],
  ] as const) {
    const created_at = asTimestampNS(msToNs(new Date(2026, 0, day, 12).getTime()));
    channel.messagePaginator.ingestItem(makeMessage({ cid, created_at, text }));
  }
  const topToBottom = () =>
    page
      .getByText(/^(one|two|three|\[day \d+\])$/)
      .elements()
      .sort((one, other) => one.getBoundingClientRect().top - other.getBoundingClientRect().top)
      .map(({ textContent }) => textContent);
  await expect.poll(topToBottom).toEqual(['[day 3]', 'one', 'two', '[day 4]', 'three']);
});

test('a jump brings its message to the middle, and the button leads back', async () => {
  const { ids, paginator } = await showChat();
  await paginator.jumpToMessage(ids[100]!);
  await expect.poll(() => fromMiddle(boxOf(ids[100]!))).toBeLessThanOrEqual(20);
  await expect.element(page.getByTestId(`message-list-item-${ids[100]}`)).toHaveTextContent('101: ');
  await expect.poll(() => paginator.messageFocusSignal.getLatestValue().signal).toBeUndefined();
  await button.click();
  await reachesBottom(ids.at(-1)!);
});

test('a jump out of many rows brings its message to the middle among few', async () => {
  const { ids, paginator } = await showChat();
  while (paginator.items!.length < 100) await paginator.toTail();
  await rest(10);
  await paginator.jumpToMessage(ids[30]!);
  await expect.poll(() => fromMiddle(boxOf(ids[30]!))).toBeLessThanOrEqual(20);
});

test('neither paging down to the newest page nor less room takes the reader from their place', async () => {
  const { ids, paginator, rerender } = await showChat();
  await paginator.jumpToMessage(ids[250]!);
  await expect.poll(() => paginator.messageFocusSignal.getLatestValue().signal).toBeUndefined();
  while (paginator.hasMoreHead) await paginator.toHead();
  for (let frame = 0; frame < 30; frame++) await painted();
  await expect.element(page.getByTestId(`message-list-item-${ids[250]}`)).toBeInViewport();
  const { bottom } = boxOf(ids[250]!)!;
  rerender(listOf(HEIGHT - 200));
  await reachesBottom(ids[250]!, bottom - 200);
});

test('a floating composer covers neither the newest message nor the button, also when it grows', async () => {
  const { ids, rerender } = await showChat();
  const messageInputHeightStore = new MessageInputHeightStore();
  rerender(listOf(HEIGHT, { messageInputFloating: true, messageInputHeightStore }));
  for (const height of [120, 260, 60]) {
    for (let frame = 0; frame < 10; frame++) await painted();
    messageInputHeightStore.setHeight(height);
    await reachesBottom(ids.at(-1)!, HEIGHT - height);
  }
  await restAt(scroller().scrollTop - 400);
  await expect.element(button).toBeVisible();
  const gap = () => HEIGHT - 60 - button.element().getBoundingClientRect().bottom;
  // The button has a narrow margin of its own.
  await expect.poll(gap).toSatisfy((points: number) => points >= 16 && points < 24);
});

test('a caller replaces both ends and the list’s settings, and adds to its styles', async () => {
  const [onListScroll, setFlatListRef] = [vi.fn(), vi.fn()];
  const { unmount } = await renderInChannel(
    listOf(HEIGHT, {
      additionalFlashListProps: {
        contentContainerStyle: { paddingBottom: 900 },
        style: { opacity: 0.5 },
        testID: 'own-list',
      },
      FooterComponent: () => <Text>Newer end</Text>,
      HeaderComponent: ({ loadingMore }) => <Text>{`Older end, loading: ${loadingMore}`}</Text>,
      onListScroll,
      setFlatListRef,
    }),
  );
  const list = page.getByTestId('own-list');
  await expect.element(list).toHaveTextContent(/^Older end, loading: false.*four.*Newer end$/);
  expect(list.element().closest('[style*="opacity: 0.5"]')?.clientHeight).toBe(HEIGHT);
  expect(list.element().scrollHeight).toBeGreaterThan(900);
  setFlatListRef.mock.lastCall![0].scrollToOffset({ offset: 50 });
  await expect.poll(() => onListScroll).toHaveBeenCalled();
  unmount();
  expect(setFlatListRef).toHaveBeenLastCalledWith(null);
});

test('in a thread the parent stands at the top', async () => {
  const { client, open, service } = await connectClient();
  const channel = await open();
  const parentMessage = channel.messagePaginator.latestMessage!;
  service.say(channel.cid!, 'ben', { parent_id: parentMessage.id, text: 'I will be there' });
  render(<Thread thread={client.threads.ensure({ channel, parentMessage })}>{listOf()}</Thread>, { client });
  await expect.element(page.getByText('I will be there')).toBeInViewport();
  await expect.element(page.getByTestId('thread-footer-component')).toHaveTextContent(/four.*1 Reply/);
});

test('a quote in a thread leads to the quoted reply, which is not loaded', async () => {
  const { client, open, service } = await connectClient();
  const channel = await open();
  const parentMessage = channel.messagePaginator.latestMessage!;
  const reply = (patch: object) =>
    service.say(channel.cid!, 'ben', { parent_id: parentMessage.id, ...patch }).id;
  const ids = Array.from({ length: 150 }, (_, index) => reply({ text: `Reply ${index}` }));
  const quoting = reply({ quoted_message_id: ids[10], text: 'As I said' });
  const thread = client.threads.ensure({ channel, parentMessage });
  render(<Thread thread={thread}>{listOf()}</Thread>, { client });
  await reachesBottom(quoting);
  while (thread.messagePaginator.items!.length < 80) await thread.messagePaginator.toTail();
  await reachesBottom(quoting);
  await page.getByText('Reply 10', { exact: true }).first().click();
  await expect.poll(() => fromMiddle(boxOf(ids[10]!))).toBeLessThanOrEqual(20);
  // Its rows may be fewer than before.
  await rest(60);
});

class Boundary extends Component<PropsWithChildren> {
  override state: { error?: Error } = {};
  static getDerivedStateFromError = (error: Error) => ({ error });
  override render = () => this.state.error?.message ?? this.props.children;
}

test('without its package it shows that it loads, and then fails', async () => {
  replace(recyclingList, { List: undefined });
  const errors = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => errors.mockRestore());
  const { client, service } = await connectClient();
  const answer = service.hold('watchChannel');
  render(
    <Channel channel={client.channel('messaging', 'family')}>
      <Boundary>{listOf()}</Boundary>
    </Channel>,
    { client },
  );
  await expect.element(page.getByText('Loading messages...')).toBeVisible();
  answer();
  await expect
    .element(page.getByText(/is not installed. Installing it enables the recycling list/))
    .toBeVisible();
});

const { file, image, video } = makeAttachment;
const linked = image({ title_link: 'https://example.com' });
const carrying = (...attachments: MessageAttachment[]) => ({ attachments });

test.for<[Partial<Message>, string]>([
  [{ type: 'deleted' }, 'deleted-message'],
  [{ type: 'error' }, 'generic-message'],
  [carrying(file(), image()), 'message-with-gallery'],
  [carrying(linked, { type: 'voiceRecording' }), 'message-with-audio'],
  [carrying(file(), { type: 'giphy' }), 'message-with-giphy'],
  [carrying(linked), 'message-with-card'],
  [carrying(video()), 'message-with-attachments'],
  [{ poll_id: 'poll', quoted_message_id: 'quoted' }, 'message-with-poll'],
  [{ text: 'Hello' }, 'message-with-text'],
  [{ text: '' }, 'message-with-nothing'],
])('without a video player, row %# is reused as its type says', ([patch, type]) => {
  replace(NativeHandlers, { Video: null });
  expect(getItemTypeInternal(makeMessage(patch))).toBe(type);
});
