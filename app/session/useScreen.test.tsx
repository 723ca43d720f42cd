import { userEvent } from 'vitest/browser';
import { flushSync, renderHook } from '../../chat/testing';
import { DravelChat } from '../../clients/chat';
import { useScreen } from './useScreen';

function openInfo() {
  const client = new DravelChat('key');
  const channel = client.channel('messaging', 'family');
  const hook = renderHook(useScreen, { initialProps: client });
  flushSync(() => hook.result.current.setScreen({ at: 'info', channel }));
  return { ...hook, channel };
}

test('back leads from the info page to its chat, and from there to the list', async () => {
  const { result, channel } = openInfo();
  await userEvent.keyboard('{Escape}');
  await expect.poll(() => result.current.screen).toEqual({ at: 'chat', channel });
  await userEvent.keyboard('{Escape}');
  await expect.poll(() => result.current.screen).toEqual({ at: 'chats' });
});

test('under a new client the open channel is taken anew, and shown in the chat screen that loads it', () => {
  const { result, rerender } = openInfo();
  const next = new DravelChat('key');
  rerender(next);
  const { screen } = result.current;
  expect(screen.at).toBe('chat');
  expect('channel' in screen && screen.channel).toBe(next.channel('messaging', 'family'));
});
