import { pending } from '../../../testing/pending';
import { msToNs, nowNs } from '../../protocol';
import { connectFakeClient, FAMILY_CID } from '../testing';

async function connect() {
  const { client, service } = await connectFakeClient();
  const { reminders } = client;
  reminders.registerSubscriptions();
  onTestFinished(async () => {
    reminders.clearTimers();
    vi.useRealTimers();
    await client.disconnectUser();
  });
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
  client.on('reminder.created', ({ reminder }) => heard.push(held(reminder?.message_id)));
  const second = await remind();
  expect(heard).toEqual([expect.anything()]);
  await client.api.write('deleteReminder', { message_id: second });
  expect(held(second)).toBeUndefined();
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
  vi.advanceTimersByTime(60_000);
  expect(held(id)?.state.getLatestValue().timeLeftMs).toBe(30_000);
  vi.advanceTimersByTime(30_000);
  expect(held(id)?.state.getLatestValue().timeLeftMs).toBeCloseTo(0);
});

test('a reminder that is moved counts down to its new time', async () => {
  const { client, reminders, remind, held } = await connect();
  vi.useFakeTimers();
  reminders.initTimers();
  const message_id = await remind();
  await client.api.write('setReminder', { message_id, remind_at: nowNs() + msToNs(90_000) });
  vi.advanceTimersByTime(60_000);
  expect(held(message_id)?.state.getLatestValue().timeLeftMs).toBe(30_000);
});

test('the list is loaded page by page', async () => {
  const { reminders, remind } = await connect();
  for (let count = 0; count < 30; count++) await remind();
  for (const length of [25, 30, 30]) {
    await reminders.queryNextReminders();
    expect(reminders.paginator.state.getLatestValue().items).toHaveLength(length);
  }
});

test('a page that is under way when the list is cleared does not hold up or spoil the next load', async () => {
  const { client, reminders, remind } = await connect();
  await remind();
  const late = pending<never>();
  vi.spyOn(client.api, 'request').mockReturnValueOnce(late.promise);
  const stale = reminders.queryNextReminders();
  reminders.clear();
  await reminders.queryNextReminders();
  late.reject(new Error('Signed out'));
  await expect(stale).rejects.toThrow('Signed out');
  expect(reminders.paginator.state.getLatestValue()).toMatchObject({
    items: [{}],
    lastQueryError: undefined,
  });
});
