/*
 * Drives the composer in a real browser page and checks what a member sees, what reaches the
 * service and what stays in the composer's state. Most tests mount it with `renderComposer`, then
 * act through the text box or through `kit`, which carries the composer's own functions. The
 * service can be told to fail a call or to hold it back, which fixes the order of events where an
 * edit and new typing overlap. Results that arrive later are polled, and a step that depends on
 * one waits for it first.
 */
import { Text } from 'react-native';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { ME, makeMessage } from '../../clients/chat/testing';
import { screenReader } from '../../platform';
import { zoomPage } from '../../testing/resize';
import { slowHand } from '../../testing/slowHand';
import { Channel } from '../channel/screen/Channel';
import { useAttachmentPickerContext } from '../root/contexts/AttachmentPickerContext';
import {
  type MessageComposerAPIContextValue,
  MessageComposerProvider,
  useMessageComposer,
  useMessageComposerAPIContext,
} from '../root/contexts/MessageComposerContext';
import { ThreadProvider } from '../root/contexts/ThreadContext';
import { openChannel, render } from '../testing';
import { ShowThreadMessageInChannelButton } from './input/ShowThreadMessageInChannelButton';
import { type CustomInputProps, MessageComposer } from './MessageComposer';
import { type MicPositionContextValue, useMicPositionContext } from './MicPositionContext';
import { box, renderComposer } from './testing/renderComposer';

/**
 * A locator looks its element up when it is used, so these can be made before anything is rendered
 * and stay good when the button or the preview is replaced.
 */
const save = page.getByRole('button', { name: 'Save' });
const preview = page.getByTestId('reply-composer-preview');

/**
 * Adds a message of the member's own, 'Se you', for the tests to correct. `find` looks it up anew
 * in the paginator at each call, so it gives the message as it is now, not as it was at the start.
 * The wait matters: before the message has arrived, `find()` is undefined and there would be
 * nothing to edit.
 */
async function renderWithOwnMessage(options?: Parameters<typeof renderComposer>[0]) {
  const view = await renderComposer(options);
  const { id } = view.service.say(view.cid, ME.id, 'Se you');
  const find = () =>
    view.channel.messagePaginator.state.getLatestValue().items?.find((each) => each.id === id);
  await expect.poll(find).toBeDefined();
  return { ...view, find };
}

test('an edit leaves the new message alone, and saving it goes back to that', async () => {
  const { find, kit } = await renderWithOwnMessage();
  await userEvent.type(box, 'Unfinished');
  kit.setEditingState(find());
  await expect.element(box).toHaveValue('Se you');
  await expect.element(preview).toHaveTextContent('Edit Message');
  // These keys go to whatever has the focus. 'Se you soon' in the end shows that the box kept it
  // and that the caret stood after the old text.
  await userEvent.keyboard(' soon');
  await save.click();
  await expect.element(box).toHaveValue('Unfinished');
  await expect.poll(() => find()?.text).toBe('Se you soon');
  expect(kit.editing).toBeUndefined();
});

test('a screen may take the composer from whoever may write, and give it to whoever may not', async () => {
  const refusal = page.getByText("You can't send messages in this channel");
  // The override is tried against the channel's own rights in both directions: first it refuses,
  // then it allows while the channel's list of capabilities is empty.
  const { channel, rerender } = await renderComposer({
    props: { overrideOwnCapabilities: { sendMessage: false } },
  });
  await expect.element(refusal).toBeVisible();
  await expect.element(box).not.toBeInTheDocument();
  rerender(
    <Channel channel={channel} overrideOwnCapabilities={{ sendMessage: true }}>
      <MessageComposer />
    </Channel>,
  );
  channel.state.partialNext({ ownCapabilities: [] });
  await expect.element(box).toBeVisible();
});

test('a second tap on Save does not send the message that the edit had put aside', async () => {
  const { find, kit, sentTexts } = await renderWithOwnMessage();
  await userEvent.type(box, 'Half a th');
  kit.setEditingState(find());
  await expect.element(save).toBeVisible();
  const tap = slowHand();
  // The first tap returns its place, and the second goes there instead of to the `save` locator.
  // So it lands on whatever stands at that spot once the edit is done and the draft is back.
  const place = await tap(save);
  await expect.element(box).toHaveValue('Half a th');
  await tap(place, 600);
  await expect.element(box).toHaveValue('Half a th');
  // The draft still being in the box is not enough, as a send might have gone out as well. Hence
  // the look at what was sent.
  expect(sentTexts()).toEqual([]);
});

test('on a zoomed page the text box has the width of the window', async () => {
  await zoomPage();
  await renderComposer();
  // The layout follows the window's width, so the size is polled until it has settled. Only then
  // are the two positions compared: the button's top must not be above the box's bottom.
  await expect.poll(() => box.element().getBoundingClientRect().width).toBeGreaterThan(90);
  const plus = page.getByRole('button').first().element().getBoundingClientRect();
  expect(plus.top).toBeGreaterThanOrEqual(box.element().getBoundingClientRect().bottom);
});

test('a failed edit stays in the box, and an abandoned one does not come back', async () => {
  const { find, kit, notices, service } = await renderWithOwnMessage();
  // The update is made to fail before the edit begins. Enter then yields one notice, and the box
  // keeps 'See you' for another try.
  service.fail('updateMessage');
  kit.setEditingState(find());
  await expect.element(save).toBeVisible();
  await userEvent.fill(box, 'See you');
  await userEvent.keyboard('{Enter}');
  await expect.poll(notices).toHaveLength(1);
  await expect.element(box).toHaveValue('See you');

  await page.getByRole('button', { name: 'Cancel editing' }).click();
  await expect.element(box).toHaveValue('');
  // The message itself was not changed by the failed update, so a new edit starts from 'Se you'.
  // Finding 'See you' here would mean that cancelling had left the correction behind.
  kit.setEditingState(find());
  await expect.element(box).toHaveValue('Se you');
});

test('a correction waits for its message while one answers or edits another', async () => {
  const { client, find, kit } = await renderWithOwnMessage();
  // Reads the correction from the composer cached under the message's id, which is apart from the
  // one for new messages.
  const written = () => client.messageComposerCache.get(`message:${find()?.id}`)?.textComposer.text;
  const other = makeMessage({ id: 'other', text: 'Another', user: ME });
  for (const comeBetween of [kit.setQuotedMessage, kit.setEditingState]) {
    kit.setEditingState(find());
    await expect.element(save).toBeVisible();
    await userEvent.type(box, ' soon');
    // The text has to be in the cached composer before something comes between, or the test would
    // be checking a correction that was still on its way there.
    await expect.poll(written).toBe('Se you soon');
    comeBetween(other);
    await expect.element(box).not.toHaveValue('Se you soon');
    kit.setEditingState(find());
    await expect.element(box).toHaveValue('Se you soon');
    // Cancelling drops the correction, so the second round starts from 'Se you' again. Without it
    // the next ' soon' would be added to 'Se you soon'.
    await page.getByRole('button', { name: 'Cancel editing' }).click();
  }
});

test('a correction that waits gives way once its message says something else', async () => {
  const { find, kit, service } = await renderWithOwnMessage();
  kit.setEditingState(find());
  await expect.element(save).toBeVisible();
  await userEvent.type(box, ' soon');
  kit.setQuotedMessage(makeMessage({ id: 'other', text: 'Another', user: ME }));
  await expect.element(box).toHaveValue('');
  // The message changes while its correction waits. The poll below lets the new text reach the
  // list first, because `setEditingState` is handed the message that `find` returns at that
  // moment.
  service.edit(find()!.id, { text: 'See you at six' });
  await expect.poll(() => find()?.text).toBe('See you at six');
  kit.setEditingState(find());
  await expect.element(box).toHaveValue('See you at six');
});

test('a correction that was left with its chat does not come back, though it had waited before', async () => {
  const { find, kit, options, unmount } = await renderWithOwnMessage();
  kit.setEditingState(find());
  await expect.element(save).toBeVisible();
  await userEvent.type(box, ' soon');
  kit.setQuotedMessage(makeMessage({ id: 'other', text: 'Another', user: ME }));
  await expect.element(box).toHaveValue('');
  // One round of waiting and coming back comes first, so that the correction has been put aside
  // and taken up once before the chat is left.
  kit.setEditingState(find());
  await expect.element(box).toHaveValue('Se you soon');
  unmount();

  // The functions in `kit` belong to the tree that was unmounted. This screen copies those of the
  // new tree over them, and rendering with the same `options` keeps the surroundings as they were.
  const Screen = () => {
    Object.assign(kit, useMessageComposerAPIContext());
    return <MessageComposer />;
  };
  render(<Screen />, options);
  await expect.element(box).toBeVisible();
  kit.setEditingState(find());
  await expect.element(box).toHaveValue('Se you');
});

test('what is typed while an edit is on its way is a new message', async () => {
  const { find, kit, sentTexts, service } = await renderWithOwnMessage();
  // The update hangs until `release`, so 'Bye' is typed and sent while the edit is still under
  // way. Polling `sentTexts` before the release proves that the new message does not wait for it.
  const release = service.hold('updateMessage');
  kit.setEditingState(find());
  await expect.element(save).toBeVisible();
  await userEvent.type(box, ' soon{Enter}Bye{Enter}');
  await expect.poll(sentTexts).toEqual(['Bye']);
  release();
  // Exactly one update, without 'Bye' in it: the second Enter did not save the edit again.
  expect(service.callsOf('updateMessage').map(({ content }) => content.text)).toEqual(['Se you soon']);
});

test('an edit that fails after the member has written on waits until it is taken up again', async () => {
  const { composer, find, kit, notices, service } = await renderWithOwnMessage();
  // Held and failing at once: the failure comes out at `release`, at a moment the test chooses.
  // The poll for 'By' makes sure that the new message was begun before then.
  const release = service.hold('updateMessage');
  service.fail('updateMessage');
  kit.setEditingState(find());
  await expect.element(save).toBeVisible();
  await userEvent.type(box, ' soon{Enter}By');
  await expect.poll(() => composer.textComposer.text).toBe('By');
  release();
  await expect.poll(notices).toHaveLength(1);
  // Typing on to 'Bye' shows that the failure took neither the focus nor the new text. The failed
  // correction turns up when its message is edited again.
  await userEvent.keyboard('e');
  await expect.element(box).toHaveValue('Bye');
  kit.setEditingState(find());
  await expect.element(box).toHaveValue('Se you soon');
});

test('a failed send rejects and keeps the words in the list', async () => {
  const { channel, kit, service } = await renderComposer();
  service.fail('sendMessage');
  await userEvent.type(box, 'Important');
  // The promise is awaited directly, as an app calling `sendMessage` would do. The words are not
  // lost by the rejection: the last item in the list carries them with the status 'failed'.
  await expect(kit.sendMessage()).rejects.toThrow();
  const { items } = channel.messagePaginator.state.getLatestValue();
  expect(items?.at(-1)).toMatchObject({ status: 'failed', text: 'Important' });
});

test('a quote travels with the message; Escape drops a quote and an edit', async () => {
  const { find, kit, service } = await renderWithOwnMessage();
  // Quoting and editing go through the same steps, since Escape in the box has to end either. The
  // quote after the loop is set afresh and must reach the service as `quoted_message_id`.
  for (const begin of [kit.setQuotedMessage, kit.setEditingState]) {
    begin(find());
    await expect.element(preview).toBeVisible();
    await userEvent.type(box, '{Escape}');
    await expect.element(preview).not.toBeInTheDocument();
  }
  kit.setQuotedMessage(find());
  await userEvent.type(box, 'Yes{Enter}');
  await expect.poll(() => service.callsOf('sendMessage')[0]?.content.quoted_message_id).toBe(find()?.id);
});

test('a reply ends an edit, and an emptied edit of a reply cannot be saved', async () => {
  const { find, kit, service } = await renderWithOwnMessage();
  // The message is given a quote of its own, which stays when the text is cleared. Save is
  // disabled all the same, so a quote does not count as content.
  kit.setEditingState({ ...find()!, quoted_message: makeMessage() });
  await expect.element(save).toBeEnabled();
  await userEvent.clear(box);
  await expect.element(save).toBeDisabled();

  // Quoting ends the edit, and Enter now sends. The empty list of updates at the end shows that
  // the emptied edit was not saved on the way.
  kit.setQuotedMessage(find());
  await expect.element(save).not.toBeInTheDocument();
  await userEvent.type(box, 'Yes{Enter}');
  await expect.poll(() => service.callsOf('sendMessage')[0]?.content.quoted_message_id).toBe(find()?.id);
  expect(service.callsOf('updateMessage')).toEqual([]);
});

test('only the first link gets a card, and a dismissed card is not sent', async () => {
  const { service } = await renderComposer();
  const card = page.getByTestId('composer-link-preview');
  await userEvent.fill(box, 'https://one.example/a');
  await expect.element(card).toHaveTextContent('The page at one.example');
  await page.getByTestId('composer-link-preview-dismiss').click();
  await expect.element(card).not.toBeInTheDocument();
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => service.callsOf('sendMessage')).toHaveLength(1);
  // Accepts a missing list as well as an empty one; either means that the dismissed card did not
  // travel with the message.
  expect(service.callsOf('sendMessage')[0]?.content.attachments ?? []).toEqual([]);

  await userEvent.fill(box, 'https://two.example/a https://three.example/b');
  // The locator has to match a single element, so a card for the second link would fail this line
  // too.
  await expect.element(card).toHaveTextContent('The page at two.example');
});

test('a member who may not send sees a bar, except while editing', async () => {
  const { cid, kit, service } = await renderComposer();
  // The height that the composer publishes for the list. It is above 0 while the bar stands and
  // must return to 0 when the refusal takes its place, or the list would keep room for a bar that
  // is gone.
  const roomInList = () => kit.messageInputHeightStore.store.getLatestValue().height;
  await expect.poll(roomInList).toBeGreaterThan(0);
  service.updateChat(cid, { own_capabilities: [] });
  await expect.element(page.getByText("You can't send messages in this channel")).toBeVisible();
  await expect.poll(roomInList).toBe(0);
  expect(kit.inputBoxRef.current).toBeNull();
  // An edit brings the box back although the capabilities are still empty, but without the attach
  // button.
  kit.setEditingState(makeMessage({ user: ME }));
  await expect.element(box).toBeVisible();
  expect(page.getByTestId('attach-button').query()).toBeNull();
});

test('it keeps clear of the safe area and of a picker sheet, and publishes its own height', async () => {
  const sheet = { close: vi.fn(), snapToIndex: vi.fn() };
  // Takes the place of the real picker sheet: it sits in a slot of the composer and puts the two
  // spies into the shared ref, so opening and closing can be counted.
  function Sheet() {
    useAttachmentPickerContext().bottomSheetRef.current = sheet;
    return null;
  }
  const { kit } = await renderComposer({
    components: { MessageComposerTrailingView: Sheet },
    insets: { bottom: 34, left: 0, right: 0, top: 0 },
    props: {
      attachmentPickerBottomSheetHeight: 333,
      bottomInset: 0,
      focusInputOnPickerClose: false,
      shouldRenderAttachmentPicker: false,
    },
  });
  const bar = page.getByTestId('message-composer');
  const published = () => kit.messageInputHeightStore.store.getLatestValue().height;
  // The 50 are the safe area of 34 plus 16 of padding. With the box in use the safe area is
  // dropped and 16 remain.
  await expect.element(bar).toHaveStyle({ paddingBottom: '50px' });
  await box.click();
  await expect.element(bar).toHaveStyle({ paddingBottom: '16px' });

  await page.getByRole('button', { name: 'Add an attachment' }).click();
  // The sheet's 333 plus the padding of 16. The published height leaves the 333 out again, so it
  // tells the size of the bar without the room kept for the sheet.
  await expect.element(bar).toHaveStyle({ paddingBottom: '349px' });
  await expect.poll(published).toBe(bar.element().getBoundingClientRect().height - 333);
  await page.getByRole('button', { name: 'Close attachments' }).click();
  await expect.element(bar).toHaveStyle({ paddingBottom: '50px' });
  expect([sheet.snapToIndex, sheet.close].map((spy) => spy.mock.calls.length)).toEqual([1, 1]);
});

test("an app's own input takes the place of the row and can list the people", async () => {
  const Input = vi.fn((_: CustomInputProps) => null);
  const { channel } = await renderComposer({ components: { Input } });
  expect(box.query()).toBeNull();
  // The ids must come in the order of `members` and without repeats, so a watcher who is also a
  // member may not be listed a second time.
  expect(Input.mock.calls[0]?.[0].getUsers().map(({ id }) => id)).toEqual(Object.keys(channel.state.members));
});

test('a piece whose slot an app has emptied is left out', async () => {
  // Both `undefined` and `null` empty a slot; neither brings the default piece back. With these
  // three gone, no button is left in the composer.
  const components = { AttachButton: undefined, MessageInputProvider: null, MessageInputTrailingView: null };
  await renderComposer({ components });
  await expect.element(box).toBeVisible();
  expect(page.getByRole('button').query()).toBeNull();
});

test('the pieces of a composer share one mic position, which starts at rest', async () => {
  // A set keeps each context object once. Two pieces and several renders must leave a single
  // entry; separate positions would give [[0, 0], [0, 0]].
  const seen = new Set<MicPositionContextValue>();
  function Piece() {
    seen.add(useMicPositionContext());
    return null;
  }
  await renderComposer({ components: { AttachButton: Piece, MessageComposerTrailingView: Piece } });
  const positions = [...seen].map(({ micPositionX, micPositionY }) => [
    micPositionX.get(),
    micPositionY.get(),
  ]);
  expect(positions).toEqual([[0, 0]]);
});

test('the slots that only an app reads change nothing in the composer', async () => {
  const Own = () => <Text>Own</Text>;
  await renderComposer({ components: { InputButtons: Own, ShowThreadMessageInChannelButton: Own } });
  await expect.element(box).toBeVisible();
  // Both slots are filled with the same visible word, so one query is enough to show that the
  // composer draws neither.
  expect(page.getByText('Own').query()).toBeNull();
});

test("in a thread the thread's composer is active, and a new reply can go to the channel too", async () => {
  const { channel, client } = await openChannel();
  const thread = client.threads.ensure({ channel, parentMessage: makeMessage() });
  let active: unknown;
  // Starts as a function that does nothing, so that it can be called by type. `Checkbox` replaces
  // it with the real one when it renders inside the provider.
  let setEditingState: MessageComposerAPIContextValue['setEditingState'] = () => {};
  function Checkbox() {
    active = useMessageComposer();
    ({ setEditingState } = useMessageComposerAPIContext());
    return <ShowThreadMessageInChannelButton />;
  }
  render(
    <ThreadProvider value={{ allowThreadMessagesInChannel: true, thread }}>
      <MessageComposerProvider value={{ channel, thread }}>
        <Checkbox />
      </MessageComposerProvider>
    </ThreadProvider>,
    { client },
  );
  await page.getByText('Also send to channel').click();
  await expect.element(page.getByRole('checkbox')).toBeChecked();
  // Compared by identity: it has to be the thread's composer itself, because the checkbox writes
  // `showReplyInChannel` into that one's state.
  expect(active).toBe(thread.messageComposer);
  expect(thread.messageComposer.state.getLatestValue().showReplyInChannel).toBe(true);
  // Editing a reply that already exists takes the checkbox away, as the choice belongs to a new
  // reply.
  setEditingState(makeMessage({ parent_id: thread.id }));
  await expect.element(page.getByRole('checkbox')).not.toBeInTheDocument();
});

test('a running screen reader is taken to the box once the screen has settled', async () => {
  // The real call is replaced, so the test sees which element would be focused without moving
  // anything. It polls because the focus comes some time after the render.
  const focus = vi.spyOn(screenReader, 'focus').mockImplementation(() => {});
  await renderComposer({ overlay: { accessibility: { enabled: true, forceScreenReaderMode: true } } });
  await expect.poll(() => focus.mock.lastCall?.[0]).toBe(box.element());
});

test('the box can be emptied and filled again without the composer knowing', async () => {
  const { composer, kit } = await renderComposer();
  await box.fill('Hello');
  // The composer must have taken in 'Hello' before the box is cleared. After that `clearState` and
  // `restoreState` change what the box shows, and the composer's text stays 'Hello'.
  await expect.poll(() => composer.textComposer.text).toBe('Hello');
  kit.inputBoxRef.current?.clearState();
  await expect.element(box).toHaveValue('');
  kit.inputBoxRef.current?.restoreState('Good morning');
  await expect.element(box).toHaveValue('Good morning');
  expect(composer.textComposer.text).toBe('Hello');
});
