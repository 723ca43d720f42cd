import { expectAccessible } from './harness/accessibility';
import { WITH_RELAY } from './harness/callProbes';
import { loseFilesInRest } from './harness/iphone/loseFilesInRest';
import { recordInFragments } from './harness/iphone/recordInFragments';
import { setUpJourney } from './harness/journey';
import { countUnsentFiles, holdMicrophone, listenTo, NOTES, singingMicrophone } from './harness/sound';
import type { Member } from './harness/Vinto';

const vinto = setUpJourney(WITH_RELAY, singingMicrophone());
const CANCEL: [number, number] = [-70, 0];
const LOCK: [number, number] = [0, -60];

const cardsOf = ({ page }: Member) => page.getByTestId('audio-attachment');
const playNewest = (member: Member) => member.press('Play Pause Button', cardsOf(member).last());

/** Two people in a chat of their own. The first may use the microphone. */
async function startChat(names: readonly [string, string], touch = false) {
  const { server } = vinto;
  const accounts = [await server.admit(names[0]), await server.admit(names[1])];
  const [speaker, listener] = (await Promise.all(accounts.map((each) => vinto.signIn(each, { touch })))) as [
    Member,
    Member,
  ];
  onTestFinished(async ({ task }) => {
    if (task.result?.state !== 'fail') await Promise.all([speaker.close(), listener.close()]);
  });
  await speaker.page.context().grantPermissions(['microphone']);
  await speaker.press('New chat');
  await speaker.page.getByRole('checkbox', { name: listener.name }).click();
  await speaker.press('Start chat');
  await speaker.say('Listen');
  await listener.openChat(speaker.name);
  return { atListener: await listenTo(listener), atSpeaker: await listenTo(speaker), listener, speaker };
}

test.each([
  ['mouse', ['Ben', 'Cleo']],
  ['finger', ['Dan', 'Eve']],
] as const)('with a %s: hold and send, slide to cancel, lock and listen and send', async (pointer, names) => {
  const { atListener, atSpeaker, listener, speaker } = await startChat(names, pointer === 'finger');
  if (pointer === 'finger') await speaker.page.evaluate(recordInFragments);

  await holdMicrophone(speaker, pointer, CANCEL, async () =>
    expect(await atSpeaker.isRecording()).toBe(true),
  );
  await speaker.sees(speaker.textBox);
  expect(await atSpeaker.isRecording()).toBe(false);
  expect(await speaker.page.getByTestId('audio-attachment-upload-preview').count()).toBe(0);

  await holdMicrophone(speaker, pointer);
  await speaker.sees('Voice Message');
  expect(await atSpeaker.isRecording()).toBe(false);
  await speaker.press('Send');
  await playNewest(listener);
  await expect.poll(atListener.heard).toEqual(NOTES);
  await speaker.sees('Played');
  await expect.poll(atListener.isPlaying).toBe(false);

  await holdMicrophone(speaker, pointer, LOCK);
  await speaker.press('Stop recording');
  await speaker.press('Play or pause');
  expect(await atSpeaker.isRecording()).toBe(false);
  await expect.poll(atSpeaker.heard).toEqual(NOTES);
  await expectAccessible(speaker, speaker.page.getByTestId('audio-recording-preview'));
  await speaker.press('Send the recording');
  await speaker.press('Send');

  await expect.poll(() => cardsOf(listener).count()).toBe(2);
  await atListener.forget();
  await playNewest(listener);
  await expect.poll(atListener.heard).toEqual(NOTES);
});

test('a call, leaving the chat and being signed out each switch off the microphone and the sound', async () => {
  const { atListener, atSpeaker, listener, speaker } = await startChat(['Finn', 'Gus']);
  const isSounding = async () => (await atSpeaker.isRecording()) || (await atListener.isPlaying());
  await holdMicrophone(speaker, 'mouse');
  await speaker.press('Send');

  async function recordAndPlay() {
    await holdMicrophone(speaker, 'mouse', LOCK);
    await playNewest(listener);
    await expect.poll(atListener.isPlaying).toBe(true);
    // It must not end by itself.
    await listener.page.evaluate('ears.played.at(-1).loop = true');
    expect([await atSpeaker.isRecording(), await atListener.isPlaying()]).toEqual([true, true]);
  }

  await recordAndPlay();
  await listener.page.context().grantPermissions(['microphone']);
  await listener.page.evaluate('window.voice = ears.played.at(-1)');
  await listener.press('Voice call');
  await speaker.sees(speaker.page.getByRole('button', { name: 'Decline call' }));
  await expect.poll(atSpeaker.isRecording).toBe(false);
  expect(await listener.page.evaluate('voice.paused')).toBe(true);
  await speaker.press('Decline call');
  // What was said before the call is kept.
  await speaker.press('Send the recording');
  await speaker.press('Send');
  await expect.poll(() => cardsOf(listener).count()).toBe(2);
  await expect.poll(isSounding).toBe(false);

  await recordAndPlay();
  for (const member of [speaker, listener]) await member.press('Back');
  await expect.poll(isSounding).toBe(false);

  await speaker.page.getByTestId('channel-preview-title').getByText(listener.name, { exact: true }).click();
  // What was said before leaving is kept, too.
  await speaker.press('Play or pause');
  await expect.poll(atSpeaker.isPlaying).toBe(true);
  await speaker.press('Delete the recording');
  await listener.openChat(speaker.name);
  await recordAndPlay();
  for (const member of [speaker, listener]) {
    await vinto.server.remove(member.account);
    await member.comeToFront();
    await member.seesNo(member.page.getByTestId('chat-screen'));
  }
  await expect.poll(isSounding).toBe(false);
});

test('what was said outlasts a page that the phone drops, until it is sent or its speaker signs out', async () => {
  const { atListener, listener, speaker } = await startChat(['Hal', 'Ida'], true);
  const { page } = speaker;
  const address = page.url();
  const countKept = () => page.evaluate(countUnsentFiles);
  async function recordAndLeave() {
    await holdMicrophone(speaker, 'finger', LOCK);
    await speaker.goToBackground();
    await expect.poll(countKept).toBe(1);
    await page.goto('about:blank');
    await page.goto(address);
    await speaker.isHome();
  }

  await recordAndLeave();
  await page.getByTestId('channel-preview-title').getByText(listener.name, { exact: true }).click();
  const atSpeaker = await listenTo(speaker);
  await speaker.press('Play or pause');
  await expect.poll(atSpeaker.heard).toEqual(NOTES);
  await speaker.press('Send the recording');
  await speaker.press('Send');
  await playNewest(listener);
  await expect.poll(atListener.heard).toEqual(NOTES);
  expect(await countKept()).toBe(0);

  await recordAndLeave();
  await speaker.press('Settings');
  await speaker.press('Sign out');
  await speaker.answer('Sign out');
  await speaker.sees('I have a code for my account');
  expect(await countKept()).toBe(0);
});

test('what was said can be heard and sent from a page that has lost its files while the phone rested', async () => {
  const { atListener, atSpeaker, listener, speaker } = await startChat(['Jan', 'Kim'], true);
  const { page } = speaker;
  await page.evaluate(loseFilesInRest);
  await holdMicrophone(speaker, 'finger', LOCK);
  await speaker.press('Stop recording');
  await expect.poll(() => page.evaluate(countUnsentFiles)).toBe(1);

  async function restAndPlay(play: () => Promise<void>) {
    await page.evaluate(() => window.rest());
    await atSpeaker.forget();
    // The first press finds that the file is gone.
    const pressAndListen = async () => {
      if (!(await atSpeaker.isPlaying())) await play();
      return atSpeaker.heard();
    };
    await expect.poll(pressAndListen, { interval: 500 }).toEqual(NOTES);
  }
  await restAndPlay(() => speaker.press('Play or pause'));
  await page.evaluate(() => window.rest());

  await speaker.goOffline();
  await speaker.press('Send the recording');
  await speaker.press('Send');
  await speaker.goOnline();
  await playNewest(listener);
  await expect.poll(atListener.heard).toEqual(NOTES);
  await restAndPlay(() => playNewest(speaker));
});
