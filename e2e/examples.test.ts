import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import type { Locator } from 'playwright';
import type { TestPerson } from '../server/testing';
import { OPEN_POLL } from '../server/testing/family';
import { READY_TO_CALL, WITH_RELAY } from './harness/callProbes';
import { hearsVoices, holdsOpen, isFree, SLOW_CAMERA, signInToCall } from './harness/calls';
import { familyChat, makeChat, makeGroup } from './harness/familyChat';
import { setUpJourney } from './harness/journey';
import { countListeners, watchSockets } from './harness/leftovers';
import type { Person } from './harness/Person';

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
  for (const way of ['Hang up', 'Back']) {
    await host.press('Call');
    await app.press('Accept call');
    await Promise.all([hearsVoices(host, 1), hearsVoices(app, 1)]);
    await host.press(way);
    await holdsOpen(host);
    await isFree(app);
  }
  await host.page.getByRole('button', { name: 'Call', exact: true }).click({ trial: true });
});

/** Takes the example down and puts it up again until a second round could only add what the first has left behind. */
async function leavesNothing(host: Person, putUp: () => Promise<unknown>) {
  const sockets = watchSockets(host);
  const listeners: number[] = [];
  for (let round = 0; round < 3; round++) {
    await host.press('Take down');
    await expect.poll(() => sockets.open).toBe(0);
    listeners.push(await countListeners(host));
    await host.press('Put up');
    await putUp();
  }
  expect(listeners[2]).toBe(listeners[1]);
  // The host draws it anew ten times a second: were each to open a socket, there would never be a second without one.
  let opened: number;
  do {
    opened = sockets.opened;
    await host.page.waitForTimeout(1000);
  } while (sockets.opened > opened);
}

test('the example of the chat kit leaves nothing behind, comes back to its line, and changes its account', async () => {
  const [gus, ida] = [await vinto.server.admit('Gus'), await vinto.server.admit('Ida')];
  await makeChat(vinto, 'Allotment', [gus]);
  await makeChat(vinto, 'Choir', [ida]);
  const host = await vinto.host(gus, 'Example', { otherSession: ida.session });
  await host.sees('Allotment');
  await leavesNothing(host, () => host.openChat('Allotment'));

  await host.goOffline();
  await host.sees('Waiting for network...');
  await host.goOnline();
  await host.seesNo('Waiting for network...');
  await host.say('Back again');
  await host.sees('Back again');

  await host.press('Change account');
  await host.sees('Choir');
  await host.seesNo('Back again');
  await host.openChat('Choir');
  await vinto.server.remove(ida);
  await host.sees('You are signed out');
});

test('the example of the call kit tells of a dead line, and hangs up when it is taken down or its account changes', async () => {
  const [kai, lea, mia] = await Promise.all(['Kai', 'Lea', 'Mia'].map((name) => vinto.server.admit(name)));
  const params = { otherId: lea!.id, otherSession: mia!.session };
  const [host, app] = await Promise.all([
    vinto.host(kai!, 'Example', params, READY_TO_CALL),
    signInToCall(vinto, lea!),
  ]);
  const talk = async () => {
    await host.press('Call');
    await app.press('Accept call');
    await Promise.all([hearsVoices(host, 1), hearsVoices(app, 1)]);
  };
  await host.goOffline();
  await host.press('Call');
  await host.sees(/^No connection/);
  await host.goOnline();
  await host.page.waitForFunction(() => navigator.onLine);

  await talk();
  await host.press('Take down');
  await holdsOpen(host);
  await isFree(app);
  await host.press('Put up');
  await leavesNothing(host, () => host.sees(host.page.getByRole('button', { name: 'Call', exact: true })));

  await talk();
  await host.press('Change account');
  await holdsOpen(host);
  await isFree(app);
  await talk();
});

/** A club's chat with a poll, an attachment that the kit doesn't know, and a corrected message. */
async function makeClub(members: TestPerson[]) {
  const { server } = vinto;
  const cid = await makeGroup(vinto, 'Bowls', members);
  const [maker] = members as [TestPerson];
  const say = async (content: object) => {
    const id = randomUUID();
    await server.call(maker, 'sendMessage', { cid, id, content });
    return id;
  };
  const poll_id = randomUUID();
  await server.call(maker, 'createPoll', { cid, id: poll_id, poll: OPEN_POLL });
  await say({ poll_id });
  await say({ attachments: [{ type: 'hologram' }] });
  const message_id = await say({ text: 'On Sunday' });
  await server.call(maker, 'updateMessage', { message_id, content: { text: 'On Monday' } });
}

test('a larger app on both kits has its own pieces, texts and colours in each area, and leaves nothing behind', async () => {
  const people = await Promise.all(['Nils', 'Olga', 'Pia'].map((name) => vinto.server.admit(name)));
  const [nils, olga, pia] = people as [TestPerson, TestPerson, TestPerson];
  await makeClub([nils, olga]);
  await makeChat(vinto, 'Tennis', [pia]);
  const [host, app] = await Promise.all([
    vinto.host(nils, 'Club', { otherSession: pia.session }, READY_TO_CALL),
    signInToCall(vinto, olga),
  ]);
  const hasOwnColour = (element: Locator) =>
    expect.poll(() => element.evaluate((drawn) => getComputedStyle(drawn).color)).toBe('rgb(138, 28, 91)');
  async function isOwn(piece: string, text: string, coloured = text) {
    await host.sees(piece);
    await host.sees(text);
    await hasOwnColour(host.page.getByText(coloured, { exact: true }).first());
  }
  const openClub = () => host.page.getByTestId('channel-preview-title').getByText('Bowls').click();

  await isOwn('Open to members', 'Myself:');
  await openClub();
  await isOwn('Said in the club', 'Put right');
  await isOwn('Paper', 'Too new for the club');
  await isOwn('The club votes', 'Who won?', 'Sea');
  await host.sees('Be kind');
  expect(await host.textBox.getAttribute('placeholder')).toBe('Write to the club');
  await hasOwnColour(host.textBox);
  await host.page.getByText('On Monday', { exact: true }).click({ button: 'right' });
  await isOwn('The club does not react', 'Take a copy');
  await host.page.keyboard.press('Escape');
  await host.press('Details');
  await isOwn('Since 1921', 'About the club');

  await leavesNothing(host, openClub);
  await host.goOffline();
  await isOwn('A club day', 'No line to the club');
  await host.goOnline();
  await host.seesNo('No line to the club');
  await host.say('Back again');
  await host.press('Greet');
  await app.openChat('Bowls');
  await app.sees('Back again');
  await app.sees('Hello, club');

  await host.press('Call');
  await isOwn('Said in the club', 'Ringing the club');
  await app.press('Accept call');
  await host.sees('The club talks');
  await host.press('Change account');
  await host.sees('Tennis');
  await holdsOpen(host);
  await isFree(app);
});
