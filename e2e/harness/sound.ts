import { mkdirSync, renameSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { toPcm, wavHeader } from '../../platform/sound/wav';
import type { Person } from './Person';

/** The two notes that the made-up microphone hears in turn, in hertz. A steady one would be taken for noise. */
export const NOTES = [500, 1200];

const RATE = 48_000;
const NOTE_SECONDS = 0.3;

interface Ears {
  /** The loudest note of every moment in which something sounded, to the nearest hundred. */
  heard: number[];
  played: HTMLMediaElement[];
  tracks: MediaStreamTrack[];
}

declare const ears: Ears;

/** Chromium's arguments for a microphone that plays `NOTES` over and over. */
export function singingMicrophone(): string[] {
  const samples = Float32Array.from({ length: RATE * NOTE_SECONDS * NOTES.length }, (_, index) => {
    const note = index / RATE / NOTE_SECONDS;
    const swell = Math.sin(Math.PI * (note % 1));
    return 0.5 * swell * Math.sin((2 * Math.PI * NOTES[Math.floor(note)]! * index) / RATE);
  });
  const pcm = new Uint8Array(Int16Array.from(samples, toPcm).buffer);
  const file = path.resolve('out/microphone.wav');
  // Another journey's browser may be reading it.
  const draft = `${file}.${crypto.randomUUID()}`;
  mkdirSync(path.dirname(file), { recursive: true });
  writeFileSync(draft, Buffer.concat([wavHeader(samples.length, RATE), pcm]));
  renameSync(draft, file);
  return [`--use-file-for-fake-audio-capture=${file}`];
}

/** In the page: how many recordings and photos that are not sent the browser keeps for when it is opened again. */
export function countUnsentFiles() {
  return new Promise<number>((resolve) => {
    const opening = indexedDB.open('vinto-recordings');
    opening.onsuccess = () => {
      const database = opening.result;
      // A page's key for its last words has a name, and no number.
      const numbered = IDBKeyRange.bound(0, Number.POSITIVE_INFINITY);
      const counting = database.transaction('entries').objectStore('entries').count(numbered);
      counting.onsuccess = () => {
        database.close();
        resolve(counting.result);
      };
    };
  });
}

type InPage = <Value>(work: () => Value) => Promise<Value>;

export const listenTo = ({ page }: Person) => earsOf((work) => page.evaluate(work));

/** Notes what a page records and plays from now on, until it is loaded anew. */
export async function earsOf(inPage: InPage) {
  await inPage(() => {
    const own: Ears = { heard: [], played: [], tracks: [] };
    Object.assign(window, { ears: own });

    const { getUserMedia } = MediaDevices.prototype;
    MediaDevices.prototype.getUserMedia = async function (wishes) {
      const stream = await getUserMedia.call(this, wishes);
      own.tracks.push(...stream.getTracks());
      return stream;
    };

    const { play } = HTMLMediaElement.prototype;
    HTMLMediaElement.prototype.play = function () {
      if (!own.played.includes(this)) {
        own.played.push(this);
        const context = new AudioContext();
        const analyser = context.createAnalyser();
        analyser.smoothingTimeConstant = 0;
        context.createMediaElementSource(this).connect(analyser).connect(context.destination);
        const levels = new Float32Array(analyser.frequencyBinCount);
        setInterval(() => {
          analyser.getFloatFrequencyData(levels);
          const loudest = Math.max(...levels);
          const hertz = (levels.indexOf(loudest) * context.sampleRate) / analyser.fftSize;
          if (loudest > -50) own.heard.push(Math.round(hertz / 100) * 100);
        }, 30);
      }
      return play.call(this);
    };
  });
  return {
    /** The notes since the last `forget`, each once and from low to high. */
    heard: () => inPage(() => [...new Set(ears.heard)].sort((a, b) => a - b)),
    forget: () => inPage(() => void ears.heard.splice(0)),
    isPlaying: () => inPage(() => ears.played.some(({ paused }) => !paused)),
    isRecording: () => inPage(() => ears.tracks.some(({ readyState }) => readyState === 'live')),
  };
}

/** Holds the microphone until a second is recorded, slides by that much, runs `whileHeld` and lets go. */
export async function holdMicrophone(
  person: Person,
  pointer: 'finger' | 'mouse',
  [dx, dy] = [0, 0],
  whileHeld?: () => unknown,
) {
  const { page } = person;
  const button = page.getByRole('button', { name: 'Record a voice message' });
  await button.click({ trial: true });
  const box = (await button.boundingBox())!;
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
  const finger = pointer === 'finger' ? await page.context().newCDPSession(page) : undefined;
  const touch = (type: 'touchEnd' | 'touchMove' | 'touchStart', ...touchPoints: { x: number; y: number }[]) =>
    finger?.send('Input.dispatchTouchEvent', { touchPoints, type });

  await (touch('touchStart', { x, y }) ?? page.mouse.move(x, y).then(() => page.mouse.down()));
  try {
    await person.sees(page.getByTestId('recording-active-container').getByText(/^00:(?!00)/));
    for (const share of [0.25, 0.5, 0.75, 1]) {
      const to = { x: x + dx * share, y: y + dy * share };
      await (touch('touchMove', to) ?? page.mouse.move(to.x, to.y));
    }
    await whileHeld?.();
  } finally {
    await (touch('touchEnd') ?? page.mouse.up());
  }
}
