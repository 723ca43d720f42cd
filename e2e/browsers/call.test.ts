import { countVoices, isPictureMoving, tileOf, WITH_RELAY } from '../harness/callProbes';
import { hearsVoices, isFree, seesMoving, signInToCall } from '../harness/calls';
import { familyChat } from '../harness/familyChat';
import { setUpJourney } from '../harness/journey';
import { FIREFOX, visit } from './harness/journey';

const vinto = setUpJourney(WITH_RELAY);

test.skipIf(FIREFOX.isMissing)('Cleo in Firefox answers a video call from Chromium', async () => {
  const family = await familyChat(vinto.server);
  await family.benSays('Call me');
  const [ann, cleo] = await Promise.all([signInToCall(vinto, family.ann), visit(FIREFOX, vinto.server)]);
  await cleo.signIn(family.cleo);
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
