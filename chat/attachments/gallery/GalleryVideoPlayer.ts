import { StateStore } from '../../../clients/chat';
import { clamp } from '../../../common';
import type { NativeVideoPlayer } from '../../../platform';
import { interruptAudio } from '../../root/audio/interruptAudio';
import { ONE_SECOND_IN_MILLISECONDS } from '../../root/constants';

const PLAYBACK_RATES = [1, 1.5, 2];

export interface GalleryVideoPlayerState {
  currentPlaybackRate: number;
  /** In milliseconds. */
  duration: number;
  /** The video cannot be shown here. */
  hasFailed: boolean;
  isPlaying: boolean;
  /** From 0 to 1. */
  progress: number;
}

export interface GalleryVideoPlayerOptions {
  id: string;
  /** Runs whenever playback starts, until it has answered true. */
  onPlaybackStarted?: () => boolean;
}

const AT_REST = { hasFailed: false, isPlaying: false, progress: 0 };

/** Joins a video's slide, which has the native player, and its controls. Times are in milliseconds. */
export class GalleryVideoPlayer {
  readonly state = new StateStore<GalleryVideoPlayerState>({
    ...AT_REST,
    currentPlaybackRate: 1,
    duration: 0,
  });
  onPlaybackStarted?: () => boolean;
  playerRef: NativeVideoPlayer | null = null;
  private isShown = false;
  private isStartHandled = false;

  constructor(private readonly pool: VideoPlayerPool) {}

  get isPlaying() {
    return this.state.getLatestValue().isPlaying;
  }

  set duration(duration: number) {
    this.state.partialNext({ duration });
  }

  set position(position: number) {
    const { duration } = this.state.getLatestValue();
    this.progress = duration > 0 ? position / duration : 0;
  }

  set progress(progress: number) {
    this.state.partialNext({ progress: clamp(progress || 0, 0, 1) });
  }

  /** A view without a native player follows the state: it is given `paused` and `rate`. */
  initPlayer({ playerRef }: { playerRef: NativeVideoPlayer | null }) {
    this.isShown = true;
    this.playerRef = playerRef;
    if (playerRef) playerRef.playbackRate = this.state.getLatestValue().currentPlaybackRate;
  }

  /** The native player goes with its view, and may be released already. */
  onRemove() {
    this.isShown = false;
    this.playerRef = null;
    this.isStartHandled = false;
    this.state.partialNext(AT_REST);
  }

  play() {
    if (!this.isShown || this.isPlaying || this.state.getLatestValue().hasFailed) return;
    interruptAudio();
    this.pool.pauseAll();
    this.state.partialNext({ isPlaying: true });
    Promise.resolve(this.playerRef?.play()).catch((error: Error) => {
      // That one only says that a pause came first.
      if (error.name !== 'AbortError') this.pause();
    });
    this.isStartHandled ||= Boolean(this.onPlaybackStarted?.());
  }

  pause() {
    if (!this.isPlaying) return;
    this.playerRef?.pause();
    this.state.partialNext({ isPlaying: false });
  }

  async toggle() {
    if (this.isPlaying) this.pause();
    else this.play();
  }

  /** Leaves it paused at its beginning. */
  stop() {
    this.playerRef?.pause();
    this.state.partialNext({ isPlaying: false });
    this.seek(0);
  }

  fail() {
    this.pause();
    this.state.partialNext({ hasFailed: true });
  }

  seek(position: number) {
    if (this.playerRef) this.playerRef.currentTime = position / ONE_SECOND_IN_MILLISECONDS;
    this.position = position;
  }

  async changePlaybackRate() {
    const next = PLAYBACK_RATES.indexOf(this.state.getLatestValue().currentPlaybackRate) + 1;
    const currentPlaybackRate = PLAYBACK_RATES[next] ?? 1;
    if (this.playerRef) this.playerRef.playbackRate = currentPlaybackRate;
    this.state.partialNext({ currentPlaybackRate });
  }
}

export class VideoPlayerPool {
  private readonly players = new Map<string, GalleryVideoPlayer>();

  getOrAddPlayer({ id, onPlaybackStarted }: GalleryVideoPlayerOptions) {
    const player = this.players.get(id) ?? new GalleryVideoPlayer(this);
    this.players.set(id, player);
    if (onPlaybackStarted) player.onPlaybackStarted = onPlaybackStarted;
    return player;
  }

  pauseAll() {
    for (const player of this.players.values()) player.pause();
  }
}
