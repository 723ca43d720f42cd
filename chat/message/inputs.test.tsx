/*
 * Checks that messages accept inputs in place of what their contexts hold, and that undefined or
 * null inputs fall back to the usual ones. Several tests replace a component with a small one of
 * their own, either to capture the message context or to draw chosen parts. The last two watch the
 * whole list: one that new inline props cause no redraws, the other that an open sheet outlives a
 * flood of messages.
 */
import { page } from 'vitest/browser';
import { FAMILY_CID, makeMessage } from '../../clients/chat/testing';
import { MessageList } from '../channel/list/MessageList';
import type { MessageListProps } from '../channel/list/types';
import { Channel, type ChannelProps } from '../channel/screen/Channel';
import { type MessageContextValue, useMessageContext } from '../root/contexts/MessageContext';
import { createDrawCounter, openChannel, render, renderInChannel, renderMessage } from '../testing';
import { MessageContent } from './content/MessageContent';
import { MessageReminderHeader } from './header/MessageReminderHeader';
import { SentToChannelHeader } from './header/SentToChannelHeader';
import { Message, type MessageProps } from './Message';
import { MessageBounce } from './MessageBounce';
import { MessageReplies } from './replies/MessageReplies';

test("a message's operations and channel can be given in place of the screen's", async () => {
  const { channel } = await openChannel();
  const given = { sendReaction: vi.fn(async () => {}), setQuotedMessage: vi.fn() };
  let context = {} as MessageContextValue;
  // Draws nothing and serves as a probe: being drawn inside the message, it stores the context
  // that the message provides. The handlers can therefore be used only after the rendering.
  function MessageSpacer() {
    context = useMessageContext();
    return null;
  }
  const message = makeMessage();
  const { service } = await renderMessage(
    { ...given, channel, message, messageContentOrder: undefined },
    { components: { MessageSpacer } },
  );
  await context.handleReaction?.('love');
  context.messageActionHandlers.handleQuotedReplyMessage();

  expect(context.channel).toBe(channel);
  expect(given.sendReaction).toHaveBeenCalledWith('love', message.id);
  expect(given.setQuotedMessage).toHaveBeenCalledWith(message);
  // The given operation has taken the place of the usual one, so no reaction may have reached the
  // service.
  expect(service.callsOf('addReaction')).toEqual([]);
});

test('a choice on a message brings the form that the service answers with, or else removes it', async () => {
  let context = {} as MessageContextValue;
  function MessageSpacer() {
    context = useMessageContext();
    return null;
  }
  const { channel, service } = await renderMessage(
    { message: makeMessage({ id: 'card' }) },
    { components: { MessageSpacer } },
  );
  // The version is taken out of the record so that the answer below can carry the next one.
  const { id, version, ...record } = service.say(FAMILY_CID, 'ben', { id: 'card', text: 'A cat' });
  const shown = () => channel.messagePaginator.getItem(id)?.text;
  // The client must have the message before the action is sent, or the change from cat to dog
  // would show nothing.
  await expect.poll(shown).toBe('A cat');

  const message = { ...record, id, text: 'A dog', version: version + 1 };
  // Only the next request gets this answer. The shuffle thus receives the new form, while the
  // cancel after it goes to the fake service itself.
  vi.spyOn(service, 'request').mockResolvedValueOnce({ events: [], message, seq: version } as never);
  await context.handleAction('image_action', 'shuffle');
  expect(shown()).toBe('A dog');
  await context.handleAction('image_action', 'cancel');
  expect(shown()).toBeUndefined();
  expect(service.callsOf('sendAction').at(-1)).toEqual({
    action: { image_action: 'cancel' },
    message_id: id,
  });
});

test("a message's parts take inputs in place of their contexts, and pass over those that are undefined", async () => {
  const onPress = vi.fn();
  // Mixes both cases: the reminder, the link and the replies are given inputs, while the content
  // gets an undefined message and must show "Hello" from the context.
  const MessageItemView = () => (
    <>
      <MessageReminderHeader timeLeftMs={7_200_000} />
      <SentToChannelHeader onPress={onPress} showViewText />
      <MessageContent message={undefined} />
      <MessageReplies message={makeMessage({ reply_count: 2 })} t={(() => 'Antworten') as never} />
    </>
  );
  // The message has no reminder, so "Reminder set" can come only from the two hours given as
  // timeLeftMs.
  await renderMessage({ message: makeMessage({ text: 'Hello' }) }, { components: { MessageItemView } });
  for (const text of ['Reminder set', 'Hello', 'Antworten'])
    await expect.element(page.getByText(text)).toBeVisible();
  await page.getByText('View').click();
  expect(onPress).toHaveBeenCalledOnce();
});

test('an app that gives no menu and no rules gets those of the kit', async () => {
  // Null is tested because a default in destructuring covers undefined alone. The types do not
  // allow it, hence the cast.
  const props = { markdownRules: null, messageActions: null } as unknown as ChannelProps;
  await renderMessage({ message: makeMessage({ text: '*Hello*' }) }, { props });
  await page.getByText('Hello').click({ button: 'right' });
  await expect.element(page.getByRole('menuitem', { name: 'Copy Message' })).toBeVisible();
});

test('an app that gives no reactions, rights, grouping or older end leaves the chat whole', async () => {
  // These too are null and not left out, so each must be replaced by a working default for the
  // list to draw and its menu to open.
  const nothing = { getMessageGroupStyle: null, overrideOwnCapabilities: null, supportedReactions: null };
  const list = { FooterComponent: null } as unknown as MessageListProps;
  await renderInChannel(<MessageList {...list} />, { props: nothing as unknown as ChannelProps });
  await page.getByText('I finish at four').click({ button: 'right' });
  await expect.element(page.getByRole('menuitem', { name: 'Copy Message' })).toBeVisible();
});

test('the question about a bounced message passes over inputs that are undefined', async () => {
  const message = makeMessage();
  const retrySendMessage = vi.fn(async () => {});
  // The undefined message must give way to the one in the context, which is what the retry is
  // expected to receive.
  const MessageItemView = () => <MessageBounce message={undefined} retrySendMessage={retrySendMessage} />;
  await renderMessage({ message }, { components: { MessageItemView } });
  await page.getByText('Send Anyway').click();
  expect(retrySendMessage).toHaveBeenCalledWith(message);
});

test('inline handlers and an equal theme redraw no message, and the latest handler is called', async () => {
  const { channel, client } = await openChannel();
  const { Counted, takeDraws } = createDrawCounter();
  const pressed: number[] = [];
  const Counting = (props: MessageProps) => (
    <Counted id="message">
      <Message {...props} />
    </Counted>
  );
  // Each call makes new handlers, a new theme object and a new element, as an app with inline
  // props does on each draw. The number tells which draw's handler was called.
  const screen = (draw: number) => (
    <Channel
      additionalPressableProps={{ onPressOut() {} }}
      channel={channel}
      myMessageTheme={{ screenPadding: 12 }}
      onPressMessage={() => pressed.push(draw)}
    >
      <MessageList onThreadSelect={() => {}} />
    </Channel>
  );
  // Kept in a variable so that the same element can be drawn again below without any new props.
  const first = screen(1);
  const { rerender } = render(first, { client, components: { Message: Counting } });
  await expect.poll(() => channel.messagePaginator.isViewingLive).toBe(true);
  // A draw takes along whatever the opening of the chat has left waiting.
  await expect
    .poll(() => {
      // Repeats the unchanged screen until no message is counted as drawn, so that work left from
      // the opening is not blamed on the next step.
      rerender(first);
      return takeDraws();
    })
    .toEqual({});
  // All inline props are new here, yet no message may redraw. The press afterwards must give 2: a
  // result of 1 would mean that the messages had kept the handler of the first draw.
  rerender(screen(2));
  expect(takeDraws()).toEqual({});
  await page.getByText('I finish at four').click();
  expect(pressed).toEqual([2]);
});

test('the sheet of who reacted stays while new messages push its row far away', async () => {
  const { channel, options, service } = await openChannel();
  // The reaction goes to the newest message and is added before the list is drawn, so its row is
  // there to be pressed.
  const reaction = { messageId: channel.messagePaginator.latestMessage!.id, reaction: { type: 'love' } };
  await channel.messageOperations.addReaction(reaction);
  render(<MessageList />, options);
  await page
    .getByTestId(`message-list-item-${reaction.messageId}`)
    .getByTestId('reaction-list-item-love')
    .click();
  await expect.element(page.getByText('Tap to remove')).toBeVisible();

  // The sheet was opened from a row that now has 300 newer messages below it, so it must not
  // depend on that row staying near the visible end.
  for (let count = 1; count <= 300; count++) service.say(FAMILY_CID, 'max', `More ${count}`);
  await expect.element(page.getByText('More 300')).toBeInTheDocument();
  await expect.element(page.getByText('More 280')).toBeInTheDocument();
  // Looks once and does not wait, since the sheet has to be still open and not to come back later.
  expect(page.getByText('Tap to remove').query()).toBeVisible();
});
