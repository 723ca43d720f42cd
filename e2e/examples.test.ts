import { readFileSync } from 'node:fs';
import { READY_TO_CALL, WITH_RELAY } from './harness/callProbes';
import { hearsVoices, SLOW_CAMERA, signInToCall } from './harness/calls';
import { familyChat, makeChat } from './harness/familyChat';
import { setUpJourney } from './harness/journey';

const vinto = setUpJourney(WITH_RELAY, SLOW_CAMERA);

const read = (file: string) => readFileSync(new URL(file, import.meta.url), 'utf8');

test('the README shows the examples as they run here, less their imports', () => {
  const shown = [...read('../README.md').matchAll(/```tsx\n(.*?)```/gs)].map(([, code]) => code);
  const files = ['Chats', 'Calls'].map((name) => read(`hosts/examples/${name}.tsx`));
  expect(shown).toEqual(files.map((code) => code.slice(code.indexOf('export '))));
});

test('the example of the chat kit follows the chats, opens one and answers', async () => {
  const { ann, ben, benSays, newest } = await familyChat(vinto.server);
  await benSays('Anybody there?');
  const host = await vinto.host(ann, 'Example');
  await host.sees('Anybody there?');
  await makeChat(vinto, 'Garden', [ben, ann]);
  await host.sees('Garden');

  await host.openChat('Family');
  await host.say('Here');
  await expect.poll(async () => (await newest())?.text).toBe('Here');
});

test('the example of the call kit rings the app, talks, and is free again', async () => {
  const [dora, emil] = [await vinto.server.admit('Dora'), await vinto.server.admit('Emil')];
  const [host, app] = await Promise.all([
    vinto.host(dora, 'Example', { otherId: emil.id }, READY_TO_CALL),
    signInToCall(vinto, emil),
  ]);
  await host.press('Call');
  await app.press('Accept call');
  await Promise.all([hearsVoices(host, 1), hearsVoices(app, 1)]);

  const hangUp = host.page.getByTestId('hang-up-call');
  await hangUp.click();
  await host.seesNo(hangUp);
  await host.page.getByRole('button', { name: 'Call', exact: true }).click({ trial: true });
});
