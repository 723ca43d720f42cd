import { makeGroup } from './harness/familyChat';
import { attach, photo } from './harness/files';
import { layKeyboardOver } from './harness/iphone/layKeyboardOver';
import { expectInBox, setUpJourney } from './harness/journey';
import type { Person } from './harness/Person';
import type { Member } from './harness/Vinto';

const vinto = setUpJourney();
let ann: Member;
let ben: Member;

beforeAll(async () => {
  [ann, ben] = await vinto.family(['Ann', 'Ben']);
  await makeGroup(vinto, 'Lake', [ann.account, ben.account]);
  await Promise.all([ann.openChat('Lake'), ben.openChat('Lake')]);
});

const list = (person: Person) => person.page.getByTestId('message-flat-list');
const inList = (person: Person, text: string) => list(person).getByText(text, { exact: true });

async function choose(person: Person, action: string, text: string) {
  await inList(person, text).first().click({ button: 'right' });
  await person.page.getByRole('menuitem').getByText(action).click();
}

test('messages typed at once and without a pause arrive whole and in order', async () => {
  await ann.page.keyboard.type('Who comes?\nWe leave at ten\nBring towls\n');
  await ben.sees(inList(ben, 'Bring towls'));
  expect(await list(ben).innerText()).toMatch(/Who comes\?.*We leave at ten.*Bring towls/s);
});

test('an answer quotes, mentions and carries an emoji', async () => {
  await choose(ben, 'Reply', 'Who comes?');
  await ben.sees('Reply to Ann');
  await ben.sees(ben.textBox.and(ben.page.locator(':focus')));
  await ben.page.keyboard.type('Me, @A');
  await ben.page.getByTestId('suggestion-item').click();
  await ben.page.keyboard.type(':heart');
  await ben.sees('Emoji matching "heart"');
  await ben.page.keyboard.type('\n\n');
  await ann.sees(inList(ann, 'Me, @Ann ❤️'));
  await ann.sees(ann.page.getByTestId('quoted-message').getByText('Who comes?'));
});

test('an edit reaches the other, and a draft outlasts the edit and a restart', async () => {
  const saved = ann.page.waitForResponse(
    (answer) => answer.request().postData()?.includes('And also') ?? false,
  );
  await ann.textBox.fill('And also');
  await choose(ann, 'Edit Message', 'Bring towls');
  await expectInBox(ann, 'Bring towls');
  await ann.page.keyboard.press('Backspace');
  await ann.page.keyboard.press('Backspace');
  await ann.page.keyboard.type('els\n');
  await ben.sees(inList(ben, 'Bring towels'));
  await expectInBox(ann, 'And also');

  await saved;
  await ann.page.reload();
  await ann.openChat('Lake');
  await expectInBox(ann, 'And also');
});

test('photos and a file arrive, the photos no larger than they are shown', async () => {
  await attach(ann, 'Photo or video', await Promise.all(['teal', 'gold', 'plum'].map(photo)));
  await ann.sees(ann.page.getByTestId('image-attachment-upload-preview').nth(2));
  await ann.say('From last year');
  const pictures = ben.page.getByTestId('gallery-container').locator('img');
  const widths = () =>
    pictures.evaluateAll((all) => all.map((each) => (each as HTMLImageElement).naturalWidth));
  await expect.poll(async () => (await widths()).filter((width) => width > 0 && width < 600)).toHaveLength(3);

  await attach(ann, 'File', [
    { buffer: Buffer.from('%PDF-1.4'), mimeType: 'application/pdf', name: 'Map.pdf' },
  ]);
  await ann.press('Send');
  await ben.sees(inList(ben, 'Map.pdf'));
});

test('a link becomes a card', async () => {
  // The server reads only public pages, and the tests have no internet.
  const og_scrape_url = 'https://lake.example/';
  await ann.page.route('**/readLink', (route) =>
    route.fulfill({ json: { og_scrape_url, title: 'The lake' } }),
  );
  await ann.textBox.fill(og_scrape_url);
  await ann.sees(ann.page.getByTestId('composer-link-preview'));
  await ann.press('Send');
  await ben.sees(ben.page.getByTestId('card-attachment').getByText('The lake'));
});

test('a pasted text that is too long for one message goes in two', async () => {
  const words = Array.from({ length: 700 }, (_, at) => `word${at}`);
  await ann.page.evaluate((text) => navigator.clipboard.writeText(text), words.join(' '));
  await ann.textBox.focus();
  await ann.page.keyboard.press('Control+V');
  await ann.press('Send');
  await ann.sees(/^Too long for one message/);
  await ann.press('Send');
  await ben.sees(list(ben).getByText(/word699$/));
  const { page } = await vinto.server.call(ben.account, 'watchChannel', { id: 'lake', message_limit: 2 });
  expect(page.messages.map(({ text }) => text).join(' ')).toBe(words.join(' '));
});

test('a message that failed is sent again', async () => {
  await ann.page.route('**/sendMessage', (route) =>
    route.fulfill({ json: { error: 'Not now.' }, status: 403 }),
  );
  await ann.say('Did you get that?');
  await ann.sees(ann.page.getByTestId('message-error'));
  await ann.page.unroute('**/sendMessage');
  await choose(ann, 'Resend', 'Did you get that?');
  await ben.sees(inList(ben, 'Did you get that?'));
  await ann.seesNo(ann.page.getByTestId('message-error'));
});

test('an edit that is refused comes back into the box, and the draft waits behind it', async () => {
  await ann.textBox.fill('One more thing');
  await ann.page.route('**/updateMessage', (route) =>
    route.fulfill({ json: { error: 'Not now.' }, status: 403 }),
  );
  await choose(ann, 'Edit Message', 'Did you get that?');
  await expectInBox(ann, 'Did you get that?');
  await ann.page.keyboard.type(' Ben?\n');
  await ann.sees('Not now.');
  await expectInBox(ann, 'Did you get that? Ben?');
  await ann.page.unroute('**/updateMessage');
  await ann.page.keyboard.press('Enter');
  await ben.sees(inList(ben, 'Did you get that? Ben?'));
  await expectInBox(ann, 'One more thing');
});

test('with little room, as above an open keyboard, the suggestions stay within the conversation', async () => {
  await ben.page.setViewportSize({ height: 320, width: 390 });
  await ben.textBox.fill(':sm');
  await ben.sees('Emoji matching "sm"');
  const heightOf = (testId: string) => ben.page.getByTestId(testId).evaluate((view) => view.clientHeight);
  expect(await heightOf('auto-complete-suggestion-list')).toBeLessThan(await heightOf('message-flat-list'));
});

test('above the keyboard of a phone held sideways, a long text scrolls within its box', async () => {
  await ben.page.setViewportSize({ height: 160, width: 740 });
  await ben.textBox.fill('One\nTwo\nThree\nFour\nFive');
  const bottomOf = async (testId: string) => {
    const { height, y } = (await ben.page.getByTestId(testId).boundingBox())!;
    return y + height;
  };
  for (const part of ['auto-complete-text-input', 'send-button'])
    expect(await bottomOf(part)).toBeLessThan(await bottomOf('message-composer'));
  expect(await bottomOf('message-composer')).toBeLessThanOrEqual(160);
  await ben.page.setViewportSize({ height: 844, width: 390 });
});

test("the page stays above an iPhone's keyboard, and is whole again after it", async () => {
  const bottom = () => ben.textBox.evaluate((box) => box.getBoundingClientRect().bottom);
  await ben.textBox.blur();
  const before = await bottom();
  await ben.page.evaluate(layKeyboardOver);
  await ben.textBox.focus();
  await expect.poll(bottom).toBeLessThan(before - 300);
  await ben.textBox.blur();
  await expect.poll(bottom).toBe(before);
});

test('a message written without a network keeps its sending mark, and goes by itself', async () => {
  await ann.goOffline();
  await ann.say('From the lift');
  await ann.sees(inList(ann, 'From the lift'));
  await ann.sees('Waiting for network...');
  await ann.sees(ann.page.getByTestId('message-status-sending'));
  await ann.goOnline();
  await ben.sees(inList(ben, 'From the lift'));
});
