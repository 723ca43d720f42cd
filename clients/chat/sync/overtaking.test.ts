import { eventually, say, withRealFamily } from '../testing/realFamily';

const family = withRealFamily();

test('a change that an answer brought ahead of its message shows when the socket catches up, and is told once', async () => {
  const { anna, annas, bens } = await family().pair();
  const first = await say(annas, 'First');
  const told: string[] = [];
  anna.client.on('reaction.new', ({ type }) => void told.push(type));
  anna.line.holdFrames();
  const quoting = await say(bens, 'Yes', { quoted_message_id: first.id });
  await annas.messageOperations.addReaction({ messageId: first.id, reaction: { type: 'love' } });
  anna.line.releaseFrames();

  await eventually(() => annas.messages.get(quoting.id)?.message.quoted_message?.own_reactions).toHaveLength(
    1,
  );
  expect(told).toHaveLength(1);
});
