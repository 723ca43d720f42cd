/*
 * Tests the channel list in a browser against a fake service: loading, paging, failures and
 * refreshing, then drawing, position and focus among many chats. Tests render through
 * `renderChannelList`, which returns helpers to read the titles, find a row, redraw with other
 * props, or leave and come back. `hold` keeps the service's answers back until released and `fail`
 * makes its calls fail until mended, so a test sets the order of events itself. The list settles
 * late, so results are mostly polled for, or read after `letListSettle`.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { ChannelPaginator, type ChatChannel } from '../../../clients/chat';
import { addFamilyChats, directCid, FakeService, minutesAgo } from '../../../clients/chat/testing';
import { drag } from '../../../testing/drag';
import { zoomPage } from '../../../testing/resize';
import { createDrawCounter, renderChannelList, setOnline } from '../../testing';
import {
  CHANNEL_ROW_HEIGHT,
  ChannelPreviewView,
  type ChannelPreviewViewProps,
} from '../row/ChannelPreviewView';
import type { ChannelListProps } from './ChannelList';

type Redraw = Awaited<ReturnType<typeof renderChannelList>>['redraw'];

/**
 * In the order in which the list must show them, newest first.
 */
const FAMILY = ['Family', 'Ben Berg', 'Grandma Rose', 'Summer trip'];

/**
 * Looked up anew at each call, because some changes of props replace the element.
 */
const scroller = () => page.getByTestId('channel-list-view').element();

/**
 * Jumps to the present end, then reads the titles. Polling it jumps again at each try, so it
 * follows an end that moves down as pages arrive.
 */
function titlesAtEnd<Titles>(titles: () => Titles) {
  scroller().scrollTop = scroller().scrollHeight;
  return titles();
}

/** The list hears of a new length a few frames late. */
async function letListSettle() {
  // Twenty frames are about a third of a second at 60 frames per second.
  for (let frame = 0; frame < 20; frame++) await new Promise(requestAnimationFrame);
}

function familyService() {
  const service = new FakeService();
  addFamilyChats(service);
  return service;
}

/** "Chat 0" is the newest. */
function manyChats(count: number) {
  const service = new FakeService();
  for (let at = 0; at < count; at++) {
    // Chat 0 dates from one minute ago and Chat 69 from seventy. The message below gets the same
    // time, so that it does not change the order.
    const created_at = minutesAgo(at + 1);
    const cid = service.addChat({ created_at, id: `${at}`, name: `Chat ${at}`, with: ['ben', 'max'] });
    service.say(cid, 'ben', { created_at, text: 'Hello' });
  }
  return service;
}

/**
 * For tests that provoke a failure on purpose. The spy is removed when the calling test ends, so
 * warnings elsewhere still show.
 */
function muteWarnings() {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  onTestFinished(() => warn.mockRestore());
}

describe('loading', () => {
  it('shows skeletons, then the chats with the newest first, and opens one', async () => {
    const service = familyService();
    // Held before the first render, so that the skeletons last until they have been counted.
    const release = service.hold('queryChannels');
    const onSelect = vi.fn();
    const { row, titles } = await renderChannelList({ props: { onSelect }, service });
    await expect.poll(() => page.getByTestId('channel-preview-skeleton').elements()).toHaveLength(8);
    release();
    await expect.poll(titles).toEqual(FAMILY);

    await row('Ben Berg').click();
    expect(onSelect.mock.calls.map(([{ cid }]) => cid)).toEqual([directCid('ben')]);
    // Opening a chat must not make the list query again.
    expect(service.callsOf('queryChannels')).toHaveLength(1);
  });

  it('opens the chat that a finger was put on, also when another has moved under it since', async () => {
    const onSelect = vi.fn();
    const { row } = await renderChannelList({ props: { onSelect } });
    await expect.element(row('Ben Berg')).toBeVisible();
    // A real finger that waits for the move would be held too long for a tap on a slow machine.
    const [down, click] = [
      { bubbles: true, pointerType: 'touch' },
      { bubbles: true, detail: 1 },
    ];
    // The finger goes down on one row and the click arrives on another, as happens when the rows
    // move in between. What counts is the row that was touched first.
    row('Ben Berg').element().dispatchEvent(new PointerEvent('pointerdown', down));
    row('Family').element().dispatchEvent(new MouseEvent('click', click));
    expect(onSelect.mock.calls.map(([{ cid }]) => cid)).toEqual([directCid('ben')]);
  });

  it('shows the empty state when the filter leaves nothing', async () => {
    await renderChannelList({ props: { channelRenderFilterFn: () => [] } });
    await expect.element(page.getByText('No conversations yet')).toBeVisible();
  });

  it.each([
    ['no chat', [69], {}],
    ['few chats under a header', [9, 69], { ListHeaderComponent: () => null }],
  ])('loads on while the filter leaves %s', async (_, left, components) => {
    // The first page ends at Chat 29, so of the 70 chats it leaves none in the first case and only
    // Chat 9 in the second. That is too little to scroll, and the list must go on by itself to
    // reach Chat 69.
    const channelRenderFilterFn = (channels: ChatChannel[]) =>
      channels.filter(({ id }) => left.includes(Number(id)));
    const service = manyChats(70);
    const { titles } = await renderChannelList({ components, props: { channelRenderFilterFn }, service });
    await expect.poll(titles).toEqual(left.map((at) => `Chat ${at}`));
  });

  it('offers a retry when the first page fails', async () => {
    muteWarnings();
    const service = familyService();
    const mend = service.fail('queryChannels');
    const { titles } = await renderChannelList({ service });
    const error = page.getByText('Error loading channel list...');
    await expect.element(error).toBeVisible();
    // The service has to work again before the press, since the press itself starts the new
    // attempt.
    mend();
    await error.click();
    await expect.poll(titles).toEqual(FAMILY);
  });

  it('keeps its rows when a later page fails, and goes on after a press on the strip', async () => {
    muteWarnings();
    const { service, titles } = await renderChannelList({ service: manyChats(70) });
    await expect.poll(titles).toContain('Chat 0');
    // Set only once the first page is there, so that it is the second page that fails.
    const mend = service.fail('queryChannels');
    await expect.poll(() => titlesAtEnd(titles)).toContain('Chat 29');
    await expect.element(page.getByTestId('channel-loading-error')).toBeVisible();

    mend();
    await page.getByTestId('channel-loading-error').click();
    await expect.poll(() => titlesAtEnd(titles)).toContain('Chat 69');
    expect(page.getByTestId('channel-loading-error').query()).toBeNull();
    // Only rows near the view are drawn: at Chat 69 the titles must no longer hold Chat 20,
    // although its page was loaded.
    expect(titles()).not.toContain('Chat 20');
  });

  it('does not ask again and again for a page that is slow to fail', async () => {
    muteWarnings();
    const { service, titles } = await renderChannelList({ service: manyChats(70) });
    await expect.poll(titles).toContain('Chat 0');
    // Held as well as failing: the request stays under way while the list rests at its end, which
    // is when a surplus request could go out.
    const release = service.hold('queryChannels');
    service.fail('queryChannels');
    const spinner = page.getByTestId('channel-list-footer-loading-indicator');
    // The titles are an array and so truthy even when empty. The value polled is therefore the
    // spinner, and the call is there for its jump to the end.
    await expect.poll(() => titlesAtEnd(titles) && spinner.query()).not.toBeNull();
    await letListSettle();
    release();
    await expect.element(page.getByTestId('channel-loading-error')).toBeVisible();
    await letListSettle();
    // One call for the first page and one for the page that failed. The list was given time to
    // settle both before and after the failure, so a surplus call would have shown by now.
    expect(service.callsOf('queryChannels')).toHaveLength(2);
  });

  it('pages on through chats that it already holds after a gap in the events', async () => {
    const { client, titles } = await renderChannelList({ service: manyChats(130) });
    // Each try jumps to the end, which asks for the next page, and then counts what the client
    // holds.
    const countAtEnd = () => titlesAtEnd(titles) && client.channelManager.loaded().length;
    // More than the first page of 30 must be held before the gap, or there would be no held chats
    // to page through afterwards.
    await expect.poll(countAtEnd).toBeGreaterThan(30);
    client.channelManager.distrust();
    await client.channelManager.recover();
    // Reaching the last of 130 chats takes several pages, with a jump to the end for each, hence
    // the longer timeout.
    await expect.poll(() => titlesAtEnd(titles), { timeout: 25_000 }).toContain('Chat 129');
  });

  it('goes on from an end that was reached while the client loaded its chats again', async () => {
    const { client, service, titles } = await renderChannelList({ service: manyChats(70) });
    await expect.poll(titles).toContain('Chat 0');
    const release = service.hold('queryChannels');
    client.channelManager.distrust();
    // Not awaited, because it cannot finish while the service holds its answer back.
    void client.channelManager.recover();
    // The second call is that of the recovery. Waiting for it makes sure that the end is reached
    // while the reload is under way.
    await expect.poll(() => service.callsOf('queryChannels')).toHaveLength(2);
    await expect.poll(() => titlesAtEnd(titles)).toContain('Chat 29');
    await letListSettle();
    release();
    // Reads the titles without another jump: the list must go on from the end that it has already
    // reached.
    await expect.poll(titles).toContain('Chat 30');
  });

  it('says that it is reconnecting while there is no network', async () => {
    const { titles } = await renderChannelList();
    await expect.poll(titles).toEqual(FAMILY);
    setOnline(false);
    await expect.element(page.getByText('Reconnecting...')).toBeVisible();
    setOnline(true);
    await expect.element(page.getByText('Reconnecting...')).not.toBeInTheDocument();
  });

  it('refreshes on a pull, but not twice within five seconds', async () => {
    // Stops the clock, so that the test and not the speed of the machine decides how much time
    // passes between pulls.
    const now = vi.spyOn(Date, 'now').mockReturnValue(Date.now());
    onTestFinished(() => now.mockRestore());
    const { service, titles } = await renderChannelList();
    await expect.poll(titles).toEqual(FAMILY);
    const pull = () => drag('finger', [200, 100], [200, 300]);

    // Adds exactly five seconds to the stopped clock, which must be enough for the first pull. The
    // second pull comes at the same instant, zero milliseconds after the first, and must ask for
    // nothing.
    now.mockReturnValue(Date.now() + 5000);
    await pull();
    await expect.poll(() => service.callsOf('queryChannels')).toHaveLength(2);
    // The first refresh has to be over, or the second pull could be ignored merely because one was
    // still running.
    await expect.element(page.getByTestId('channel-list-refresh-indicator')).not.toBeInTheDocument();
    await pull();
    expect(service.callsOf('queryChannels')).toHaveLength(2);
  });
});

it("runs the caller's refresh on a pull", async () => {
  const onRefresh = vi.fn();
  const { titles } = await renderChannelList({ props: { additionalFlatListProps: { onRefresh } } });
  await expect.poll(titles).toEqual(FAMILY);
  await drag('finger', [200, 100], [200, 300]);
  await expect.poll(() => onRefresh).toHaveBeenCalledOnce();
});

it("keeps the list's own settings where a wrapper hands on nothing", async () => {
  // The keys are present with the value undefined, so a plain spread would let them overwrite the
  // list's own settings.
  const additionalFlatListProps = { onEndReached: undefined, refreshControl: undefined };
  const { client, titles } = await renderChannelList({
    props: { additionalFlatListProps },
    service: manyChats(70),
  });
  await expect.poll(titles).toContain('Chat 0');
  // The toolkit's list can miss its end after one jump, until it moves again.
  const countAtEnd = () => {
    scroller().scrollTop = 0;
    return titlesAtEnd(titles) && client.channelManager.loaded().length;
  };
  // All 70 are loaded only if the list's own handler for reaching the end is still in place.
  await expect.poll(countAtEnd, { interval: 200 }).toBe(70);
});

describe('among 500 chats', () => {
  it('draws its rows at the height that the list counts on', async () => {
    const { row, titles } = await renderChannelList({ service: manyChats(500) });
    await expect.poll(titles).toContain('Chat 5');
    const topOf = (title: string) => row(title).element().getBoundingClientRect().top;
    // Measured over five rows, so that a gap between rows or a small error in their height would
    // show too.
    expect(topOf('Chat 5') - topOf('Chat 0')).toBe(5 * CHANNEL_ROW_HEIGHT);
  });

  it('redraws only the row of a new message, and moves only the rows that it passes', async () => {
    const { Counted, takeDraws } = createDrawCounter();
    const ChannelPreview = (props: ChannelPreviewViewProps) => (
      <Counted id={`${props.channel.id}`}>
        <ChannelPreviewView {...props} />
      </Counted>
    );
    const { redraw, service, titles } = await renderChannelList({
      components: { ChannelPreview },
      props: { additionalFlatListProps: { initialNumToRender: 30 }, onSelect: () => {} },
      service: manyChats(500),
    });
    await expect.poll(titles).toHaveLength(30);
    const animate = vi.spyOn(HTMLElement.prototype, 'animate');
    onTestFinished(() => animate.mockRestore());
    // Pictures arrive after their rows, on a busy machine a good while, so wait for a quiet moment.
    await expect.poll(takeDraws, { interval: 1000 }).toEqual({});

    service.say('messaging:3', 'max', 'News');
    // Passes new functions and objects for the props, as an app does that writes them inline. This
    // alone must not redraw any row.
    redraw({
      additionalFlatListProps: { initialNumToRender: 30, onScroll: () => {} },
      getChannelActionItems: () => [],
      onSelect: () => {},
    });
    await expect.poll(() => titles().slice(0, 5)).toEqual(['Chat 3', 'Chat 0', 'Chat 1', 'Chat 2', 'Chat 4']);
    // The draws are counted under the channel id, so '3' stands for Chat 3, the one with the news.
    expect(Object.keys(takeDraws())).toEqual(['3']);
    // Chat 3 goes from fourth place to first, and Chats 0, 1 and 2 go down by one, which makes
    // four moves. Chat 4 and those after it keep their places and must not be animated.
    expect(animate).toHaveBeenCalledTimes(4);
  });

  it.each([
    ['at a known height', {}, {}],
    ['that must be measured', { ListHeaderComponent: () => null }, {}],
    ['apart from each other', {}, { ItemSeparatorComponent: () => <div style={{ height: 20 }} /> }],
    ['whose way the app follows too', {}, { onScroll: () => {} }],
  ])('comes back to where it was left, with rows %s', async (_, components, additionalFlatListProps) => {
    const { leaveAndReturn, row, titles } = await renderChannelList({
      components,
      props: { additionalFlatListProps },
      service: manyChats(500),
    });
    await expect.poll(titles).toContain('Chat 0');
    // The extra 20 pixels keep the position off the edge of a plain row, so that a return to the
    // nearest row would be noticed.
    const offset = 15 * CHANNEL_ROW_HEIGHT + 20;
    // The browser cuts the offset down while the content is still too short for it. It is set
    // again at each try until it reads back in full.
    const scrollThere = () => {
      scroller().scrollTop = offset;
      return scroller().scrollTop;
    };
    await expect.poll(scrollThere).toBe(offset);
    await expect.poll(titles).toContain('Chat 29');
    await letListSettle();
    const topOfRow = () => row('Chat 18').element().getBoundingClientRect().top;
    const top = topOfRow();

    leaveAndReturn();
    // Compared at once, before another frame can pass, and again after settling: neither a jump on
    // return nor a late correction is allowed.
    expect(topOfRow()).toBe(top);
    await letListSettle();
    expect(topOfRow()).toBe(top);

    // Back at the top the rows must really be drawn, with no gap where the list began further
    // down.
    scroller().scrollTop = 0;
    await expect
      .poll(() => titles().slice(0, 14))
      .toEqual(Array.from({ length: 14 }, (_, at) => `Chat ${at}`));
  });

  it.each([
    ['the page is zoomed', () => zoomPage()],
    ['the app adds a prop', (redraw: Redraw) => redraw({ additionalFlatListProps: { bounces: true } })],
  ])('stays where it is when %s', async (_, change) => {
    const { redraw, titles } = await renderChannelList({ service: manyChats(500) });
    await expect.poll(titles).toContain('Chat 0');
    const offset = 12 * CHANNEL_ROW_HEIGHT;
    scroller().scrollTop = offset;
    await expect.poll(titles).toContain('Chat 20');
    await letListSettle();
    const before = scroller();

    await change(redraw);
    // The change has to replace the scrolling element. Without this check the test could pass
    // simply because nothing had happened.
    await expect.poll(scroller).not.toBe(before);
    await letListSettle();
    expect(scroller().scrollTop).toBe(offset);
  });

  // Both cases open Ben Berg, because the mouse clicks the element that was focused just before.
  // Only a chat opened by key gets the focus back on return; after the mouse it stays on the body.
  it.each([
    ['a key', 'Ben Berg', () => userEvent.keyboard('{Enter}')],
    ['the mouse', undefined, () => page.elementLocator(document.activeElement!).click()],
  ])('has the focus on the chat that was opened with %s: %s', async (_, focused, press) => {
    const onSelect = vi.fn();
    const { leaveAndReturn, row, titles } = await renderChannelList({
      props: { onSelect },
      service: familyService(),
    });
    await expect.poll(titles).toEqual(FAMILY);
    (row('Ben Berg').element() as HTMLElement).focus();
    await press();
    expect(onSelect).toHaveBeenCalledOnce();
    leaveAndReturn();
    await letListSettle();
    expect(document.activeElement).toBe(focused ? row(focused).element() : document.body);
  });

  it("shows another paginator's chats from their start, and these again where they were left", async () => {
    const { client, redraw, titles } = await renderChannelList({ service: manyChats(500) });
    const other = new ChannelPaginator({ client, id: 'other' });
    client.channelManager.insertPaginator({ paginator: other });
    // Loaded before it is shown, so that the switch is between two lists that both have chats.
    await other.reload();
    await expect.poll(titles).toContain('Chat 0');
    const offset = 10 * CHANNEL_ROW_HEIGHT;
    scroller().scrollTop = offset;
    await expect.poll(titles).toContain('Chat 19');
    await letListSettle();

    // Another paginator starts at the top and does not inherit the offset. The later `redraw()`
    // without props brings back the first one, whose offset must have been kept in the meantime.
    redraw({ paginator: other });
    await letListSettle();
    expect(scroller().scrollTop).toBe(0);
    redraw();
    await letListSettle();
    expect(scroller().scrollTop).toBe(offset);
  });

  it('stays where it is when a row in sight moves to the top', async () => {
    const { service, titles } = await renderChannelList({ service: manyChats(500) });
    await expect.poll(titles).toContain('Chat 0');
    const offset = 15 * CHANNEL_ROW_HEIGHT;
    scroller().scrollTop = offset;
    await expect.poll(titles).toContain('Chat 29');
    // Chat 20 is in sight here, as the view starts 15 rows down. Its news takes it out of the view
    // and puts it above.
    service.say('messaging:20', 'max', 'News');
    await expect.poll(titles).not.toContain('Chat 20');
    await letListSettle();
    // One row leaves below the view's upper edge and one is added above it, so the offset stays
    // while the rows shift: Chat 14 now stands where Chat 15 stood.
    expect(scroller().scrollTop).toBe(offset);

    scroller().scrollTop = 0;
    await expect.poll(() => titles()[0]).toBe('Chat 20');
  });

  it.each([
    ["the kit's list", undefined],
    ["the toolkit's", { bounces: true }],
  ])('lets the app scroll to a chat in %s', async (_, additionalFlatListProps) => {
    const setFlatListRef = vi.fn<NonNullable<ChannelListProps['setFlatListRef']>>();
    const props = { additionalFlatListProps, setFlatListRef };
    const { open, titles } = await renderChannelList({ props, service: manyChats(500) });
    await expect.poll(titles).toContain('Chat 0');
    // The setter may be called more than once, so the last call is the one that holds the present
    // list.
    const list = setFlatListRef.mock.lastCall?.[0];
    list?.scrollToItem({ animated: false, item: await open('messaging:12') });
    // Twelve rows lie above Chat 12, so their heights add up to the offset.
    await expect.poll(() => scroller().scrollTop).toBe(12 * CHANNEL_ROW_HEIGHT);
    expect(list?.getScrollableNode()).toBe(scroller());
  });

  it('brings a chat that was not loaded to the top', async () => {
    const { service, titles } = await renderChannelList({ service: manyChats(500) });
    await expect.poll(titles).toContain('Chat 0');
    // Chat 499 is the oldest and far beyond the first page, so the list has to place a chat that
    // it never loaded.
    service.say('messaging:499', 'max', 'News');
    await expect.poll(() => titles()[0]).toBe('Chat 499');
  });
});
