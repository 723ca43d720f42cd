/*
 * Tests the channel screen through the contexts that it provides. One group counts draws, to hold
 * that events in a chat and equal settings don't disturb the readers of those contexts. Another
 * reads the context values and checks how given settings, channel capabilities and defaults are
 * weighed against each other. The rest covers channels that aren't ready or can't be watched, and
 * the list of default reactions.
 */
import { memo } from 'react';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { FAMILY_CID } from '../../../clients/chat/testing';
import { useAttachmentPickerContext } from '../../root/contexts/AttachmentPickerContext';
import { useChannelContext } from '../../root/contexts/ChannelContext';
import { useMessageComposerAPIContext } from '../../root/contexts/MessageComposerContext';
import { useMessageInputContext } from '../../root/contexts/MessageInputContext';
import { useMessagesContext } from '../../root/contexts/MessagesContext';
import { useOwnCapabilitiesContext } from '../../root/contexts/OwnCapabilitiesContext';
import { useNotificationTargetContext } from '../../root/notifications/NotificationTargetContext';
import { connectClient, createDrawCounter, openChannel, render, renderHook } from '../../testing';
import { reactionData } from '../reactionData';
import { Channel } from './Channel';

/**
 * Reads all the contexts under test at once, both to subscribe a component to them and to look at
 * their values.
 */
const useContexts = () => ({
  channel: useChannelContext(),
  capabilities: useOwnCapabilitiesContext(),
  composer: useMessageComposerAPIContext(),
  input: useMessageInputContext(),
  messages: useMessagesContext(),
  picker: useAttachmentPickerContext(),
  target: useNotificationTargetContext(),
});

/**
 * Memoised and without props, so that only a change in one of its contexts can make it draw again.
 */
const Reader = memo(function Reader() {
  useContexts();
  return null;
});

test('what happens in a chat draws neither the screen nor the readers of its contexts', async () => {
  const { client, open, service } = await connectClient();
  const channel = await open();
  const { Counted, takeDraws } = createDrawCounter();
  render(
    <Counted id="screen">
      <Channel channel={channel}>
        <Reader />
      </Channel>
    </Counted>,
    { client },
  );
  // Opening the chat marks it as read and causes draws of its own. Both must be over before
  // counting starts.
  await expect.poll(() => service.callsOf('markRead')).toHaveLength(1);
  // Taking the draws also empties the counter, so this polls until a stretch has passed without
  // any.
  await expect.poll(takeDraws).toEqual({});

  // Typing, presence, a message with a reaction, a read mark, a draft, a sent message and a
  // reload: each changes the chat's data, yet none may reach the contexts.
  service.type(FAMILY_CID, 'ben');
  service.setUser({ id: 'rose', online: true });
  service.react(service.say(FAMILY_CID, 'ben', 'Hello').id, 'rose', 'love');
  service.read(FAMILY_CID, 'otto');
  channel.messageComposer.textComposer.handleChange({
    selection: { end: 0, start: 0 },
    text: 'Hello to you',
  });
  await channel.messageComposer.send();
  await channel.messagePaginator.reload();
  // Leaves a frame for draws that are still scheduled, which would otherwise escape the count.
  await new Promise(requestAnimationFrame);

  // Shows that the changes did arrive. Without this the empty count below could also mean that
  // nothing had happened.
  expect(channel.messagePaginator.latestMessage?.text).toBe('Hello to you');
  expect(takeDraws()).toEqual({});
});

test('drawing the screen again with equal settings leaves its contexts as they are', async () => {
  const { client, open } = await connectClient();
  const channel = await open();
  const { Counted, takeDraws } = createDrawCounter();
  // Made once and handed to every draw of the screen. React skips an element that is the same
  // object as before, so a counted draw here comes from a context and not from the parent.
  const reader = (
    <Counted id="reader">
      <Reader />
    </Counted>
  );
  // The two object settings are built anew on each call with equal contents, so the contexts hold
  // still only if such objects are compared by what is in them.
  const screen = (enableSwipeToReply: boolean) => (
    <Channel
      additionalKeyboardAvoidingViewProps={{ style: { minHeight: 0 } }}
      channel={channel}
      enableSwipeToReply={enableSwipeToReply}
      overrideOwnCapabilities={{ pinMessage: false }}
    >
      {reader}
    </Channel>
  );
  const { rerender } = render(screen(true), { client });
  await expect.poll(takeDraws).toEqual({});

  rerender(screen(true));
  expect(takeDraws()).toEqual({});
  rerender(screen(false));
  // The counterpart to the empty count above: a setting that really changes must reach the reader,
  // and in a single draw.
  expect(takeDraws()).toEqual({ reader: 1 });
});

test('the composer’s handlers run as the screen last gave them', async () => {
  const { channel, client } = await openChannel();
  const call = vi.fn();
  // Holds what the composer read when it last drew. The composer is memoised and takes no props,
  // so this can be a value from an earlier draw of the screen.
  let input: ReturnType<typeof useMessageInputContext> | undefined;
  const Composer = memo(function Composer() {
    input = useMessageInputContext();
    return null;
  });
  // The number marks which draw a handler belongs to. Draws 1 and 2 give both handlers, draw 3
  // drops the one for the button, and draw 4 also drops the one for the text.
  const screen = (draw: number) => (
    <Channel
      additionalTextInputProps={draw < 4 ? { onChangeText: (text) => call(text, draw) } : {}}
      channel={channel}
      handleAttachButtonPress={draw < 3 ? () => call('attach', draw) : undefined}
    >
      <Composer />
    </Channel>
  );
  const { rerender } = render(screen(1), { client });
  rerender(screen(2));
  // Both calls must report draw 2, even if the composer still holds what it was given in draw 1.
  input?.handleAttachButtonPress?.();
  input?.additionalTextInputProps?.onChangeText?.('typed');
  expect(call.mock.calls).toEqual([
    ['attach', 2],
    ['typed', 2],
  ]);

  // Or the kit's own button and box would be dead.
  rerender(screen(3));
  expect(input?.handleAttachButtonPress).toBeUndefined();
  rerender(screen(4));
  expect(input?.additionalTextInputProps).toEqual({});
});

test('the contexts follow what the channel grants, and an override wins', async () => {
  const { options, service } = await openChannel({
    props: { overrideOwnCapabilities: { sendReaction: false, uploadFile: true } },
  });
  const { result } = renderHook(useContexts, options);
  // The channel grants reacting and quoting. The override takes reacting away and adds uploading,
  // which leaves quoteMessage and uploadFile.
  service.updateChat(FAMILY_CID, { frozen: true, own_capabilities: ['send-reaction', 'quote-message'] });

  await expect.poll(() => result.current.channel.disabled).toBe(true);
  const granted = Object.entries(result.current.capabilities).filter(([, isGranted]) => isGranted);
  expect(granted.map(([flag]) => flag)).toEqual(['quoteMessage', 'uploadFile']);
});

test('a given false wins over what the channel offers, and a given true does not allow polls', async () => {
  const { channel, client, options } = await openChannel({
    props: {
      disableAttachmentPicker: true,
      hasCommands: false,
      hasCreatePoll: true,
      notificationHostId: 'own',
    },
  });
  // Gives the channel a command to offer, so that hasCommands is false only because the setting
  // says so.
  channel.configState.partialNext({ availableCommands: [{ id: 'roll', name: 'roll' }] });
  const { result } = renderHook(useContexts, options);
  expect(result.current).toMatchObject({
    input: { attachmentPickerBottomSheetHeight: 72, hasCommands: false },
    messages: { hasCreatePoll: true },
    target: { hostId: 'own', panel: 'channel' },
  });

  // Polls are now switched off in the client's configuration, and the true given above must yield
  // to that.
  client.config.set({ messageComposer: { polls: { enabled: false } } });
  await expect.poll(() => result.current.messages.hasCreatePoll).toBe(false);
});

// Null and undefined part ways here: topInset is present but undefined and becomes 0, while the
// three nulls pass through as they are or leave their part out.
test('only an absent setting takes its default: a given null leaves out what it names', async () => {
  const without = {
    hasCommands: null,
    notificationHostId: null,
    supportedReactions: null,
    topInset: undefined,
  };
  // The cast lets through nulls that the types of the props may refuse.
  const { options } = await openChannel({ props: without as object });
  const { result } = renderHook(useContexts, options);
  expect(result.current).toMatchObject({
    input: { hasCommands: null },
    messages: { giphyVersion: 'fixed_height', supportedReactions: null },
    picker: { topInset: 0 },
  });
  // A null host id leaves no notification target at all, rather than one with an empty id.
  expect(result.current.target).toBeUndefined();
});

test('a chat that the service has not named yet shows once it has', async () => {
  const { client, service } = await connectClient();
  // Created from its members alone, so the channel has no id until the service answers the watch
  // request.
  const channel = client.channel('messaging', undefined, {
    members: [{ user_id: 'anna' }, { user_id: 'max' }],
  });
  // Keeps the answer back until release is called, which gives the test time to see the
  // placeholder.
  const release = service.hold('watchChannel');
  render(
    <Channel channel={channel}>
      <div>Inside</div>
    </Channel>,
    { client },
  );
  await expect.element(page.getByTestId('no-channel')).toHaveTextContent('Please select a channel first');

  release();
  await expect.element(page.getByText('Inside')).toBeVisible();
});

test('a channel that cannot be watched is not shown', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { client } = await connectClient();
  const channel = client.channel('messaging', 'unwatchable');
  // Calling undefined throws a TypeError, which is the error that the warning below must carry.
  Object.assign(channel, { watch: undefined });
  // Keeps the loading of messages from failing or succeeding by itself, so that the watch request
  // alone decides the outcome.
  vi.spyOn(channel.messagePaginator, 'reload').mockResolvedValue(undefined);
  render(<Channel channel={channel}>Inside</Channel>, { client });

  await expect.element(page.getByTestId('no-channel')).toBeVisible();
  expect(warn).toHaveBeenCalledWith('Channel watch request failed with error:', expect.any(TypeError));
});

test('every default reaction has a type of its own', () => {
  const types = reactionData.map(({ type }) => type);
  // The number counts distinct types, so a reaction that repeats a type lowers it, and one added
  // with a new type means raising it here.
  expect(new Set(types).size).toBe(158);
  expect(types.slice(0, 6)).toEqual(['like', 'haha', 'love', 'wow', 'sad', 'U+1F600']);
  // Emoji made of several code points must keep all of them in their type, joined by hyphens.
  expect(types).toEqual(expect.arrayContaining(['U+1F636-U+200D-U+1F32B-U+FE0F', 'U+2639-U+FE0F']));
});
