/*
 * Checks in a browser what a page does while scripts that it loads later are held back, refused or
 * gone. The tests share one server and one family chat, made before them. Those that open a page
 * block a script by a pattern of its file name and reload, so that the page has to ask for it
 * anew. Where the block is lifted again, nothing else is done to help, so the page has to find the
 * script by its own repeated asking.
 */
import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { WEB_FOLDER } from '../scripts/buildWeb.mjs';
import { TestCallSocket } from '../server/testing';
import { READY_TO_CALL, WITH_RELAY } from './harness/callProbes';
import { familyChat } from './harness/familyChat';
import { setUpJourney } from './harness/journey';
import { holdMicrophone } from './harness/sound';

const CHATS = '**/assets/MemberScreens-*.js*';
const CALL_KIT = '**/assets/parts-*.js*';
const LOCK: [number, number] = [0, -60];

const vinto = setUpJourney(WITH_RELAY);
let family: Awaited<ReturnType<typeof familyChat>>;

beforeAll(async () => {
  family = await familyChat(vinto.server);
  await family.benSays('Hello');
});

async function benCalls() {
  const line = await TestCallSocket.connect(vinto.server, family.ben);
  const members = [{ user_id: family.ann.id }, { user_id: family.ben.id }];
  const call = { cid: `default:${randomUUID()}`, session_id: randomUUID() };
  await line.ask('getOrCreate', { ...call, ring: true, data: { members } });
  // Looks into the line's present record at each call, so that a poll sees the ring change. It is
  // undefined while no member has one.
  return { cid: call.cid, annsRing: () => line.record?.members.find(({ ring }) => ring)?.ring };
}

test('the first script has the welcome screen, and nothing that is needed later or never', () => {
  const [first] = /assets\/index-.*?\.js/.exec(readFileSync(path.join(WEB_FOLDER, 'index.html'), 'utf8'))!;
  const script = readFileSync(path.join(WEB_FOLDER, first), 'utf8');
  const signs = ['Ask to join', 'message-flat-list', 'RTCPeerConnection', 'PRAGMA', 'Hammer'];
  // One comparison covers both halves: the welcome text must be there, and a failure names which
  // of the other four signs came along.
  expect(signs.filter((sign) => script.includes(sign))).toEqual(['Ask to join']);
});

test('whoever signs in before the chats have come sees them as soon as they do', async () => {
  const ben = await vinto.person('Ben');
  await ben.page.route(CHATS, (route) => route.abort());
  await ben.page.reload();
  const { code } = await vinto.server.api('code', family.ann.session, { id: family.ben.id });
  await ben.signInWithCode(code);
  await ben.page.getByLabel('Loading').waitFor();
  // Lifted only once "Loading" is seen, so the sign-in is sure to have come before the chats.
  await ben.page.unroute(CHATS);
  await ben.isHome();
});

test('whoever has no call kit yet has their chats, and hears of a call as soon as it comes', async () => {
  const ann = await vinto.signIn(family.ann);
  await ann.page.route(CALL_KIT, (route) => route.abort());
  await ann.page.reload();
  await ann.openChat('Family');
  await ann.press('Voice call');
  await ann.sees('Calls are not ready');
  await ann.answer('OK');
  await ann.say('No calls, but chats');

  // Ben rings while the kit is still blocked, so the call is older in the page than the code that
  // can show it.
  await benCalls();
  await ann.page.unroute(CALL_KIT);
  await ann.press('Decline call');
  await ann.sees('No calls, but chats');
});

test('the press on "Accept" that opened the page waits for the call kit', async () => {
  const { page } = await vinto.signIn(family.ann, READY_TO_CALL);
  await page.route(CALL_KIT, (route) => route.abort());
  await page.reload();
  const { cid, annsRing } = await benCalls();
  // As the service worker does.
  await page.evaluate(async (pressed) => {
    const press = new Response(JSON.stringify({ cid: pressed, title: 'Ben', at: Date.now() }));
    await (await caches.open('vinto-presses')).put('/accept', press);
  }, cid);
  await page.unroute(CALL_KIT);
  await expect.poll(annsRing, { timeout: 30_000 }).toBe('accepted');
});

test('a page that an update has left without its files loads itself anew, once, also after a reload', async () => {
  const { page } = await vinto.signIn(family.cleo);
  const hasCallKit = () => performance.getEntriesByType('resource').some(({ name }) => /parts-/.test(name));
  // Waits for the kit's first arrival, so that the refusals below meet the requests after the
  // reload and not a late one from before it.
  await expect.poll(() => page.evaluate(hasCallKit)).toBe(true);
  const loads = vi.fn();
  // With two refusals, a page that loaded itself anew for each would count three loads: the test's
  // own reload and two more.
  await page.route(CALL_KIT, (route) => route.fulfill({ status: 404 }), { times: 2 });
  page.on('load', loads);
  // Listens before the reload, or a quick answer could be missed. `ok()` passes over the two
  // refusals.
  const arrival = page.waitForResponse((response) => response.ok() && /parts-/.test(response.url()));
  await page.reload();
  await arrival;
  // The part may be there before the page counts as loaded.
  await expect.poll(() => loads.mock.calls).toHaveLength(2);
});

test('a page without its files stays as it is while somebody speaks a message', async () => {
  const ben = await vinto.signIn(family.ben, { devices: ['microphone'] });
  const asked = vi.fn();
  await ben.page.route(CALL_KIT, (route) => {
    asked();
    return route.fulfill({ status: 404 });
  });
  await ben.page.reload();
  await ben.openChat('Family');
  await holdMicrophone(ben, 'mouse', LOCK);
  // Only requests made during the recording are to count. At least three of them show that the
  // page goes on asking, and a page that had loaded itself anew would have no "Stop recording" to
  // press.
  asked.mockClear();
  await expect.poll(() => asked.mock.calls.length, { timeout: 20_000 }).toBeGreaterThan(2);
  await ben.press('Stop recording');
});
