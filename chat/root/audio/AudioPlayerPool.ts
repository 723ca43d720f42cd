import { type Message, StateStore } from '../../../clients/chat';
import { AudioPlayer, type AudioPlayerOptions } from './AudioPlayer';

export interface AudioPlayerPoolOptions {
  allowConcurrentAudioPlayback?: boolean;
}

export interface AudioPlayerPoolState {
  activeAudioPlayer: AudioPlayer | null;
}

/** The requester of a message's players. It ends in the message's id, by which `pauseMessage` finds them. */
export const requesterOf = ({ id, parent_id }: Pick<Message, 'id' | 'parent_id'>) =>
  `${parent_id ?? id}${id}`;

/** The players of one channel screen. They outlast the rows that show them, and play one at a time. */
export class AudioPlayerPool {
  readonly state = new StateStore<AudioPlayerPoolState>({ activeAudioPlayer: null });
  readonly pool = new Map<string, AudioPlayer>();
  readonly allowConcurrentAudioPlayback: boolean;

  constructor({ allowConcurrentAudioPlayback = false }: AudioPlayerPoolOptions = {}) {
    this.allowConcurrentAudioPlayback = allowConcurrentAudioPlayback;
  }

  get players(): AudioPlayer[] {
    return [...this.pool.values()];
  }

  /** A known player takes only the callbacks from the options. */
  getOrAddPlayer(options: AudioPlayerOptions): AudioPlayer {
    const player = this.pool.get(options.id) ?? new AudioPlayer(options);
    player.setOnError(options.onError);
    if (options.onPlaybackStarted) player.setOnPlaybackStarted(options.onPlaybackStarted);
    player.pool = this;
    this.pool.set(options.id, player);
    return player;
  }

  setActivePlayer(activeAudioPlayer: AudioPlayer | null): void {
    this.state.partialNext({ activeAudioPlayer });
  }

  getActivePlayer(): AudioPlayer | null {
    return this.state.getLatestValue().activeAudioPlayer;
  }

  removePlayer(id: string): void {
    const player = this.pool.get(id);
    if (!player) return;
    player.onRemove();
    if (this.getActivePlayer() === player) this.setActivePlayer(null);
  }

  /** Forgets the player and leaves it as it is. */
  deregister(id: string): void {
    this.pool.delete(id);
  }

  clear(): void {
    for (const { id } of this.players) this.removePlayer(id);
    this.setActivePlayer(null);
  }

  pauseAll(): void {
    for (const player of this.players) player.pause();
  }

  /** Pauses what the message holds, but for these of its files. */
  pauseMessage(messageId: string, kept: string[] = []): void {
    for (const player of this.players) {
      const isKept = kept.some((uri) => player.id.includes(`${messageId}:${uri}:`));
      if (player.id.includes(`${messageId}:`) && !isKept) player.pause();
    }
  }

  /** A player calls it before it begins. */
  requestPlay(id: string): void {
    if (this.allowConcurrentAudioPlayback) return;
    const active = this.getActivePlayer();
    if (active && active.id !== id) active.pause();
    const player = this.pool.get(id);
    if (player) this.setActivePlayer(player);
  }

  notifyPaused(): void {
    this.setActivePlayer(null);
  }
}
