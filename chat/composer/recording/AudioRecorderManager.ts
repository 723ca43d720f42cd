import pLimit from 'p-limit';
import { generateRandomId, type MessageComposer, StateStore } from '../../../clients/chat';
import { clamp } from '../../../common';
import { keepScreenOn } from '../../../platform';
import type { Recording, RecordingStatus } from '../../root/native/mediaTypes';
import { NativeHandlers } from '../../root/native/NativeHandlers';
import { addressOf, toVoiceAttachment } from './voiceAttachment';

export interface AudioRecorderState {
  /** In milliseconds. */
  duration: number;
  /** That of the attachment which is made of it. */
  id?: string;
  /** The recording goes on, or is kept, without the finger. */
  micLocked: boolean;
  recording?: Recording;
  status: 'idle' | 'recording' | 'stopped';
  /** From 0 to 1, oldest first. */
  waveformData: number[];
}

const IDLE: AudioRecorderState = { duration: 0, micLocked: false, status: 'idle', waveformData: [] };
/** The level of a quiet room, which draws the lowest bar. */
const QUIET_DB = -50;

/** Left alone, Android would record 8,000 samples a second, as thin as a telephone. */
const VOICE = { bitRate: 64_000, numberOfChannels: 1, sampleRate: 44_100 };

const amplitudeOf = (level = QUIET_DB) => Math.round(100 * clamp(1 - level / QUIET_DB, 0, 1)) / 100;

function deleteFileOf(recording?: Recording | null) {
  const uri = addressOf(recording);
  if (uri) void NativeHandlers.deleteFile?.({ uri });
}

// There is one microphone, and a screen may still be stopping it when the next one starts.
const inTurn = pLimit(1);

/** The voice recorder of one chat's composer. */
export class AudioRecorderManager {
  readonly state = new StateStore<AudioRecorderState>(IDLE);
  private pendingStart?: object;
  /** Set while it holds the microphone: a phone that went dark would pause the recording, and nobody would see it. */
  private letScreenSleep?: () => void;

  constructor(private readonly composer: MessageComposer) {}

  get micLocked(): boolean {
    return this.state.getLatestValue().micLocked;
  }

  set micLocked(micLocked: boolean) {
    this.state.partialNext({ micLocked });
  }

  /** False when the microphone is not to be had; nothing when a stop came first, or a recording exists already. */
  startRecording(): Promise<boolean | undefined> {
    const start = {};
    this.pendingStart = start;
    const isWanted = () => this.pendingStart === start && this.state.getLatestValue().status === 'idle';

    return inTurn(async () => {
      const { Audio } = NativeHandlers;
      if (!isWanted()) return undefined;
      let recording: Recording | null | undefined;
      const note = (status: RecordingStatus) => recording && this.note(recording, status);
      // An app's own handler may reject, where the kit's answers.
      const answer = await Audio?.startRecording(VOICE, note).catch((error) =>
        console.warn('A recording could not be started', error),
      );
      if (!answer?.accessGranted || !answer.recording) return false;

      // The question for the permission outlasts the finger.
      if (!isWanted()) {
        await Audio?.stopRecording();
        deleteFileOf(answer.recording);
        return undefined;
      }
      recording = answer.recording;
      this.letScreenSleep = keepScreenOn();
      this.state.next({ ...IDLE, id: generateRandomId(), recording, status: 'recording' });
      return true;
    });
  }

  /**
   * Keeps the recording, or with `discard` deletes it; a pending start is cancelled. It rejects and leaves the state
   * as it is when the microphone stays on, or when there is no file to keep.
   */
  async stopRecording(discard = false): Promise<void> {
    this.pendingStart = undefined;
    const { recording } = this.state.getLatestValue();
    if (!recording) return;

    await inTurn(async () => {
      if (this.letScreenSleep) await this.releaseMicrophone(recording);
      if (this.state.getLatestValue().recording !== recording) return;
      if (discard) {
        this.forget();
        this.reset();
        deleteFileOf(recording);
      } else if (addressOf(recording)) this.keep();
      else throw new Error('The recording left no file.');
    });
  }

  /** Forgets the recording and leaves its file alone, which the device keeps until the attachment made of it is safe. */
  reset(): void {
    this.state.next(IDLE);
  }

  /** Frees the recorder of what it keeps. The undo brings that back, unless something was recorded meanwhile. */
  setAside(): () => void {
    const kept = this.state.getLatestValue();
    if (kept.status !== 'stopped') return () => {};
    this.reset();
    return () => {
      if (this.state.getLatestValue().status === 'idle') this.state.next(kept);
    };
  }

  /** On the device, too: a browser drops a page just when one leaves it. */
  private keep(): void {
    const { composer, state } = this;
    const { status } = state.getLatestValue();
    state.partialNext({ status: 'stopped' });
    if (status === 'stopped') return;
    composer.client.unsentFiles.keep(composer, toVoiceAttachment(state.getLatestValue()), 'voice-recording');
  }

  private forget(): void {
    const { id } = this.state.getLatestValue();
    if (id) void this.composer.client.unsentFiles.forget(id);
  }

  private async releaseMicrophone(recording: Recording): Promise<void> {
    const { Audio } = NativeHandlers;
    // First: the call that broke it off will keep the screen on by the same setting of the phone.
    this.letScreenSleep?.();
    await Audio?.stopRecording();
    // The handler never rejects: it keeps a recording that it could not stop.
    if (Audio?.recording === recording) throw new Error('The microphone could not be switched off.');
    this.letScreenSleep = undefined;
  }

  private note(from: Recording, { durationMillis, isRecording, metering }: RecordingStatus): void {
    const { recording, status, waveformData } = this.state.getLatestValue();
    if (recording !== from || status !== 'recording' || !isRecording) return;
    this.state.partialNext({
      duration: durationMillis,
      waveformData: [...waveformData, amplitudeOf(metering)],
    });
  }
}
