import { readFileSync, writeFileSync } from 'node:fs';
import { onTestFinished } from 'vitest';
import { nsToMs } from '../clients/protocol';
import { connect, TestCallSocket, TestClock } from './testing';
import { type Family, startFamily } from './testing/family';

const DAY_MS = 24 * 3_600_000;

function catchWarnings() {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  onTestFinished(() => warn.mockRestore());
  return warn;
}

/** Starts anew from what had reached the disk. */
async function crash({ server }: Family) {
  const files = [server.databaseFile, `${server.databaseFile}-wal`];
  const contents = files.map((file) => readFileSync(file));
  await server.stop();
  for (const [at, file] of files.entries()) writeFileSync(file, contents[at]!);
  await server.start();
}

describe.each<[string, (family: Family) => Promise<unknown>]>([
  ['between two starts', ({ server }) => server.restart()],
  ['while the server runs', async () => {}],
  ['just before a crash', crash],
])('a clock that is set wrong %s', (_, takeEffect) => {
  async function setWrongBy(family: Family, days: number) {
    family.clock.setWrongBy(days * DAY_MS);
    await takeEffect(family);
    await family.pass(0);
  }

  async function putRight(family: Family) {
    await setWrongBy(family, 0);
    await family.pass(0.2);
  }

  test.each([
    ['fast for a moment, then far ahead', [20 / 24, 0, 40]],
    ['ever further ahead', [20 / 24, 40]],
    ['put right by halves', [40, 20 / 24]],
    ['slow in between', [40, -3, 20 / 24]],
  ])('and is %s, spares what is unread, and leaves the right times', async (_name, errors) => {
    const family = await startFamily();
    const { server, clock, ann, ben, say, watch, texts, pass } = family;
    catchWarnings();
    const times: number[] = [];
    async function write(text: string) {
      times.push(nsToMs(clock.uptime()));
      const { id } = await say(ann, text);
      const [message_id = id] = (await watch(ann)).page.messages.map((message) => message.id);
      await server.call(ann, 'updateMessage', { message_id, content: { text: `Corrected with ${text}` } });
    }
    await write('the first');
    for (const days of errors) {
      await setWrongBy(family, days);
      await write(`one ${days} days ahead`);
      await pass(1);
      await write('one an hour later');
    }
    await putRight(family);
    await write('the last');

    const { messages } = (await watch(ben)).page;
    expect(messages).toHaveLength(times.length);
    expect(messages[0]?.text).toBe('Corrected with the last');
    for (const [at, { created_at }] of messages.entries())
      expect(Math.abs(nsToMs(created_at) - times[at]!)).toBeLessThan(60_000);
    await pass(29 * 24);
    expect(await texts(ben)).toHaveLength(times.length);
    await pass(2 * 24);
    expect(await texts(ben)).toEqual([]);
  });

  test('deletes nothing for a day, with a warning', async () => {
    const family = await startFamily();
    const { server, ann, say, texts, pass } = family;
    const warn = catchWarnings();
    const [unsent] = await Promise.all([server.upload(ann), say(ann, 'Unread')]);
    await setWrongBy(family, 365);
    await server.restart();
    await pass(23);
    expect(await texts(ann)).toEqual(['Unread']);
    expect((await server.server!.app.inject(unsent)).statusCode).toBe(200);
    expect(warn).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('Check the clock'));
    await pass(2);
    expect(await texts(ann)).toEqual([]);
  });

  test('leaves nothing in the future once it is put right', async () => {
    const family = await startFamily();
    const { server, clock, ann, ben, cleo, cid, say, watch, texts, pass } = family;
    catchWarnings();
    await setWrongBy(family, 365);
    await say(ann, 'Read');
    for (const person of [ben, cleo]) await server.call(person, 'markRead', { cid });
    await say(ann, 'Unread');
    const listener = await connect(server, ben);
    await putRight(family);
    await listener.closed;
    expect((await connect(server, ben, listener.cursor)).welcome.resumed).toBe(false);

    await say(ann, 'Later');
    const { page, reads } = await watch(ben);
    const times = page.messages.map(({ created_at }) => created_at);
    expect(times).toEqual(times.toSorted((a, b) => a - b));
    expect(nsToMs(Math.max(...times) - clock.uptime())).toBeLessThan(1000);
    expect(reads.find(({ user_id }) => user_id === ben.id)?.last_read).toBe(times[0]);
    await pass(13);
    expect(await texts(ann)).toEqual(['Unread', 'Later']);
    await pass(30 * 24);
    expect(await texts(ann)).toEqual([]);
  });

  test('leaves no call or vote ahead of later ones, or for longer than its time', async () => {
    const family = await startFamily();
    const { server, clock, ann, ben, cleo, ask, watch, pass } = family;
    catchWarnings();
    const poll = await ask(ann);
    async function voteAndCall(person: typeof ann) {
      await server.call(person, 'castPollVote', { poll_id: poll.id, option_id: poll.options[0]!.id });
      const line = await TestCallSocket.connect(server, person);
      const data = { members: [{ user_id: ann.id }] };
      await line.ask('getOrCreate', { cid: `default:${person.name}`, session_id: 'a', data });
    }
    const calls = async () =>
      (await (await TestCallSocket.connect(server, ann)).ask('queryCalls', { limit: 9 })).calls;
    await setWrongBy(family, 365);
    await voteAndCall(ben);
    await putRight(family);
    await voteAndCall(cleo);

    const { votes } = (await watch(ann)).page.messages[0]!.poll!;
    expect(votes.map(({ user_id }) => user_id)).toEqual([ben.id, cleo.id]);
    const listed = await calls();
    expect(listed.map(({ cid }) => cid)).toEqual(['default:Cleo', 'default:Ben']);
    expect(Date.parse(listed[1]!.created_at)).toBeLessThan(nsToMs(clock.uptime()) + 1000);
    await pass(30 * 24);
    expect(await calls()).toEqual([]);
  });

  test.each([10, 20_000])('is not followed %i days into the past', async (days) => {
    const family = await startFamily();
    const { created_at } = await family.say(family.ann, 'Unread');
    await setWrongBy(family, -days);
    await setWrongBy(family, 0);
    await family.pass(25);
    expect((await family.watch(family.ann)).page.messages).toMatchObject([{ created_at }]);
  });
});

test('a clock that was ahead from the very first start is believed a day after it is put right', async () => {
  const clock = new TestClock();
  clock.setWrongBy(365 * DAY_MS);
  const { server, ann, say, texts } = await startFamily({ clock });
  await say(ann, 'Unread');
  clock.setWrongBy(0);
  for (const days of [0, 1.1, 30]) await clock.advance(days * DAY_MS);
  await server.refresh(ann);
  expect(await texts(ann)).toEqual([]);
});
