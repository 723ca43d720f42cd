/*
 * Runs real clients against a real server and disturbs what lies between them: frames are held,
 * lines go down, answers are delayed and the database file is put back to an earlier state. Each
 * test then waits until Anna's lists or polls show what the server has. They cover the ways in
 * which `Sync` takes changes in, by socket, by answer and after a fresh start, and share nothing
 * but the family that `withRealFamily` sets up.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import type { ServiceEvent } from '../../protocol';
import { compose, eventually, say, sendPoll, textsOf, withRealFamily } from '../testing/realFamily';

const family = withRealFamily();

test('events of a newer server are passed over, and what comes behind them is not', async () => {
  const { anna, ben, annas } = await family().pair();
  // Held back, so that the message reaches the list through `applyLive` below and not by the
  // socket first.
  anna.line.holdFrames();
  const cid = annas.cid!;
  const { events } = await family().server.call(ben.person, 'sendMessage', {
    cid,
    id: 'behind',
    content: { text: 'Hello' },
  });
  // The third one has the shape of a user record with a very high version. Taken in by its shape
  // alone, it would rename Ben to Nobody, which the check on the name would show.
  const unknown = [{}, { cid }, { user: { id: ben.id, name: 'Nobody', version: 1e9 } }].map(
    (fields) => ({ type: 'not.invented.yet', seq: 0, ...fields }) as unknown as ServiceEvent,
  );
  anna.client.sync.applyLive([...unknown, ...events]);
  expect(annas.messagePaginator.items).toMatchObject([{ text: 'Hello', user: { name: 'Ben' } }]);
});

test('a failed message stays in the list when too much was missed to catch up', async () => {
  const { anna, ben, annas } = await family().pair();
  anna.line.refuse('sendMessage');
  const localMessage = compose(annas, 'failed');
  await expect(annas.messageOperations.send({ localMessage })).rejects.toThrow();
  anna.line.goDown();
  // Anna's line is down, so she misses all 201. The failed message is known to her client alone
  // and has to outlive the new start of the list.
  await family().fill(ben, annas, 201);
  anna.line.isDown = false;
  await eventually(() => textsOf(annas)?.slice(-2)).toEqual(['201', 'failed']);
  await annas.messageOperations.retry({ localMessage });
  expect(annas.messagePaginator.items?.at(-1)).toMatchObject({ text: 'failed', status: 'received' });
});

test('an open chat shows an edit in the quotes of a message that is quoted too often to tell of each', async () => {
  const { server } = family();
  const { ben, annas } = await family().pair();
  const cid = annas.cid!;
  const [quoted_message_id] = await family().fill(ben, annas, 1);
  for (let count = 0; count < 201; count++) {
    const content = { text: 'This', quoted_message_id };
    await server.call(ben.person, 'sendMessage', { cid, id: `quote-${count}`, content });
  }
  const quoted = () => annas.messagePaginator.items?.at(-1)?.quoted_message?.text;
  await eventually(quoted).toBe('1');
  const edit = { message_id: quoted_message_id!, content: { text: 'Edited' } };
  await server.call(ben.person, 'updateMessage', edit);
  await eventually(quoted).toBe('Edited');
});

test('an app that stays open while a backup is restored shows what the server has', async () => {
  const { server } = family();
  const { anna, ben, annas, bens } = await family().pair();
  await say(bens, 'kept');
  await server.stop();
  // The file is copied and put back only while the server is stopped, so nothing writes to it
  // meanwhile.
  const backup = readFileSync(server.databaseFile);
  await server.start();
  await family().fill(ben, annas, 1);
  await eventually(() => textsOf(annas)).toEqual(['kept', '1']);

  anna.line.goDown();
  await server.stop();
  writeFileSync(server.databaseFile, backup);
  await server.start();
  // Ten new messages stand against the one that the backup lacks, so a cursor compared by its
  // number alone could pass for a valid one.
  for (const text of 'abcdefghij')
    await server.call(ben.person, 'sendMessage', { cid: annas.cid!, id: text, content: { text } });
  anna.line.isDown = false;
  await eventually(() => textsOf(annas)).toEqual(['kept', ...'abcdefghij']);
});

test('a vote that a restored backup does not know is taken off its poll', async () => {
  const { server } = family();
  const { anna, annas } = await family().pair();
  anna.client.polls.registerSubscriptions();
  const poll = anna.client.polls.fromState(await sendPoll(annas))!;
  await server.stop();
  const backup = readFileSync(server.databaseFile);
  await server.start();
  await eventually(() => anna.client.wsConnection.isHealthy).toBe(true);
  await poll.castVote(poll.state.getLatestValue().options[0]!.id);
  expect(poll.state.getLatestValue().vote_count).toBe(1);

  await server.stop();
  writeFileSync(server.databaseFile, backup);
  await server.start();
  await eventually(() => poll.state.getLatestValue().vote_count).toBe(0);
});

test('a page that was answered before a fresh start is asked for again', async () => {
  const { anna, ben, annas } = await family().pair();
  const [, gone] = await family().fill(ben, annas, 2);
  const answered = anna.line.holdAnswer('queryMessages');
  const reloaded = annas.messagePaginator.reload();
  const letThrough = await answered;
  await anna.client.closeConnection();
  await family().server.call(ben.person, 'deleteMessage', { message_id: gone!, mode: 'hard' });
  // A cursor of another epoch cannot be resumed, so the next welcome makes `Sync` start afresh and
  // count it in `freshStarts`.
  anna.client.sync.cursor = { epoch: 'another database', seq: 1e9 };
  await anna.client.openConnection();
  await eventually(() => textsOf(annas)).toEqual(['1']);
  // This answer was given before the deletion and still holds message 2. `query` sees that
  // `freshStarts` has moved since it was sent, drops the answer and asks again.
  letThrough();
  await reloaded;
  expect(textsOf(annas)).toEqual(['1']);
});
