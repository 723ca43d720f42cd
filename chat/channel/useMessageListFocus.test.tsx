import { expect, test, vi } from 'vitest';
import { FAMILY_CID, makeMessage } from '../../clients/chat/testing';
import { openChannel, renderHook } from '../testing';
import { useMessageListFocus } from './useMessageListFocus';

test('each jump is a new request, and the focus ends with the list', async () => {
  const {
    channel: { messagePaginator },
    options,
  } = await openChannel();
  const { id } = messagePaginator.items![1]!;
  const { result, unmount } = renderHook(() => useMessageListFocus(messagePaginator), options);

  await result.current.goToMessage(id);
  await expect.poll(() => result.current.focusedMessageId).toBe(id);
  const { focusToken } = result.current;
  await result.current.goToMessage(id);
  await expect.poll(() => result.current.focusToken).not.toBe(focusToken);

  unmount();
  await expect.poll(() => messagePaginator.messageFocusSignal.getLatestValue().signal).toBeUndefined();
});

test.each([
  { appOpensThreads: true, show_in_channel: false, opensThread: true },
  { appOpensThreads: true, show_in_channel: true, opensThread: false },
  { appOpensThreads: false, show_in_channel: false, opensThread: false },
])('the way to a reply: %o', async ({ appOpensThreads, opensThread, show_in_channel }) => {
  const openThread = vi.fn();
  const { channel, options, service } = await openChannel({
    props: { onAlsoSentToChannelHeaderPress: appOpensThreads ? openThread : undefined },
  });
  const parent_id = service.messagesOf(FAMILY_CID)[0]!.id;
  const jump = vi.spyOn(channel.messagePaginator, 'jumpToMessage').mockResolvedValue(true);
  const { result } = renderHook(() => useMessageListFocus(channel.messagePaginator), options);

  await result.current.goToMessage('reply', makeMessage({ id: 'reply', parent_id, show_in_channel }));

  const opened = openThread.mock.calls.map(([{ targetedMessageId, thread }]) => [
    thread.id,
    targetedMessageId,
  ]);
  expect(opened).toEqual(opensThread ? [[parent_id, 'reply']] : []);
  expect(jump).toHaveBeenCalledTimes(opensThread ? 0 : 1);
});
