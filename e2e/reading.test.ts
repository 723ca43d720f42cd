import { makeGroup } from './harness/familyChat';
import { setUpJourney } from './harness/journey';
import type { Member } from './harness/Vinto';

const HISTORY = 400;

const vinto = setUpJourney();
let ann: Member;
let ben: Member['account'];
let cid: string;

const say = (id: string, patch = {}) =>
  vinto.server.call(ben, 'sendMessage', { cid, id, content: { text: id.replace('-', ' '), ...patch } });

const row = (id: string) => ann.page.getByTestId(`message-list-item-${id}`);
const list = () => ann.page.getByTestId('message-flat-list');
const button = () => ann.page.getByTestId('scroll-to-bottom-button');

async function isOnScreen(id: string) {
  const frame = await list().boundingBox();
  const [box] = await row(id).evaluateAll((rows) =>
    rows.map((each) => each.getBoundingClientRect().toJSON()),
  );
  return Boolean(frame && box && box.top >= frame.y - 1 && box.bottom <= frame.y + frame.height + 1);
}

const seesRow = (id: string) => expect.poll(() => isOnScreen(id)).toBe(true);

async function wheelTo(id: string, step: number) {
  await ann.page.mouse.move(200, 400);
  while (!(await isOnScreen(id))) await ann.page.mouse.wheel(0, step);
}

async function unreadOnServer() {
  const { reads } = await vinto.server.call(ann.account, 'watchChannel', { id: 'diary', message_limit: 1 });
  return reads.find(({ user_id }) => user_id === ann.account.id)?.unread_messages;
}

beforeAll(async () => {
  [ann] = await vinto.family(['Ann']);
  ben = await vinto.server.admit('Ben');
  cid = await makeGroup(vinto, 'Diary', [ben, ann.account]);
  for (let day = 1; day <= HISTORY; day++) await say(`day-${day}`);
  await vinto.server.call(ann.account, 'markRead', { cid });
  for (let news = 1; news <= 40; news++) await say(`news-${news}`);
  await say('the-quote', { quoted_message_id: 'day-100' });
});

test('a chat opens where reading stopped, pages down to its newest message, and is read there', async () => {
  await ann.openChat('Diary');
  await seesRow('news-1');
  await ann.sees('41 unread messages');
  expect(await unreadOnServer()).toBe(41);
  await wheelTo('the-quote', 300);
  await expect.poll(unreadOnServer).toBe(0);
});

test('a quote leads far back, history pages to its beginning, and the button leads home', async () => {
  await row('the-quote').getByText('day 100').click();
  await seesRow('day-100');
  await wheelTo('day-1', -400);
  await say('while-away');
  await ann.sees(ann.page.getByTestId('unread-count'));
  expect(await unreadOnServer()).toBe(1);

  await button().click();
  await seesRow('while-away');
  await expect.poll(unreadOnServer).toBe(0);
  await say('and-then');
  await seesRow('and-then');
  await ann.seesNo(button());
});

test('the newest message stays in sight above a growing composer, and sending brings the reader back', async () => {
  await ann.textBox.fill('One\nTwo\nThree\nFour');
  await seesRow('and-then');
  await ann.page.mouse.move(200, 400);
  await ann.page.mouse.wheel(0, -1500);
  await ann.sees(button());
  await ann.say('Back again');
  await ann.seesNo(button());
  await ann.sees('Back again');
  await seesRow('and-then');
});
