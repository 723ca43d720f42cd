import { familyChat } from './harness/familyChat';
import { setUpJourney } from './harness/journey';

const vinto = setUpJourney();

test('the kit with its own defaults talks to the app, on the real service', async () => {
  const { ann, ben, cid } = await familyChat(vinto.server);
  const [host, app] = await Promise.all([vinto.host(ann, 'Conversation', { cid }), vinto.signIn(ben)]);
  await app.openChat('Family');
  await app.say('Anybody there?');
  await host.sees('Anybody there?');
  await host.say('Here');
  await app.sees('Here');
});
