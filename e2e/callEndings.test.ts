import { onTestFinished } from 'vitest';
import { TestClock } from '../server/testing';
import { WITH_RELAY } from './harness/callProbes';
import { callers, connect, hearsTones, hearsVoices, holdsOpen, isFree, SLOW_CAMERA } from './harness/calls';
import { setUpJourney } from './harness/journey';
import type { Member } from './harness/Vinto';

const clock = new TestClock();
const vinto = setUpJourney({ ...WITH_RELAY, clock }, SLOW_CAMERA);

/** Ann has called Ben. */
type Ending = (ann: Member, ben: Member) => Promise<unknown>;

/** It hangs up, so the other is free without the service having to find out. */
async function closePage({ page }: Member, other: Member) {
  await Promise.all([page.waitForEvent('close'), page.close({ runBeforeUnload: true })]);
  await isFree(other);
}

const kill = async ({ page }: Member) => {
  const devTools = await page.context().newCDPSession(page);
  devTools.send('Page.crash').catch(() => {});
  await page.waitForEvent('crash');
  await page.close();
};

/** A call covers the settings, so it takes a second tab. The first finds out when it next asks who its user is. */
async function signOut(ben: Member) {
  const tab = await ben.page.context().newPage();
  await tab.goto(ben.page.url());
  await ben.press('Settings', tab);
  await ben.press('Sign out', tab);
  await ben.press('Sign out', tab.getByRole('alertdialog'));
  await tab.getByText('Ask to join', { exact: true }).waitFor();
  await ben.comeToFront();
}

/** A call outlasts that, on the new relay. */
async function restartAndHangUp(ann: Member, ben: Member) {
  await vinto.server.stop();
  await hearsVoices(ann, 0);
  await vinto.server.start();
  await hearsVoices(ann, 1);
  await ben.press('Hang up');
}

async function stayAway(ann: Member) {
  await vinto.server.stop();
  await isFree(ann).finally(() => vinto.server.start());
}

const ENDINGS: [string, 'rings' | 'runs', Ending][] = [
  ['it is declined', 'rings', (_, ben) => ben.press('Decline call')],
  ['it is cancelled', 'rings', (ann) => ann.press('Cancel call')],
  ['nobody answers', 'rings', async () => clock.advance(61_000)],
  ["the caller's page is closed", 'rings', (ann, ben) => closePage(ann, ben)],
  ['one hangs up', 'runs', (ann) => ann.press('Hang up')],
  ["the other's page is closed", 'runs', (ann, ben) => closePage(ben, ann)],
  ["the other's page is killed", 'runs', (_, ben) => kill(ben)],
  ['the network is cut', 'runs', (_, ben) => ben.goOffline()],
  ['the server restarts', 'runs', restartAndHangUp],
  ['the server stays away', 'runs', stayAway],
  ['one signs out', 'runs', (_, ben) => signOut(ben)],
  ['one is removed from the family', 'runs', (_, ben) => vinto.server.remove(ben.account)],
];

test.each(ENDINGS)('nobody is locked out or overheard when %s while a call %s', async (_, stage, end) => {
  const [ann, ben] = await callers(vinto, ['Ann', 'Ben']);
  if (stage === 'rings') {
    await ann.press('Video call');
    await hearsTones(ben, 'ring');
  } else {
    await connect('Video call', ann, ben);
    await hearsVoices(ann, 1);
    await holdsOpen(ben, 'audio', 'video');
  }
  await end(ann, ben);
  // The service looks for those who are gone only when this clock jumps, and waits some seconds for them.
  const ticking = setInterval(() => void clock.advance(1000), 200);
  onTestFinished(() => clearInterval(ticking));
  await Promise.all([ann, ben].filter(({ page }) => !page.isClosed()).map(isFree));
});
