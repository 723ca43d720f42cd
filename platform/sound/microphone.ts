import { hasModule, moduleOf } from '../optionalModules';
import type { Microphone, Recorder } from './types';

function createRecorder(options: Record<string, unknown>): Recorder {
  const { AudioModule } = moduleOf('audio');
  const recorder = new AudioModule.AudioRecorder(options);
  return {
    getStatus: () => recorder.getStatus(),
    async start() {
      try {
        await recorder.prepareToRecordAsync();
        recorder.record();
      } catch (error) {
        recorder.release();
        throw error;
      }
    },
    async stop() {
      // Android answers with a status, which names no file when nothing could be written. Its `uri` still would.
      const status = (await recorder.stop()) as unknown as { url?: string } | undefined;
      const uri = status ? status.url : recorder.uri;
      recorder.release();
      return uri || null;
    },
  };
}

export const microphone: Microphone = {
  async ask() {
    const { getRecordingPermissionsAsync, requestRecordingPermissionsAsync } = moduleOf('audio');
    const known = await getRecordingPermissionsAsync();
    return (known.status === 'undetermined' ? await requestRecordingPermissionsAsync() : known).granted;
  },
  createRecorder,
  // Android gives an app that is out of sight nothing but silence.
  hearsInBackground: false,
  isAvailable: hasModule('audio'),
};
