/*
 * Tests the rows of the list in a real browser against a fake chat service. Most tests set up a
 * chat, change something on the service or the channel, and wait for the page to follow. The
 * waiting is done by `expect.poll` and `expect.element`, which retry, because a change reaches the
 * page with some delay. A plain `expect` is used only where an earlier wait has already settled
 * the page.
 */
import { Text } from 'react-native';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import { directCid, FAMILY_CID, FakeService, ME, makeAttachment } from '../../../clients/chat/testing';
import { zoomPage } from '../../../testing/resize';
import { connectClient, renderChannelList, renderHook } from '../../testing';
import { useChannelPreviewDisplayName } from '../useChannelPreviewDisplayName';

/** One chat, and what its lower line says, the screen reader's labels included. */
async function renderRow(plan: Parameters<FakeService['addChat']>[0]) {
  const service = new FakeService();
  const cid = service.addChat(plan);
  const list = await renderChannelList({ service });
  // Matches the content of any row, which is precise enough in a list of one chat.
  const content = page.getByTestId(/^channel-preview-content-/);
  await expect.element(content).toBeVisible();
  // The lower line is the last child of the content box. Its pieces are joined without spaces, so
  // "SentYou:Hi" is the delivery label, the sender and the text.
  const says = (text: string) =>
    expect.poll(() => content.element().lastElementChild?.textContent).toBe(text);
  return { ...list, channel: list.client.channelManager.get(cid)!, cid, says };
}

describe('the display name', () => {
  // Each case has the expected name, the chat, and sometimes a user to change first. A channel's
  // own name wins; a single other member gives the full name, or the id if the name is empty. Of
  // several members the first two are called by first name, in an order that ignores case ("amy"
  // before "Ben"), and the rest are counted: four others become two names "and 2 others".
  it.each([
    ['Family', { name: 'Family', with: ['ben'] }],
    ['Ben Berg', { with: ['ben'] }],
    ['ben', { with: ['ben'] }, { id: 'ben', name: '' }],
    ['amy, Ben', { with: ['ben', 'max'] }, { id: 'max', name: 'amy lee' }],
    ['Ben, Grandma and 2 others', { with: ['zoe', 'rose', 'max', 'ben'] }],
    ['', { with: [] }],
  ])('is "%s"', async (name, plan, user = undefined) => {
    const { client, open, service } = await connectClient(new FakeService());
    if (user) service.setUser(user);
    const channel = await open(service.addChat(plan));
    const { result } = renderHook(() => useChannelPreviewDisplayName(channel), { client });
    await expect.poll(() => result.current).toBe(name);
  });

  it('follows a new name, and not who is online', async () => {
    const { client, open, service } = await connectClient();
    const channel = await open(directCid('rose'));
    const { result } = renderHook(() => useChannelPreviewDisplayName(channel), { client });
    await expect.poll(() => result.current).toBe('Grandma Rose');
    const { draws } = result;
    service.setUser({ id: 'rose', online: true });
    // Waits until the online state has really arrived in the channel. Without this, the count of
    // draws below would prove nothing about it.
    await expect.poll(() => channel.state.members.rose?.user?.online).toBe(true);
    service.setUser({ id: 'rose', name: 'Rose' });
    await expect.poll(() => result.current).toBe('Rose');
    // One more draw in all: the new name caused it, and going online caused none.
    expect(result.draws).toBe(draws + 1);
  });
});

describe('the lower line', () => {
  it('puts typing before a draft, and a draft before the last message', async () => {
    const { cid, says, service } = await renderRow({ name: 'Trip', with: ['ben', 'rose', 'max'] });
    await says('No messages yet');
    service.say(cid, 'ben', 'Hello');
    await says('Ben Berg:Hello');
    // A draft without text is described by its attachment.
    service.saveDraft(cid, { attachments: [makeAttachment.image()] });
    await says('Draft:Photo');

    // Typing in a thread must not count for the row. If it did, the next line would name two
    // people and not just Ben.
    service.type(cid, 'max', true, 'a thread');
    service.type(cid, 'ben');
    await says('Ben is typing');
    service.type(cid, 'rose');
    await says('Ben and Grandma are typing');
    // Now Max types in the channel itself, and as the third person he turns the names into a
    // count.
    service.type(cid, 'max');
    await says('3 people are typing');

    // The typing has to end and the draft has to go before the last message shows again, as both
    // come before it. Saving without content removes the draft.
    for (const id of ['ben', 'rose', 'max']) service.type(cid, id, false);
    service.saveDraft(cid);
    await says('Ben Berg:Hello');
  });

  // The chat has no name of its own and only one other member, so neither the message nor the
  // typing text repeats who it is.
  it('names nobody in a direct chat', async () => {
    const { cid, says, service } = await renderRow({ with: ['ben'] });
    service.say(cid, 'ben', 'Hello');
    await says('Hello');
    service.type(cid, 'ben');
    await says('Typing');
  });

  it('follows an own message from sending to read', async () => {
    const { channel, cid, says, service } = await renderRow({ with: ['ben'] });
    // Keeps the request pending until `release` is called; otherwise the message might be sent
    // before "Sending" could be seen.
    const release = service.hold('sendMessage');
    channel.messageComposer.textComposer.load({ text: 'Hi' });
    // Not awaited, because the promise can't settle while the request is held.
    void channel.messageComposer.send();
    // Each key is the state to wait for, and its function brings about the next one: once "Sent"
    // is seen, `deliver` leads to "Delivered". The loop relies on the keys keeping the order they
    // are written in.
    const steps = {
      Sending: release,
      Sent: () => service.deliver(cid, 'ben'),
      Delivered: () => service.read(cid, 'ben'),
      Read: () => service.delete(service.messagesOf(cid)[0]!.id),
    };
    for (const [label, next] of Object.entries(steps)) {
      await says(`${label}You:Hi`);
      await expect.element(page.getByTestId(`channel-preview-status-${label.toLowerCase()}`)).toBeVisible();
      next();
    }
    // The last step deleted the message, and a deleted one has no delivery label in front.
    await says('You:Message deleted');
  });

  it('reads out no delivery state while read events are off', async () => {
    const { channel, cid, says, service } = await renderRow({ with: ['ben'] });
    service.say(cid, ME.id, 'Hi');
    await says('SentYou:Hi');
    // Changed while the row is on screen and without a new message, so the row has to follow the
    // setting itself.
    channel.configState.partialNext({ readEvents: { enabled: false } });
    await says('You:Hi');
  });

  it('says that the last message failed', async () => {
    const { channel, says, service } = await renderRow({ with: ['ben'] });
    service.fail('sendMessage');
    channel.messageComposer.textComposer.load({ text: 'Hi' });
    // Waits for the rejection, so the failure is in place before the line is read.
    await expect(channel.messageComposer.send()).rejects.toThrow();
    await says('Message failed to send');
  });
});

it('caps the unread badge but not its label, and hides it in a muted chat', async () => {
  // The chat has two unread messages, so a maximum of 1 makes the badge and its label differ.
  const { open, row } = await renderChannelList({ props: { maxUnreadCount: 1 } });
  const badge = row('Family').getByTestId('channel-preview-unread-count');
  await expect.element(badge).toHaveTextContent(/^1$/);
  await expect.element(badge).toHaveAttribute('aria-label', '2 unread');

  await (await open(FAMILY_CID)).mute();
  await expect.element(row('Family').getByTestId('channel-preview-muted-icon')).toBeVisible();
  // No waiting is needed: the icon is already visible, and the row gets `muted` and `unread` from
  // the same selection, so both change in one draw.
  expect(badge.query()).toBeNull();
});

it('has its marks beside the name, or at the end of the lower line where the list wants them there', async () => {
  // Gives the pinned mark a test id, which the default one doesn't have.
  const ChannelPreviewPinnedStatus = () => <Text testID="channel-preview-pinned-icon">Pinned</Text>;
  const { open, redraw, row } = await renderChannelList({ components: { ChannelPreviewPinnedStatus } });
  const channel = await open(FAMILY_CID);
  await Promise.all([channel.mute(), channel.pin()]);
  const marks = ['muted', 'pinned'].map((name) => row('Family').getByTestId(`channel-preview-${name}-icon`));
  // Looks the elements up afresh on each call, as a mark that changes place is a new element. A
  // mark that is missing would count as "upper", which is why each call comes after a wait for
  // both marks.
  const lines = () =>
    marks.map((mark) => {
      const line = page.getByTestId(`channel-preview-content-${channel.id}`).element().lastElementChild;
      return line?.contains(mark.query()) ? 'lower' : 'upper';
    });
  for (const mark of marks) await expect.element(mark).toBeVisible();
  expect(lines()).toEqual(['upper', 'upper']);
  redraw({ mutedStatusPosition: 'trailingBottom', pinnedStatusPosition: 'trailingBottom' });
  for (const mark of marks) await expect.element(mark).toBeVisible();
  expect(lines()).toEqual(['lower', 'lower']);
});

it("calls a message yesterday's when the app comes to the front on the next day", async () => {
  const { cid, service } = await renderRow({ with: ['ben'] });
  service.say(cid, 'ben', 'Good night');
  const time = page.getByTestId('channel-preview-timestamp');
  await expect.element(time).toHaveTextContent(/\d:\d\d/);

  const tomorrow = new Date();
  // `setDate` carries over into the next month, so this works on the last day of a month too.
  tomorrow.setDate(tomorrow.getDate() + 1);
  // Without fake timers this changes only the date, so the retries of `expect` keep running on
  // real time.
  vi.setSystemTime(tomorrow);
  onTestFinished(() => void vi.useRealTimers());
  // Tells the page that it has come to the front. The clock has to be moved first, or the redraw
  // would still find the old day.
  document.dispatchEvent(new Event('visibilitychange'));
  await expect.element(time).toHaveTextContent('Yesterday');
});

it('shows whose chat it is on a page zoomed to 200 %', async () => {
  // Done before the list is drawn, so the row is laid out for the narrow page from the start.
  await zoomPage();
  const { cid, service } = await renderRow({ name: 'Picnic', with: ['ben'] });
  service.say(cid, 'ben', 'Hello');
  // The time takes room away from the title, so the title is measured only once the time is there.
  await expect.element(page.getByTestId('channel-preview-timestamp')).toBeVisible();
  const title = page.getByTestId('channel-preview-title').element();
  // A text wider than its box would mean that the name is cut off.
  expect(title.scrollWidth).toBeLessThanOrEqual(title.clientWidth);
});
