import { type PlayerReport, speaker } from '../../platform';

// A player may neither read a file nor say that it cannot.
const PATIENCE_MS = 3000;
const REPORT_INTERVAL_MS = 100;

/** The length in milliseconds, or nothing where the file does not tell it. */
export async function measureSound(uri: string): Promise<number | undefined> {
  const player = speaker.createPlayer(uri, REPORT_INTERVAL_MS);
  let timer: ReturnType<typeof setTimeout> | undefined;
  try {
    const seconds = await new Promise<number | undefined>((resolve) => {
      timer = setTimeout(() => resolve(undefined), PATIENCE_MS);
      player.onReport(({ duration, error }: PlayerReport) => {
        if (error || duration > 0) resolve(duration);
      });
    });
    return seconds && Number.isFinite(seconds) ? Math.round(seconds * 1000) : undefined;
  } finally {
    clearTimeout(timer);
    player.release();
  }
}
