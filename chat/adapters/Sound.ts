/*
 * Plays one sound through the platform's player and translates between its seconds and the
 * milliseconds of the handler's interface. The player is made with the adapter, and loading it
 * only begins the reports. Each subscription is kept as the function that ends it, which playing,
 * pausing and unloading share.
 */
import { type Player, type PlayerReport, speaker } from '../../platform';
import type { PlaybackStatus, SoundHandler, SoundReturnType, SoundSettings } from '../root/native/mediaTypes';

/**
 * A report at 1.5 of 2 seconds becomes a position of 1500 and a duration of 2000.
 */
const statusOf = (report: PlayerReport): PlaybackStatus => ({
  didJustFinish: report.didJustFinish,
  durationMillis: report.duration * 1000,
  error: report.error ?? null,
  isBuffering: report.isBuffering,
  isLoaded: report.isLoaded,
  isLooping: report.loop,
  isMuted: report.mute,
  isPlaying: report.playing,
  isSeeking: false,
  positionMillis: report.currentTime * 1000,
});

/** Reports flow from a load or a play until the next pause, stop or end. */
export class AudioSoundAdapter implements SoundReturnType {
  private readonly player: Player;
  private stopReports?: () => void;

  constructor(
    source: { uri: string },
    private settings: SoundSettings,
    private readonly onStatus: (status: PlaybackStatus) => void,
  ) {
    this.player = speaker.createPlayer(source.uri, settings.progressUpdateIntervalMillis);
  }

  async loadAsync(settings = this.settings): Promise<void> {
    this.settings = settings;
    this.subscribe();
  }

  async playAsync(): Promise<void> {
    // A pause or an end has dropped the subscription, so playing takes a new one; if one is still
    // there, it is kept.
    this.subscribe();
    await this.player.play();
  }

  async replayAsync(): Promise<void> {
    await this.player.seekTo(0);
    await this.playAsync();
  }

  async pauseAsync(): Promise<void> {
    // Unsubscribed first, so whatever the player reports on pausing no longer reaches the
    // listener.
    this.unsubscribe();
    this.player.pause();
  }

  async stopAsync(): Promise<void> {
    await this.pauseAsync();
    await this.player.seekTo(0);
  }

  async unloadAsync(): Promise<void> {
    this.unsubscribe();
    this.player.release();
  }

  setPositionAsync(milliseconds: number): Promise<void> {
    return this.player.seekTo(milliseconds / 1000);
  }

  /**
   * What is left out comes from the settings last loaded. Without pitch correction the quality is
   * passed as undefined.
   */
  async setRateAsync(
    rate: number,
    correctPitch = this.settings.shouldCorrectPitch,
    quality = this.settings.pitchCorrectionQuality,
  ): Promise<void> {
    this.player.setRate(rate, correctPitch ? quality : undefined);
  }

  private subscribe(): void {
    this.stopReports ??= this.player.onReport((report) => {
      // Ends the subscription before telling the listener: one that plays again at once then gets
      // a new subscription, which would otherwise be dropped here.
      if (report.didJustFinish) this.unsubscribe();
      this.onStatus(statusOf(report));
    });
  }

  private unsubscribe(): void {
    this.stopReports?.();
    this.stopReports = undefined;
  }
}

export const Sound: SoundHandler = {
  canPlay: speaker.canPlay,
  async initializeSound(source, settings, onStatus) {
    await speaker.setMode({ playsInSilentMode: true });
    const sound = new AudioSoundAdapter(source, settings, onStatus);
    await sound.loadAsync(settings);
    return sound;
  },
  Player: null,
};
