import { userEvent } from 'vitest/browser';
import { flushSync, renderHook } from '../../chat/testing';
import { DravelChat, RequestError } from '../../clients/chat';
import { connectFakeClient, picture } from '../../clients/chat/testing';
import { pickers, picking } from '../../platform';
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

test('what the camera left comes to its chat, also when the connection is gone again right after the start', async () => {
  const { client } = await connectFakeClient();
  const note = JSON.stringify({ chatId: 'family', since: 0 });
  vi.spyOn(picking, 'claim').mockResolvedValue([{ id: 1, text: note }]);
  const forget = vi.spyOn(picking, 'remove');
  vi.spyOn(pickers, 'lostShot').mockResolvedValue({ size: 1000, uri: picture() });
  const channel = client.channel('messaging', 'family');
  vi.spyOn(channel, 'ensureLoaded').mockRejectedValueOnce(new RequestError('No connection.', 0));
  const { result } = renderHook(useScreen, { initialProps: client });

  await expect.poll(() => channel.messageComposer.attachmentManager.successfulUploadsCount).toBe(1);
  expect(result.current.screen.at).toBe('chat');
  expect(forget).toHaveBeenCalledWith(1);
});
