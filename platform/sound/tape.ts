import type { RecorderStatus } from './types';
import { toPcm, wavHeader } from './wav';

export const WAV = { extension: '.wav', mimeType: 'audio/wav' };
const SAMPLE_RATE = 16_000;
/** A busy page loses sound once it lags behind by more than one piece. With a wireless headset samples come slowly. */
const pieceLength = (sampleRate: number) => (sampleRate > 24_000 ? 16_384 : 4096);
const LONGEST_PIECE_MS = 1000;

/** Above half of the sample rate a tone would come back as another one. Four such filters let none of those through. */
const HIGHEST_HERTZ = 7000;
const STEEPNESS_DB = [-5.85, -4.42, -0.92, 8.17];

const SILENCE_DB = -160;
// About as long as the pause between two readings, so that no syllable is missed.
const LEVEL_WINDOW = 4096;

/** Brings one piece after another to `SAMPLE_RATE`. */
function createThinner(sampleRate: number) {
  const step = sampleRate / SAMPLE_RATE;
  // Where the next sample is taken from. It may lie between two pieces.
  let next = 0;
  let last = 0;
  return (piece: Float32Array) => {
    const thin = new Int16Array(Math.floor((piece.length - 1 - next) / step) + 1);
    for (let index = 0; index < thin.length; index++) {
      const place = next + index * step;
      const before = Math.floor(place);
      const sample = piece[before] ?? last;
      thin[index] = toPcm(sample + (place - before) * ((piece[before + 1] ?? sample) - sample));
    }
    next += thin.length * step - piece.length;
    last = piece.at(-1) ?? 0;
    return thin;
  };
}

function meterOf(source: AudioNode) {
  const analyser = new AnalyserNode(source.context, { fftSize: LEVEL_WINDOW });
  source.connect(analyser);
  const samples = new Float32Array(LEVEL_WINDOW);
  return () => {
    analyser.getFloatTimeDomainData(samples);
    const peak = samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);
    return Math.max(SILENCE_DB, 20 * Math.log10(peak));
  };
}

/**
 * Records by taking the samples themselves. What a browser's own recorder writes, the same browser may not be able to
 * read: Safari's comes in fragments, which its decoder refuses. WAV plays and seeks everywhere.
 */
export function recordOnTape(stream: MediaStream) {
  const context = new AudioContext();
  const source = context.createMediaStreamSource(stream);
  const readLevel = meterOf(source);
  const filtered = STEEPNESS_DB.reduce<AudioNode>(
    (sound, Q) =>
      sound.connect(new BiquadFilterNode(context, { type: 'lowpass', frequency: HIGHEST_HERTZ, Q })),
    source,
  );
  // Its successor would need a file of its own on the server.
  const tape = context.createScriptProcessor(pieceLength(context.sampleRate), 1, 1);
  filtered.connect(tape).connect(context.destination);

  const thinOut = createThinner(context.sampleRate);
  const pieces: Int16Array<ArrayBuffer>[] = [];
  let wasOn = true;
  tape.onaudioprocess = ({ inputBuffer }) => {
    // After the piece in which the microphone was unplugged comes nothing but silence.
    if (wasOn) pieces.push(thinOut(inputBuffer.getChannelData(0)));
    wasOn = stream.active;
  };
  const isRunning = () => context.state === 'running';

  return {
    // An iPhone holds the context's time while a phone call or Siri has the microphone.
    getStatus: (): RecorderStatus => ({
      durationMillis: context.currentTime * 1000,
      isRecording: stream.active && isRunning(),
      metering: readLevel(),
    }),
    /** Hears out the piece that has begun, unless the sound stands still. Gives nothing if nothing was heard. */
    async end(): Promise<Blob | undefined> {
      await new Promise((resolve) => {
        tape.addEventListener('audioprocess', resolve);
        setTimeout(resolve, isRunning() ? LONGEST_PIECE_MS : 0);
      });
      void context.close();
      const sampleCount = pieces.reduce((sum, { length }) => sum + length, 0);
      if (sampleCount === 0) return undefined;
      return new Blob([wavHeader(sampleCount, SAMPLE_RATE), ...pieces], { type: WAV.mimeType });
    },
  };
}
