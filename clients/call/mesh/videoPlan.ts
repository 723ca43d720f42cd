import { TrackType, type VideoTrackType } from '../../protocol';

export interface VideoCap {
  /** The shorter side. */
  lines: number;
  fps: number;
  kbps: number;
}

export interface VideoWish {
  type: VideoTrackType;
  /** The shorter side of the tile, in layout units; unknown until the other phone has laid it out. */
  wanted?: number;
}

export const AUDIO_KBPS = 32;
/** With the packets' headers, which for sound weigh half as much again. */
const AUDIO_ON_THE_WIRE_KBPS = 50;
const UPLOAD_KBPS = 1550;
const PIXELS_PER_UNIT = 2;

/** Beside sound on the narrowest line. */
export const LEAST: VideoCap = { lines: 144, fps: 5, kbps: 20 };
const SMALLEST: VideoCap = { lines: 144, fps: 10, kbps: 100 };
const CAPS: VideoCap[] = [
  { lines: 720, fps: 30, kbps: 1500 },
  { lines: 360, fps: 20, kbps: 450 },
  { lines: 240, fps: 15, kbps: 250 },
  { lines: 180, fps: 15, kbps: 150 },
];

/** Whether a line of so many kbit/s carries such a video beside sound. */
export const fitsInto = (room: number, { kbps }: VideoCap): boolean => kbps + AUDIO_ON_THE_WIRE_KBPS <= room;

/** Small print must stay readable, so a screen gives up frames and not lines. */
const forScreen = ({ fps, kbps }: VideoCap): VideoCap => ({ lines: 1080, fps: Math.ceil(fps / 2), kbps });

function forCamera(cap: VideoCap, wanted = cap.lines): VideoCap {
  return { ...cap, lines: Math.min(cap.lines, Math.max(SMALLEST.lines, wanted * PIXELS_PER_UNIT)) };
}

/**
 * A new link has a low bitrate, at which the encoder drops frames of more than 180 lines for half a second. Only a
 * link that may take the whole upload gets past that before its first frame.
 */
export function forNewLink(cap: VideoCap): VideoCap {
  return { ...cap, lines: Math.min(cap.lines, cap.kbps === CAPS[0]?.kbps ? 360 : 180) };
}

const weightOf = ({ type, wanted = 0 }: VideoWish) => (type === TrackType.SCREEN_SHARE ? 1e6 : wanted);

/**
 * Shares one phone's upload among the videos that others want of it, after sound for each of its links. A wish that
 * the plan leaves out is paused: screens are served first, then the largest tiles, then in the order given.
 */
export function planVideo<Wish extends VideoWish>(wishes: Wish[], links: number): Map<Wish, VideoCap> {
  const kbps = UPLOAD_KBPS - links * AUDIO_ON_THE_WIRE_KBPS;
  const cap = CAPS.find((each) => each.kbps * wishes.length <= kbps) ?? SMALLEST;
  const served = [...wishes].sort((a, b) => weightOf(b) - weightOf(a)).slice(0, Math.floor(kbps / cap.kbps));
  return new Map(
    served.map((wish) => [
      wish,
      wish.type === TrackType.VIDEO ? forCamera(cap, wish.wanted) : forScreen(cap),
    ]),
  );
}
