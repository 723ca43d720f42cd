/*
 * Drives a client's reminder manager by writing to a fake service, then reads back two views of
 * the same records: the map in `state` and the list in `paginator`. Tests start with `connect`,
 * which registers the subscriptions, since `state` stays empty until then. Reconnects and second
 * clients share one service, so a change made through one can be looked for in the other.
 * Countdown tests switch to fake timers before they compute a due time, so that the due time and
 * the ticks run on one clock.
 */
import { pending } from '../../../testing/pending';
import { msToNs, nowNs, type ReminderRecord } from '../../protocol';
import { connectFakeClient, FAMILY_CID } from '../testing';

async function connect() {
  const { client, service } = await connectFakeClient();
  const { reminders } = client;
  reminders.registerSubscriptions();
  // The tick re-arms itself, so it is cancelled first, while the clock it was set on is still in
  // place. Real time returns before the disconnect, which could otherwise wait on a clock that
  // nobody advances.
  onTestFinished(async () => {
    reminders.clearTimers();
    vi.useRealTimers();
    await client.disconnectUser();
  });
  // Each call writes a new message, so it never moves an earlier reminder. The id returned is the
  // message's, which is also the reminder's key in the map and the list.
  const remind = async (remind_at?: number) => {
    const { id } = service.say(FAMILY_CID, 'rose', 'Water the flowers');
    await client.api.write('setReminder', { message_id: id, remind_at });
    return id;
  };
  const held = (id = '') => reminders.state.getLatestValue().reminders.get(id);
  return { client, service, reminders, remind, held };
}

test('a reminder is in the map before its listeners run, and others keep their identity', async () => {
  const { client, service, remind, held } = await connect();
  const first = await remind();
  const before = held(first);
  const heard: unknown[] = [];
  // The manager subscribed in its constructor, ahead of this listener. Were the map filled later,
  // `held` would give undefined here, which `expect.anything()` does not match.
  client.on('reminder.created', ({ reminder }) => heard.push(held(reminder?.message_id)));
  const second = await remind();
  expect(heard).toEqual([expect.anything()]);
  await client.api.write('deleteReminder', { message_id: second });
  expect(held(second)).toBeUndefined();
  // `toBe` compares identity: an entry whose `remind_at` is unchanged must be reused, or a view
  // subscribed to its store would stop hearing updates.
  expect(held(first)).toBe(before);

  const other = (await connectFakeClient(service)).client;
  other.reminders.registerSubscriptions();
  expect([...other.reminders.state.getLatestValue().reminders.keys()]).toEqual([first]);
  await other.disconnectUser();
});

test('the time left is counted down to the very moment', async () => {
  const { reminders, remind, held } = await connect();
  vi.useFakeTimers();
  const id = await remind(nowNs() + msToNs(90_000));
  reminders.initTimers();
  // The first tick waits min(60,000, 90,000) ms and leaves 30,000. The next waits just those
  // 30,000, so it lands on the due moment instead of half a minute late.
  vi.advanceTimersByTime(60_000);
  expect(held(id)?.state.getLatestValue().timeLeftMs).toBe(30_000);
  vi.advanceTimersByTime(30_000);
  // `Math.round` can turn a tiny negative rest into -0, which `toBe(0)` would refuse.
  expect(held(id)?.state.getLatestValue().timeLeftMs).toBeCloseTo(0);
});

test('a reminder that is moved counts down to its new time', async () => {
  const { client, reminders, remind, held } = await connect();
  vi.useFakeTimers();
  // With nothing to count down no tick is scheduled here, so the later move has to start one by
  // itself.
  reminders.initTimers();
  const message_id = await remind();
  await client.api.write('setReminder', { message_id, remind_at: nowNs() + msToNs(90_000) });
  vi.advanceTimersByTime(60_000);
  // Looked up only now, because a changed `remind_at` puts a new entry in the map.
  expect(held(message_id)?.state.getLatestValue().timeLeftMs).toBe(30_000);
});

test('the list is loaded page by page', async () => {
  const { reminders, remind } = await connect();
  for (let count = 0; count < 30; count++) await remind();
  // Pages hold 25: the second brings the remaining 5, and a third call past the end adds nothing.
  for (const length of [25, 30, 30]) {
    await reminders.queryNextReminders();
    expect(reminders.paginator.state.getLatestValue().items).toHaveLength(length);
  }
});

test('the loaded list takes in what was set and deleted since, also without a connection', async () => {
  const { client, service, reminders, remind } = await connect();
  const listed = () => reminders.paginator.state.getLatestValue().items?.map(({ message_id }) => message_id);
  const inHours = (hours: number) => remind(nowNs() + msToNs(hours * 3_600_000));
  const [first, second] = [await inHours(1), await inHours(2)];
  await reminders.queryNextReminders();
  const third = await inHours(3);
  await client.api.write('deleteReminder', { message_id: first });
  expect(listed()).toEqual([second, third]);

  // The other client's changes fall into the gap, so the list can learn of them only through the
  // reconnect. The fourth, due in four hours, belongs behind the third, due in three.
  await client.closeConnection();
  const other = (await connectFakeClient(service)).client;
  await other.api.write('deleteReminder', { message_id: second });
  const { id: fourth } = service.say(FAMILY_CID, 'rose', 'Feed the cat');
  await other.api.write('setReminder', { message_id: fourth, remind_at: nowNs() + msToNs(4 * 3_600_000) });
  await other.disconnectUser();
  await client.openConnection();
  expect(listed()).toEqual([third, fourth]);
});

test('a reminder that comes again on the next page is listed once', async () => {
  const { client, reminders, remind } = await connect();
  const ids = [await remind(), await remind()];
  const [first, second] = reminders.all();
  vi.spyOn(client.api, 'request')
    .mockResolvedValueOnce({ next: 'more', reminders: [first!] })
    .mockResolvedValueOnce({ reminders: [{ ...first! }, second!] });
  await reminders.queryNextReminders();
  await reminders.queryNextReminders();
  expect(reminders.paginator.state.getLatestValue().items?.map(({ message_id }) => message_id)).toEqual(ids);
});

test.each(['comes', 'fails'])('a page that %s after the list was cleared leaves no trace', async (end) => {
  const { client, reminders, remind } = await connect();
  const message_id = await remind();
  const late = pending<{ reminders: ReminderRecord[] }>();
  // Only the first request is held open; later ones reach the fake service as usual.
  vi.spyOn(client.api, 'request').mockReturnValueOnce(late.promise);
  const stale = reminders.queryNextReminders().catch(() => {});
  // The service has no such reminder, so finding it in the list would prove that the stale page
  // got in.
  const forgotten = { ...reminders.all()[0]!, message_id: 'forgotten' };
  reminders.clear();
  await reminders.queryNextReminders();
  if (end === 'comes') late.resolve({ reminders: [forgotten] });
  else late.reject(new Error('Signed out'));
  await stale;
  expect(reminders.paginator.state.getLatestValue().lastQueryError).toBeUndefined();
  await reminders.paginator.reload();
  expect(reminders.paginator.state.getLatestValue().items).toMatchObject([{ message_id }]);
});

/**
 * The bounds in the table and the times in the test share this one instant, and the hour on either
 * side keeps slow runs from changing a reminder's kind.
 */
const HOUR = msToNs(3_600_000);
const now = nowNs();

test.each([
  ['overdue', { remind_at: { $lte: now } }],
  ['upcoming', { remind_at: { $gt: now } }],
  ['saved', { remind_at: null }],
  ['saved', { remind_at: { $exists: false } }],
])(
  'the list of %s reminders holds just those, whatever is set and moved meanwhile',
  async (kind, filters) => {
    const { client, reminders, remind } = await connect();
    const times = { overdue: now - HOUR, upcoming: now + HOUR, saved: undefined };
    const remindAll = async () => ({
      overdue: await remind(times.overdue),
      upcoming: await remind(times.upcoming),
      saved: await remind(times.saved),
    });
    const listed = () =>
      reminders.paginator.state.getLatestValue().items?.map(({ message_id }) => message_id);
    const first = await remindAll();
    await reminders.queryNextReminders();
    expect(listed()).toHaveLength(3);

    // Setting the filters empties the list, so the query below fetches a first page again.
    reminders.paginator.filters = filters;
    await reminders.queryNextReminders();
    const wanted = kind as keyof typeof first;
    expect(listed()).toEqual([first[wanted]]);

    // No query follows: the loaded list must itself pick the one match out of three new reminders.
    const second = await remindAll();
    expect(listed()?.sort()).toEqual([first[wanted], second[wanted]].sort());
    // Moves the reminder out of its kind: a saved one gets a past time, the others lose theirs.
    const elsewhere = wanted === 'saved' ? times.overdue : times.saved;
    await client.api.write('setReminder', { message_id: first[wanted], remind_at: elsewhere });
    expect(listed()).toEqual([second[wanted]]);
  },
);

test('filters look beyond a page without a match, and fail when they cannot be applied', async () => {
  const { reminders, remind } = await connect();
  const ids: string[] = [];
  for (let count = 0; count < 30; count++) ids.push(await remind());
  // The match lies beyond the first 25, so a single query has to read on past a page that yields
  // nothing.
  reminders.paginator.filters = { message_id: ids.at(-1) };
  await reminders.queryNextReminders();
  expect(reminders.paginator.state.getLatestValue().items).toMatchObject([{ message_id: ids.at(-1) }]);

  // `Object.assign` gets round the type check but still runs the setter. The setter does not
  // throw; the query does, when it builds its tests.
  Object.assign(reminders.paginator, { filters: { colour: 'red' } });
  await expect(reminders.queryNextReminders()).rejects.toThrow('colour');
});
