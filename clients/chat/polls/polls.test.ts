/*
 * Runs polls from end to end between the phones of Anna and Ben, and then the form in which a poll
 * is written. Most poll tests start from askBen, which sends a poll from Anna's channel and waits
 * until both phones hold it. What one phone does is checked at once on that phone and with
 * `eventually` on the other, since news takes time to arrive.
 */
import type { ChatChannel } from '../channels/ChatChannel';
import type { DravelChat } from '../DravelChat';
import { eventually, open, type Phone, sendPoll, withRealFamily } from '../testing/realFamily';
import type { ClientPoll } from './ClientPoll';
import type { PollDraft } from './PollComposer';

const family = withRealFamily();

const stateOf = (poll: ClientPoll) => poll.state.getLatestValue();
/**
 * The cast claims three options without checking, so a poll with fewer gives undefined ids
 * unnoticed.
 */
const optionsOf = (poll: ClientPoll) => stateOf(poll).options.map(({ id }) => id) as [string, string, string];
/**
 * Counts follow the order of the options. Those without votes have no entry in the state, hence
 * the 0.
 */
const countsOf = (poll: ClientPoll) =>
  optionsOf(poll).map((id) => stateOf(poll).vote_counts_by_option[id] ?? 0);
const ownOf = (poll: ClientPoll) => Object.keys(stateOf(poll).ownVotesByOptionId);
const noticesOf = ({ notifications }: DravelChat) => notifications.notifications.map(({ type }) => type);
const pollIdsIn = ({ messagePaginator }: ChatChannel) =>
  messagePaginator.items?.map(({ poll_id }) => poll_id);

/**
 * Subscribes first, because a held poll publishes merged changes just while the manager is
 * subscribed.
 */
async function pollOn({ client }: Phone, id: string) {
  client.polls.registerSubscriptions();
  await eventually(() => client.polls.fromState(id)).toBeDefined();
  return client.polls.fromState(id)!;
}

async function askBen(rules?: Partial<PollDraft>) {
  const pair = await family().pair();
  const id = await sendPoll(pair.annas, rules);
  return { ...pair, id, hers: await pollOn(pair.anna, id), his: await pollOn(pair.ben, id) };
}

test('votes show at once, reach the service in their order and leave the message as it is', async () => {
  const { anna, bens, hers, his } = await askBen();
  const [sea, hills, home] = optionsOf(his);
  const messages = bens.messagePaginator.items;
  // Not awaited: each call lays its guess over the record before it first waits, so the state is
  // already new on the next line. With one vote each, the second press moves the vote from sea to
  // hills.
  const presses = [his.castVote(sea), his.castVote(hills)];
  expect([countsOf(his), ownOf(his)]).toEqual([[0, 1, 0], [hills]]);
  // The vote still has the id made up on this phone. That works because the request names the
  // option, not the vote.
  presses.push(his.removeVote(stateOf(his).ownVotesByOptionId[hills]!.id), his.castVote(home));
  const seen = new Set<string>();
  his.state.subscribe(() => seen.add(countsOf(his).join()));
  await Promise.all(presses);
  // No step in between may show. When the service confirms sea, the guesses still waiting are
  // replayed over it: moved to hills, taken back, cast for home, which gives 0,0,1 again.
  expect([...seen]).toEqual(['0,0,1']);

  await eventually(() => countsOf(hers)).toEqual([0, 0, 1]);
  expect(stateOf(hers)).toMatchObject({
    maxVotedOptionIds: [home],
    vote_count: 1,
    created_by: { id: anna.id },
  });
  expect([stateOf(hers).latest_votes_by_option[home]?.[0]?.user?.name, ownOf(hers)]).toEqual(['Ben', []]);
  // Compares identity: a vote must not even rebuild the list of messages.
  expect(bens.messagePaginator.items).toBe(messages);
});

test('what is refused is undone and told', async () => {
  const { ben, hers, his } = await askBen({ enforce_unique_vote: false, max_votes_allowed: '2' });
  const [sea, hills, home] = optionsOf(his);
  await Promise.all([his.castVote(sea), his.castVote(hills)]);
  // The third vote exceeds the limit of 2 and is refused on the phone, before any request.
  await expect(his.castVote(home)).rejects.toThrow();
  await expect(his.close()).rejects.toThrow('your own polls');
  await hers.close();
  await expect(his.removeVote(stateOf(his).ownVotesByOptionId[sea]!.id)).rejects.toThrow('has ended');
  await expect(his.addAnswer('Late')).rejects.toThrow();
  await expect(his.createOption({ text: 'Late' })).rejects.toThrow();
  expect(countsOf(his)).toEqual([1, 1, 0]);
  // Five refusals but four notices, as `close` leaves telling to its caller.
  expect(noticesOf(ben.client)).toEqual([
    'validation:poll:vote:limit',
    'api:poll:vote:failed',
    'api:poll:answer:failed',
    'api:poll:option:failed',
  ]);
});

test('in an anonymous poll every phone of a person keeps knowing their votes, and nobody else’s', async () => {
  const { ben, annas, hers, his, id } = await askBen({ voting_visibility: 'anonymous', allow_answers: true });
  const [sea] = optionsOf(his);
  await Promise.all([his.castVote(sea), his.addAnswer('Mine')]);
  // Connects after the votes were cast, so it has to learn from the service which are Ben's.
  const second = await family().connect(await family().server.secondPhone(ben.person));
  await open(second, annas);
  const onSecond = await pollOn(second, id);
  await hers.castVote(sea);
  for (const poll of [his, onSecond]) {
    // Newest first: Anna's later vote comes without a name, while Ben's own is recognised.
    await eventually(() => stateOf(poll).latest_votes_by_option[sea]?.map(({ user }) => user?.name)).toEqual([
      undefined,
      'Ben',
    ]);
    expect([ownOf(poll), stateOf(poll).ownAnswer?.answer_text]).toEqual([[sea], 'Mine']);
  }
  expect([stateOf(hers).answers_count, stateOf(hers).ownAnswer]).toEqual([1, undefined]);
});

test('a vote cast before its anonymous poll was sent is known as theirs on the author’s other phone', async () => {
  const { anna, annas, ben } = await family().pair();
  const second = await family().connect(await family().server.secondPhone(anna.person));
  await open(second, annas);
  const { messageComposer } = annas;
  const options = ['Sea', 'Hills'].map((text) => ({ id: text, text }));
  const { pollComposer } = messageComposer;
  await pollComposer.updateFields({ data: { name: 'Where to?', options, voting_visibility: 'anonymous' } });
  // Read after the last change to the form, since each change gives the poll another id.
  const { id } = pollComposer;
  await messageComposer.createPoll();
  const hers = await pollOn(anna, id);
  // The ids typed into the form are not sent, just the texts, so the real ones are read from the
  // created poll.
  const [sea] = optionsOf(hers);
  await hers.castVote(sea);
  await messageComposer.send();
  expect(ownOf(await pollOn(second, id))).toEqual([sea]);
  expect((await pollOn(ben, id)).data.votes.map(({ user_id }) => user_id)).toEqual([undefined]);
});

test('a phone that was away hears once of every vote that came, moved or went', async () => {
  const { anna, hers, his } = await askBen({ allow_answers: true });
  const [sea, hills] = optionsOf(his);
  const heard: string[] = [];
  anna.client.on('all', (event) => {
    if ('poll_vote' in event)
      heard.push(`${event.type} ${event.poll_vote?.answer_text ?? event.poll_vote?.option_id}`);
  });
  await hers.addAnswer('Hers');
  await Promise.all([his.castVote(sea), his.addAnswer('His')]);
  await eventually(() => heard).toHaveLength(3);
  anna.line.goDown();
  await Promise.all([his.castVote(hills), his.removeVote(stateOf(his).ownAnswer!.id)]);
  anna.line.isDown = false;
  // Skips the three events heard before the line went down. The moved vote counts as one change,
  // not as a removal and a new vote.
  await eventually(() => heard.slice(3)).toEqual(['poll.vote_removed His', `poll.vote_changed ${hills}`]);
  expect(countsOf(hers)).toEqual([0, 1, 0]);
});

test('comments and votes come in pages, the latest change first', async () => {
  const { hers, his } = await askBen({ allow_answers: true });
  const [sea, hills] = optionsOf(his);
  await hers.addAnswer('First');
  await Promise.all([his.addAnswer('Second'), his.castVote(sea)]);
  // Rewording keeps one comment for each person but moves it ahead of Ben's.
  await Promise.all([hers.addAnswer('First, reworded'), hers.castVote(hills)]);
  const first = await his.queryAnswers({ options: { limit: 1 } });
  const last = await his.queryAnswers({ options: { limit: 1, next: first.next } });
  expect([...first.votes, ...last.votes].map(({ answer_text }) => answer_text)).toEqual([
    'First, reworded',
    'Second',
  ]);
  expect(last.next).toBeUndefined();
  const { votes } = await his.queryOptionVotes({ filter: { option_id: hills } });
  expect(votes.map(({ user }) => user?.name)).toEqual(['Anna']);
});

test('a deleted poll is forgotten', async () => {
  const { annas, ben, id } = await askBen();
  // The id that sendPoll gave finds the message here and the poll below.
  await annas.messageOperations.delete({ localMessage: annas.messages.get(id)!.message });
  await eventually(() => ben.client.polls.fromState(id)).toBeUndefined();
});

describe('writing a poll', () => {
  async function startForm() {
    const pair = await family().pair();
    const composer = pair.annas.messageComposer;
    const form = composer.pollComposer;
    // Rewrites one option by its index. Text in the last one adds a blank option below it, so
    // after 'Sea' the next index to type into is 1.
    const type = (index: number, text: string) => form.updateFields({ data: { options: { index, text } } });
    await form.updateFields({ data: { name: 'Where to?' } });
    await type(0, 'Sea');
    return { ...pair, composer, form, type };
  }

  test('the form keeps a blank option at hand, and names what is wrong', async () => {
    const { form, type } = await startForm();
    const errors = () => {
      const { data, errors } = form.state.getLatestValue();
      return data.options.map(({ id }) => errors.options?.[id]?.code);
    };
    // Differs from 'Sea' in case and a leading space, and still counts as the same option.
    await type(1, ' sea');
    expect([errors(), form.canCreatePoll]).toEqual([[undefined, 'option-duplicate', undefined], false]);
    // Ends the duplicate. The emptiness stays unmentioned until the field is left, and even then
    // it does not prevent creation.
    await type(0, '');
    expect(errors()).toEqual([undefined, undefined, undefined]);
    await form.handleFieldBlur('options');
    expect([errors(), form.canCreatePoll]).toEqual([['option-empty', undefined, undefined], true]);
    expect(form.content.options).toEqual(['sea']);
    // Adds a fourth option although the first is blank, because there must be room below the last
    // one typed.
    await type(2, 'Hills');
    expect(form.state.getLatestValue().data.options.map(({ text }) => text)).toEqual([
      '',
      ' sea',
      'Hills',
      '',
    ]);
  });

  test('a limit is brought into its range, and is not sent with one vote each', async () => {
    const { form } = await startForm();
    // 12 is cut to 10, and 'abc' is no number and falls back to 2. The empty text means no limit:
    // 0 in the content, but still empty in the form.
    for (const [typed, corrected] of Object.entries({ 12: '10', 1: '1', abc: '2', ' 7 ': '7', '': '' })) {
      await form.updateFields({ data: { enforce_unique_vote: false, max_votes_allowed: typed } });
      expect(form.content.max_votes_allowed).toBe(Number(corrected));
      await form.handleFieldBlur('max_votes_allowed');
      expect(form.state.getLatestValue().data.max_votes_allowed).toBe(corrected);
    }
    await form.updateFields({ data: { enforce_unique_vote: true, max_votes_allowed: '3' } });
    expect(form.content.max_votes_allowed).toBe(0);
  });

  test('submitting again after a failure makes one poll and one message, with the words typed before', async () => {
    const { anna, annas, bens, composer, form } = await startForm();
    composer.textComposer.handleChange({ text: 'Vote!', selection: { start: 5, end: 5 } });
    anna.line.loseAnswer('createPoll');
    await expect(composer.createPoll()).rejects.toThrow();
    expect(noticesOf(anna.client)).toEqual(['api:poll:create:failed']);
    // No field has changed since the failure, so the form sends the same poll id again.
    await composer.createPoll();
    anna.line.refuse('sendMessage');
    await expect(composer.send()).rejects.toThrow();
    await composer.createPoll();
    await composer.send();
    await eventually(() => bens.messagePaginator.items).toMatchObject([{ poll_id: form.id, text: 'Vote!' }]);
    expect([pollIdsIn(annas), composer.hasSendableData]).toEqual([[form.id], false]);
  });

  test('a poll whose form was thrown away rides on no text, even when it was still being created', async () => {
    const { anna, annas, composer, form } = await startForm();
    await composer.createPoll();
    const answered = anna.line.holdAnswer('createPoll');
    const creating = composer.createPoll();
    const release = await answered;
    // Raises the count of resets that `create` compares once its answer is in, so the late answer
    // ends in a rejection.
    form.initState();
    release();
    await expect(creating).rejects.toThrow();
    composer.textComposer.handleChange({ text: 'Hello', selection: { start: 5, end: 5 } });
    await composer.send();
    // Neither the poll created first nor the late one may be attached to the text.
    expect(pollIdsIn(annas)).toEqual([undefined]);
  });
});
