/*
 * Runs the list in a browser page against a fake chat service whose `queryThreads` answers can be
 * held back or made to fail. A test sets the hold or the failure before the step that sends the
 * request, looks at the state this leaves on the page, and then releases it. Threads reach the
 * client through the service, so the expectations poll until the page has caught up.
 */
import { page } from 'vitest/browser';
import { FAMILY_CID, type FakeService } from '../../../clients/chat/testing';
import { painted } from '../../../testing/painted';
import { connectClient, render } from '../../testing';
import { ThreadList } from './ThreadList';

/**
 * The replies come from `ben`, so they count as unread for `anna`, whose client the tests use. The
 * returned id is the parent message's, and the client finds the thread under the same id.
 */
function addThread(service: FakeService, author: string, text: string, replies = 1, cid = FAMILY_CID) {
  const { id } = service.say(cid, author, text);
  for (let index = 0; index < replies; index++) service.say(cid, 'ben', { parent_id: id, text: 'Yes' });
  return id;
}

const rows = page.getByTestId('thread-list-item');
const row = (text: string) => rows.filter({ hasText: text });
const shows = (text: string) => expect.element(page.getByText(text, { exact: true })).toBeVisible();

test('skeletons stand from the first drawing until the list is known to be empty', async () => {
  const { client, service } = await connectClient();
  const answer = service.hold('queryThreads');
  const Empty = vi.fn(() => 'Nothing');
  render(<ThreadList />, { client, components: { ThreadListEmptyPlaceholder: Empty } });
  // Ten is the number of rows that the default loading indicator draws.
  await expect.poll(() => page.getByTestId('channel-preview-skeleton').elements()).toHaveLength(10);
  // The spy records every drawing, so it also catches a placeholder that stood for one frame only,
  // which a look at the page would miss.
  expect(Empty).not.toHaveBeenCalled();
  answer();
  await shows('Nothing');
});

test('a first page that fails does not pass for an empty list, and a press asks for it again', async () => {
  const { client, service } = await connectClient();
  addThread(service, 'anna', 'Mine');
  // Each `queryThreads` call fails from here until `mend` is called.
  const mend = service.fail('queryThreads');
  const view = render(<ThreadList />, { client });
  await shows('Error loading replies...');
  // The error still stands in the paginator. An array from the caller is not `NOT_LOADED`, though,
  // so the list counts as known and empty and shows its placeholder.
  view.rerender(<ThreadList threads={[]} />);
  await shows('Reply to a message to start a thread');
  view.rerender(<ThreadList />);
  mend();
  await page.getByTestId('loading-error').click();
  await shows('Mine');
});

test('a row tells who began its thread, its count, what is unread, a draft and a deletion', async () => {
  const { client, service } = await connectClient();
  const direct = service.addChat({ with: ['max'] });
  addThread(service, 'max', 'Between us', 1, direct);
  addThread(service, 'anna', 'Mine', 300);
  const drafted = addThread(service, 'rose', 'Hers');
  const deleted = addThread(service, 'zoe', 'Regretted', 2);
  const onThreadSelect = vi.fn();
  render(<ThreadList onThreadSelect={onThreadSelect} />, { client });

  // A row's text runs together from the chat's name to the badge. The last 300 is therefore the
  // unread count, shown in full, and not the count of replies.
  await expect.element(row('Mine')).toHaveTextContent(/FamilySentYou:Mine.*300 Replies.*300$/);
  await expect.element(row('Hers')).toHaveTextContent(/Grandma Rose:Hers.*1 Reply/);
  // In a chat with one other person the row names no sender.
  expect(row('Between us').getByTestId('channel-preview-sender').query()).toBeNull();

  service.saveDraft(FAMILY_CID, { text: 'Half a thought' }, drafted);
  await expect.element(row('Half a thought')).toHaveTextContent('FamilyDraft:Half a thought');
  // The row is found by its count of replies, which holds before and after the deletion, whatever
  // becomes of the parent's text.
  await expect.element(row('2 Replies').getByTestId('thread-unread-count')).toBeVisible();
  service.delete(deleted);
  await expect.element(row('2 Replies').getByTestId('thread-unread-count')).not.toBeInTheDocument();

  await row('Half a thought').click();
  expect(onThreadSelect).toHaveBeenCalledExactlyOnceWith(client.threads.get(drafted));
});

test('the banner counts new threads, offers a retry, and goes when they are in the list', async () => {
  const { client, service } = await connectClient();
  addThread(service, 'anna', 'Old');
  render(<ThreadList />, { client });
  await shows('Old');
  // Must come after `Old` is on the page. A thread added earlier could arrive with the first page
  // and would not count as new.
  addThread(service, 'anna', 'New');
  await shows('1 new thread');
  addThread(service, 'anna', 'Newer');
  const mend = service.fail('queryThreads');
  await page.getByText('2 new threads').click();
  await shows("Couldn't load new threads. Tap to retry");
  mend();
  // Holding the answer keeps the banner in its running state long enough to be seen.
  const answer = service.hold('queryThreads');
  await page.getByText('Tap to retry').click();
  await shows('Loading...');
  answer();
  await expect.element(rows.first()).toHaveTextContent('Newer');
  await expect.element(page.getByText(/new thread|Loading/)).not.toBeInTheDocument();
});

test('the end of the list asks for the next page, and a failing one is not asked for without end', async () => {
  const { client, service } = await connectClient();
  for (let index = 0; index < 30; index++) addThread(service, 'anna', `Topic ${index}.`);
  // FlatList keeps its initial rows mounted, so with 30 of them the count of rows on the page
  // equals the count of loaded threads.
  render(<ThreadList additionalFlatListProps={{ initialNumToRender: 30, onEndReachedThreshold: 0.5 }} />, {
    client,
  });
  await shows('Topic 29.');
  const list = page.getByTestId('thread-flatlist').element();
  const requests = () => service.callsOf('queryThreads').length;
  const mend = service.fail('queryThreads');
  list.scrollTop = list.scrollHeight;
  await expect.poll(requests).toBeGreaterThan(1);
  // A list that asked again after each failure would send many requests in 30 frames. The limit of
  // 3 allows for the first page, the failing one and one more.
  for (let frame = 0; frame < 30; frame++) await painted();
  expect(requests()).toBeLessThanOrEqual(3);

  mend();
  await expect
    .poll(
      () => {
        // FlatList reports its end when the list comes near it anew, so each poll moves away or
        // back. At 300 ms a step, the pause of 1000 ms after a failure is soon over.
        list.scrollTop = list.scrollTop > 0 ? 0 : list.scrollHeight;
        return rows.elements().length;
      },
      { interval: 300 },
    )
    .toBe(30);
});

test('a list that is not focused loads nothing, and its properties replace what it computes', async () => {
  const { client, service } = await connectClient();
  addThread(service, 'anna', 'Mine');
  // Unfocused, the list computes `isLoading` as false, so the skeletons can only come from the
  // property.
  const view = render(<ThreadList isFocused={false} isLoading />, { client });
  await expect.element(page.getByTestId('channel-preview-skeleton').first()).toBeVisible();
  expect(service.callsOf('queryThreads')).toEqual([]);
  view.rerender(<ThreadList />);
  await shows('Mine');
});
