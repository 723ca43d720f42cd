import { pathToFileURL } from 'node:url';
import { Emitter } from './Emitter';
import type { StandIn } from './standIns';

/** What every recording on this phone holds. */
const RECORDED_FILE = 'e2e/phone/native/silence.aac';

export const sound: StandIn = ({ device: { sound: state }, loop }) => {
  class AudioRecorder extends Emitter {
    private startedAt = 0;

    constructor(readonly options: object) {
      super();
    }
    async prepareToRecordAsync() {}
    record() {
      this.startedAt = Date.now();
      state.recordsWith = { ...this.options };
    }
    getStatus() {
      return { durationMillis: Date.now() - this.startedAt, isRecording: true, metering: -20 };
    }
    async stop() {
      state.recordsWith = undefined;
      return { url: pathToFileURL(RECORDED_FILE).href };
    }
  }

  class AudioPlayer extends Emitter {
    private currentTime = 0;

    constructor(private readonly source: { uri: string }) {
      super();
    }
    play() {
      const report = (more: object) => {
        const status = { currentTime: this.currentTime, duration: 0, isLoaded: true, playing: true, ...more };
        loop.later(() => this.emit('playbackStatusUpdate', status));
      };
      state.playing = { report, uri: this.source.uri };
      report({});
    }
    pause() {
      if (state.playing?.uri === this.source.uri) state.playing = undefined;
    }
    async seekTo(seconds: number) {
      this.currentTime = seconds;
    }
    setPlaybackRate() {}
    remove() {}
  }

  const permission = () => ({ granted: state.permission === 'granted', status: state.permission });
  return {
    expo: {
      ExpoAudio: {
        AudioPlayer,
        AudioRecorder,
        getRecordingPermissionsAsync: async () => permission(),
        async requestRecordingPermissionsAsync() {
          state.permission = await new Promise((answer) => {
            state.answerPermission = answer;
          });
          return permission();
        },
      },
    },
  };
};
