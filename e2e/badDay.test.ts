/*
 * Puts one family through a chain of mishaps and then checks that nothing was lost, doubled or
 * miscounted. Each episode is a function that acts on the screens; those that add to a group
 * return the texts in the order the service should hold them. The test joins these lists per chat
 * and compares them with the service and with the screens of Ann and Ben. The unread marks are
 * compared before and after the chats are read. The episodes share accounts, chats and open pages,
 * so their order decides the expected texts and numbers.
 */
import { randomUUID } from 'node:crypto';
import type { Page } from 'playwright';
import { UPLOAD_PATH } from '../clients/protocol';
import { makeGroup } from './harness/familyChat';
import { attach, photo } from './harness/files';
import { expectInBox, setUpJourney } from './harness/journey';
import type { Person } from './harness/Person';
import type { Member } from './harness/Vinto';

const vinto = setUpJourney();
const SEND = '**/sendMessage';

const list = (person: Person) => person.page.getByTestId('message-flat-list');

/** Holds the requests to an address until the result is called. */
async function hold(page: Page, address: string) {
  // A promise runs its function at once, so the real `release` is in place before `hold` returns.
  // Requests that come after the release pass straight through.
  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  await page.route(address, (route) => held.then(() => route.continue()));
  return release;
}

/** Words and a photo, whose caption she has corrected, wait for the end of the tunnel. She does not wait with them. */
async function tunnel(ann: Member) {
  await ann.openChat('Lake');
  await ann.say('We have left');
  await ann.goOffline();
  await ann.say('The train is late');
  await attach(ann, 'Photo or video', [await photo('red')]);
  await ann.textBox.fill('Look at thsi');
  await ann.press('Send');
  await list(ann).getByText('Look at thsi').click({ button: 'right' });
  await ann.page.getByRole('menuitem').getByText('Edit Message').click();
  // The old caption must be in the box first, or the correction could be typed as a new message.
  await expectInBox(ann, 'Look at thsi');
  await ann.textBox.fill('Look at this');
  await ann.textBox.press('Enter');
  await ann.sees(list(ann).getByText('Look at this'));
  await ann.say('Start without us');
  await ann.sees(list(ann).getByText('Start without us'));

  // Set before the new start, so that the photo cannot get through before the waiting messages
  // have been seen as still sending.
  const release = await hold(ann.page, `**${UPLOAD_PATH}`);
  await ann.startAnew();
  await ann.openChat('Lake');
  await ann.sees(list(ann).getByText('Start without us'));
  await ann.sees(list(ann).getByTestId('message-status-sending'));
  release();
  // The order of writing. The corrected caption keeps the photo's place, and the text after it
  // must not overtake the slow upload.
  return ['We have left', 'The train is late', 'Look at this', 'Start without us'];
}

/** The service has the message, and he is gone before it can say so. */
async function reload(ben: Member) {
  await ben.openChat('Lake');
  const stored = new Promise<void>((resolve) => {
    // Passes the request on to the service but never hands the answer to the page, which therefore
    // cannot know that the message arrived.
    void ben.page.route(SEND, (route) => route.fetch().then(() => resolve()));
  });
  await ben.say('We have kept you a place');
  await stored;
  await ben.page.unroute(SEND);
  await ben.startAnew();
  return ['We have kept you a place'];
}

/** What one window could not send is left to the other, once that one has ended. */
async function twoWindows(ben: Member) {
  await ben.openChat('Cake');
  // The block holds for this page alone; the second window can send.
  await ben.page.route(SEND, (route) => route.abort());
  await ben.say('Who has the candles?');
  // A page of the same context shares the browser's storage, and with it the messages that wait
  // there.
  const second = await ben.page.context().newPage();
  await second.goto(ben.page.url());
  await second.getByTestId('channel-preview-title').getByText('Cake', { exact: true }).click();
  await second.getByTestId('auto-complete-text-input').fill('And the matches?');
  await second.getByRole('button', { name: 'Send', exact: true }).click();
  // While the first window lives, its message is its own: the second must send only what was
  // written in it.
  await expect.poll(() => textsIn('cake', ben)).toEqual(['And the matches?']);

  // Ends the app in this window but keeps the page for later use.
  await ben.page.goto('about:blank');
  await ben.goOffline({ unnoticed: true });
  await ben.goOnline();
  await second.getByTestId('message-flat-list').getByText('Who has the candles?').waitFor();
  await expect.poll(() => textsIn('cake', ben)).toHaveLength(2);
  const address = second.url();
  await second.close();
  await ben.page.unroute(SEND);
  await ben.page.goto(address);
  await ben.isHome();
  // The order of arrival, not of writing: the candles had to wait for the other window.
  return ['And the matches?', 'Who has the candles?'];
}

/** Begun on the phone, and written on, changed and sent at the table. */
async function secondDevice(phone: Member) {
  const laptop = await vinto.signIn(phone.account);
  await Promise.all([phone.openChat('Lake'), laptop.openChat('Lake')]);
  await phone.textBox.fill('I bring the salad');
  await expectInBox(laptop, 'I bring the salad');
  await laptop.textBox.fill('No salad from me today');
  await expectInBox(phone, 'No salad from me today');
  await laptop.press('Send');
  // Sending on the laptop must also clear the draft on the phone, or the same words could be sent
  // twice.
  await expectInBox(phone, '');
  return { laptop, sent: ['No salad from me today'] };
}

/** The messages that the browser keeps until they have arrived. */
const countKept = () =>
  new Promise<number>((resolve, reject) => {
    // Runs inside the page, where nothing else from this module is in reach.
    const opening = indexedDB.open('vinto-outgoing');
    opening.onerror = reject;
    opening.onsuccess = () => {
      // By number: what else lies there has a name.
      const messages = IDBKeyRange.upperBound(Number.POSITIVE_INFINITY);
      // IndexedDB sorts numbers before strings, so a range that ends at infinity takes in the
      // numeric keys and no named ones.
      const counting = opening.result.transaction('entries').objectStore('entries').count(messages);
      counting.onsuccess = () => resolve(counting.result);
      // Closing lets a transaction that has begun finish, so the count still arrives.
      opening.result.close();
    };
  });

/** What waits on a phone that was lost is never sent, whoever finds it. */
async function lostPhone(ann: Member, phone: Member, laptop: Member) {
  await phone.goOffline();
  await phone.say('Nobody hears of this');
  // The message must be in the browser's store before the account is removed; otherwise the zero
  // at the end would prove nothing.
  await expect.poll(() => phone.page.evaluate(countKept)).toBe(1);
  await vinto.server.api('remove', ann.account.session, { id: phone.account.id });
  await laptop.comeToFront();
  await laptop.sees(/^You were signed out/);

  await phone.goOnline();
  await phone.comeToFront();
  await phone.sees(/^You were signed out/);
  await expect.poll(() => phone.page.evaluate(countKept)).toBe(0);
}

/** The rows further up are not there until somebody scrolls to them. */
const ROWS_ON_SCREEN = 12;

/** Without the screen. */
const write = ({ account }: Member, cid: string, text: string) =>
  vinto.server.call(account, 'sendMessage', { cid, id: randomUUID(), content: { text } });

async function writeTo(person: Member, other: Member, text: string) {
  const chat = { member_ids: [person.account.id, other.account.id], message_limit: 0 };
  const { channel } = await vinto.server.call(person.account, 'watchChannel', chat);
  await write(person, channel.cid, text);
}

/** She answers what came while her phone was in the pocket, without going through all of it, and reads on. */
async function pocket(ann: Member, ben: Member, cid: string) {
  // Twenty are more than the rows on screen, so some of the missed messages lie out of sight when
  // she answers.
  const missed = Array.from({ length: 20 }, (_, index) => `Tent ${index + 1} is up`);
  const replies = ['Good', 'Bring wood', 'And a lamp'];
  await ann.openChat('Camp');
  await ann.goToBackground();
  // Waits for one message before writing the next, as the order is compared later.
  for (const text of missed) await write(ben, cid, text);
  await ann.comeToFront();
  await ann.sees(list(ann).getByText('Tent 20 is up'));
  await ann.say('I am on my way');
  // The others write without the screen, and could be quicker.
  await expect.poll(async () => (await textsIn('camp', ann)).at(-1)).toBe('I am on my way');
  for (const reply of replies) {
    await write(ben, cid, reply);
    await ann.sees(list(ann).getByText(reply, { exact: true }));
  }
  await ann.say('I will');
  await ann.press('Back');
  return [...missed, 'I am on my way', ...replies, 'I will'];
}

/** A chat with unread messages as its title and their number, any other as its title alone. */
async function marksOf({ page }: Person) {
  const rows = await page.getByTestId('channel-preview-button').all();
  const marks = rows.map(async (row) => {
    // A chat without unread messages has no counter, which gives an empty list and leaves the
    // title alone: "Camp" beside "Cake 2".
    const parts = ['channel-preview-title', 'channel-preview-unread-count'].map((id) => row.getByTestId(id));
    return (await Promise.all(parts.map((part) => part.allInnerTexts()))).flat().join(' ');
  });
  // Sorted, because the place of a chat in the list is not what is tested.
  return (await Promise.all(marks)).sort();
}

async function textsIn(id: string, { account }: Member) {
  // The limit is above the longest chat here: Camp ends with 20 missed texts, 3 replies and 2 of
  // Ann's, 25 in all.
  const { page } = await vinto.server.call(account, 'watchChannel', { id, message_limit: 100 });
  return page.messages.map(({ text }) => text);
}

test('after a bad day every word stands in every chat once, and every unread mark is the truth', async () => {
  const [ann, ben, rose] = await vinto.family(['Ann', 'Ben', 'Rose']);
  const people = [ann.account, ben.account, rose.account];
  await makeGroup(vinto, 'Lake', people);
  await makeGroup(vinto, 'Cake', people);
  const camp = await makeGroup(vinto, 'Camp', [ann.account, ben.account]);
  await writeTo(rose, ann, 'Keep me a seat');

  const lake = await tunnel(ann);
  // Seen from Ben's account, so the texts have reached the service and do not just stand on Ann's
  // screen.
  await expect.poll(() => textsIn('lake', ben), { timeout: 20_000 }).toEqual(lake);
  lake.push(...(await reload(ben)));
  const cake = await twoWindows(ben);
  const { laptop, sent } = await secondDevice(rose);
  lake.push(...sent);
  await lostPhone(ann, rose, laptop);
  // The same name but a new account, so Ann gets a second chat called Rose beside the one with the
  // removed member.
  const roseAgain = await vinto.signIn(await vinto.server.admit('Rose'));
  await writeTo(roseAgain, ann, 'It is me again');

  await ann.startAnew();
  const words = { Lake: lake, Cake: cake, Camp: await pocket(ann, ben, camp) };
  // A device that has seen nothing yet must show the same marks as the one she used all day.
  const tablet = await vinto.signIn(ann.account);
  for (const device of [ann, tablet])
    await expect.poll(() => marksOf(device)).toEqual(['Cake 2', 'Camp', 'Lake', 'Rose 1', 'Rose 1']);
  // Ben wrote to Camp without opening it, so Ann's two messages count there. In Lake only Rose's
  // text came after he had left the chat.
  await expect.poll(() => marksOf(ben)).toEqual(['Cake', 'Camp 2', 'Lake 1']);

  for (const [title, texts] of Object.entries(words)) {
    expect(await textsIn(title.toLowerCase(), ann)).toEqual(texts);
    for (const person of [ann, ben]) {
      await person.openChat(title);
      const newest = texts.slice(-ROWS_ON_SCREEN);
      const shown = () =>
        Promise.all(newest.map((text) => list(person).getByText(text, { exact: true }).count()));
      // A count of 0 would be a lost message, and 2 one that was sent or drawn twice.
      await expect.poll(shown).toEqual(newest.map(() => 1));
      const pictures = list(person).getByRole('button', { name: 'Picture', exact: true });
      // The photo from the tunnel is the only picture, and it must not have been posted twice.
      await expect.poll(() => pictures.count()).toBe(title === 'Lake' ? 1 : 0);
      await person.seesNo(list(person).getByTestId('message-status-sending'));
      await person.press('Back');
      await person.isHome();
    }
  }

  // Ann read the groups on her other device, and the tablet has to follow. The two chats with Rose
  // were not opened and keep their marks.
  await expect.poll(() => marksOf(tablet)).toEqual(['Cake', 'Camp', 'Lake', 'Rose 1', 'Rose 1']);
  await expect.poll(() => marksOf(ben)).toEqual(['Cake', 'Camp', 'Lake']);
  await ann.page.getByText('No longer in Vinto').click();
  await ann.sees(list(ann).getByText('Keep me a seat'));
  await ann.sees(/^Rose is no longer in Vinto/);
  await ann.startAnew();
  // Reading the old chat clears its mark for good, even after a new start; the chat with the new
  // Rose stays unread.
  await expect.poll(() => marksOf(ann)).toEqual(['Cake', 'Camp', 'Lake', 'Rose', 'Rose 1']);
}, 240_000);
