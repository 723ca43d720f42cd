import { type TurboModule, TurboModuleRegistry } from 'react-native';
import type { MediaStream as PhoneStream } from 'react-native-webrtc';
import type { Capture, TrackRecording, TrackRecordingRequest } from './types';

interface CaptureModule extends TurboModule, Omit<Capture, 'startTrackRecording' | 'takeScreenshot'> {
  startTrackRecording(request: TrackRecordingRequest): Promise<TrackRecording>;
  takeScreenshot(streamAddress: string): Promise<string>;
}

/** The media library can do none of this. An app that needs it adds a native module of this name; Vinto has none. */
function native() {
  const module = TurboModuleRegistry.get<CaptureModule>('CallCapture');
  if (!module) throw new Error('This build has no native module "CallCapture".');
  return module;
}

export const capture: Capture = {
  startTrackRecording: async (request) => native().startTrackRecording(request),
  stopTrackRecording: async () => native().stopTrackRecording(),
  clearTrackRecordings: async () => native().clearTrackRecordings(),
  getTrackRecordings: async () => native().getTrackRecordings(),
  takeScreenshot: async (stream) => native().takeScreenshot((stream as unknown as PhoneStream).toURL()),
};
