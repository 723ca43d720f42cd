import { readFileSync } from 'node:fs';
import { pathToFileURL } from 'node:url';
import type { App } from '../harness/App';
import { Emitter } from './Emitter';
import { reroute } from './network';
import type { StandIn } from './standIns';

/** What every recording on this phone holds, by its format. */
const RECORDED_FILES: Record<string, string> = {
  aac_adts: 'e2e/phone/native/silence.aac',
  mpeg4: 'e2e/phone/native/silence.m4a',
};

/** Plain AAC is a row of frames, which all begin alike. Nothing in it tells where a second begins. */
async function isPlainAac(app: App, uri: string) {
  const isLocal = uri.startsWith('file:');
  const file = isLocal ? readFileSync(new URL(uri)) : await (await fetch(reroute(app, uri))).arrayBuffer();
  const [first, second = 0] = new Uint8Array(file);
  return first === 0xff && second >= 0xf0;
}

export const sound: StandIn = (app) => {
  const { loop } = app;
  const { sound: state } = app.device;
  class AudioRecorder extends Emitter {
    private startedAt = 0;

    constructor(readonly options: { outputFormat: string }) {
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
      return { url: pathToFileURL(RECORDED_FILES[this.options.outputFormat]!).href };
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
      state.playing = { from: this.currentTime, report, uri: this.source.uri };
      report({});
    }
    pause() {
      if (state.playing?.uri === this.source.uri) state.playing = undefined;
    }
    async seekTo(seconds: number) {
      this.currentTime = (await isPlainAac(app, this.source.uri)) ? 0 : seconds;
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
