import { makeGroup } from './harness/familyChat';
import { attach, photo } from './harness/files';
import { expectInBox, setUpJourney } from './harness/journey';
import type { Person } from './harness/Person';
import { countUnsentFiles } from './harness/sound';

const vinto = setUpJourney();

async function typeOffline(person: Person, text: string) {
  await person.openChat('Lake');
  await person.goOffline();
  await person.textBox.focus();
  await person.page.keyboard.type(text);
}

test('what is typed without a connection outlasts the page, and neither comes back nor goes astray', async () => {
  const [ann, ben] = await vinto.family(['Ann', 'Ben']);
  const cleo = await vinto.server.admit('Cleo');
  await makeGroup(vinto, 'Lake', [ann.account, ben.account, cleo]);
  await ben.openChat('Lake');
  await ben.say('Who comes?');
  const inList = (person: Person, text: string) =>
    person.page.getByTestId('message-flat-list').getByText(text, { exact: true });

  await ann.openChat('Lake');
  await inList(ann, 'Who comes?').click({ button: 'right' });
  await ann.page.getByRole('menuitem').getByText('Reply').click();
  await ann.sees('Reply to Ben');
  await ann.press('Back');
  await typeOffline(ann, 'All of us, @B');
  await ann.page.getByTestId('suggestion-item').getByText('Ben').click();
  await ann.page.keyboard.type('and the dog');
  await ann.startAnew();
  await ann.openChat('Lake');
  await expectInBox(ann, 'All of us, @Ben and the dog');
  await ann.sees('Reply to Ben');

  await ann.goOffline();
  await ann.press('Send');
  await expectInBox(ann, '');
  await ann.startAnew();
  await ben.sees(inList(ben, 'All of us, @Ben and the dog'));
  await ann.openChat('Lake');
  await expectInBox(ann, '');
  expect(await inList(ann, 'All of us, @Ben and the dog').count()).toBe(1);
  await ann.press('Back');

  await typeOffline(ann, 'By car');
  const laptop = await vinto.signIn(ann.account);
  await laptop.openChat('Lake');
  const saved = laptop.page.waitForResponse('**/saveDraft');
  await laptop.textBox.fill('On foot');
  await saved;
  await ann.startAnew();
  await ann.openChat('Lake');
  await expectInBox(ann, 'On foot');
  await expectInBox(laptop, 'On foot');
  await ann.press('Back');

  await typeOffline(ann, ', a secret');
  await ann.press('Back');
  await ann.press('Settings');
  await ann.press('Sign out');
  await ann.sees(ann.alert.getByText(/^Some of what you wrote has not been sent yet/));
  await ann.answer('Sign out');
  await ann.sees('I have a code for my account');
  await ann.goOnline();
  const { code } = await vinto.server.api('code', ann.account.session, { id: cleo.id });
  await ann.signInWithCode(code);
  await ann.isHome();
  await ann.openChat('Lake');
  await expectInBox(ann, '');
});

test('photos that wait beside their caption outlast the page, and a sign-out tells that it would lose them', async () => {
  const [ann, ben] = await vinto.family(['Ann', 'Ben']);
  const cid = await makeGroup(vinto, 'Walk', [ann.account, ben.account]);
  const inBox = ann.page.getByTestId('image-attachment-upload-preview');
  const files = [await photo('teal'), await photo('gold')];
  async function chooseOffline() {
    await ann.openChat('Walk');
    await ann.goOffline();
    await attach(ann, 'Photo or video', files);
    await expect.poll(() => ann.page.evaluate(countUnsentFiles)).toBe(2);
  }

  await chooseOffline();
  await ann.textBox.fill('The lake and the sun');
  await ann.startAnew();
  await ann.openChat('Walk');
  await expect.poll(() => inBox.count()).toBe(2);
  await expectInBox(ann, 'The lake and the sun');
  await ann.press('Send');
  await ben.openChat('Walk');
  await ben.sees('The lake and the sun');
  const { messages } = await vinto.server.call(ben.account, 'queryMessages', { cid, limit: 1 });
  expect(messages[0]?.attachments).toMatchObject([{ title: 'teal.jpg' }, { title: 'gold.jpg' }]);
  await ann.press('Back');

  await chooseOffline();
  await ann.press('Back');
  await ann.press('Settings');
  await ann.press('Sign out');
  await ann.sees(ann.alert.getByText(/^Some of what you wrote has not been sent yet/));
  await ann.answer('Sign out');
  await ann.sees('I have a code for my account');
  expect(await ann.page.evaluate(countUnsentFiles)).toBe(0);
});
