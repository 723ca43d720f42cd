/*
 * Plays calls between signed-in members of the app, from the ring to the hang-up, including
 * missed, second and blocked calls. `callers` provides the people, `connect` gets a call going
 * where the ringing is not the point, and the probes then check tones, voices, pictures and open
 * devices. Several tests change the page with a script to imitate a phone that sleeps, is
 * interrupted or wants a touch before sound. Such a script has to be in place before the step it
 * affects.
 */
import { expectAccessible } from './harness/accessibility';
import { isPictureMoving, tileOf, WITH_RELAY } from './harness/callProbes';
import {
  callers,
  connect,
  hearsTones,
  hearsVoices,
  holdsOpen,
  isFree,
  overlayOf,
  SLOW_CAMERA,
  seesMoving,
  signInToCall,
} from './harness/calls';
import { makeChat } from './harness/familyChat';
import { interruptCall } from './harness/iphone/interruption';
import { loseSocketsInSleep } from './harness/iphone/sleep';
import { wantPressForEachSound } from './harness/iphone/sound';
import { setUpJourney } from './harness/journey';
import type { Member } from './harness/Vinto';

const vinto = setUpJourney(WITH_RELAY, SLOW_CAMERA);

test('a video call rings, carries picture and sound, and obeys its switches', async () => {
  const [ann, ben] = await callers(vinto, ['Ann', 'Ben']);
  // The draft stays in the text box during the whole call and is compared at the end.
  await ann.textBox.fill('Half a thought');
  await ann.press('Video call');
  await Promise.all([expectAccessible(ann, 'Calling...'), expectAccessible(ben, 'Incoming Call...')]);
  await expect.poll(() => ann.page.evaluate(isPictureMoving, '[data-testid="call-overlay"]')).toBe(true);
  await Promise.all([hearsTones(ann, 'ringback'), hearsTones(ben, 'ring')]);
  // While it rings, Ben has not answered, so his camera and microphone must still be untouched.
  await holdsOpen(ben);

  await ben.press('Accept call');
  await Promise.all([seesMoving(ann, ben), seesMoving(ben, ann), hearsVoices(ann, 1), hearsVoices(ben, 1)]);
  // With no tone named, this expects that ringing and ringback have stopped on both sides.
  await Promise.all([hearsTones(ann), hearsTones(ben)]);
  await expectAccessible(ann, 'Sound');
  // Neither Escape nor the browser's back may end the call, and the steps that follow need it
  // alive.
  await ann.page.keyboard.press('Escape');
  await ann.page.goBack();

  await ann.press('Turn microphone off');
  await hearsVoices(ben, 0);
  await ann.press('Turn microphone on');
  await hearsVoices(ben, 1);

  // Aims at the video inside Ann's tile, so the check holds when the picture goes, even if the
  // tile itself remains.
  const annsPicture = ben.page.locator(`${tileOf(ann.account.id)} video`);
  await ann.press('Turn camera off');
  await ben.seesNo(annsPicture);
  // Turning the camera off must release the device too, leaving just the microphone open.
  await holdsOpen(ann, 'audio');
  await ann.press('Turn camera on');
  await seesMoving(ben, ann);

  await ann.goToBackground();
  // In the background Ann's picture stops while the voices go on in both directions.
  await ben.seesNo(annsPicture);
  await Promise.all([hearsVoices(ann, 1), hearsVoices(ben, 1)]);
  await ann.comeToFront();
  await seesMoving(ben, ann);

  // The second press comes where the button that sends stands.
  const { x, y, width, height } = (await ann.page.getByTestId('hang-up-call').boundingBox())!;
  // Both presses go to fixed coordinates, so the second hits whatever has taken the button's
  // place.
  await ann.page.mouse.dblclick(x + width / 2, y + height / 2, { delay: 50 });
  await Promise.all([isFree(ann), isFree(ben)]);
  // An unchanged draft shows that the second press did not send it.
  expect(await ann.textBox.inputValue()).toBe('Half a thought');
});

test('a missed call stands under "Calls" and is called back from there, with sound only', async () => {
  const [ann, ben] = await callers(vinto, ['Ann', 'Ben']);
  await ben.press('Calls');
  await ben.sees('No calls in the last 30 days.');
  await ann.press('Video call');
  await ben.sees('Incoming Call...');
  await ann.press('Cancel call');
  await expectAccessible(ben, /^Missed call · /);

  // The missed call was a video call, but calling back from here opens microphones alone.
  await ben.press('Call');
  await ann.press('Accept call');
  await Promise.all([hearsVoices(ann, 1), hearsVoices(ben, 1)]);
  await Promise.all([holdsOpen(ann, 'audio'), holdsOpen(ben, 'audio')]);
  await ann.press('Hang up');
  await ann.press('Back');
  await ann.press('Calls');
  // The newest call stands first. Name and text are separate elements whose contents run together,
  // hence "BenCalled you".
  await expect
    .poll(() => ann.page.getByRole('listitem').allTextContents())
    .toEqual([expect.stringMatching(/^BenCalled you · /), expect.stringMatching(/^BenYou called · /)]);
});

test('a call rings on both phones, and answering on one silences the other', async () => {
  const [ann, ben] = await callers(vinto, ['Ann', 'Ben']);
  // The same account signed in a second time, so both devices ring for one person.
  const tablet = await signInToCall(vinto, ben.account);
  await ann.press('Voice call');
  await hearsTones(ben, 'ring');
  await tablet.press('Accept call');
  await isFree(ben);
  await Promise.all([hearsVoices(ann, 1), hearsVoices(tablet, 1)]);
});

test('a phone that slept rings as soon as somebody looks at it', async () => {
  const [ann, ben] = await callers(vinto, ['Ann', 'Ben']);
  // An init script takes effect on the next load, which is why the page is reloaded after it.
  await ben.page.addInitScript(loseSocketsInSleep);
  await ben.page.reload();
  await ann.press('Voice call');
  // This first call shows that the phone rings before it sleeps, so a later failure is due to the
  // sleep.
  await ben.sees(overlayOf(ben));
  await ann.press('Cancel call');
  await isFree(ben);
  await ben.goToBackground();
  await ben.comeToFront();
  await ann.press('Voice call');
  // The next ping would find the socket dead after 25 s.
  await overlayOf(ben).waitFor({ timeout: 10_000 });
});

test('on an iPhone an app that was touched once rings', async () => {
  const [ann, ben] = await callers(vinto, ['Ann', 'Ben']);
  await ben.page.addInitScript(wantPressForEachSound);
  await ben.page.reload();
  // This is the one touch. Both calls after it must ring without another press on Ben's phone.
  await ben.press('Settings');
  await ann.press('Voice call');
  await hearsTones(ben, 'ring');
  await ann.press('Cancel call');
  await isFree(ben);
  await ann.press('Voice call');
  await hearsTones(ben, 'ring');
});

// The cases differ in where the interruption strikes: the phone call comes while the app is in the
// background, Siri while it is in front, followed by switching the microphone off and on.
test.each([
  [
    'a phone call',
    async (ben: Member) => {
      await ben.goToBackground();
      await ben.page.evaluate(interruptCall);
      await ben.comeToFront();
    },
  ],
  [
    'Siri',
    async (ben: Member) => {
      await ben.page.evaluate(interruptCall);
      await ben.press('Turn microphone off');
      await ben.press('Turn microphone on');
    },
  ],
])('on an iPhone both hear each other again after %s', async (_what, interrupt) => {
  const [ann, ben] = await callers(vinto, ['Ann', 'Ben']);
  await connect('Voice call', ann, ben);
  await Promise.all([hearsVoices(ann, 1), hearsVoices(ben, 1)]);
  await interrupt(ben);
  await Promise.all([hearsVoices(ann, 1), hearsVoices(ben, 1)]);
  await holdsOpen(ben, 'audio');
});

test('a second call leaves the first alone, and rings once that is over', async () => {
  const [ann, ben] = await callers(vinto, ['Ann', 'Ben']);
  const account = await vinto.server.admit('Cleo');
  // Cleo reaches Ben through a chat of their own, so her call does not ring for Ann.
  await makeChat(vinto, 'Us two', [account, ben.account]);
  const cleo = await signInToCall(vinto, account);
  await cleo.openChat('Us two');
  await connect('Voice call', ann, ben);

  await cleo.press('Voice call');
  await hearsTones(cleo, 'ringback');
  await Promise.all([hearsVoices(ann, 1), hearsVoices(ben, 1)]);
  // Ben must hear no tone for the waiting call while he is still talking with Ann.
  await hearsTones(ben);

  await ann.press('Hang up');
  await ben.sees(overlayOf(ben).getByText('Cleo'));
  await hearsTones(ben, 'ring');
  // The first call's microphone has to be released before the second is answered.
  await holdsOpen(ben);
  await ben.press('Accept call');
  await hearsVoices(cleo, 1);
});

test('a blocked caller hears it ring, and the one who blocked them hears nothing', async () => {
  const [ann, ben, cleo] = await callers(vinto, ['Ann', 'Ben', 'Cleo']);
  await vinto.server.call(ben.account, 'setBlocked', { user_id: ann.account.id, blocked: true });
  await ann.press('Voice call');
  // Cleo's phone ringing proves that the call did go out to the others in the chat.
  await hearsTones(cleo, 'ring');
  await cleo.press('Decline call');
  await isFree(cleo);
  await hearsTones(ann, 'ringback');
  // Read once, without waiting. Cleo has already been rung and has declined by now, so a ring for
  // Ben would have had time to appear.
  expect(await overlayOf(ben).count()).toBe(0);
});
