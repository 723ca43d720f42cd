/*
 * Tests the fetching of reactions and the sheet that shows them, against a test service whose
 * calls can be held back, failed and counted. A shared set-up has three people react to one
 * message; some tests then run the hook with pages of two, while others draw the sheet itself.
 * Much of it is about timing: live events, stored rows, a new filter or a reconnection that meets
 * the pages.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { FAMILY_CID, makeMessage } from '../../../clients/chat/testing';
import { type MessageContextValue, MessageProvider } from '../../root/contexts/MessageContext';
import { openChannel, render, renderHook } from '../../testing';
import { BottomSheetModal } from '../../ui/bottom-sheet/BottomSheetModal';
import { MessageUserReactions } from './MessageUserReactions';
import { useFetchReactions } from './useFetchReactions';

/**
 * The reactions are given in the order ben, rose, otto. Newest first with a limit of 2, the first
 * page is otto and rose, and ben is left for the second.
 */
async function setUp() {
  const { client, options, service } = await openChannel();
  const { id } = service.say(FAMILY_CID, 'ben', 'Hello');
  service.react(id, 'ben', 'like');
  service.react(id, 'rose', 'love');
  service.react(id, 'otto', 'like');
  // Waits until the client knows all three; an event that came in after the hook had started would
  // be worked in as a live reaction and blur what the page itself brought.
  await expect.poll(() => client.messageStore.get(id)?.latest_reactions).toHaveLength(3);
  const message = makeMessage({ id });
  function draw() {
    const view = renderHook(
      (reactionType?: string) => useFetchReactions({ limit: 2, message, reactionType }),
      options,
    );
    // Reads the current result on each call, so that polling sees later renders.
    const rows = () =>
      view.result.current.reactions.map(({ type, user_id }) => `${user_id}:${type}`).join(' ');
    return { ...view, rows };
  }
  return { client, draw, id, service };
}

test('pages come newest first, each once, and a live reaction makes no double', async () => {
  const { draw, id, service } = await setUp();
  const { result, rows } = draw();
  await expect.poll(rows).toBe('otto:like rose:love');
  // This row comes by event and not with a page. It has to go on top without shifting where the
  // second page starts.
  service.react(id, 'zoe', 'wow');
  await Promise.all([result.current.loadNextPage(), result.current.loadNextPage()]);
  await expect.poll(rows).toBe('zoe:wow otto:like rose:love ben:like');
  // One call for the first page, and one shared by the two simultaneous requests for the next.
  expect(service.callsOf('queryReactions')).toHaveLength(2);
});

test('a page that comes after the filter has changed is dropped', async () => {
  const { draw, service } = await setUp();
  // Holds the answer to the unfiltered query until the filter is love. If that answer were taken,
  // otto's like would be in the list.
  const release = service.hold('queryReactions');
  const { rerender, rows } = draw();
  rerender('love');
  release();
  await expect.poll(rows).toBe('rose:love');
});

test('a first page that fails is told, and the list stays hidden', async () => {
  const { client, draw, id, service } = await setUp();
  service.fail('queryReactions');
  const { rerender, result } = draw();
  await expect
    .poll(() => client.notifications.notifications)
    .toMatchObject([{ message: 'Error fetching reactions' }]);
  service.react(id, 'zoe', 'wow');
  // Makes sure that the event has arrived before loading is read. The live reaction must not end
  // the loading, or zoe would appear to be the only one who reacted.
  await expect.poll(() => client.messageStore.get(id)?.latest_reactions).toHaveLength(4);
  rerender();
  expect(result.current.loading).toBe(true);
});

test("a caller's own rows need no page of the service's", async () => {
  const { options, service } = await openChannel();
  // With the query failing, Rose can come only from the rows that the caller passes in.
  service.fail('queryReactions');
  const rows = [{ id: 'rose', name: 'Rose', type: 'like' }];
  render(
    <BottomSheetModal height={424} onClose={() => {}} visible>
      <MessageUserReactions message={makeMessage()} reactions={rows} />
    </BottomSheetModal>,
    options,
  );
  await expect.element(page.getByTestId('user-reaction')).toHaveTextContent('Rose');
});

test('a double tap in the grid of further reactions chooses once', async () => {
  const { options } = await openChannel();
  const message = makeMessage();
  const handleReaction = vi.fn();
  render(
    <MessageProvider
      value={{ handleReaction, message } as Partial<MessageContextValue> as MessageContextValue}
    >
      <BottomSheetModal height={424} onClose={() => {}} visible>
        <MessageUserReactions message={message} reactions={[]} />
      </BottomSheetModal>
    </MessageProvider>,
    options,
  );
  await page.getByRole('button', { name: 'More reactions' }).click();
  // Both presses fall on the same emoji. The first is passed on, with the emoji's code point as
  // its type, and the second has to be ignored.
  await page.getByText('😀').dblClick();
  expect(handleReaction).toHaveBeenCalledExactlyOnceWith('U+1F600');
});

test('what the offline store has shows until the first page comes, unless it is of another message', async () => {
  const { client, draw, id, service } = await setUp();
  const release = service.hold('queryReactions');
  const { result, rows } = draw();
  const stored = (type: string, message_id = id) =>
    client.hydrator.reaction({ created_at: 1, message_id, type, user_id: 'zoe' });

  // This batch belongs wholly to the message and is taken. The next one mixes in a row of another
  // message, so it is refused as a whole, even its row for this message.
  client.emit({ type: 'offline_reactions.queried', offlineReactions: [stored('sad')] });
  client.emit({
    type: 'offline_reactions.queried',
    offlineReactions: [stored('wow'), stored('wow', 'other')],
  });
  await expect.poll(rows).toBe('zoe:sad');
  // The stored rows are enough to end the loading, although the page is still held back.
  expect(result.current.loading).toBe(false);
  service.react(id, 'max', 'wow');
  await expect.poll(rows).toBe('max:wow zoe:sad');
  release();
  // The page takes the place of the stored rows, so zoe goes, while max came by a live event and
  // stays on top.
  await expect.poll(rows).toMatch(/^max:wow otto:like/);
  expect(rows()).not.toContain('zoe');
});

test('a reaction that is taken back while its page is under way does not come with it', async () => {
  const { client, draw, id } = await setUp();
  const page = await client.queryReactionsAndHydrate({ id }, { limit: 2 });
  // Stands for an answer that is still under way: the page was read before the deletion, so it
  // holds both otto and rose, and it reaches the hook after the deletion.
  const stale = Promise.withResolvers<typeof page>();
  vi.spyOn(client, 'queryReactionsAndHydrate').mockReturnValueOnce(stale.promise);
  const { rows } = draw();
  const message = makeMessage({ id });
  // The first row is otto's like. The late page still contains it, and the list has to leave it
  // out, so that rose alone remains.
  client.emit({ cid: FAMILY_CID, message, reaction: page.reactions[0]!, type: 'reaction.deleted' });
  stale.resolve(page);
  await expect.poll(rows).toBe('rose:love');
});

test('after a reconnection the list starts from its first page', async () => {
  const { client, draw } = await setUp();
  const { result, rows } = draw();
  await expect.poll(rows).toBe('otto:like rose:love');
  await result.current.loadNextPage();
  await expect.poll(rows).toBe('otto:like rose:love ben:like');
  client.emit({ type: 'connection.recovered' });
  // ben came with the second page, so he is gone from the list until that page is asked for again.
  await expect.poll(rows).toBe('otto:like rose:love');
});
