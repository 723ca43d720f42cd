import { Emitter } from './Emitter';
import type { StandIn } from './standIns';

export const video: StandIn = ({ device: { videos }, loop }) => {
  class VideoPlayer extends Emitter {
    currentTime = 0;
    duration = 8;
    playbackRate = 1;
    playing = false;
    status = 'idle';

    constructor() {
      super();
      videos.add(this);
      loop.later(() => {
        this.become('loading');
        this.become('readyToPlay');
      });
    }
    become(status: string) {
      const oldStatus = this.status;
      this.status = status;
      this.emit('statusChange', { oldStatus, status });
    }
    play() {
      this.setPlaying(true);
    }
    pause() {
      this.setPlaying(false);
    }
    replay() {
      this.currentTime = 0;
      this.play();
    }
    report(event: string, payload?: object) {
      loop.later(() => this.emit(event, payload));
    }
    override release() {
      super.release();
      videos.delete(this);
    }
    private setPlaying(isPlaying: boolean) {
      if (!videos.has(this)) throw new Error('The video player was released already.');
      this.playing = isPlaying;
      this.report('playingChange', { isPlaying });
    }
  }
  return { expo: { ExpoVideo: { VideoPlayer } } };
};
