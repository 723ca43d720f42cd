import { StateStore } from '../../../clients/chat';
import type { PlaybackStatus, SoundReturnType } from '../native/mediaTypes';
import { NativeHandlers } from '../native/NativeHandlers';
import type { AudioPlayerPool } from './AudioPlayerPool';

export type AudioPlayerErrorCode = 'failed-to-start' | 'not-playable' | 'seek-not-supported';

export interface AudioPlayerOptions {
  /** In seconds. */
  duration?: number;
  id: string;
  mimeType?: string;
  onError?: (failure: { errCode: AudioPlayerErrorCode; error?: Error }) => void;
  onPlaybackStarted?: () => boolean;
  playbackRates?: number[];
  previewVoiceRecording?: boolean;
  type: 'audio' | 'voiceRecording';
  uri: string;
}

export interface AudioPlayerState {
  currentPlaybackRate: number;
  /** In milliseconds, as is the position. */
  duration: number;
  isPlaying: boolean;
  position: number;
  /** From 0 to 1. */
  progress: number;
}

const DEFAULT_RATES = [1, 1.5, 2];
/** With less than this left, a card says "00:00": a finger seldom winds a recording to its very end. */
const AT_END_MS = 1000;
const SOUND_SETTINGS = {
  pitchCorrectionQuality: 'high',
  progressUpdateIntervalMillis: 100,
  shouldCorrectPitch: true,
};

/**
 * Plays one file. It holds a sound only from the first play to the end, because a phone has few decoders and a chat
 * may have hundreds of recordings.
 */
export class AudioPlayer {
  readonly id: string;
  readonly state: StateStore<AudioPlayerState>;
  pool?: AudioPlayerPool;
  private readonly options: AudioPlayerOptions;
  private readonly rates: number[];
  private sound?: Promise<SoundReturnType>;
  /** The registered `Player` view, which follows the state by itself. */
  private view?: SoundReturnType | null;
  private isSounding = false;
  private starts = 0;

  constructor(options: AudioPlayerOptions) {
    this.id = options.id;
    this.options = { ...options };
    this.rates = options.playbackRates?.length ? options.playbackRates : DEFAULT_RATES;
    this.state = new StateStore<AudioPlayerState>({
      currentPlaybackRate: this.rates[0] ?? 1,
      duration: (options.duration ?? 0) * 1000,
      isPlaying: false,
      position: 0,
      progress: 0,
    });
  }

  get isPlaying(): boolean {
    return this.state.getLatestValue().isPlaying;
  }

  get duration(): number {
    return this.state.getLatestValue().duration;
  }

  set duration(duration: number) {
    this.setTimes(this.position, duration);
  }

  get position(): number {
    return this.state.getLatestValue().position;
  }

  set position(position: number) {
    this.setTimes(position, this.duration);
  }

  setOnError(onError?: AudioPlayerOptions['onError']): void {
    this.options.onError = onError;
  }

  setOnPlaybackStarted(onPlaybackStarted: () => boolean): void {
    this.options.onPlaybackStarted = onPlaybackStarted;
  }

  initPlayer({ playerRef }: { playerRef: SoundReturnType | null }): void {
    this.view = playerRef;
  }

  toggle(): void {
    if (this.isPlaying) this.pause();
    else void this.play();
  }

  async play(): Promise<void> {
    if (this.isPlaying) return;
    const start = ++this.starts;
    this.pool?.requestPlay(this.id);
    this.state.partialNext({ isPlaying: true });
    if (this.isAtEnd) await this.seek(0);
    if (!NativeHandlers.Sound?.Player) {
      this.sound ??= this.load();
      await this.withSound('failed-to-start', (sound) => this.isPlaying && sound.playAsync());
    }
    // While a sound loads, a member may press more than once.
    if (this.isPlaying && start === this.starts) this.options.onPlaybackStarted?.();
  }

  pause(): void {
    if (!this.isPlaying) return;
    this.rest();
    void this.withSound('failed-to-start', (sound) => this.isPlaying || sound.pauseAsync());
  }

  /** Goes back to the start. */
  async stop(): Promise<void> {
    this.release();
    await this.seek(0);
  }

  async seek(seconds: number): Promise<void> {
    const position = seconds * 1000;
    this.position = position;
    await this.view?.setPositionAsync(position).catch((error) => this.report('seek-not-supported', error));
    await this.withSound('seek-not-supported', (sound) => sound.setPositionAsync(position));
  }

  /** Takes the next of the rates, and after the last the first again. */
  async changePlaybackRate(): Promise<void> {
    const next = this.rates.indexOf(this.state.getLatestValue().currentPlaybackRate) + 1;
    const currentPlaybackRate = this.rates[next % this.rates.length] ?? 1;
    this.state.partialNext({ currentPlaybackRate });
    await this.withSound('failed-to-start', (sound) => sound.setRateAsync(currentPlaybackRate));
  }

  onRemove(): void {
    this.release();
    this.pool?.deregister(this.id);
  }

  /** Wound there: a sound that plays to its end goes back to its start by itself. */
  private get isAtEnd(): boolean {
    const { duration, position } = this.state.getLatestValue();
    return duration > 0 && position > 0 && duration - position < AT_END_MS;
  }

  private setTimes(position: number, duration: number): void {
    this.state.partialNext({ duration, position, progress: duration ? Math.min(1, position / duration) : 0 });
  }

  /** A sound at the position and the rate that were chosen without one. */
  private load(): Promise<SoundReturnType> {
    const make = async () => {
      const sound = await NativeHandlers.Sound?.initializeSound?.(
        { uri: this.options.uri },
        SOUND_SETTINGS,
        (status) => this.sound === loading && this.follow(status),
      );
      if (!sound) throw new Error('Nothing here can play sound.');
      const { currentPlaybackRate, position } = this.state.getLatestValue();
      try {
        if (position) await sound.setPositionAsync(position);
        if (currentPlaybackRate !== 1) await sound.setRateAsync(currentPlaybackRate);
      } catch (error) {
        this.report('seek-not-supported', error);
      }
      return sound;
    };
    // Begun a moment later, so that even a sound's first report finds `loading`.
    const loading: Promise<SoundReturnType> = Promise.resolve().then(make);
    return loading;
  }

  /** Does nothing without a sound. A failure lets go of the sound, so that the next play begins afresh. */
  private async withSound(errCode: AudioPlayerErrorCode, act: (sound: SoundReturnType) => unknown) {
    const held = this.sound;
    try {
      const sound = await held;
      if (sound && this.sound === held) await act(sound);
    } catch (error) {
      if (this.sound === held) this.fail(errCode, error);
    }
  }

  private follow(status: PlaybackStatus): void {
    if (status.error) this.fail('failed-to-start', new Error(status.error));
    else if (status.didJustFinish) void this.stop();
    else if (status.isLoaded && this.isPlaying) this.advance(status);
  }

  private advance(status: PlaybackStatus): void {
    // A recording's own file has no length, or only a guess from its first frames.
    const isLengthKnown = this.options.type === 'voiceRecording' && this.duration > 0;
    const tellsLength = Number.isFinite(status.durationMillis) && status.durationMillis > 0;
    this.setTimes(
      status.positionMillis,
      tellsLength && !isLengthKnown ? status.durationMillis : this.duration,
    );

    if (status.isPlaying) this.isSounding = true;
    // The system has paused it. It would also resume it, unasked and unseen, unless the sound is gone by then.
    else if (this.isSounding && !status.isBuffering) this.release();
  }

  private rest(): void {
    if (!this.isPlaying) return;
    this.isSounding = false;
    this.state.partialNext({ isPlaying: false });
    this.pool?.notifyPaused();
  }

  private release(): void {
    this.rest();
    // Whoever waited for a sound that failed to load has told of it.
    this.sound?.then((sound) => sound.unloadAsync()).catch(() => {});
    this.sound = undefined;
  }

  private fail(errCode: AudioPlayerErrorCode, error: unknown): void {
    this.release();
    // A player tells a file that it cannot read no differently from one that it could not fetch.
    const { mimeType } = this.options;
    const isForeign = mimeType && NativeHandlers.Sound?.canPlay?.(mimeType) === false;
    this.report(errCode === 'failed-to-start' && isForeign ? 'not-playable' : errCode, error);
  }

  private report(errCode: AudioPlayerErrorCode, error: unknown): void {
    this.options.onError?.({ errCode, error: error instanceof Error ? error : undefined });
  }
}
