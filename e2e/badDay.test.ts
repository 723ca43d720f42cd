import { UPLOAD_PATH } from '../clients/protocol';
import { makeGroup } from './harness/familyChat';
import { attach, photo } from './harness/files';
import { setUpJourney } from './harness/journey';
import type { Person } from './harness/Person';
import type { Member } from './harness/Vinto';

const vinto = setUpJourney();

const list = (person: Person) => person.page.getByTestId('message-flat-list');

/** Leaves the app without a network, as people do who see no end of "Reconnecting...", and opens it with one. */
async function startAnew(person: Person) {
  const address = person.page.url();
  await person.page.goto('about:blank');
  await person.goOnline();
  await person.page.goto(address);
  await person.isHome();
}

async function textsIn(member: Member, id: string) {
  const { page } = await vinto.server.call(member.account, 'watchChannel', { id, message_limit: 100 });
  return page.messages.map(({ text }) => text);
}

test('a family has a bad day, and every word that was sent stands in every chat once', async () => {
  const [ann, ben] = await vinto.family(['Ann', 'Ben']);
  const people = [ann.account, ben.account];
  await makeGroup(vinto, 'Lake', people);
  await makeGroup(vinto, 'Cake', people);

  // In the tunnel.
  await ann.openChat('Lake');
  await ann.say('We have left');
  await ann.goOffline();
  await ann.say('The train is late');
  await attach(ann, 'Photo or video', [await photo('red')]);
  await ann.textBox.fill('Look at this');
  await ann.press('Send');
  await ann.say('Start without us');
  await ann.sees(list(ann).getByText('Start without us'));
  await ann.screenshot('bad-day-tunnel');

  // It is over, and the photo is still on its way when they look.
  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  await ann.page.route(`**${UPLOAD_PATH}`, (route) => held.then(() => route.continue()));
  await startAnew(ann);
  await ann.screenshot('bad-day-list');
  await ann.openChat('Lake');
  await ann.sees(list(ann).getByText('Start without us'));
  await ann.sees(list(ann).getByTestId('message-status-sending'));
  await new Promise((resolve) => setTimeout(resolve, 1500));
  await ann.screenshot('bad-day-sending');
  release();
  await expect
    .poll(() => textsIn(ben, 'lake'))
    .toEqual(['We have left', 'The train is late', 'Look at this', 'Start without us']);
  await ann.screenshot('bad-day-sent');
}, 120_000);
