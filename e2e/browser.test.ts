/*
 * Runs the app in a browser page and checks its behaviour at the edges: the back button, dropped
 * files, a failing server, the loading screen, and storage that is missing or blocked. The tests
 * share one journey, `vinto`, which provides members and the server. Steps go through a member's
 * own helpers where these suffice, and through `page` where a test has to hold requests, send raw
 * input or read browser state. `countShifts` and `blockSiteData` work on the page's own globals,
 * so they must not use anything from this module.
 */
import { fileURLToPath } from 'node:url';
import { pending } from '../testing/pending';
import { makeGroup } from './harness/familyChat';
import { setUpJourney } from './harness/journey';

const vinto = setUpJourney();

async function countShifts() {
  // The second frame begins only after the first has been painted, so a shift caused by the latest
  // change has been recorded by then.
  await new Promise((painted) => requestAnimationFrame(() => requestAnimationFrame(painted)));
  const observer = new PerformanceObserver(() => {});
  // With `buffered`, shifts from before this call are queued too. `takeRecords` fetches them at
  // once, which is why the callback can stay empty.
  observer.observe({ type: 'layout-shift', buffered: true });
  return observer.takeRecords().length;
}

test("the browser's back closes an alert, then the screen, then leaves the page", async () => {
  const [ann] = await vinto.family(['Ann']);
  const goBack = () => ann.page.evaluate(() => history.back());
  // Each step back uses up a history entry, so the test waits for the guard entry before it goes
  // back again. Going back sooner could leave the page instead of closing the next layer.
  const isGuarded = () => ann.page.waitForFunction(() => history.state?.backEntry === 'guard');
  await ann.press('Settings');
  await ann.press('Sign out');
  await ann.sees(ann.alert);

  await goBack();
  await ann.seesNo(ann.alert);
  await ann.sees('Sign out');
  await isGuarded();

  await goBack();
  await ann.isHome();
  await isGuarded();

  await goBack();
  // With the alert and the screen gone, the third step reaches the blank page that came before the
  // app.
  await ann.page.waitForURL('about:blank');
});

test("the browser's back takes one step, also after Escape has closed a sheet", async () => {
  const [ann] = await vinto.family(['Ann']);
  await makeGroup(vinto, 'Trip', [ann.account, await vinto.server.admit('Rose')]);
  await ann.openChat('Trip');
  await ann.press('Add a photo, video or file');
  // A modal takes keys only once it has faded in, and is a dialog from then on.
  await ann.sees(ann.page.getByRole('dialog'));
  await ann.page.keyboard.press('Escape');
  await ann.seesNo('Take a photo');
  await ann.press('Trip. Details');

  // One step has to lead from the details to the chat. An entry left over from the closed sheet
  // would swallow it, and the text box would not come.
  await ann.page.evaluate(() => history.back());
  await ann.sees(ann.textBox);
});

test('a file that is dropped on the page opens nowhere', async () => {
  const [{ page }] = await vinto.family(['Ann']);
  // A new screen is covered for a moment, and the drop has to reach what lies below.
  await page.getByRole('heading').hover();
  const devTools = await page.context().newCDPSession(page);
  const data = { items: [], files: [fileURLToPath(import.meta.url)], dragOperationsMask: 1 };
  const opened = vi.fn();
  page.context().on('page', opened);
  // The drop meets another element than the last move did, as when the page changes under the pointer.
  const moves = [
    { type: 'dragEnter', x: 200, y: 400 },
    { type: 'dragOver', x: 200, y: 400 },
    { type: 'drop', x: 40, y: 30 },
  ] as const;
  for (const move of moves) await devTools.send('Input.dispatchDragEvent', { ...move, data });
  // A new page would be there by the time that another one is.
  const next = await page.context().newPage();
  // Exactly one page event is allowed, the one for `next`. A tab opened by the drop would add a
  // call before it.
  expect(opened.mock.calls).toEqual([[next]]);
});

test('an app started while a proxy answers for the server connects once the server is back', async () => {
  const [ann] = await vinto.family(['Ann']);
  await ann.page.route('**/api/**', (route) => route.fulfill({ status: 502, body: 'Bad gateway' }));
  await ann.page.reload();
  await ann.sees('Settings');
  // The page is not loaded again after this, so the app has to get through by trying again on its
  // own.
  await ann.page.unroute('**/api/**');
  await ann.isHome();
});

test('the sign stands there before the app, and until that has something to show', async () => {
  const [{ page }] = await vinto.family(['Ann']);
  const sign = page.getByRole('img', { name: 'Vinto' });
  // Stops requests to an address until the returned function is called. The route is in place once
  // `hold` resolves, so both holds have to come before the reload.
  async function hold(address: string) {
    const { promise, resolve } = pending();
    await page.route(address, (route) => promise.then(() => route.continue()));
    return resolve;
  }
  const sendScript = await hold('**/assets/*.js');
  const answer = await hold('**/api/me');
  // Waiting for the load event would never end here, because the script that it depends on is
  // still held.
  await page.reload({ waitUntil: 'commit' });
  await sign.waitFor();
  sendScript();
  await page.getByLabel('Loading').waitFor();
  // The script has run by now and shows its loading state, but `/api/me` is unanswered, so the
  // sign must still be there.
  expect(await sign.isVisible()).toBe(true);
  answer();
  await sign.waitFor({ state: 'detached' });
  expect(await page.getByTestId('home-page').isVisible()).toBe(true);
  await page.getByText('Notifications are off on this phone.').waitFor();
  expect(await page.evaluate(countShifts)).toBe(0);
});

test('the first page loads without a shift', async () => {
  const { page } = await vinto.person('Ben');
  await page.getByRole('button', { name: 'Ask to join' }).waitFor();
  expect(await page.evaluate(countShifts)).toBe(0);
});

test('on plain HTTP a member is warned and gets in, and nothing of the session is stored', async () => {
  const cleo = await vinto.signIn(await vinto.server.admit('Cleo'), { plainHttp: true });
  // Lists databases and storage keys together, so a single leftover of either kind makes the array
  // non-empty.
  const stored = await cleo.page.evaluate(async () => [
    ...(await indexedDB.databases()),
    ...Object.keys({ ...localStorage, ...sessionStorage }),
  ]);
  expect(stored).toEqual([]);
  await cleo.page.reload();
  await cleo.sees(/you stay signed in only until you close or reload the page/);
});

/** As Firefox does it. */
function blockSiteData() {
  function refuse(): never {
    throw new DOMException('The operation is insecure.', 'SecurityError');
  }
  // A getter that throws makes even the mention of the name fail, before any method is called.
  // `indexedDB` itself stays readable, and only opening a database throws.
  for (const name of ['localStorage', 'sessionStorage', 'BroadcastChannel'])
    Object.defineProperty(window, name, { get: refuse });
  IDBFactory.prototype.open = refuse;
}

test('where site data is blocked a member gets in, and is warned', async () => {
  const dora = await vinto.signIn(await vinto.server.admit('Dora'), { firstRun: blockSiteData });
  await dora.page.reload();
  await dora.sees(/this browser stores nothing for it, so you stay signed in only until you close/);
});
