/*
 * Checks the rows above a bubble in a browser, with a fake service behind the client. The tests
 * cover the order of the rows and how the first one follows reminder events, the way from a reply
 * to its thread, and the colour of small print on the overlay's backdrop. The thread tests hold
 * back or fail the getMessages request to reach the moments in which a press is still waiting for
 * its parent message.
 */
import type { PropsWithChildren } from 'react';
import { page } from 'vitest/browser';
import { msToNs, nowNs, type ReminderRecord } from '../../../clients/chat';
import { FAMILY_CID, FakeService, fillHistory, makeMessage, people } from '../../../clients/chat/testing';
import {
  DEFAULT_MESSAGE_OVERLAY_TARGET_ID,
  MessageOverlayRuntimeProvider,
  MessageOverlayTargetProvider,
} from '../../root/contexts/MessageOverlayContexts';
import { connectClient, flushSync, render, renderMessage } from '../../testing';
import { MessagePinnedHeader } from './MessagePinnedHeader';

/**
 * Reads the rows by their accessibility labels in document order, so a comparison with a list
 * checks order as well as content.
 */
const rows = () =>
  page
    .getByLabelText(/^Message .* Header$/)
    .elements()
    .map((row) => row.textContent);

test('the rows stand in their order, and the first follows the reminder', async () => {
  // The expected text is "Pinned by You", so this relies on Anna being the user who is signed in.
  const message = makeMessage({ pinned: true, pinned_by: people.anna, show_in_channel: true });
  const { client } = await renderMessage({ message });
  const others = ['Pinned by You', 'Replied to a thread'];
  const tell = (what: 'created' | 'deleted' | 'updated', inHours?: number) => {
    // Without hours remind_at stays undefined, which makes a reminder without a time. With 2 it is
    // now plus 7,200,000 milliseconds, turned into nanoseconds; with -1 it lies an hour in the
    // past.
    const reminder = { message_id: message.id, remind_at: inHours && nowNs() + msToNs(inHours * 3_600_000) };
    flushSync(() => client.emit({ type: `reminder.${what}`, reminder: reminder as ReminderRecord }));
  };

  tell('created');
  expect(rows()).toEqual(['Saved For Later', ...others]);
  tell('updated', 2);
  expect(rows()).toEqual(['Reminder set·in 2 hours', ...others]);
  // The overdue text is matched only by its beginning, so the wording of the elapsed time is left
  // open.
  tell('updated', -1);
  expect(rows()).toEqual([expect.stringMatching(/^Reminder overdue·/), ...others]);
  tell('deleted');
  expect(rows()).toEqual(others);
});

test('"View" opens the thread at the reply', async () => {
  const onAlsoSentToChannelHeaderPress = vi.fn();
  const message = makeMessage({ parent_id: 'parent', show_in_channel: true });
  const { service } = await renderMessage({ message }, { props: { onAlsoSentToChannelHeaderPress } });
  // The parent is put into the chat before the press, so the thread can be opened from it.
  service.say(FAMILY_CID, 'rose', { id: 'parent', text: 'Who comes?' });

  await page.getByTestId('sent-to-channel-header-view-button').click();

  await expect
    .poll(() => onAlsoSentToChannelHeaderPress.mock.calls.map(([to]) => [to.targetedMessageId, to.thread.id]))
    .toEqual([[message.id, 'parent']]);
});

test('"View" fetches a parent that is not loaded, and opens nothing while that fails', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  const service = new FakeService();
  const cid = service.addChat({ with: ['ben'] });
  // The parent is the first of 200 messages, far enough back that opening the chat does not load
  // it.
  const parent_id = fillHistory(service, cid, 200)[0]!.id;
  const openThread = vi.fn();
  await renderMessage(
    { message: makeMessage({ cid, parent_id, show_in_channel: true }) },
    { cid, props: { onAlsoSentToChannelHeaderPress: openThread }, service },
  );
  const view = page.getByTestId('sent-to-channel-header-view-button');
  // From here getMessages fails until mend is called. The logged error shows that the first press
  // has run its course before the second one starts.
  const mend = service.fail('getMessages');
  await view.click();
  await expect.poll(() => logged.mock.lastCall?.[0]).toBe('Error querying parent message:');
  mend();
  await view.click();
  // Exactly one entry after two presses proves that the failed press opened nothing and that the
  // failure did not block the next try.
  await expect.poll(() => openThread.mock.calls.map(([{ thread }]) => thread.id)).toEqual([parent_id]);
});

test('"View" opens one thread for two presses, and none once the person has left', async () => {
  const service = new FakeService();
  const cid = service.addChat({ with: ['ben'] });
  const [first, second] = fillHistory(service, cid, 200).map(({ id }) => id);
  const openThread = vi.fn();
  // Each parent is used for one half of the test: the first for the double press, the second for
  // leaving. A parent that the first half has loaded would leave no request to hold in the second.
  const replyTo = (parent_id?: string) => makeMessage({ cid, parent_id, show_in_channel: true });
  const { channel, redraw } = await renderMessage(
    { message: replyTo(first) },
    { cid, props: { onAlsoSentToChannelHeaderPress: openThread }, service },
  );
  const view = page.getByTestId('sent-to-channel-header-view-button');
  const opened = () => openThread.mock.calls.map(([{ thread }]) => thread.id);

  // The request is held so that both presses fall into the time before the parent arrives.
  let release = service.hold('getMessages');
  await view.dblClick();
  release();
  await expect.poll(opened).toEqual([first]);

  redraw({ message: replyTo(second) });
  release = service.hold('getMessages');
  await view.click();
  // Takes the message off the screen while its press is still waiting.
  redraw(null);
  // Asks for the same parent before the release, so that awaiting it shows when the answer has
  // reached the client.
  const later = channel.getMessagesById([second!]);
  release();
  await later;
  // A timer runs after the pending promise callbacks, so a thread that was going to open late
  // would have been recorded by now.
  await new Promise((resolve) => setTimeout(resolve));
  expect(opened()).toEqual([first]);
});

// The default target counts as standing on the backdrop while the overlay is open and not closing,
// even outside a target. With another target, here "bubble", only what is inside it does: the last
// two rows differ in nothing but that.
test.each([
  { active: false, closing: false, target: DEFAULT_MESSAGE_OVERLAY_TARGET_ID, inside: true, lifted: false },
  { active: true, closing: false, target: DEFAULT_MESSAGE_OVERLAY_TARGET_ID, inside: false, lifted: true },
  { active: true, closing: true, target: DEFAULT_MESSAGE_OVERLAY_TARGET_ID, inside: true, lifted: false },
  { active: true, closing: false, target: 'bubble', inside: false, lifted: false },
  { active: true, closing: false, target: 'bubble', inside: true, lifted: true },
])('small print takes the colour for the backdrop only while it stands on it: %j', async (state) => {
  const runtime = {
    messageOverlayTargetId: state.target,
    overlayActive: state.active,
    overlayClosing: state.closing,
    overlayTargetRectRef: { current: undefined },
  };
  const wrapper = ({ children }: PropsWithChildren) => (
    <MessageOverlayRuntimeProvider value={runtime}>
      <MessageOverlayTargetProvider value={state.inside}>{children}</MessageOverlayTargetProvider>
    </MessageOverlayRuntimeProvider>
  );
  const { client } = await connectClient();
  render(<MessagePinnedHeader message={makeMessage({ pinned: true, pinned_by: people.ben })} />, {
    client,
    wrapper,
  });

  const { color } = getComputedStyle(page.getByText(`Pinned by ${people.ben.name}`).element());
  // White stands for the backdrop's colour. Comparing a boolean checks both directions, so the
  // rows that are not lifted must have some other colour.
  expect(color === 'rgb(255, 255, 255)').toBe(state.lifted);
});
