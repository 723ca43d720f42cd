import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import type { Message } from '../../../clients/chat';
import { ME, makeAttachment, makeMessage } from '../../../clients/chat/testing';
import { type MessageContextValue, MessageProvider } from '../../root/contexts/MessageContext';
import { connectClient, render } from '../../testing';
import { Reply } from './Reply';
import type { ReplyMode } from './ReplyBlock';

const { image, file, video, voiceRecording } = makeAttachment;
const LONG = `${'a'.repeat(119)} ${'b'.repeat(10)}`;

test.each<[ReplyMode, Partial<Message>, string, string]>([
  ['reply', { text: 'Tea?' }, 'Reply to Ben Berg', 'Replying to Ben Berg: Tea?'],
  ['reply', { text: LONG, user: ME }, 'You', `Replying to ${ME.name}: ${'a'.repeat(119)}…`],
  ['edit', { text: 'Coffee?', user: ME }, 'Edit Message', 'Editing message: Coffee?'],
])('in the composer, a block (%$) is titled and announced', async (mode, patch, title, spoken) => {
  render(
    <Reply mode={mode} onDismiss={() => {}} quotedMessage={makeMessage(patch)} />,
    await connectClient(),
  );
  await expect
    .element(page.getByTestId('reply-composer-preview').getByText(title, { exact: true }))
    .toBeVisible();
  await expect.element(page.getByTestId('live-region')).toHaveTextContent(spoken);
});

test("in a bubble the colours follow the bubble's author and the title the quoted one's", async () => {
  const bubble = (isMyMessage: boolean) => (
    <MessageProvider
      value={{ isMyMessage, message: makeMessage({ quoted_message: makeMessage() }) } as MessageContextValue}
    >
      <Reply mode="reply" />
    </MessageProvider>
  );
  render(
    <>
      {bubble(true)}
      {bubble(false)}
    </>,
    await connectClient(),
  );
  const blocks = page.getByTestId('quoted-message');
  await expect.element(blocks.first()).toHaveTextContent('Reply to Ben Berg');
  expect(new Set(blocks.elements().map((block) => getComputedStyle(block).backgroundColor)).size).toBe(2);
  expect(page.getByRole('button').query()).toBeNull();
});

test.each([
  ['a picture', [image()], 'picture'],
  ['a video', [video()], 'picture'],
  ['a file', [file()], 'icon'],
  ['two pictures', [image(), image()], 'nothing'],
  ['a recording', [voiceRecording()], 'nothing'],
])('the thumbnail of %s', async (_, attachments, expected) => {
  const { client } = await connectClient();
  const components = {
    FileAttachmentIcon: () => <i data-testid="icon" />,
    ImageComponent: () => <i data-testid="picture" />,
  };
  render(<Reply mode="reply" quotedMessage={makeMessage({ attachments })} />, { client, components });
  await expect.element(page.getByTestId('reply-composer-preview')).toBeVisible();
  expect(['picture', 'icon'].find((id) => page.getByTestId(id).query()) ?? 'nothing').toBe(expected);
});
