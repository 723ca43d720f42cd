/*
 * Puts a silent recorder and player in place of the native sound handlers while a test runs. The
 * code under test reaches them through the shared `NativeHandlers` table, as it would the real
 * ones. The test steers them from outside: it sets the microphone's fields, or calls `speak` and
 * `report` to send a status to whoever started the recording or loaded the sound.
 */
import { onTestFinished, vi } from 'vitest';
import type {
  AudioHandler,
  PlaybackStatus,
  RecordingStatus,
  SoundReturnType,
} from '../root/native/mediaTypes';
import { NativeHandlers } from '../root/native/NativeHandlers';
import type { NativeHandlerTable } from '../root/native/types';

/** For the calling test. */
export function replaceHandlers(handlers: Partial<NativeHandlerTable>) {
  // A copy, because the table itself is changed in place and its importers hold the same object.
  const before = { ...NativeHandlers };
  Object.assign(NativeHandlers, handlers);
  onTestFinished(() => void Object.assign(NativeHandlers, before));
}

/** A recorder whose permission, failures and levels the calling test decides. */
export function fakeMicrophone() {
  // Does nothing until a recording starts, so an early `speak` goes nowhere.
  let report: (status: RecordingStatus) => void = () => {};
  let uri: string | null = null;
  const microphone = {
    deleted: [] as string[],
    failure: undefined as 'no file' | 'stays on' | undefined,
    isOn: () => Boolean(Audio.recording),
    permission: true as boolean | Promise<boolean>,
    /** Reports ten times for each second. */
    speak(ms: number) {
      // `speak(250)` reports at 100 and 200 ms, and not at 250.
      for (let at = 100; at <= ms; at += 100)
        report({ durationMillis: at, isRecording: true, metering: -25 });
    },
  };
  const Audio: AudioHandler = {
    audioRecordingConfiguration: {},
    async startRecording(_options, onStatus) {
      // Awaited, so that a test can set a promise and keep the question open for as long as it
      // likes.
      if (!(await microphone.permission)) return { accessGranted: false, recording: null };
      // Forgets the file of an earlier recording. `getURI` reads the variable when it is called,
      // so a recording handed out now gives its address once it has stopped.
      [report, uri] = [onStatus, null];
      Audio.recording = { getURI: () => uri };
      return { accessGranted: true, recording: Audio.recording };
    },
    async stopRecording() {
      // With 'stays on', `isOn()` remains true after the stop. With 'no file' the recording ends,
      // but its address stays null.
      if (microphone.failure === 'stays on') return;
      Audio.recording = null;
      if (!microphone.failure) uri = 'file:///recording.aac';
    },
  };
  // `push` returns the new length, so each deletion is noted and reported as done.
  replaceHandlers({ Audio, deleteFile: async (file) => microphone.deleted.push(file.uri) > 0 });
  return microphone;
}

function fakeSound(uri: string, onStatus: (status: PlaybackStatus) => void) {
  // Acting only flips the flag. No status follows by itself: the test sends one with `report`.
  const act = (isPlaying: boolean) => async () => {
    sound.isPlaying = isPlaying;
  };
  const sound = {
    isPlaying: false,
    loadAsync: async () => {},
    pauseAsync: act(false),
    playAsync: act(true),
    replayAsync: act(true),
    // Given fields win over the defaults: `report({ positionMillis: 500 })` tells of a loaded
    // sound that is playing at 500 ms. The `isPlaying` flag of the sound itself stays as it was.
    report: (status: Partial<PlaybackStatus>) =>
      onStatus({
        durationMillis: 0,
        isLoaded: true,
        isPlaying: true,
        positionMillis: 0,
        ...status,
      } as PlaybackStatus),
    setPositionAsync: vi.fn<SoundReturnType['setPositionAsync']>(async () => {}),
    setRateAsync: vi.fn<SoundReturnType['setRateAsync']>(async () => {}),
    stopAsync: act(false),
    unloadAsync: vi.fn(act(false)),
    uri,
  };
  return sound;
}

/** Silent sounds, in the order in which they were loaded. */
export function fakeSpeaker() {
  const sounds: ReturnType<typeof fakeSound>[] = [];
  replaceHandlers({
    Sound: {
      async initializeSound({ uri }, _settings, onStatus) {
        const sound = fakeSound(uri, onStatus);
        sounds.push(sound);
        return sound;
      },
      Player: null,
    },
  });
  return { playing: () => sounds.filter(({ isPlaying }) => isPlaying).map(({ uri }) => uri), sounds };
}
