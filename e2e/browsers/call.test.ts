/*
 * Holds a video call between Firefox and the journey's own browser, through two troubles: a part
 * of the app that is missing at first, and a server that is away for 33 seconds. The web files are
 * served from a temporary copy, so that the test can leave some out and add them later. Picture
 * and voices are checked on both sides before the outage, and the voices again after it.
 */
import { cpSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { CALL_TIMING } from '../../clients/call/timing';
import { WEB_FOLDER } from '../../scripts/buildWeb.mjs';
import { countVoices, isPictureMoving, shortenTimers, tileOf, WITH_RELAY } from '../harness/callProbes';
import { hearsVoices, isFree, seesMoving, signInToCall } from '../harness/calls';
import { familyChat } from '../harness/familyChat';
import { setUpJourney } from '../harness/journey';
import { FIREFOX, visit } from './harness/journey';

const webFolder = mkdtempSync(path.join(tmpdir(), 'vinto-web-'));
/**
 * Copies the built app into the served folder, except for files that the filter turns down. A
 * later call without a filter adds what an earlier one left out.
 */
const serve = (isServed = (_file: string) => true) =>
  cpSync(WEB_FOLDER, webFolder, { recursive: true, filter: isServed });
afterAll(() => rmSync(webFolder, { recursive: true }));
const vinto = setUpJourney({ ...WITH_RELAY, webFolder });

test.skipIf(FIREFOX.isMissing)(
  'Cleo in Firefox answers a call, which outlasts half a minute without a line',
  async () => {
    const family = await familyChat(vinto.server);
    await family.benSays('Call me');
    serve((file) => !file.includes('parts-'));
    const cleo = await visit(FIREFOX, vinto.server);
    await cleo.signIn(family.cleo);
    // Firefox remembers which files failed to come, so the page loads itself anew.
    const hasAsked = () => performance.getEntriesByType('resource').some(({ name }) => /parts-/.test(name));
    // The missing part must have been asked for before the files are completed, or the failed load
    // would never happen.
    await expect.poll(() => cleo.inPage(hasAsked)).toBe(true);
    serve();

    const ann = await signInToCall(vinto, family.ann);
    await ann.openChat('Family');
    await ann.press('Video call');
    await cleo.press('Accept call');

    await Promise.all([seesMoving(ann, { name: 'Cleo', account: family.cleo }), hearsVoices(ann, 1)]);
    await expect.poll(() => cleo.inPage(isPictureMoving, tileOf(family.ann.id))).toBe(true);
    await expect.poll(() => cleo.inPage(countVoices)).toBe(1);

    // Firefox gives a connection up after half a minute, and is late to open a socket after so many that failed.
    const patience = { [CALL_TIMING.outageLimit]: 120_000 };
    await Promise.all([ann.page.evaluate(shortenTimers, patience), cleo.inPage(shortenTimers, patience)]);
    await vinto.server.stop();
    // Longer than the half minute after which Firefox gives up, so the call has to recover from a
    // lost connection. With the 40 seconds allowed afterwards, this is why the test has a limit of
    // its own.
    await sleep(33_000);
    await vinto.server.start();
    await expect.poll(() => cleo.inPage(countVoices), { timeout: 40_000 }).toBe(1);
    await hearsVoices(ann, 1);

    await cleo.press('Hang up');
    await cleo.seesNo('call-overlay');
    await isFree(ann);
  },
  180_000,
);
