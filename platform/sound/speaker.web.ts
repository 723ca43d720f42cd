import { outgoing } from '../storage/outgoing';
import type { Player, PlayerReport, Speaker } from './types';

const REPORTED_EVENTS = ['durationchange', 'ended', 'error', 'pause', 'playing'];

const reportOf = (audio: HTMLAudioElement): PlayerReport => ({
  currentTime: audio.currentTime,
  didJustFinish: audio.ended,
  duration: audio.duration,
  error: audio.error && (audio.error.message || `Media error ${audio.error.code}`),
  isBuffering: !audio.paused && audio.readyState < audio.HAVE_FUTURE_DATA,
  isLoaded: audio.readyState >= audio.HAVE_METADATA,
  loop: audio.loop,
  mute: audio.muted,
  playing: !audio.paused,
});

/** Where files lie that could not be played at their own address. */
const found = new Map<string, string>();

/** Safari takes its files from a page that has rested. What is not sent yet lies on the disk, too. */
async function findAnew(uri: string) {
  const file = await outgoing.read?.(uri);
  if (file) found.set(uri, URL.createObjectURL(file));
}

function createPlayer(uri: string, reportIntervalMs = 500): Player {
  const audio = new Audio(found.get(uri) ?? uri);
  // In time for the next press.
  if (uri.startsWith('blob:')) audio.onerror = () => void findAnew(uri).catch(() => {});
  return {
    onReport(listener) {
      const report = () => listener(reportOf(audio));
      const listening = new AbortController();
      for (const event of REPORTED_EVENTS)
        audio.addEventListener(event, report, { signal: listening.signal });
      const timer = setInterval(report, reportIntervalMs);
      return () => {
        clearInterval(timer);
        listening.abort();
      };
    },
    pause: () => audio.pause(),
    play: () =>
      audio.play().catch((error: DOMException) => {
        // A pause that comes before the sound has begun is no failure.
        if (error.name !== 'AbortError') throw error;
      }),
    release() {
      audio.pause();
      audio.removeAttribute('src');
      audio.load();
    },
    async seekTo(seconds) {
      if (audio.readyState >= audio.HAVE_METADATA && !audio.seekable.length)
        throw new Error('The file cannot be sought in.');
      audio.currentTime = seconds;
    },
    setRate(rate, quality) {
      audio.preservesPitch = Boolean(quality);
      audio.playbackRate = rate;
    },
  };
}

export const speaker: Speaker = {
  canPlay: (mimeType) => document.createElement('audio').canPlayType(mimeType) !== '',
  createPlayer,
  setMode: async () => {},
};
