import { recordOnTape, WAV } from './tape';
import type { Microphone, Recorder } from './types';

function createRecorder(): Recorder {
  let stream: MediaStream | undefined;
  let tape: ReturnType<typeof recordOnTape> | undefined;
  const switchOff = () => {
    for (const track of stream?.getTracks() ?? []) track.stop();
  };
  return {
    getStatus: () => tape?.getStatus() ?? { durationMillis: 0, isRecording: false },
    async start() {
      stream = await navigator.mediaDevices.getUserMedia({ audio: { channelCount: 1 } });
      try {
        tape = recordOnTape(stream);
      } catch (error) {
        switchOff();
        throw error;
      }
    },
    async stop() {
      const recorded = await tape?.end().finally(switchOff);
      return recorded ? URL.createObjectURL(recorded) : null;
    },
  };
}

export const microphone: Microphone = {
  // The browser asks by itself when the recorder starts.
  ask: async () => true,
  createRecorder,
  format: WAV,
  // A phone's browser is silenced like an app. On a computer one may look something up while speaking.
  hearsInBackground: !matchMedia('(pointer: coarse)').matches,
  isAvailable: 'mediaDevices' in navigator && 'AudioContext' in window,
};
