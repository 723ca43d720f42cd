import { randomUUID } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { WEB_FOLDER } from '../scripts/buildWeb.mjs';
import { TestCallSocket } from '../server/testing';
import { familyChat } from './harness/familyChat';
import { setUpJourney } from './harness/journey';

const CALL_KIT = '**/assets/parts-*.js*';

const vinto = setUpJourney();
let family: Awaited<ReturnType<typeof familyChat>>;

beforeAll(async () => {
  family = await familyChat(vinto.server);
  await family.benSays('Hello');
});

test('the first script has the chats, and nothing that is needed later or never', () => {
  const folder = path.join(WEB_FOLDER, 'assets');
  const first = readdirSync(folder).find((name) => /^index-.*\.js$/.test(name))!;
  const script = readFileSync(path.join(folder, first), 'utf8');
  const signs = {
    chats: 'message-flat-list',
    calls: 'RTCPeerConnection',
    'offline store': 'PRAGMA',
    'recycling list': 'RecyclerViewManager',
    'older gestures': 'Hammer',
  };
  expect(Object.entries(signs).flatMap(([part, sign]) => (script.includes(sign) ? part : []))).toEqual([
    'chats',
  ]);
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

  const line = await TestCallSocket.connect(vinto.server, family.ben);
  const members = [{ user_id: family.ann.id }, { user_id: family.ben.id }];
  const call = { cid: `default:${randomUUID()}`, session_id: randomUUID() };
  await line.ask('getOrCreate', { ...call, ring: true, data: { members } });
  await ann.page.unroute(CALL_KIT);
  await ann.press('Decline call');
  await ann.sees('No calls, but chats');
});

test('a page that an update has left without its files loads itself anew, once', async () => {
  const { page } = await vinto.signIn(family.cleo);
  const loads = vi.fn();
  page.on('load', loads);
  await page.route(CALL_KIT, (route) => route.fulfill({ status: 404 }), { times: 1 });
  const origin = `${new URL(page.url()).origin}/`;
  await page.route(origin, (route) =>
    route.request().isNavigationRequest()
      ? route.continue()
      : route.fulfill({ body: '<div id="root"></div><script src="/assets/index-new.js"></script>' }),
  );
  const arrival = page.waitForResponse((response) => response.ok() && /parts-/.test(response.url()));
  await page.reload();
  await arrival;
  expect(loads).toHaveBeenCalledTimes(2);
});
