import { setTimeout as sleep } from 'node:timers/promises';
import type { CDPSession, Locator } from 'playwright';
import { albumOf } from './harness/album';
import { familyChat } from './harness/familyChat';
import { setUpJourney } from './harness/journey';
import type { Member } from './harness/Vinto';

const SLOW_HAND_MS = 800;

const vinto = setUpJourney();
let ann: Member;
let screen: CDPSession;

beforeAll(async () => {
  const family = await familyChat(vinto.server);
  const album = albumOf(vinto.server, family.ben, family.cid);
  await album.send(await album.photo('red'), await album.photo('blue'));
  ann = await vinto.signIn(family.ann, { touch: true });
  screen = await ann.page.context().newCDPSession(ann.page);
  await ann.openChat('Family');
});

/** Taps a second time once the first has shown something else. The events tell a hand's time, not the machine's. */
async function tapTwice(what: Locator, shown: Locator) {
  const { height, width, x, y } = (await what.boundingBox())!;
  const start = Date.now();
  const point = { x: x + width / 2, y: y + height / 2 };
  const tap = async (ms: number) => {
    const timestamp = (start + ms) / 1000;
    await screen.send('Input.dispatchTouchEvent', { timestamp, touchPoints: [point], type: 'touchStart' });
    await screen.send('Input.dispatchTouchEvent', { timestamp, touchPoints: [], type: 'touchEnd' });
  };
  await tap(0);
  await ann.sees(shown);
  await sleep(start + SLOW_HAND_MS - Date.now());
  await tap(SLOW_HAND_MS);
  // As long as the second one would take to show.
  await sleep(600);
}

const back = () => ann.page.getByRole('button', { name: 'Back', exact: true }).filter({ visible: true });

test('a second tap on a photo leaves the way back in sight, and one on that leaves the chat open', async () => {
  const gallery = ann.page.getByTestId('image-gallery');
  const close = gallery.getByRole('button', { name: 'Close', exact: true });
  await tapTwice(ann.page.getByRole('button', { name: 'Picture', exact: true }).first(), gallery);
  expect((await close.boundingBox())?.y).toBeGreaterThanOrEqual(0);
  await tapTwice(close, ann.textBox);
  await ann.sees(ann.textBox);
  await ann.seesNo(gallery);
});

test("a second tap on the way back from a group's page leaves the chat open", async () => {
  await ann.page.getByText('Family', { exact: true }).tap();
  await ann.sees('In this group');
  await tapTwice(back(), ann.textBox);
  await ann.sees(ann.textBox);
});
