/*
 * Renders the composer and its separate pieces in a real browser and checks which value wins when
 * a prop, a channel setting and a context each supply one. Other tests cover dropping a command or
 * a quote, the kit's poll form and the choice of picker on a phone. Where a test needs the
 * composer's state, it takes the channel that renderInChannel returns and reads or changes its
 * messageComposer directly, next to what is pressed or filled on the page.
 */
import { createRef } from 'react';
import { Pressable, Text } from 'react-native';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { Command } from '../../clients/chat';
import { makeMessage } from '../../clients/chat/testing';
import {
  type InputBox,
  type MessageInputContextValue,
  useMessageInputContext,
} from '../root/contexts/MessageInputContext';
import { givePhone, renderInChannel } from '../testing';
import { AttachButton } from './buttons/AttachButton';
import { InputButtons } from './buttons/InputButtons';
import { OutputButtons } from './buttons/OutputButtons';
import { AutoCompleteInput } from './input/AutoCompleteInput';
import { MessageComposer } from './MessageComposer';
import type { ReplyProps } from './reply/Reply';
import { CommandSuggestionItem } from './suggestions/CommandSuggestionItem';
import { box } from './testing/renderComposer';

const attach = page.getByTestId('attach-button');

// The text input settings come as undefined from the composer and with a placeholder from the
// channel, so each side has to win once: the channel for the placeholder, the composer for the
// press handler and the floating look.
test("the composer's inputs win over the channel's settings, and one that is undefined does not", async () => {
  const handleAttachButtonPress = vi.fn();
  await renderInChannel(
    <MessageComposer
      additionalTextInputProps={undefined}
      handleAttachButtonPress={handleAttachButtonPress}
      messageInputFloating
    />,
    { props: { additionalTextInputProps: { placeholder: 'Write' } } },
  );
  // Would be missing if the undefined prop had replaced the channel's settings.
  await expect.element(box).toHaveAttribute('placeholder', 'Write');
  await expect.element(page.getByTestId('message-composer')).toHaveStyle({ borderTopWidth: '0px' });
  await attach.click();
  expect(handleAttachButtonPress).toHaveBeenCalledOnce();
});

test("the composer's pieces take inputs in place of their contexts", async () => {
  const handle = createRef<InputBox>();
  const toggle = vi.fn();
  await renderInChannel(
    <>
      <InputButtons uploadFile={false} />
      <AttachButton isAttachmentPickerOpen toggleAttachmentPicker={toggle} />
      <AutoCompleteInput cooldownRemainingSeconds={7} setInputBoxRef={handle} />
      <OutputButtons cooldownIsActive />
    </>,
  );
  // The 7 comes from the prop alone; no cooldown is started on the channel.
  await expect.element(box).toHaveAttribute('placeholder', 'Slow mode, wait 7s...');
  await expect.element(page.getByTestId('cooldown-timer')).toBeVisible();
  // The handle holds the text box element itself, since useTextBox adds clearState and
  // restoreState to that element instead of wrapping it.
  expect(handle.current).toBe(box.element());
  // The one match is the AttachButton rendered by itself. A second would mean that InputButtons
  // drew its own in spite of `uploadFile={false}`.
  expect(attach.elements()).toHaveLength(1);
  await page.getByRole('button', { name: 'Close attachments' }).click();
  expect(toggle).toHaveBeenCalledOnce();
});

test("the kit's form of a new poll opens where an app takes its own away with null", async () => {
  // Filled while Piece renders, so that the test can call the context's functions from outside
  // React.
  let input = {} as MessageInputContextValue;
  function Piece() {
    input = useMessageInputContext();
    return null;
  }
  const ui = (
    <>
      <Piece />
      <MessageComposer />
    </>
  );
  await renderInChannel(ui, { props: { openPollCreationDialog: null } });
  // The optional call does nothing if the context has no function, and then the wait for the form
  // below fails.
  input.openPollCreationDialog?.({ sendMessage: input.sendMessage });
  await expect.element(page.getByTestId('create-poll-question')).toBeVisible();
});

test('settings of the text box that a wrapper was not given itself leave it as it is', async () => {
  // The keys are present with undefined values, which a plain spread would write over the box's
  // own settings.
  const settings = { maxLength: undefined, multiline: undefined, onChangeText: undefined, testID: undefined };
  const { channel } = await renderInChannel(<MessageComposer additionalTextInputProps={settings} />);
  await box.fill('Hello');
  // Holds only if the box's own onChangeText is still attached, as that is what carries typed text
  // to the composer.
  await expect.poll(() => channel.messageComposer.textComposer.text).toBe('Hello');
  // React Native for web draws a multiline input as a textarea and a single-line one as an input,
  // so the tag shows that multiline was kept.
  expect(box.element().tagName).toBe('TEXTAREA');
});

test('a command without a name has an empty row and chip, and can be dropped', async () => {
  // The cast is needed because the type asks for more than the arguments alone.
  const nameless = { args: '[text]' } as Command;
  const { channel } = await renderInChannel(
    <>
      <CommandSuggestionItem {...nameless} />
      <MessageComposer />
    </>,
  );
  // The slash is followed by an empty name and then by the arguments.
  await expect.element(page.getByTestId('commands-item-args')).toHaveTextContent('/ [text]');
  const { textComposer } = channel.messageComposer;
  textComposer.setCommand(nameless);
  await page.getByTestId('clear-command-button').click();
  expect(textComposer.state.getLatestValue().command).toBeFalsy();
});

// The press event arrives as the first argument of onDismiss. If that were handed on to
// setQuotedMessage, the event would become the quote instead of clearing it.
test("an app's own quote is dropped by a press that goes straight to its handler", async () => {
  const components = {
    Reply: ({ onDismiss }: ReplyProps) => (
      <Pressable onPress={onDismiss} role="button">
        <Text>Drop</Text>
      </Pressable>
    ),
  };
  const { channel } = await renderInChannel(<MessageComposer />, { components });
  channel.messageComposer.setQuotedMessage(makeMessage());
  await page.getByText('Drop').click();
  expect(channel.messageComposer.quotedMessage).toBeUndefined();
});

test('a screen with the camera alone opens no other picker', async () => {
  // Both pickers report a cancel, so no attachment follows and only the calls count.
  const pickDocument = vi.fn(async () => ({ cancelled: true as const }));
  const takePhoto = vi.fn(async () => ({ cancelled: true as const }));
  givePhone({ pickDocument, takePhoto });
  await renderInChannel(<MessageComposer />, {
    props: { hasFilePicker: false, hasImagePicker: false, shouldRenderAttachmentPicker: false },
  });
  await attach.click();
  // Adding both counts lets the wait end whichever picker opens. A total of 1 together with one
  // call of takePhoto leaves none for pickDocument.
  await expect.poll(() => takePhoto.mock.calls.length + pickDocument.mock.calls.length).toBe(1);
  expect(takePhoto).toHaveBeenCalledOnce();
});
