/*
 * Checks how a growing answer is shown, from the bare hook up to a whole message list. The first
 * test drives the hook with a faked interval and compares the text after each tick. The other two
 * let the service say and then edit an answer in a channel: one asks which of its texts the parser
 * remembers, the other which rows are drawn again while it grows.
 */
import { memo } from 'react';
import { View } from 'react-native';
import { page } from 'vitest/browser';
import type { Message } from '../../../clients/chat';
import { FAMILY_CID } from '../../../clients/chat/testing';
import { MessageList } from '../../channel/list/MessageList';
import { MessageComposer } from '../../composer/MessageComposer';
import { createDrawCounter, flushSync, renderHook, renderInChannel } from '../../testing';
import { type MessageProps, Message as MessageView } from '../Message';
import { parseMessageText } from '../markdown/parseMessageText';
import { StreamingMessageView } from './StreamingMessageView';
import { useStreamingMessage } from './useStreamingMessage';

// At 2 letters a step, "Hello" grows from 5 to 7, 9 and 11 letters. A shorter text is there after
// one tick, as the cursor is already past its end. A cut inside open code gets a closing fence, so
// the step of 9 letters ends in five backticks. A cut at 3 would halve the emoji and moves to 4.
test.each([
  ['a longer text', 'Hello', 'Hello world', ['Hello w', 'Hello wor', 'Hello world']],
  ['a shorter text', 'Hello', 'Hi', ['Hi']],
  ['another text', 'Hello', 'Good night', ['Good ni', 'Good nigh', 'Good night']],
  ['code', '```', '```\nab\n```', ['```\na```', '```\nab\n```', '```\nab\n`````', '```\nab\n```']],
  ['an emoji', 'a', 'ab😀c', ['ab😀', 'ab😀c']],
])('%s is revealed step by step, and then the timer stops', (_, first, next, steps) => {
  // Only the interval is faked, so other timers still run while the hook is drawn.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  const hook = renderHook((text: string) => useStreamingMessage({ letterInterval: 10, text }), {
    initialProps: first,
  });
  hook.rerender(next);
  expect(hook.result.current.streamedMessageText).toBe(first);

  const tick = () => {
    flushSync(() => vi.advanceTimersByTime(10));
    return hook.result.current.streamedMessageText;
  };
  expect(steps.map(tick)).toEqual(steps);
  // The interval ends itself on the tick after the whole text is out, so one more is due before
  // counting.
  tick();
  expect(vi.getTimerCount()).toBe(0);
});

test('the steps of an answer take no place among the remembered texts', async () => {
  const match = vi.fn(() => null);
  const markdownRules = { watched: { match, order: 0, parse: () => ({}) } };
  const { service } = await renderInChannel(
    <View style={{ height: 800 }}>
      <MessageList />
    </View>,
    { chat: { isMessageAIGenerated: ({ id }: Message) => id === 'answer' }, props: { markdownRules } },
  );
  service.say(FAMILY_CID, 'ben', { id: 'answer', text: 'Once' });
  // The view must mount with "Once", because the text it mounts with is the one that is not
  // passing.
  await expect.element(page.getByText('Once', { exact: true })).toBeVisible();
  service.edit('answer', { text: 'Once upon' });
  await expect.element(page.getByText('Once upon', { exact: true })).toBeVisible();

  // The rule's match runs only when a text is really parsed, so no call means a remembered result.
  const isRemembered = (text: string) => {
    match.mockClear();
    parseMessageText(text, [], markdownRules);
    return match.mock.calls.length === 0;
  };
  expect(['Once', 'Once u', 'Once upon'].map(isRemembered)).toEqual([true, false, false]);
});

test('an answer of 20,000 letters redraws its own row only', { timeout: 90_000 }, async () => {
  const { Counted, takeDraws } = createDrawCounter();
  const CountedMessage = memo((props: MessageProps) => (
    <Counted id={props.message.id}>
      <MessageView {...props} />
    </Counted>
  ));
  const Quick = () => <StreamingMessageView renderingLetterCount={200} />;
  const { service } = await renderInChannel(
    <View style={{ height: 800 }}>
      <MessageList />
      <Counted id="composer">
        <MessageComposer />
      </Counted>
    </View>,
    {
      chat: { isMessageAIGenerated: ({ id }: Message) => id === 'answer' },
      components: { Message: CountedMessage, StreamingMessageView: Quick },
    },
  );
  service.say(FAMILY_CID, 'ben', { id: 'answer', text: 'Once upon a time.' });
  const answer = page.getByText(/^Once upon a time/);
  await expect.element(answer).toHaveLength(1);
  await expect.poll(() => service.callsOf('markRead').length).toBeGreaterThan(0);
  // Taking the draws starts a new count, so an empty record means half a second without a draw.
  await expect.poll(takeDraws, { interval: 500 }).toEqual({});

  let text = 'Once upon a time.';
  for (let part = 1; part <= 10; part++) {
    // Each part adds 24 + 1,980 + 3 letters, so ten parts pass 20,000, and at 200 letters a step
    // each takes about 11 steps.
    text += `${' and *so* on'.repeat(2)}${' and so on'.repeat(198)} ${part}!`;
    service.edit('answer', { text });
    await expect.poll(() => answer.element().textContent?.endsWith(`${part}!`)).toBe(true);
  }
  expect(text.length).toBeGreaterThan(20_000);
  const draws = takeDraws();
  expect(Object.keys(draws)).toEqual(['answer']);
  expect(draws.answer).toBeGreaterThan(20);
});
