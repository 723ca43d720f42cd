import type { Microphone, Recorder, RecorderStatus } from './types';
import { encodeWav } from './wav';

const SAMPLE_RATE = 16_000;
const FORMAT = { extension: '.wav', mimeType: 'audio/wav' };
const SILENCE_DB = -160;
// About as long as the pause between two readings, so that no syllable is missed.
const LEVEL_WINDOW = 4096;

/** No format is recorded by every browser, and some write files without a length. WAV plays and seeks everywhere. */
async function toWav(recorded: Blob): Promise<Blob> {
  const sound = await new OfflineAudioContext(1, 1, SAMPLE_RATE).decodeAudioData(
    await recorded.arrayBuffer(),
  );
  const channels = Array.from({ length: sound.numberOfChannels }, (_, index) => sound.getChannelData(index));
  const mixed = channels.reduce((sum, channel) => sum.map((sample, at) => sample + (channel[at] ?? 0)));
  return new Blob(
    [
      encodeWav(
        mixed.map((sample) => sample / channels.length),
        SAMPLE_RATE,
      ),
    ],
    { type: FORMAT.mimeType },
  );
}

function meterOf(stream: MediaStream) {
  const context = new AudioContext();
  const analyser = new AnalyserNode(context, { fftSize: LEVEL_WINDOW });
  context.createMediaStreamSource(stream).connect(analyser);
  const samples = new Float32Array(LEVEL_WINDOW);
  return {
    close: () => void context.close(),
    read() {
      analyser.getFloatTimeDomainData(samples);
      const peak = samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);
      return Math.max(SILENCE_DB, 20 * Math.log10(peak));
    },
  };
}

class BrowserRecorder implements Recorder {
  private stream?: MediaStream;
  private recorder?: MediaRecorder;
  private meter?: ReturnType<typeof meterOf>;
  private recorded?: Promise<Blob>;
  private startedAt = 0;
  private durationMillis = 0;

  async start() {
    this.stream = await navigator.mediaDevices.getUserMedia({ audio: { channelCount: 1 } });
    try {
      const recorder = new MediaRecorder(this.stream);
      // It comes once, with the whole recording: at the stop, or when the microphone is unplugged.
      this.recorded = new Promise((resolve) => {
        recorder.ondataavailable = ({ data }) => resolve(data);
      });
      this.meter = meterOf(this.stream);
      recorder.start();
      this.recorder = recorder;
      this.startedAt = performance.now();
    } catch (error) {
      this.switchOff();
      throw error;
    }
  }

  getStatus(): RecorderStatus {
    const isRecording = this.recorder?.state === 'recording';
    if (isRecording) this.durationMillis = performance.now() - this.startedAt;
    return { durationMillis: this.durationMillis, isRecording, metering: this.meter?.read() };
  }

  async stop() {
    if (this.recorder?.state === 'recording') this.recorder.stop();
    this.switchOff();
    const recorded = await this.recorded;
    // A recording of a few moments holds nothing that could be decoded.
    return recorded ? toWav(recorded).then(URL.createObjectURL, () => null) : null;
  }

  private switchOff() {
    for (const track of this.stream?.getTracks() ?? []) track.stop();
    this.meter?.close();
    this.meter = undefined;
  }
}

export const microphone: Microphone = {
  // The browser asks by itself when the recorder starts.
  ask: async () => true,
  createRecorder: () => new BrowserRecorder(),
  format: FORMAT,
  // A phone's browser is silenced like an app. On a computer one may look something up while speaking.
  hearsInBackground: !matchMedia('(pointer: coarse)').matches,
  isAvailable: 'mediaDevices' in navigator && 'MediaRecorder' in window,
};
