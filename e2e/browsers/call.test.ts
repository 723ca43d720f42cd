import { cpSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { WEB_FOLDER } from '../../scripts/buildWeb.mjs';
import { countVoices, isPictureMoving, tileOf, WITH_RELAY } from '../harness/callProbes';
import { hearsVoices, isFree, seesMoving, signInToCall } from '../harness/calls';
import { familyChat } from '../harness/familyChat';
import { setUpJourney } from '../harness/journey';
import { FIREFOX, visit } from './harness/journey';

const webFolder = mkdtempSync(path.join(tmpdir(), 'vinto-web-'));
const serve = (isServed = (_file: string) => true) =>
  cpSync(WEB_FOLDER, webFolder, { recursive: true, filter: isServed });
afterAll(() => rmSync(webFolder, { recursive: true }));
const vinto = setUpJourney({ ...WITH_RELAY, webFolder });

test.skipIf(FIREFOX.isMissing)('Cleo in Firefox answers a video call from Chromium', async () => {
  const family = await familyChat(vinto.server);
  await family.benSays('Call me');
  serve((file) => !file.includes('parts-'));
  const cleo = await visit(FIREFOX, vinto.server);
  await cleo.signIn(family.cleo);
  // Firefox remembers which files failed to come, so the page loads itself anew.
  const hasAsked = () => performance.getEntriesByType('resource').some(({ name }) => /parts-/.test(name));
  await expect.poll(() => cleo.inPage(hasAsked)).toBe(true);
  serve();

  const ann = await signInToCall(vinto, family.ann);
  await ann.openChat('Family');
  await ann.press('Video call');
  await cleo.press('Accept call');

  await Promise.all([seesMoving(ann, { name: 'Cleo', account: family.cleo }), hearsVoices(ann, 1)]);
  await expect.poll(() => cleo.inPage(isPictureMoving, tileOf(family.ann.id))).toBe(true);
  await expect.poll(() => cleo.inPage(countVoices)).toBe(1);

  await cleo.press('Hang up');
  await cleo.seesNo('call-overlay');
  await isFree(ann);
});
