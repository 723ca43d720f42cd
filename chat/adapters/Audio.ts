/*
 * Records voice messages through the platform's microphone, taking options and giving status in
 * the shape of an older recording interface. The handler asks for access, stops whatever it still
 * holds, sets the speaker's mode and then builds an adapter for the new recording. The adapter
 * translates the options, starts the recorder and polls its status on a timer until it is stopped,
 * when the address becomes known. The handler's one shared field is filled after a successful
 * start and emptied by a successful stop.
 */
import mime from 'mime/lite';
import { type AudioMode, microphone, type Recorder, speaker } from '../../platform';
import type { AudioHandler, AudioRecordingConfiguration, RecordingStatus } from '../root/native/mediaTypes';

type Options = NonNullable<AudioRecordingConfiguration['options']>;
type AndroidOptions = { audioEncoder?: number; outputFormat?: number };

/** The codes of Android's recorder. */
export const AndroidAudioEncoder = {
  DEFAULT: 0,
  AMR_NB: 1,
  AMR_WB: 2,
  AAC: 3,
  HE_AAC: 4,
  AAC_ELD: 5,
} as const;
export const AndroidOutputFormat = {
  DEFAULT: 0,
  THREE_GPP: 1,
  MPEG_4: 2,
  AMR_NB: 3,
  AMR_WB: 4,
  AAC_ADIF: 5,
  AAC_ADTS: 6,
  RTP_AVP: 7,
  MPEG2TS: 8,
  WEBM: 9,
} as const;
export const IOSAudioQuality = { MIN: 0, LOW: 32, MEDIUM: 64, HIGH: 96, MAX: 127 } as const;
export const IOSOutputFormat = { MPEG4AAC: 'aac ' } as const;

// By code.
const ENCODER_NAMES = 'default amr_nb amr_wb aac he_aac aac_eld'.split(' ');
/**
 * A code without a name of its own reads 'default' and still takes its place, so that later names
 * keep their index: 6 gives aac_adts and 8 gives mpeg2ts.
 */
const FORMAT_NAMES = 'default 3gp mpeg4 amrnb amrwb default aac_adts default mpeg2ts webm'.split(' ');

const REPORT_INTERVAL_MS = 100;

/**
 * A setting that is left out stays undefined, and the cast lets such a partial mode pass.
 */
export const audioModeFromLegacyMode = (mode: AudioRecordingConfiguration['mode'] = {}) =>
  ({
    allowsRecording: mode.allowsRecordingIOS,
    interruptionMode: mode.interruptionModeIOS,
    interruptionModeAndroid: mode.interruptionModeAndroid,
    playsInSilentMode: mode.playsInSilentModeIOS,
    shouldPlayInBackground: mode.staysActiveInBackground,
    shouldRouteThroughEarpiece: mode.playThroughEarpieceAndroid,
  }) as AudioMode;

/**
 * Takes the shared fields and the android part; the ios and web parts are dropped. The handler's
 * default options thus give '.aac', 'aac' and 'aac_adts' with metering on, but no bit rate, since
 * 128_000 stands under ios.
 */
function toRecorderOptions(options: Options): Options {
  const { bitRate, extension, isMeteringEnabled = false, numberOfChannels, sampleRate } = options;
  const { audioEncoder, outputFormat, ...further } = (options.android ?? {}) as AndroidOptions;
  // Android's fields are spread after the shared ones and win. Code 0 is falsy and adds no field,
  // while a code past the end of the table, such as 12, becomes 'default'.
  return {
    ...{ bitRate, extension, isMeteringEnabled, numberOfChannels, sampleRate, ...further },
    ...(audioEncoder ? { audioEncoder: ENCODER_NAMES[audioEncoder] ?? 'default' } : {}),
    ...(outputFormat ? { outputFormat: FORMAT_NAMES[outputFormat] ?? 'default' } : {}),
  };
}

function formatOf({ extension }: Options) {
  // A missing extension turns into the text 'undefined', which has no MIME type, so the format is
  // undefined too.
  const mimeType = mime.getType(`${extension}`);
  return mimeType ? { extension: `${extension}`, mimeType } : undefined;
}

/** One recording, whose address is known once it has stopped. */
export class AudioRecordingAdapter {
  readonly format: ReturnType<typeof formatOf>;
  private readonly recorder: Recorder;
  private timer?: ReturnType<typeof setInterval>;
  private uri: string | null = null;

  constructor(options: Options) {
    const recorderOptions = toRecorderOptions(options);
    this.recorder = microphone.createRecorder(recorderOptions);
    // A format that the microphone names itself goes before the one read from the extension.
    this.format = microphone.format ?? formatOf(recorderOptions);
  }

  async createAsync(intervalMs = 500, onStatus?: (status: RecordingStatus) => void): Promise<void> {
    await this.recorder.start();
    // Set only after the recorder has started, so a failed start leaves no timer running.
    this.timer = setInterval(() => onStatus?.(this.recorder.getStatus()), intervalMs);
  }

  async stopAndUnloadAsync(): Promise<void> {
    // Cleared first, so that no status is asked of a recorder that is stopping, and the timer is
    // gone even if the stop fails.
    clearInterval(this.timer);
    this.uri = await this.recorder.stop();
  }

  getURI(): string | null {
    return this.uri;
  }
}

/** Holds at most one recording. Neither of its operations rejects. */
export class AudioRecordingHandler implements AudioHandler {
  recording: AudioRecordingAdapter | null = null;

  audioRecordingConfiguration: AudioRecordingConfiguration = {
    mode: { allowsRecordingIOS: true, playsInSilentModeIOS: true },
    options: {
      android: {
        audioEncoder: AndroidAudioEncoder.AAC,
        extension: '.aac',
        outputFormat: AndroidOutputFormat.AAC_ADTS,
      },
      ios: {
        audioQuality: IOSAudioQuality.HIGH,
        bitRate: 128_000,
        extension: '.aac',
        numberOfChannels: 2,
        outputFormat: IOSOutputFormat.MPEG4AAC,
        sampleRate: 44_100,
      },
      isMeteringEnabled: true,
      web: {},
    },
  };

  async startRecording(given: Options | undefined, onStatus: (status: RecordingStatus) => void) {
    try {
      if (!(await microphone.ask())) throw new Error('Missing audio recording permission.');
      // One that is still held would keep the microphone on with nobody to stop it. If it cannot be stopped, the
      // phone says whether there is a microphone for another.
      await this.stopRecording();
      // A failed stop leaves the old recording in place; it is let go here.
      this.recording = null;
      const { mode, options } = this.audioRecordingConfiguration;
      await speaker.setMode(audioModeFromLegacyMode(mode));
      // The configuration is spread last and wins field by field at the top level: an
      // isMeteringEnabled of false in the given options has no effect while the configuration says
      // true.
      const recording = new AudioRecordingAdapter({ ...given, ...options });
      await recording.createAsync(REPORT_INTERVAL_MS, onStatus);
      // Kept only once it runs, so a failed start leaves null here.
      this.recording = recording;
      return { accessGranted: true, recording };
    } catch (error) {
      console.error('Failed to start recording', error);
      return { accessGranted: false, recording: null };
    }
  }

  /**
   * Does nothing when no recording is held. After a failure the recording stays held, so a later
   * call can try again.
   */
  async stopRecording(): Promise<void> {
    try {
      await this.recording?.stopAndUnloadAsync();
      this.recording = null;
    } catch (error) {
      console.warn('Error stopping recoding', error);
    }
  }
}

export const Audio = microphone.isAvailable ? new AudioRecordingHandler() : null;

export const overrideAudioRecordingConfiguration = (configuration: AudioRecordingConfiguration) =>
  configuration;
