import { familyChat } from '../harness/familyChat';
import { signIn, startServer } from './harness/journey';
import type { Phone } from './harness/Phone';
import { isHeard } from './native/calls';

const CAMERA_MICROPHONE_PLAYBACK = [2, 128, 64];

const openDevices = ({ device }: Phone) => [...device.calls.tracks.values()].sort();
const pictures = ({ app }: Phone) => app.screen.views.filter(({ props }) => props.streamURL);

async function annCallsBen(kind: 'Voice call' | 'Video call') {
  const server = await startServer();
  const family = await familyChat(server);
  await family.benSays('Call me');
  const [ann, ben] = [await signIn(server, family.ann), await signIn(server, family.ben)];
  await ann.openChat('Family');
  await ann.press(kind);
  await ben.sees('Incoming Call...');
  return { ann, ben };
}

async function isFree(phone: Phone) {
  await phone.seesNo('call-overlay');
  await expect.poll(() => openDevices(phone)).toEqual([]);
  expect(phone.device.calls.streams.size).toBe(0);
  const idle = { isRinging: false, output: undefined, service: undefined, entersPip: false };
  await expect.poll(() => phone.device.calls).toMatchObject(idle);
}

test('a video call rings, shows the other, goes on in the background and in a small window, and frees all', async () => {
  const { ann, ben } = await annCallsBen('Video call');
  const { calls } = ben.device;
  await expect.poll(() => calls.isRinging).toBe(true);
  ben.back();
  await ben.press('Accept call');
  await expect.poll(() => openDevices(ben)).toEqual(['audio', 'video']);
  await expect
    .poll(() => calls)
    .toMatchObject({ isRinging: false, output: 'SPEAKER_PHONE', entersPip: true });
  await expect
    .poll(() => calls.service)
    .toMatchObject({
      title: 'Call in progress',
      android: { foregroundServiceTypes: CAMERA_MICROPHONE_PLAYBACK },
    });

  // A tile waits for the picture's size, which only a view that draws it can tell.
  await ben.until(() => {
    for (const view of pictures(ben))
      ben.app.screen.emit(view, 'topDimensionsChange', { width: 1280, height: 720 });
    return pictures(ben).some(({ rect }) => rect.width > 300);
  }, "Ann's picture");

  await ben.swipe('Swap pictures', -250, 500);
  await expect.poll(() => ben.find('Swap pictures')?.centre.x).toBeLessThan(100);
  expect(ben.find('Swap pictures')!.centre.y).toBeGreaterThan(500);
  // The camera's frames are wide, but Ben holds his phone upright.
  const { height, width } = ben.find('Swap pictures')!.rect;
  expect(height).toBeGreaterThan(width);

  ben.app.goToBackground();
  await expect.poll(() => openDevices(ben)).toEqual(['audio']);
  expect(isHeard(ben.app)).toBe(true);
  calls.isInPip = true;
  ben.app.emitFrom('ExpoPip', 'onPipModeChange', { isInPipMode: true });
  await expect.poll(() => openDevices(ben)).toEqual(['audio', 'video']);
  await ben.seesNo('Hang up');

  await ann.press('Hang up');
  await Promise.all([isFree(ann), isFree(ben)]);
});

test('a voice call starts at the ear and changes to the speaker; a refused camera says so', async () => {
  const { ann, ben } = await annCallsBen('Voice call');
  const { calls } = ben.device;
  calls.refused.add('android.permission.CAMERA');
  await ben.press('Accept call');
  await ben.press('Sound: Phone. Change');
  await ben.sees('Sound: Speaker. Change');
  await expect.poll(() => calls.service?.android.foregroundServiceTypes).toEqual([2, 128]);

  await ben.press('Turn camera on');
  await expect.poll(() => ben.device.faults.splice(0).join()).toContain('Error toggling the camera');
  await ben.sees(/^Vinto may not use the camera\. Allow it in the phone's settings/);
  expect(openDevices(ben)).toEqual(['audio']);
  await ben.press('Hang up');
  await Promise.all([isFree(ann), isFree(ben)]);
});

test('out of sight the others still hear someone who allowed the microphone only in the call', async () => {
  const { ann, ben } = await annCallsBen('Voice call');
  const { calls } = ben.device;
  let allow = () => {};
  const answer = new Promise<void>((resolve) => {
    allow = resolve;
  });
  calls.slowAnswers.set('android.permission.RECORD_AUDIO', answer);
  await ben.press('Accept call');
  const named = () => calls.service?.android.foregroundServiceTypes;
  await expect.poll(named).toEqual([2]);
  allow();
  await expect.poll(named).toEqual([2, 128]);
  ben.app.goToBackground();
  expect(isHeard(ben.app)).toBe(true);
  // A call that ends while its service starts leaves a warning.
  await expect.poll(() => ann.device.calls.service).toBeDefined();
  await ann.press('Hang up');
  await Promise.all([isFree(ann), isFree(ben)]);
});

test('calls go out and come in again after the network returned to an app without a screen', async () => {
  const { ann, ben } = await annCallsBen('Voice call');
  await ann.press('Cancel call');
  await isFree(ben);
  ann.setNetwork('none');
  await ann.sees('Waiting for network...');
  ann.app.endScreen();
  ann.setNetwork('internet');
  ann.app.comeToFront();
  await ann.openChat('Family');
  await ann.press('Voice call');
  await ben.sees('Incoming Call...');
  await ann.press('Cancel call');
  await isFree(ben);
  await ben.openChat('Family');
  await ben.press('Voice call');
  await ann.sees('Incoming Call...');
  await ben.press('Cancel call');
  await Promise.all([isFree(ann), isFree(ben)]);
});

test('a call outlasts a screen that is made anew, and ends with an app that is swiped away', async () => {
  const { ann, ben } = await annCallsBen('Video call');
  await ben.press('Accept call');
  await expect.poll(() => ben.device.calls.service).toBeDefined();
  const first = await ben.sees('Hang up');
  ben.app.endScreen();
  ben.app.comeToFront();
  await ben.until(() => ![undefined, first].includes(ben.find('Hang up')), 'its new screen');
  await ben.sees('Family');
  await expect.poll(() => openDevices(ben)).toEqual(['audio', 'video']);

  ben.app.endScreen();
  await Promise.all([isFree(ann), isFree(ben)]);
});

test('a call looks for new paths at once when mobile data take the place of Wi-Fi', async () => {
  const { ann, ben } = await annCallsBen('Voice call');
  const { calls } = ben.device;
  await ben.press('Accept call');
  await expect.poll(() => calls.streams.size).toBeGreaterThan(0);
  const before = calls.rounds;
  ben.setNetwork('mobile');
  await expect.poll(() => calls.rounds).toBeGreaterThan(before);
  await ben.press('Hang up');
  await Promise.all([isFree(ann), isFree(ben)]);
});

test('a headset plays already in the call in which Bluetooth is allowed', async () => {
  const { ben } = await annCallsBen('Voice call');
  const { calls } = ben.device;
  let allow = () => {};
  const answer = new Promise<void>((resolve) => {
    allow = resolve;
  });
  calls.slowAnswers.set('android.permission.BLUETOOTH_CONNECT', answer);
  calls.hasHeadset = true;
  await ben.press('Accept call');
  await ben.sees('Sound: Phone. Change');
  allow();
  await ben.sees('Sound: Bluetooth. Change');
  // Whoever hangs up before their answer has arrived leaves an error.
  await expect.poll(() => calls.service).toBeDefined();
  await ben.press('Hang up');
  await isFree(ben);
});
