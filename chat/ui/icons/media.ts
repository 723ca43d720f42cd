/*
 * Defines the icons for sound, pictures and video as path data handed to `drawIcon`. Icons that
 * belong together share fragments, so the speaker keeps one shape in `Mute` and `Sound`. Drawings
 * that face a direction are turned round in right-to-left layouts.
 */
import { drawIcon } from './drawIcon';
import { box, circle, FRAME } from './shapes';

const SOUND_BARS = 'M15.5 8.5v3M18.25 7v6';
/**
 * Starts with `H`, so it needs a current point before it, and ends open at 12.5 17.5 for the
 * caller to finish.
 */
const SPEAKER_BOX = 'H3.5a1 1 0 0 0-1 1v4.25a1 1 0 0 0 1 1h3.375L12.5 17.5';
const tile = (x: number, y: number) => box(x, y, 5.5, 5.5, 1.5);

export const Camera = drawIcon({
  line: `M4.25 5.5H6l1.5-2h5l1.5 2h1.75a2 2 0 0 1 2 2v7a2 2 0 0 1-2 2H4.25a2 2 0 0 1-2-2v-7a2 2 0 0 1 2-2Z${circle(10, 10.6, 2.9)}`,
});
/**
 * Two tiles of 5.5 with a gap of 3 fill 3 to 17 each way: 3 + 5.5 + 3 + 5.5 = 17.
 */
export const ImageGrid = drawIcon({ line: tile(3, 3) + tile(11.5, 3) + tile(3, 11.5) + tile(11.5, 11.5) });
export const Mic = drawIcon({
  line: `${box(7.25, 2.25, 5.5, 9.75, 2.75)}M4.25 9.5a5.75 5.5 0 0 0 11.5 0M10 15v2.75`,
});
/**
 * The speaker's outline breaks where the slash crosses it. At x 12.5 the slash is at about 12.1,
 * which is where `v-5.4` stops, coming up from 17.5.
 */
export const Mute = drawIcon({
  line: `M7.75 6.875${SPEAKER_BOX}v-5.4M12.5 8V2.5L9.5 4.85${SOUND_BARS}M4.375 3.125l12.5 13.75`,
  fixedWidth: true,
  mirrorIn: 'rtl',
});
export const Pause = drawIcon({ solid: box(4.5, 3.5, 4, 13, 1.25) + box(11.5, 3.5, 4, 13, 1.25) });
export const Picture = drawIcon({
  line: `${FRAME}M3 13.5l3.1-3.1a1.25 1.25 0 0 1 1.8 0l6.6 6.6`,
  solid: circle(12.75, 7.25, 1.4),
});
export const PhotoIcon = Picture;
export const Play = drawIcon({
  solid:
    'M5.25 4.3a1.25 1.25 0 0 1 1.9-1.07l9.3 5.7a1.25 1.25 0 0 1 0 2.14l-9.3 5.7a1.25 1.25 0 0 1-1.9-1.07Z',
});
export const Recorder = drawIcon({
  solid: `${box(1.25, 4.375, 13.75, 11.25, 1.25)}M16.25 7.75l2.8-2a.6.6 0 0 1 .95.5v7.5a.6.6 0 0 1-.95.5l-2.8-2Z`,
  mirrorIn: 'rtl',
});
export const Sound = drawIcon({
  line: `M6.875 6.875${SPEAKER_BOX}v-15Z${SOUND_BARS}`,
  fixedWidth: true,
  mirrorIn: 'rtl',
});
export const Stop = drawIcon({ solid: box(4.5, 4.5, 11, 11) });
/**
 * The lens starts at 15.625, the body's right edge (1.875 + 13.75), so the two must move together.
 */
export const VideoIcon = drawIcon({
  line: `${box(1.875, 5, 13.75, 10)}M15.625 8.75l3.6-2.5v7.5l-3.6-2.5`,
  fixedWidth: true,
  mirrorIn: 'rtl',
});
