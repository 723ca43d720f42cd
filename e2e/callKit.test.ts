/*
 * Plays whole calls in a browser, in the hosts Meeting and Livestream, and checks the pictures,
 * voices and open devices that result. Each test gets an opener from `invite`, which has made the
 * accounts beforehand, and then opens its people one by one. The first name must be opened before
 * the others, since that page carries the member list. After that, what one person presses is
 * checked mostly on the pages of the others.
 */
import { randomUUID } from 'node:crypto';
import type { TestPerson } from '../server/testing';
import { expectAccessible } from './harness/accessibility';
import { isPictureMoving, READY_TO_CALL, tileOf, WITH_RELAY } from './harness/callProbes';
import { hearsVoices, holdsOpen, seesMoving } from './harness/calls';
import { setUpJourney } from './harness/journey';
import type { Person, PersonOptions } from './harness/Person';

// The second argument also answers the question which screen to share, with a made-up one.
const vinto = setUpJourney(WITH_RELAY, ['--use-fake-ui-for-media-stream']);

const SPOTLIGHT = '[data-testid="call-participants-spotlight"]';

/** New people for a new call, which the first to open it creates. */
async function invite<const Names extends readonly string[]>(host: 'Meeting' | 'Livestream', names: Names) {
  // Accounts come before pages, because the first page to open needs the ids of everybody in the
  // call.
  const accounts = await Promise.all(names.map((name) => vinto.server.admit(name)));
  const id = randomUUID();
  // Without an argument `join` puts commas between the ids, so two members become one string such
  // as "a,b".
  const members = accounts.map((account) => account.id).join();
  return async (name: Names[number], options: PersonOptions = READY_TO_CALL) => {
    const account = accounts[names.indexOf(name)] as TestPerson;
    // Names should differ within a call: `indexOf` finds the first match, so a repeated name would
    // open the same account twice.
    const member = await vinto.host(account, host, name === names[0] ? { id, members } : { id }, options);
    // Registered at once, so that the page is closed even when a later step of the test fails.
    onTestFinished(() => member.close());
    return member;
  };
}

/**
 * The probe runs inside the page and gets `place` as its argument. Polling gives a picture up to
 * 30 seconds to start.
 */
const seesPictureIn = ({ name, page }: Person, place = 'body') =>
  expect
    .poll(() => page.evaluate(isPictureMoving, place), { timeout: 30_000, message: `${name}'s picture` })
    .toBe(true);

test('two meet through the lobby, react, share a screen and settle who may speak', async () => {
  const open = await invite('Meeting', ['Ann', 'Ben']);
  const ann = await open('Ann');
  await expectAccessible(ann, /no other participants/);
  await seesPictureIn(ann);
  await ann.press('Join');
  // Ann has to be in the call before Ben opens his lobby, which counts one person there.
  await ann.sees(ann.page.getByTestId('hang-up-call'));

  // What is chosen in the lobby holds in the call.
  const ben = await open('Ben');
  await ben.sees(/There is 1 more person in the call/);
  await ben.press('Turn microphone off');
  await ben.press('Join');
  // Ben joined muted, so voices are checked on his side alone until he turns the microphone on.
  await Promise.all([seesMoving(ann, ben), seesMoving(ben, ann), hearsVoices(ben, 1)]);
  await holdsOpen(ben, 'video');
  await ben.press('Turn microphone on');
  await hearsVoices(ann, 1);

  await ben.press('Send a reaction');
  await expectAccessible(ben, '🚀');
  // Ann's wait starts together with the press, so that a reaction which shows briefly is not
  // missed.
  await Promise.all([ann.sees(ann.page.locator(tileOf(ben.account.id)).getByText('🚀')), ben.press('🚀')]);

  await ann.press('Still');
  await ann.sees(ann.page.getByLabel('Still picture'));

  await ann.press('Share screen');
  await ann.sees('Stop Screen Sharing');
  await ben.sees(ben.page.getByTestId('participant-screen-sharing'));
  await seesPictureIn(ben, SPOTLIGHT);
  await ann.press('Stop Screen Sharing');
  // The spotlight must go when sharing ends, and Ann's camera must be moving again after it.
  await ben.seesNo(ben.page.locator(SPOTLIGHT));
  await seesMoving(ben, ann);

  // One press asks for two things, which Ann answers one after the other: speaking is refused, the
  // camera allowed. Ben must then be unheard but still seen.
  await ben.press('Ask');
  await ann.sees('Ben is requesting to speak');
  await ann.answer('Reject');
  await ann.sees('Ben is requesting to share their camera');
  await ann.answer('Allow');
  await ben.sees('You may not speak.');
  await ben.answer('OK');
  await Promise.all([hearsVoices(ann, 0), seesMoving(ann, ben), holdsOpen(ben, 'video')]);

  await ben.press('Hang up');
  // No kind of device is named, because after hanging up Ben's page should hold none open.
  await holdsOpen(ben);
}, 180_000);

test('someone alone in a call records how they look and sound', async () => {
  const open = await invite('Meeting', ['Cleo']);
  // The loopback has no relay.
  const cleo = await open('Cleo', { devices: READY_TO_CALL.devices });
  await cleo.press('Join');
  await seesPictureIn(cleo, tileOf(cleo.account.id));
  await cleo.press('Test');
  const recorded = await cleo.page.getByLabel('Recording').evaluate(async (video: HTMLVideoElement) => {
    // The whole recording is decoded to samples, and one sample above 0.005 in the first channel
    // counts as sound.
    const sound = await new AudioContext().decodeAudioData(await (await fetch(video.src)).arrayBuffer());
    // `videoWidth` stays 0 until the video's metadata has loaded, so it is read after playing has
    // begun.
    await video.play();
    return {
      hasPicture: video.videoWidth > 0,
      hasSound: sound.getChannelData(0).some((level) => level > 0.005),
    };
  });
  expect(recorded).toEqual({ hasPicture: true, hasSound: true });
});

test('a host goes live, two viewers watch, one leaves, and after the end nothing is heard', async () => {
  const open = await invite('Livestream', ['Dora', 'Emil', 'Finn']);
  const dora = await open('Dora');
  await seesPictureIn(dora);
  await expectAccessible(dora, 'Start Livestream');
  const [emil, finn] = await Promise.all([open('Emil'), open('Finn')]);
  await expectAccessible(emil, 'Livestream will start soon');

  await dora.press('Start Livestream');
  await Promise.all([emil, finn].map((viewer) => seesPictureIn(viewer)));
  // The 3 counts Dora and her two viewers. Once Finn leaves, 2 is expected.
  await Promise.all([hearsVoices(emil, 1), hearsVoices(finn, 1), holdsOpen(emil), dora.sees('3')]);
  await expectAccessible(emil, 'Live');

  await dora.press('Share screen');
  await seesPictureIn(emil, '[data-testid="local-participant"]');
  await dora.press('Stop sharing screen');

  await finn.press('Turn sound off');
  await hearsVoices(finn, 0);
  await finn.press('Leave Stream');
  await Promise.all([finn.sees('Livestream is still in progress'), dora.sees('2'), seesPictureIn(emil)]);

  // The host's microphone stays on and Emil stays joined, but the host is backstage again.
  await dora.press('Stop Livestream');
  await emil.sees('Livestream will start soon');
  // Stopping lets go of the camera but not of the microphone, which is why the second start is
  // followed by turning the camera on.
  await holdsOpen(dora, 'audio');
  await hearsVoices(emil, 0);
  await dora.press('Start Livestream');
  await dora.press('Turn camera on');
  await Promise.all([seesPictureIn(emil), hearsVoices(emil, 1)]);

  await dora.press('End for all');
  // Finn left earlier, yet his page is still expected to learn that the stream has ended.
  await Promise.all([emil, finn].map((viewer) => viewer.sees('The livestream has ended.')));
  await holdsOpen(dora);
}, 180_000);
