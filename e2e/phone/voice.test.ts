import { existsSync } from 'node:fs';
import { familyChat } from '../harness/familyChat';
import { ACTIVE, ENDED } from './harness/Gestures';
import { signIn, startServer } from './harness/journey';
import type { Phone } from './harness/Phone';

const PLAY = 'Play Pause Button';

async function openChat() {
  const server = await startServer();
  const family = await familyChat(server);
  const phone = await signIn(server, family.ann);
  await phone.openChat('Family');
  return { ...family, phone, server, sound: phone.device.sound };
}

/** Gives the function that slides the finger and lifts it. */
async function holdMicrophone(phone: Phone) {
  const { target } = await phone.reach('Record a voice message');
  const step = phone.app.gestures.begin('Pan', target, { translationX: 0, translationY: 0 })!;
  step(ACTIVE);
  return (translationX = 0, translationY = 0) => {
    step(ACTIVE, { translationX, translationY });
    step(ENDED, { translationX, translationY });
  };
}

test('a voice message is recorded, heard once, sent as AAC in MP4, played and wound', async () => {
  const { phone, server, sound, newest } = await openChat();
  sound.permission = 'granted';
  const lift = await holdMicrophone(phone);
  await phone.sees('00:03');
  expect(sound.recordsWith).toMatchObject({
    audioEncoder: 'aac',
    extension: '.m4a',
    isMeteringEnabled: true,
    outputFormat: 'mpeg4',
    sampleRate: 44_100,
  });
  lift(0, -50);
  expect(phone.device.staysLit).toBe(true);
  await phone.press('Stop recording');
  await phone.press('Play or pause');
  await expect.poll(() => sound.playing?.uri).toMatch(/^file:/);
  expect([sound.recordsWith, phone.device.staysLit]).toEqual([undefined, true]);

  await phone.press('Send the recording');
  await phone.sees('Voice Message');
  expect([sound.playing, phone.device.staysLit]).toEqual([undefined, false]);
  await phone.press('Send');
  const sent = await phone.until(async () => (await newest())?.attachments?.[0], 'the voice message');
  expect(sent).toMatchObject({
    custom: { mime_type: 'audio/mp4' },
    title: expect.stringMatching(/\.m4a$/),
    type: 'voiceRecording',
  });
  expect((await fetch(server.url + sent.asset_url)).headers.get('content-type')).toBe('audio/mp4');

  await phone.seesNo('Voice Message');
  await phone.swipe('wave-progress-bar', 1000);
  await phone.press(PLAY);
  const { report } = await phone.until(() => sound.playing, 'a sound');
  report({ didJustFinish: true });
  await phone.until(() => !sound.playing, 'silence');

  await phone.swipe('wave-progress-bar', 20);
  await phone.press(PLAY);
  const { from } = await phone.until(() => sound.playing, 'a sound');
  expect(from).toBeGreaterThan(0);
  phone.back();
  await phone.until(() => !sound.playing, 'silence');
});

test.each(['comes back', 'is ended by the phone'])(
  'a recording ends when the app leaves the screen, and waits to be sent when it %s',
  async (outcome) => {
    const { phone, sound, newest } = await openChat();
    sound.permission = 'granted';
    const lift = await holdMicrophone(phone);
    await phone.sees('00:01');
    lift(0, -50);
    await phone.sees('Stop recording');
    phone.app.goToBackground();
    await phone.until(() => !sound.recordsWith, 'the microphone to be off');
    if (outcome === 'comes back') phone.app.comeToFront();
    else {
      const kept = new URL('recordings/1/entry.json', phone.device.documents);
      await phone.until(() => existsSync(kept), 'the recording to be kept');
      phone.restart();
      await phone.press('Family');
    }
    await phone.press('Send the recording');
    await phone.press('Send');
    await phone.until(
      async () => (await newest())?.attachments?.[0]?.custom?.mime_type === 'audio/mp4',
      'the message',
    );
  },
);

test('the permission is asked for at the first hold, and a slide aside cancels', async () => {
  const { phone, sound } = await openChat();
  const lift = await holdMicrophone(phone);
  const answer = await phone.until(() => sound.answerPermission, 'the question');
  answer('granted');
  await phone.sees('Slide to Cancel');
  lift(-75);
  await phone.seesNo('Slide to Cancel');
  expect(sound.recordsWith).toBeUndefined();
});
