/*
 * Checks that a caller whose camera or microphone cannot be used is told why, and that the call
 * still connects with what remains.
 */
import { WITH_RELAY } from './harness/callProbes';
import { callers, connect, hearsVoices, SLOW_CAMERA, seesMoving } from './harness/calls';
import { setUpJourney } from './harness/journey';

const vinto = setUpJourney(WITH_RELAY, SLOW_CAMERA);

// The last column is the number of voices Ann hears: 1 when Ben lacks the camera alone, 0 when his
// microphone is missing too or instead.
test.each([
  ['a refused camera', { devices: ['microphone'] }, /^Vinto may not use the camera\. Allow it/, 1],
  ['a refused microphone', { devices: ['camera'] }, /^Vinto may not use the microphone\. Allow it/, 0],
  ['a page without HTTPS', { plainHttp: true }, /Ask the admin for an address that begins with https/, 0],
] as const)('%s gets a sentence, and the call goes on', async (_, options, sentence, voicesHeard) => {
  const [ann, ben] = await callers(vinto, ['Ann', 'Ben'], { Ben: options });
  await connect('Video call', ann, ben);
  await ben.sees(sentence);
  await Promise.all([seesMoving(ben, ann), hearsVoices(ben, 1), hearsVoices(ann, voicesHeard)]);
  await ben.press('OK');
  await ben.seesNo(sentence);
});
