import { onTestFinished } from 'vitest';
import { userEvent } from 'vitest/browser';
import { microphone } from './microphone';

/** For the calling test: a microphone that hears a steady tone, and a sound card with this sample rate. */
async function hum(hertz: number, sampleRate: number) {
  // Without a press a page makes no sound.
  await userEvent.click(document.body);
  const room = new AudioContext();
  const ears = room.createMediaStreamDestination();
  const tone = new OscillatorNode(room, { frequency: hertz });
  tone.connect(ears);
  tone.start();
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockResolvedValue(ears.stream);
  const SoundCard = class extends AudioContext {
    constructor() {
      super({ sampleRate });
    }
  };
  vi.stubGlobal('AudioContext', SoundCard);
  onTestFinished(() => {
    vi.unstubAllGlobals();
    void room.close();
  });
}

const RATE = 16_000;

/** From the beginning of the first wave to that of the last. */
function pitchOf(samples: Float32Array) {
  const starts = [...samples.keys()].filter((at) => samples[at]! >= 0 && samples[at - 1]! < 0);
  return ((starts.length - 1) * RATE) / (starts.at(-1)! - starts[0]!);
}

async function listenTo(uri: string) {
  const file = await (await fetch(uri)).arrayBuffer();
  const sound = await new OfflineAudioContext(1, 1, RATE).decodeAudioData(file);
  // The tone has begun by then.
  const samples = sound.getChannelData(0).slice(-8000);
  // A busy machine drops some of the made-up sound, which clicks. The tone is what most twentieths of a second hold, and
  // all but the loudest samples.
  const pitches = Float32Array.from({ length: 10 }, (_, at) =>
    pitchOf(samples.subarray(at * 800, (at + 1) * 800)),
  ).sort();
  const loudness = samples.map(Math.abs).sort();
  return {
    seconds: sound.duration,
    hertz: pitches[5]!,
    peak: loudness[Math.floor(0.9 * loudness.length)],
  };
}

async function record() {
  const recorder = microphone.createRecorder({});
  await recorder.start();
  await expect.poll(() => recorder.getStatus().durationMillis).toBeGreaterThan(1000);
  const status = recorder.getStatus();
  return { ...status, ...(await listenTo((await recorder.stop())!)) };
}

test.each([
  [48_000, 1000],
  [44_100, 5000],
  [8000, 1000],
])('with a sound card of %i samples a second, %i Hz keep their pitch and length', async (rate, hertz) => {
  await hum(hertz, rate);
  const heard = await record();
  expect(heard.isRecording).toBe(true);
  expect(heard.metering).toBeCloseTo(0, 0);
  expect(heard.hertz / hertz).toBeCloseTo(1, 2);
  expect(heard.peak).toBeGreaterThan(0.8);
  expect(Math.abs(heard.seconds - heard.durationMillis / 1000)).toBeLessThan(0.6);
});

test('what is too high for the file leaves no other tone in it', async () => {
  await hum(12_000, 48_000);
  expect((await record()).peak).toBeLessThan(0.02);
});
