import type { TestPerson } from '../server/testing';
import { expectAccessible } from './harness/accessibility';
import { familyChat } from './harness/familyChat';
import { setUpJourney } from './harness/journey';
import type { Person } from './harness/Person';

const vinto = setUpJourney();
let family: Awaited<ReturnType<typeof familyChat>>;

beforeAll(async () => {
  family = await familyChat(vinto.server);
});

const say = (author: TestPerson, id: string, parent_id?: string) =>
  vinto.server.call(author, 'sendMessage', {
    cid: family.cid,
    id,
    content: { parent_id, text: id.replaceAll('-', ' ') },
  });
const host = (account: TestPerson) => vinto.host(account, 'Threads', { cid: family.cid });
const rowOf = ({ page }: Person, text: string) =>
  page.getByTestId('thread-list-item').filter({ hasText: text });
const unreadIn = (person: Person, text: string) =>
  expect.poll(() => rowOf(person, text).getByTestId('thread-unread-count').allInnerTexts());

test('two people answer in a thread; counts, marks, drafts and the list follow, also across a cut', async () => {
  await say(family.ann, 'Picnic');
  const [ann, ben] = await Promise.all([host(family.ann), host(family.ben)]);
  await ann.press('Threads');
  await ann.sees('Reply to a message to start a thread');

  await ben.page.getByText('Picnic', { exact: true }).click({ button: 'right' });
  await ben.page.getByText('Thread Reply').click();
  await ben.sees('0 Replies');
  await ben.say('Count me in');
  await ben.sees('1 Reply');

  await ann.press('1 new thread');
  await unreadIn(ann, 'Picnic').toEqual(['1']);
  await expectAccessible(ann, '1 Reply');
  await rowOf(ann, 'Picnic').click();
  await ann.sees('Count me in');
  await ann.page.getByText('Also send to channel').click();
  await ann.say('Saturday at noon');
  await ben.sees('Saturday at noon');
  await expectAccessible(ben, '2 Replies');

  await ben.textBox.fill('I could bring');
  await ben.press('Chat');
  await ben.sees('Saturday at noon');
  await ben.sees('2 Replies');
  await ben.seesNo('Count me in');
  await ben.press('Threads');
  await ben.sees('Draft:');
  await unreadIn(ben, 'I could bring').toEqual([]);

  await Promise.all([ann.goOffline(), ben.goOffline()]);
  await say(family.cleo, 'Me-too', 'Picnic');
  await say(family.ben, 'Sofa');
  await say(family.cleo, 'I-want-it', 'Sofa');
  await Promise.all([ann.goOnline(), ben.goOnline()]);
  await ann.sees('Me too');
  await ann.sees('3 Replies');
  await ben.sees('3 Replies');
  await unreadIn(ben, 'I could bring').toEqual(['1']);
  await ben.press('1 new thread');
  await unreadIn(ben, 'Sofa').toEqual(['1']);
  await ann.press('Threads');
  await ann.sees(rowOf(ann, '3 Replies'));
  await unreadIn(ann, 'Picnic').toEqual([]);

  // What the service kept.
  await ben.page.reload();
  await ben.press('Threads');
  await unreadIn(ben, 'I could bring').toEqual(['1']);
  await rowOf(ben, 'I could bring').click();
  await expect.poll(() => ben.textBox.inputValue()).toBe('I could bring');
  await Promise.all([ann.close(), ben.close()]);
});

async function addThread(id: string, count: number) {
  await say(family.cleo, id);
  for (let done = 0; done < count - 1; done += 50) {
    const length = Math.min(50, count - 1 - done);
    await Promise.all(Array.from({ length }, (_, at) => say(family.ben, `${id}-${done + at}`, id)));
  }
  await say(family.ben, `${id}-last`, id);
}

/** Scrolls up a step each frame, and gives the farthest that a row on screen moved by anything but that step. */
function climb(list: HTMLElement, frames: number) {
  const STEP = 150;
  const rows = () => [...list.querySelectorAll('[data-testid^="message-list-item-"]')];
  return (async () => {
    let worst = 0;
    for (let frame = 0; frame < frames; frame++) {
      const row = rows().find((each) => Math.abs(each.getBoundingClientRect().top - 300) < 100);
      const before = row?.getBoundingClientRect().top ?? Number.NaN;
      const room = list.scrollHeight - list.clientHeight + list.scrollTop;
      if (room > 2 * STEP) list.scrollTop -= STEP;
      await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
      const moved = (row?.getBoundingClientRect().top ?? Number.NaN) - before;
      worst = Math.max(worst, Math.abs(moved - (room > 2 * STEP ? STEP : 0)));
    }
    return worst;
  })();
}

test('a thread of 5,000 replies opens with no more work than one of 50, and pages without a jump', async () => {
  await addThread('long', 5000);
  await addThread('short', 50);
  const cleo = await host(family.cleo);
  const answers: Promise<number>[] = [];
  cleo.page.on('response', (response) => {
    if (/getThread|queryMessages/.test(response.url()))
      // The last ones may come while the page closes, and then have no body.
      answers.push(
        response.body().then(
          ({ length }) => length,
          () => 0,
        ),
      );
  });

  async function open(id: string) {
    await cleo.press('Chat');
    const link = cleo.page.getByTestId(`message-list-item-${id}`).getByTestId('message-replies');
    await cleo.sees(link);
    answers.length = 0;
    await link.click();
    await cleo.sees(`${id} last`);
    return { bytes: await answers[0]!, rows: await cleo.page.getByTestId(/^message-list-item-/).count() };
  }
  const short = await open('short');
  const long = await open('long');
  expect(long.bytes).toBeLessThan(short.bytes * 1.2);
  expect(long.rows).toBeLessThanOrEqual(50);

  expect(await cleo.page.getByTestId('message-flat-list').evaluate(climb, 80)).toBeLessThanOrEqual(2);
  expect(answers.length).toBeGreaterThan(5);
}, 240_000);
