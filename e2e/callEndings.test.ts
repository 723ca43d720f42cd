import { onTestFinished } from 'vitest';
import { TEXTS } from '../app/texts';
import { CALL_TIMING } from '../clients/call/timing';
import { TestClock } from '../server/testing';
import { shortenTimers, WITH_RELAY } from './harness/callProbes';
import {
  callers,
  connect,
  gather,
  hearsTones,
  hearsVoices,
  holdsOpen,
  isFree,
  SLOW_CAMERA,
  sendHome,
} from './harness/calls';
import { setUpJourney } from './harness/journey';
import type { Member } from './harness/Vinto';

const clock = new TestClock();
const vinto = setUpJourney({ ...WITH_RELAY, clock }, SLOW_CAMERA);

/** Ann has called Ben. */
type Ending = (ann: Member, ben: Member) => Promise<unknown>;

/** The service looks for those who are gone only when its clock jumps. Other endings must work without that. */
function letTimeFly() {
  const ticking = setInterval(() => void clock.advance(2000), 200);
  onTestFinished(() => clearInterval(ticking));
}

/** It hangs up, so the other is free without the service having to find out. */
async function closePage({ page }: Member, other: Member) {
  await Promise.all([page.waitForEvent('close'), page.close({ runBeforeUnload: true })]);
  await isFree(other);
}

async function crash({ page }: Member) {
  const devTools = await page.context().newCDPSession(page);
  devTools.send('Page.crash').catch(() => {});
  await page.waitForEvent('crash');
  await page.close();
}

async function kill(ben: Member) {
  await crash(ben);
  letTimeFly();
}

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

const { outageLimit, statsInterval } = CALL_TIMING;
/** They give up soon after their media have stopped: each look at the media counts for ten times as long as it takes. */
const losePatience = ({ page }: Member) =>
  page.evaluate(shortenTimers, { [outageLimit]: 1000, [statsInterval]: statsInterval / 10 });

/** Nobody wanted the end, and nothing on the screen would tell of it. */
const isTold = ({ page }: Member) =>
  page.getByText(TEXTS.calls.brokenOff).first().waitFor({ timeout: 60_000 });

async function cutNetwork(ben: Member) {
  await losePatience(ben);
  await ben.goOffline();
  letTimeFly();
  await isTold(ben);
}

async function cutBeforeAnswer(ann: Member, ben: Member) {
  await losePatience(ann);
  await ann.goOffline();
  await ben.press('Accept call');
  letTimeFly();
  await ben.sees(TEXTS.calls.lost(['Ann']));
  await Promise.all([ann, ben].map(isTold));
}

async function stayAway(ann: Member, ben: Member) {
  await Promise.all([ann, ben].map(losePatience));
  await vinto.server.stop();
  await Promise.all([ann, ben].map(isTold)).finally(() => vinto.server.start());
}

const ENDINGS: [string, 'rings' | 'runs', Ending, 'call again'?][] = [
  ['it is declined', 'rings', (_, ben) => ben.press('Decline call'), 'call again'],
  ['it is cancelled', 'rings', (ann) => ann.press('Cancel call'), 'call again'],
  ['nobody answers', 'rings', async () => clock.advance(61_000), 'call again'],
  ["the caller's page is closed", 'rings', (ann, ben) => closePage(ann, ben)],
  ["the caller's network is cut", 'rings', cutBeforeAnswer],
  ['one hangs up', 'runs', (ann) => ann.press('Hang up'), 'call again'],
  ["the other's page is closed", 'runs', (ann, ben) => closePage(ben, ann)],
  ["the other's page is killed", 'runs', (_, ben) => kill(ben)],
  ['the network is cut', 'runs', (_, ben) => cutNetwork(ben)],
  ['the server restarts', 'runs', restartAndHangUp, 'call again'],
  ['the server stays away', 'runs', stayAway],
  ['one signs out', 'runs', (_, ben) => signOut(ben)],
  ['one is removed from the family', 'runs', (_, ben) => vinto.server.remove(ben.account)],
];

/** Signing in costs more than a call, so two who can call again make the next one too. */
let ready: readonly [Member, Member] | undefined;

test.each(ENDINGS)(
  'nobody is locked out or overheard when %s while a call %s',
  async (_, stage, end, again) => {
    const [ann, ben] = ready ?? (await gather(vinto, ['Ann', 'Ben']));
    ready = undefined;
    onTestFinished(() => sendHome(ready ? [] : [ann, ben]));
    if (stage === 'rings') {
      await ann.press('Video call');
      await hearsTones(ben, 'ring');
    } else {
      await connect('Video call', ann, ben);
      await Promise.all([hearsVoices(ann, 1), holdsOpen(ben, 'audio', 'video')]);
    }
    await end(ann, ben);
    await Promise.all([ann, ben].filter(({ page }) => !page.isClosed()).map(isFree));
    if (again) ready = [ann, ben];
  },
);

test('whoever calls again after their page was killed is heard, and nobody is told of the call before', async () => {
  const [ann, ben] = await callers(vinto, ['Ann', 'Ben']);
  await connect('Voice call', ann, ben);
  await hearsVoices(ben, 1);
  const address = ann.page.url();
  await crash(ann);
  await ben.sees(TEXTS.calls.lost(['Ann']));
  const page = await ann.page.context().newPage();
  await page.goto(address);
  await page.getByTestId('channel-preview-title').click();
  await ann.press('Voice call', page);
  await ben.press('Accept call');
  await hearsVoices(ben, 1);
  await ben.press('Hang up');
  await isFree(ben);
  await ben.seesNo(TEXTS.calls.brokenOff);
});
