import type { Capture, TrackRecording } from './types';

const FIRST_FRAME_LIMIT_MS = 5000;

/** They last as long as the page. */
let recordings: TrackRecording[] = [];
let running: { recorder: MediaRecorder; result: Promise<TrackRecording> } | undefined;

/** Chromium decodes a received sound only while an element plays it. Muted, it may play untouched. */
const unseenPlayer = (srcObject: MediaStream): HTMLVideoElement =>
  Object.assign(document.createElement('video'), { muted: true, playsInline: true, srcObject });

async function record(recorder: MediaRecorder, maxDurationMs: number): Promise<TrackRecording> {
  const player = unseenPlayer(recorder.stream);
  const limit = setTimeout(() => recorder.stop(), maxDurationMs);
  const startedAt = performance.now();
  const pieces: Blob[] = [];
  try {
    await new Promise((resolve, reject) => {
      recorder.ondataavailable = ({ data }) => pieces.push(data);
      recorder.onerror = ({ error }) => reject(error);
      recorder.onstop = resolve;
      void player.play().catch(() => {});
      recorder.start();
    });
  } finally {
    clearTimeout(limit);
    player.srcObject = null;
    running = undefined;
  }
  const uri = URL.createObjectURL(new Blob(pieces, { type: pieces[0]?.type }));
  const recording = { uri, durationMs: Math.round(performance.now() - startedAt) };
  recordings = [...recordings, recording];
  return recording;
}

function firstFrameOf(player: HTMLVideoElement) {
  return new Promise((resolve, reject) => {
    setTimeout(() => reject(new Error('The stream shows no picture.')), FIRST_FRAME_LIMIT_MS);
    player.onloadeddata = resolve;
    player.play().catch(reject);
  });
}

/** A browser records at the size that arrives, whatever size is asked for. */
export const capture: Capture = {
  async startTrackRecording({ maxDurationMs }, tracks) {
    if (running) throw new Error('A recording is running already.');
    const recorder = new MediaRecorder(new MediaStream(tracks));
    running = { recorder, result: record(recorder, maxDurationMs) };
    return running.result;
  },

  /** The recording is in the list by the time that this is done. */
  async stopTrackRecording() {
    running?.recorder.stop();
    await running?.result;
  },

  async clearTrackRecordings() {
    for (const { uri } of recordings) URL.revokeObjectURL(uri);
    recordings = [];
  },

  getTrackRecordings: async () => recordings,

  async takeScreenshot(stream) {
    const player = unseenPlayer(stream);
    try {
      await firstFrameOf(player);
      const size = { width: player.videoWidth, height: player.videoHeight };
      const canvas = Object.assign(document.createElement('canvas'), size);
      canvas.getContext('2d')?.drawImage(player, 0, 0);
      // Unlike a `blob:` address, this needs nobody to release it.
      return canvas.toDataURL('image/png');
    } finally {
      player.srcObject = null;
    }
  },
};
