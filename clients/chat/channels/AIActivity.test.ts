/*
 * Begins and ends AI answers on the server and waits for connected clients to show the matching
 * state.
 */
import { eventually, open, withRealFamily } from '../testing/realFamily';

const family = withRealFamily();
const answers = () => family().server.server!.context.aiAnswers;

test('every member follows an answer, and any of them can stop it', async () => {
  const { annas, bens } = await family().pair();
  const states = () => [annas.state.aiState, bens.state.aiState];
  await bens.stopAIResponse();
  expect(states()).toEqual(['idle', 'idle']);

  const answer = answers().begin(annas.cid!);
  await eventually(states).toEqual(['thinking', 'thinking']);
  answer.generate();
  await eventually(states).toEqual(['generating', 'generating']);
  await bens.stopAIResponse();
  // The awaited stop has already aborted the answer, so no polling is needed.
  expect(answer.signal.aborted).toBe(true);
  await eventually(states).toEqual(['idle', 'idle']);

  // The stopped answer must not end the one after it.
  const next = answers().begin(annas.cid!);
  answer.end();
  expect(answers().all()).toEqual([{ cid: annas.cid, state: 'thinking' }]);
  next.end();
});

test('a phone that was away learns what began and what ended, and only of its own chats', async () => {
  const { ben, annas, bens } = await family().pair();
  const answer = answers().begin(annas.cid!);
  // Ben must have seen the answer begin, or the idle state awaited at the end would prove nothing.
  await eventually(() => bens.state.aiState).toBe('thinking');

  const secondPhone = await family().connect(ben.person);
  // This phone connected after the answer began, so no live signal reached it.
  expect((await open(secondPhone, annas)).state.aiState).toBe('thinking');
  const stranger = await family().connect('Otto');
  expect(stranger.client.aiActivity.stateOf(annas.cid)).toBe('idle');

  await ben.client.closeConnection();
  // With Ben's first phone offline, only the list given on reconnecting can clear its state.
  answer.end();
  await ben.client.openConnection();
  await eventually(() => bens.state.aiState).toBe('idle');
});
