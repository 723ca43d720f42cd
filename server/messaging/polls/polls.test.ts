import { POLL_LIMITS, type PollRecord } from '../../../clients/protocol';
import { connect, type TestPerson } from '../../testing';
import { type Family, OPEN_POLL, startFamily } from '../../testing/family';

const vote = ({ server }: Family, person: TestPerson, poll: PollRecord, at: number) =>
  server.call(person, 'castPollVote', { poll_id: poll.id, option_id: poll.options[at]!.id });

async function pollAs({ watch }: Family, person: TestPerson, { id }: PollRecord) {
  return (await watch(person)).page.messages.find(({ poll_id }) => poll_id === id)!.poll!;
}

const chosen = ({ options, votes }: PollRecord) =>
  votes.map(({ option_id }) => options.find(({ id }) => id === option_id)?.text);

const rowsOf = ({ server }: Family) =>
  server.server!.context.db.column('SELECT id FROM polls UNION ALL SELECT id FROM poll_votes');

test('a vote counts once, moves in a poll of one vote each, and stops at the limit', async () => {
  const family = await startFamily();
  const { ann, ben, ask, server, watch } = family;
  const single = await ask(ann, { enforce_unique_vote: true, max_votes_allowed: 1 });
  const { page } = await watch(ann);
  await vote(family, ben, single, 0);
  const [first] = (await pollAs(family, ann, single)).votes;
  await vote(family, ben, single, 1);
  const moved = await pollAs(family, ann, single);
  expect([chosen(moved), moved.votes[0]?.id]).toEqual([['Hills'], first?.id]);
  expect((await watch(ann)).page.messages[0]?.version).toBe(page.messages[0]?.version);

  const limited = await ask(ann, { max_votes_allowed: 2 });
  await server.call(ben, 'addPollAnswer', { poll_id: limited.id, text: 'No vote' });
  for (const at of [0, 0, 1, 1]) await vote(family, ben, limited, at);
  await expect(vote(family, ben, limited, 2)).rejects.toMatchObject({ status: 409 });
  await server.call(ann, 'removePollVote', { poll_id: limited.id, option_id: limited.options[1]!.id });
  await server.call(ben, 'removePollVote', { poll_id: limited.id, option_id: limited.options[0]!.id });
  await server.call(ben, 'removePollVote', { poll_id: limited.id });
  await vote(family, ben, limited, 2);
  expect(chosen(await pollAs(family, ann, limited))).toEqual(['Hills', 'Home']);
});

test('a poll takes only what its rules allow, and nothing once it has ended', async () => {
  const family = await startFamily();
  const { ann, ben, ask, cid, server } = family;
  const plain = await ask(ann, { allow_answers: false, allow_user_suggested_options: false });
  const open = await ask(ann);
  const add = (name: 'addPollAnswer' | 'addPollOption', { id }: PollRecord, text: string) =>
    server.call(ben, name, { poll_id: id, text });
  await expect(add('addPollAnswer', plain, 'Hm')).rejects.toThrow('no comments');
  await expect(add('addPollOption', plain, 'Hm')).rejects.toThrow('no further options');
  await expect(add('addPollOption', open, ' sea ')).rejects.toThrow('already exists');
  await expect(add('addPollAnswer', open, ' ')).rejects.toThrow('Write something');
  await expect(vote(family, ben, { ...open, options: plain.options }, 0)).rejects.toThrow('not in this poll');
  for (const wrong of [{ name: ' ' }, { options: [] }, { options: ['A', 'a'] }]) {
    const request = { cid, id: 'new', poll: { ...OPEN_POLL, ...wrong } };
    await expect(server.call(ann, 'createPoll', request)).rejects.toMatchObject({ status: 400 });
  }

  await vote(family, ben, open, 0);
  await server.call(ann, 'closePoll', { poll_id: open.id });
  for (const late of [
    () => vote(family, ben, open, 1),
    () => server.call(ben, 'removePollVote', { poll_id: open.id, option_id: open.options[0]!.id }),
    () => add('addPollAnswer', open, 'Late'),
    () => add('addPollOption', open, 'Late'),
  ]) {
    await expect(late()).rejects.toThrow('has ended');
  }
});

test('a suggested option stands last and takes votes, until the poll is full', async () => {
  const family = await startFamily();
  const { ann, ben, ask, server } = family;
  const options = Array.from({ length: POLL_LIMITS.options - 1 }, (_, index) => `Place ${index}`);
  const poll = await ask(ann, { options });
  await server.call(ben, 'addPollOption', { poll_id: poll.id, text: ' Moon ' });
  await vote(family, ann, await pollAs(family, ann, poll), options.length);
  expect(chosen(await pollAs(family, ben, poll))).toEqual(['Moon']);
  const further = server.call(ben, 'addPollOption', { poll_id: poll.id, text: 'Mars' });
  await expect(further).rejects.toMatchObject({ status: 400 });
});

test('an anonymous poll names nobody else in answers, events, quotes or catching up', async () => {
  const family = await startFamily();
  const { ann, ben, cleo, ask, say, server, watch } = family;
  const poll = await ask(ann, { voting_visibility: 'anonymous' });
  const [poll_id, message_id] = [poll.id, poll.message_id!];
  const live = await connect(server, cleo);
  const since = live.cursor;
  await vote(family, ben, poll, 0);
  await server.call(ben, 'addPollAnswer', { poll_id, text: 'Secret' });
  await server.call(ben, 'addReaction', { message_id, type: 'like', enforce_unique: true });
  await say(ben, { text: 'This one', quoted_message_id: message_id });

  const ways = [
    await vote(family, cleo, poll, 0),
    await watch(cleo),
    await server.call(cleo, 'queryPollVotes', { poll_id, answers: false, limit: 10 }),
    await server.call(cleo, 'queryPollVotes', { poll_id, answers: true, limit: 10 }),
    (await live.drain()).frames.slice(1),
    (await connect(server, cleo, since)).welcome.missed,
  ];
  const voters = ways.map((told) => {
    const ids = new Set<string>();
    JSON.stringify(told, (key, value) => {
      if (key === 'votes') for (const { user_id = 'hidden' } of value) ids.add(user_id);
      return value;
    });
    return ids;
  });
  const both = new Set(['hidden', cleo.id]);
  expect(voters).toEqual([both, both, both, new Set(['hidden']), both, both]);
});

test('a poll is its creator’s until it is sent, and goes into one message only', async () => {
  const family = await startFamily();
  const { ann, ben, cid, pass, say, server, startChat } = family;
  const create = (person: TestPerson, id: string) =>
    server.call(person, 'createPoll', { cid, id, poll: OPEN_POLL });
  const { poll } = await create(ann, 'ours');
  expect((await create(ann, 'ours')).poll).toEqual(poll);
  await expect(create(ben, 'ours')).rejects.toMatchObject({ status: 409 });
  await expect(vote(family, ben, poll, 0)).rejects.toMatchObject({ status: 404 });
  await expect(say(ben, { poll_id: 'ours' })).rejects.toMatchObject({ status: 404 });
  await expect(say(ann, { poll_id: 'ours' }, await startChat([ann, ben]))).rejects.toMatchObject({
    status: 409,
  });

  await say(ann, { poll_id: 'ours' });
  for (const person of [ann, ben])
    await expect(say(person, { poll_id: 'ours' })).rejects.toMatchObject({ status: 409 });
  const { id: message_id } = await say(ben, 'Words');
  await expect(
    server.call(ben, 'updateMessage', { message_id, content: { poll_id: 'ours' } }),
  ).rejects.toThrow('Write something');

  await create(ann, 'forgotten');
  await pass(25);
  expect(rowsOf(family)).toEqual(['ours']);
});

test.each<[string, (family: Family, message_id: string) => Promise<unknown>]>([
  [
    'is deleted',
    ({ ann, server }, message_id) => server.call(ann, 'deleteMessage', { message_id, mode: 'soft' }),
  ],
  ['ages', ({ pass }) => pass(31 * 24)],
  ['goes with its chat', ({ ann, cid, server }) => server.call(ann, 'deleteChannel', { cid })],
])('nothing is left of a poll whose message %s', async (_, remove) => {
  const family = await startFamily();
  const poll = await family.ask(family.ann);
  await vote(family, family.ben, poll, 0);
  expect(rowsOf(family)).toHaveLength(2);
  await remove(family, poll.message_id!);
  expect(rowsOf(family)).toEqual([]);
});
