/*
 * Tests the hook for one message's reminder and the hook for the reminder list against a connected
 * test client. Events are emitted inside `flushSync`, so their effect can be read on the next
 * line, while pages arrive later and are polled for. Most list tests start from `showList`, which
 * fills the list and then hands out `tell` for events and `load` for further pages.
 */
import { msToNs, nowNs, type ReminderFilters, type ReminderRecord } from '../../../clients/chat';
import { FAMILY_CID } from '../../../clients/chat/testing';
import { Chat } from '../../Chat';
import { connectClient, flushSync, render, renderHook } from '../../testing';
import { useMessageReminder } from './useMessageReminder';
import { useQueryReminders } from './useQueryReminders';

/**
 * Negative hours give a reminder that is overdue, and no hours one without a time, which the list
 * counts as merely saved.
 */
const reminder = (message_id: string, inHours?: number) =>
  ({ message_id, remind_at: inHours && nowNs() + msToNs(inHours * 3_600_000) }) as ReminderRecord;

test("a message hears of its own reminder and of no other's", async () => {
  const { client } = await connectClient();
  const { result } = renderHook(() => useMessageReminder('a'), { client });

  flushSync(() => client.emit({ type: 'reminder.created', reminder: reminder('b', 1) }));
  // One draw in all: for message a the selector gave undefined before b's event and gives it
  // after.
  expect(result).toEqual({ current: undefined, draws: 1 });

  flushSync(() => client.emit({ type: 'reminder.created', reminder: reminder('a', 1) }));
  expect(result.current?.state.getLatestValue().timeLeftMs).toBeGreaterThan(0);
});

test('a page that fails can be asked for again', async () => {
  const { client, service } = await connectClient();
  const { id: message_id } = service.say(FAMILY_CID, 'rose', 'Water the flowers');
  await client.api.write('setReminder', { message_id });
  const { result } = renderHook(useQueryReminders, { client });
  // Requests fail until `mend` is called, so the second `loadNext` shows that the first failure
  // left nothing blocked.
  const mend = service.fail('queryReminders');
  await expect(result.current.loadNext()).rejects.toThrow();
  mend();
  await result.current.loadNext();
  await expect.poll(() => result.current).toMatchObject({ data: [{ message_id }], isLoading: false });
});

/**
 * The filters and the first page are in place before the hook renders, because its list starts
 * from the items that the paginator holds at that moment.
 */
async function showList(items: ReminderRecord[], filters?: ReminderFilters) {
  const { client } = await connectClient();
  const { reminders } = client;
  reminders.paginator.filters = filters;
  const request = vi.spyOn(client.api, 'request');
  const load = async (page: ReminderRecord[]) => {
    // Answers a single request, and `next` tells the paginator that there is more, so that a later
    // `load` can ask again.
    request.mockResolvedValueOnce({ next: 'more', reminders: page });
    await reminders.queryNextReminders();
  };
  client.emit({ type: 'reminders.loaded', reminders: items });
  await load(items);
  const { result } = renderHook(useQueryReminders, { client });
  const tell = (what: 'created' | 'deleted' | 'updated', record: ReminderRecord) =>
    flushSync(() => client.emit({ type: `reminder.${what}`, reminder: record }));
  return { ids: () => result.current.data.map(({ message_id }) => message_id), load, tell };
}

test('a created reminder takes its place by time, and keeps it when the next page comes', async () => {
  const { ids, load, tell } = await showList([reminder('a', 1), reminder('c', 3)]);

  tell('created', reminder('b', 2));
  expect(ids()).toEqual(['a', 'b', 'c']);

  // A page replaces the shown list with the paginator's items, so b stays only if these hold it
  // too.
  await load([reminder('d', 4)]);
  await expect.poll(ids).toEqual(['a', 'b', 'c', 'd']);
});

test('a deleted reminder is not brought back by a page that still holds it', async () => {
  const { ids, load, tell } = await showList([reminder('a', 1), reminder('b', 2)]);

  tell('deleted', reminder('a'));
  // The page still lists a, but its id was noted at the deletion and it is no longer shown, so
  // `withPage` leaves it out; c was never touched and comes in.
  await load([reminder('a', 1), reminder('c', 3)]);

  await expect.poll(ids).toEqual(['b', 'c']);
});

test("another user's client does not bring up the reminders of the last", async () => {
  const List = () => useQueryReminders().data.map(({ message_id }) => message_id);
  const [first, second] = [await connectClient(), await connectClient()];
  const listOf = ({ client }: typeof first) => (
    <Chat client={client}>
      <List />
    </Chat>
  );
  const { host, rerender } = render(listOf(first));
  flushSync(() => first.client.emit({ type: 'reminder.created', reminder: reminder('a', 1) }));
  expect(host).toHaveTextContent('a');

  // The same root is rendered again instead of a new one, so a list kept from the first client
  // would show up here.
  rerender(listOf(second));

  expect(host.textContent).toBe('');
});

// From -1 to 1 hours an overdue reminder becomes upcoming and leaves, while from 1 to 2 it is
// upcoming both times and stays. Only an empty filter object shows every kind: undefined filters
// do not count as such, so the third case leaves.
test.each([
  { from: -1, to: 1, filters: { message_id: 'a' }, stays: false },
  { from: 1, to: -1, filters: { message_id: 'a' }, stays: false },
  { from: 1, to: undefined, filters: undefined, stays: false },
  { from: undefined, to: 1, filters: { message_id: 'a' }, stays: false },
  { from: 1, to: 2, filters: { message_id: 'a' }, stays: true },
  { from: -1, to: 1, filters: {}, stays: true },
])('moved from $from to $to hours under $filters, it stays: $stays', async ({ filters, from, stays, to }) => {
  const { ids, tell } = await showList([reminder('a', from)], filters);

  tell('updated', reminder('a', to));

  expect(ids()).toEqual(stays ? ['a'] : []);
});
