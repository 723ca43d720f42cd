/*
 * Checks that a client ends up right when the answer to a request outruns the frames of its
 * socket. Both tests hold Anna's frames, let changes happen meanwhile and then release them, so
 * that older news arrives after newer.
 */
import { eventually, open, say, withRealFamily } from '../testing/realFamily';

const family = withRealFamily();

test('a change that an answer brought ahead of its message shows when the socket catches up, and is told once', async () => {
  const { anna, annas, bens } = await family().pair();
  const first = await say(annas, 'First');
  const told: string[] = [];
  anna.client.on('message.updated', ({ message }) => void told.push(message.id));
  anna.line.holdFrames();
  const quoting = await say(bens, 'Yes', { quoted_message_id: first.id });
  await annas.messageOperations.update({ localMessage: { ...first, text: 'At first' } });
  anna.line.releaseFrames();

  await eventually(() => annas.messages.get(quoting.id)?.message.quoted_message?.text).toBe('At first');
  // Editing the first message also changes the one that quotes it, hence two ids; a second telling
  // by the late frames would lengthen the list.
  expect(told).toEqual([first.id, quoting.id]);
});

test('a reminder that is set anew outlasts its earlier deletion, which the socket brings later', async () => {
  const { anna, annas } = await family().pair();
  const tablet = await family().connect(await family().server.secondPhone(anna.person));
  const { id: message_id } = await say(annas, 'Buy milk');
  await anna.client.api.write('setReminder', { message_id });
  anna.line.holdFrames();
  await tablet.client.api.write('deleteReminder', { message_id });
  await anna.client.api.write('setReminder', { message_id });
  const deleted = vi.fn();
  anna.client.on('reminder.deleted', deleted);
  // This message is sent after the deletion, so its arrival shows that the deletion has come too;
  // without the wait, the last check could pass too early.
  const caughtUp = new Promise((resolve) => anna.client.on('message.new', resolve));
  await say(await open(tablet, annas), 'Done');
  anna.line.releaseFrames();
  await caughtUp;
  expect(anna.client.reminders.all()).toMatchObject([{ message_id }]);
  expect(deleted).not.toHaveBeenCalled();
});
