/*
 * Takes two browsers in one chat through the menu over a lifted message: reactions, replies,
 * copying, editing, deleting, marking as unread and blocking. `lift` opens the menu, and `choose`
 * and `react` build on it and return when the backdrop is gone, so that the next step meets a free
 * page. The tests share both members and the opened chat, so one that leaves the chat has to open
 * it again. They find their messages by text, which is why each sends words of its own.
 */
import type { Route } from 'playwright';
import { setUpJourney } from './harness/journey';
import type { Person } from './harness/Person';
import type { Member } from './harness/Vinto';

const vinto = setUpJourney();
/** Ann has a mouse and a wide window, Ben a phone. */
let ann: Member;
let ben: Member;

beforeAll(async () => {
  const accounts = [await vinto.server.admin('Ann'), await vinto.server.admit('Ben')] as const;
  await vinto.server.call(accounts[0], 'watchChannel', {
    member_ids: accounts.map(({ id }) => id),
    message_limit: 1,
  });
  [ann, ben] = await Promise.all([
    vinto.signIn(accounts[0], { viewport: { width: 1280, height: 720 } }),
    vinto.signIn(accounts[1], { dark: true, touch: true }),
  ]);
  await Promise.all([ann.openChat('Ben'), ben.openChat('Ann')]);
});

const rowOf = ({ page }: Person, text: string) =>
  page.getByTestId('message-wrapper').filter({ hasText: text }).last();
const menuOf = ({ page }: Person) => page.getByRole('menu', { name: 'Actions' });
const reactionOn = (person: Person, text: string, type: string) =>
  rowOf(person, text).getByTestId(`reaction-list-item-${type}`);
const sheetOf = ({ page }: Person) => page.getByTestId('bottom-sheet');
/**
 * The texts of a row run together without spaces: "BBen👍" is a "B", the name "Ben" and the emoji.
 * This reads at once and does not wait, so callers poll it.
 */
const whoReacted = (person: Person) => sheetOf(person).getByTestId('user-reaction').allTextContents();
const isPutBack = (person: Person) => person.seesNo(person.page.getByTestId('message-overlay-backdrop'));

/** With a held finger on the phone, else with the right button. */
async function lift(person: Person, text: string) {
  const words = rowOf(person, text).getByText(text, { exact: true });
  if (person === ann) return words.click({ button: 'right' });
  // Hovering scrolls the words into view and waits until they stand still, so the box read next is
  // where the finger will land.
  await words.hover();
  const { x, y } = (await words.boundingBox())!;
  // Playwright's `tap` lifts the finger at once, so a held one has to go through the browser's own
  // protocol. It stays down until the menu shows, which spares a guess at how long a press must
  // last.
  const screen = await person.page.context().newCDPSession(person.page);
  await screen.send('Input.dispatchTouchEvent', {
    touchPoints: [{ x: x + 8, y: y + 8 }],
    type: 'touchStart',
  });
  await person.sees(menuOf(person));
  await screen.send('Input.dispatchTouchEvent', { touchPoints: [], type: 'touchEnd' });
}

async function choose(person: Person, text: string, entry: string) {
  await lift(person, text);
  await menuOf(person).getByText(entry, { exact: true }).click();
  await isPutBack(person);
}

async function react(person: Person, text: string, type: string) {
  await lift(person, text);
  await person.page.getByTestId(`reaction-button-${type}`).click();
  await isPutBack(person);
}

/**
 * Returns when the message is on both screens, so either person can lift it right away.
 */
async function send(from: Person, text: string) {
  await from.say(text);
  for (const person of [ann, ben]) await person.sees(rowOf(person, text));
}

test('a finger selects words only where they are typed', async () => {
  await ben.textBox.fill('Hello');
  const selectAll = () => {
    getSelection()!.selectAllChildren(document.body);
    return getSelection()!.toString().trim();
  };
  // The typed "Hello" does not turn up in the selected text either, so the box is asked for its
  // style below.
  expect(await ben.page.evaluate(selectAll)).toBe('');
  expect(await ann.page.evaluate(selectAll)).toContain('Ben');
  expect(await ben.textBox.evaluate((box) => getComputedStyle(box).userSelect)).toBe('text');
  // Leaves no draft behind for the tests that follow in the same chat.
  await ben.textBox.fill('');
});

test('reactions are given, looked at, changed and taken back', async () => {
  const CAKE = 'Cake at four';
  await send(ann, CAKE);
  await react(ben, CAKE, 'like');
  await react(ann, CAKE, 'love');
  await ben.sees(reactionOn(ben, CAKE, 'love'));

  // Ann's sheet stays open from here until she picks her last emoji, so the polls show that it
  // follows what both do without being opened anew.
  await reactionOn(ann, CAKE, 'like').click();
  const sheet = sheetOf(ann);
  const people = () => whoReacted(ann);
  await ann.sees('2 Reactions');
  // The newest comes first: Ann reacted after Ben. When Ben changes his to 😎 below, he moves ahead
  // of her.
  await expect.poll(people).toEqual(['AYouTap to remove❤️', 'BBen👍']);

  await react(ben, CAKE, 'like');
  await lift(ben, CAKE);
  await ben.press('More reactions');
  await ben.press('😎');
  await expect.poll(people).toEqual(['BBen😎', 'AYouTap to remove❤️']);

  // Choosing "love" narrows the list to Ann. When she takes hers back, nobody is left under it,
  // and the sheet shows Ben's again.
  await sheet.getByTestId('reaction-button-love').click();
  await expect.poll(people).toEqual(['AYouTap to remove❤️']);
  await sheet.getByText('Tap to remove').click();
  await ann.sees('1 Reaction');
  await expect.poll(people).toEqual(['BBen😎']);
  await ben.seesNo(reactionOn(ben, CAKE, 'love'));

  await ann.press('More reactions', sheet);
  await ann.press('😀');
  await ann.seesNo(sheet);
  // An emoji picked from the long list has its code point as its type: 😀 is U+1F600.
  await ben.sees(reactionOn(ben, CAKE, 'U+1F600'));
});

test('a replaced reaction leaves no old row in the sheet, and a double tap only takes one back', async () => {
  const TEA = 'Tea?';
  await send(ann, TEA);
  await react(ann, TEA, 'like');
  const row = ann.page.getByTestId(/^message-list-item-/).filter({ hasText: TEA });
  // The server is asked by message id, which is what remains of the row's test id without its
  // prefix.
  const message_id = (await row.getAttribute('data-testid'))!.replace('message-list-item-', '');
  await reactionOn(ann, TEA, 'like').click();
  for (const [type, emoji] of [
    ['sad', '😢'],
    ['wow', '😮'],
  ] as const) {
    // `enforce_unique` lets the new reaction replace Ben's earlier one. After "wow" the list must
    // therefore have two entries, and a third would be the old "sad" left behind.
    await vinto.server.call(ben.account, 'addReaction', { enforce_unique: true, message_id, type });
    await expect.poll(() => whoReacted(ann)).toEqual([`BBen${emoji}`, 'AYouTap to remove👍']);
  }

  // The promise resolves with the route itself, so the deletion hangs until the test lets it go
  // on.
  const onItsWay = new Promise<Route>((resolve) => ann.page.route(/deleteReaction/, resolve));
  await sheetOf(ann).getByText('Tap to remove').click();
  await ann.sees('1 Reaction');
  // The count has gone down already while the row can still be tapped, and the first deletion is
  // still held. This is the second tap of the two.
  await sheetOf(ann).getByText('Tap to remove').click();
  await (await onItsWay).continue();
  // A promise settles once, so a further deletion caught by this route would never be let through.
  await ann.page.unrouteAll();
  await expect.poll(() => whoReacted(ann)).toEqual(['BBen😮']);
  await ann.page.keyboard.press('Escape');
  await ann.seesNo(sheetOf(ann));
  await ann.seesNo(reactionOn(ann, TEA, 'like'));
});

test('without a network, a reaction waits, and the sheet of who reacted says that it failed and catches up', async () => {
  const WALK = 'A walk?';
  await send(ann, WALK);
  await react(ann, WALK, 'love');
  await ben.sees(reactionOn(ben, WALK, 'love'));
  await ben.goOffline();

  await react(ben, WALK, 'like');
  await ben.sees(reactionOn(ben, WALK, 'like'));
  await reactionOn(ben, WALK, 'love').tap();
  await ben.sees(sheetOf(ben).getByText('Error fetching reactions'));

  await ben.goOnline();
  // Nobody touches the sheet after the network is back. It has to replace its error with the list
  // by itself, and Ben's waiting reaction is in it, ahead of Ann's older one.
  await expect.poll(() => whoReacted(ben)).toEqual(['BYouTap to remove👍', 'AAnn❤️']);
  await ben.page.keyboard.press('Escape');
  await ben.seesNo(sheetOf(ben));
  await ann.sees(reactionOn(ann, WALK, 'like'));
});

test('a message is answered, copied, edited and deleted, and a half-typed text outlasts it all', async () => {
  await send(ann, 'Who brings plates?');
  await choose(ben, 'Who brings plates?', 'Reply');
  await ben.sees(ben.page.getByTestId('reply-composer-preview'));
  await send(ben, 'I do');
  await ann.sees(rowOf(ann, 'I do').getByText('Who brings plates?'));

  // Stays in Ann's box while messages are copied, edited and deleted around it, and is compared at
  // the very end.
  await ann.textBox.fill('And the cu');
  await choose(ann, 'I do', 'Copy Message');
  await ann.sees('Message copied to clipboard');
  expect(await ann.page.evaluate(() => navigator.clipboard.readText())).toBe('I do');

  await send(ben, 'Ten of them');
  // The rows move down as the note of Ann's typing goes, and a finger aimed before that lands on the message above.
  await ben.seesNo(ben.page.getByTestId('typing-indicator-container'));
  await choose(ben, 'Ten of them', 'Edit Message');
  // The old text has to be in the box before it is overwritten, or it could arrive on top of the
  // new one.
  await expect.poll(() => ben.textBox.inputValue()).toBe('Ten of them');
  await ben.sees(ben.page.getByTestId('reply-composer-preview'));
  await ben.textBox.fill('Twelve of them');
  await ben.press('Save');
  await ann.sees('Twelve of them');
  // So do they as the edit's preview goes.
  await ben.seesNo(ben.page.getByTestId('reply-composer-preview'));

  await choose(ben, 'Twelve of them', 'Delete Message');
  await ben.answer('Delete');
  await ann.seesNo('Twelve of them');
  expect(await ann.textBox.inputValue()).toBe('And the cu');
});

test('back closes the menu and leaves the chat open', async () => {
  await send(ann, 'Never mind');
  await lift(ben, 'Never mind');
  // If the open menu did not take this step back for itself, it would lead out of the chat, and
  // Ben's row would be missing below.
  await ben.page.evaluate(() => history.back());
  await isPutBack(ben);
  await lift(ann, 'Never mind');
  await ann.page.keyboard.press('Escape');
  await isPutBack(ann);
  for (const person of [ann, ben]) await person.sees(rowOf(person, 'Never mind'));
});

test('a message that is marked unread counts in the list of chats', async () => {
  await send(ann, 'Do not forget the keys');
  await choose(ben, 'Do not forget the keys', 'Mark as Unread');
  await ben.sees('Message marked as unread');
  // The count stands in the list of chats, so Ben leaves the chat, and goes back in at the end for
  // the next test.
  await ben.press('Back');
  await ben.sees(ben.page.getByTestId('channel-preview-unread-count').getByText('1'));
  await ben.openChat('Ann');
});

test('what a blocked person could not send goes through after the unblocking', async () => {
  await send(ben, 'Knock knock');
  await choose(ann, 'Knock knock', 'Block User');
  await ann.sees('Block Ben');
  await ann.answer('Block');
  // Opens the menu anew for each look, so that its entries are those of the moment, and closes it
  // again, since the next `lift` needs the message uncovered.
  const blocks = async () => {
    await lift(ann, 'Knock knock');
    const entries = await menuOf(ann).textContent();
    await ann.page.keyboard.press('Escape');
    await isPutBack(ann);
    return entries;
  };
  await expect.poll(blocks).toContain('Unblock User');

  // `say` and not `send`, which would wait for the message to reach Ann.
  await ben.say('Anybody home?');
  await ben.sees(ben.page.getByTestId('message-error'));
  await choose(ann, 'Knock knock', 'Unblock User');
  await expect.poll(blocks).not.toContain('Unblock User');

  // A short tap is enough on a message that failed, and the menu it opens has just the three
  // entries below.
  await rowOf(ben, 'Anybody home?').getByText('Anybody home?').tap();
  await expect
    .poll(() => ben.page.getByRole('menuitem').allTextContents())
    .toEqual(['Resend', 'Edit Message', 'Delete Message']);
  await menuOf(ben).getByText('Resend').tap();
  await ann.sees('Anybody home?');
  await ben.seesNo(ben.page.getByTestId('message-error'));
});
