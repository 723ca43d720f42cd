import { familyChat } from './harness/familyChat';
import { setUpJourney } from './harness/journey';

const vinto = setUpJourney();

test('the kit with its own defaults talks to the real service', async () => {
  const { ann, benSays, cid, newest } = await familyChat(vinto.server);
  const host = await vinto.host(ann, 'Conversation', { cid });
  await benSays('Anybody there?');
  await host.sees('Anybody there?');
  await host.say('Here');
  await expect.poll(newest).toMatchObject({ text: 'Here', user_id: ann.id });
});
