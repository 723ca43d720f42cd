import { IconTestIds } from '../testIds';
import { drawIcon } from './drawIcon';

const circle = (x: number, y: number, radius: number) =>
  `M${x - radius} ${y}a${radius} ${radius} 0 1 0 ${2 * radius} 0a${radius} ${radius} 0 1 0 ${-2 * radius} 0Z`;

const RECEIVER = {
  solid:
    'M12 0C7.7 0 3.7 1.3.6 3.9a1.5 1.5 0 0 0-.1 2.2l2 2.3a1.5 1.5 0 0 0 2 .2l2.4-1.7a1.5 1.5 0 0 0 .6-1.2V3.7a15 15 0 0 1 9 0v2a1.5 1.5 0 0 0 .6 1.2l2.4 1.7a1.5 1.5 0 0 0 2-.2l2-2.3a1.5 1.5 0 0 0-.1-2.2C20.3 1.3 16.3 0 12 0Z',
  viewBox: '0 0 24 9',
};

export const PhoneDown = drawIcon({ ...RECEIVER, testID: IconTestIds.HANG_UP_CALL });

export const Phone = drawIcon({ ...RECEIVER, rotate: '-130deg', testID: IconTestIds.PHONE });

export const Mic = drawIcon({
  solid: 'M12 3a3 3 0 0 1 3 3v5a3 3 0 0 1-6 0V6a3 3 0 0 1 3-3Z',
  line: 'M6 11a6 6 0 0 0 12 0M12 17v3.5',
});

export const MicOff = drawIcon({
  solid: 'M12 3a3 3 0 0 1 3 3v5.2L9.05 5.3A3 3 0 0 1 12 3ZM9 10.5l3.4 3.45A3 3 0 0 1 9 11Z',
  line: 'M6 11a6 6 0 0 0 8.3 5.55M18 11a6 6 0 0 1-.4 2.1M12 17v3.5M4 4l16 16',
});

export const Video = drawIcon({
  solid:
    'M5 6h8.5A2.5 2.5 0 0 1 16 8.5v7a2.5 2.5 0 0 1-2.5 2.5H5a2.5 2.5 0 0 1-2.5-2.5v-7A2.5 2.5 0 0 1 5 6ZM17.2 10.4l3.3-2.7a.8.8 0 0 1 1.3.6v7.4a.8.8 0 0 1-1.3.6l-3.3-2.7Z',
});

export const VideoSlash = drawIcon({
  solid: [
    'M9.6 6.5H14A2.5 2.5 0 0 1 16.5 9v4.4Z',
    'M4 7l11.2 11.2a2.5 2.5 0 0 1-1.2.3H5.5A2.5 2.5 0 0 1 3 16V9a2.5 2.5 0 0 1 1-2Z',
    'M17.7 10.9L21 8.2a.8.8 0 0 1 1.3.6v7.4a.8.8 0 0 1-1.3.6l-3.3-2.7Z',
    'M2.8 4.2a1 1 0 0 1 1.4-1.4l17 17a1 1 0 0 1-1.4 1.4Z',
  ].join(''),
  testID: IconTestIds.MUTED_VIDEO,
  viewBox: '0 0 25 25',
});

export const CameraSwitch = drawIcon({
  solid: circle(12, 12, 2.75),
  line: 'M4.5 9.5a8 8 0 0 1 14.6-1.2M19.8 4.5v4.2h-4.2M19.5 14.5a8 8 0 0 1-14.6 1.2M4.2 19.5v-4.2h4.2',
});

const OPEN_PHONE =
  'M6 7V4.5A2.5 2.5 0 0 1 8.5 2h9A2.5 2.5 0 0 1 20 4.5v15a2.5 2.5 0 0 1-2.5 2.5h-9A2.5 2.5 0 0 1 6 19.5V18h2v1h10V5H8v2Z';

export const ScreenShare = drawIcon({
  solid: `${OPEN_PHONE}M11 8l4.5 3.75L11 15.5V13c-3.3 0-5.7 1-7.5 3.5C4 12.7 6.5 10.5 11 10.5Z`,
  testID: IconTestIds.SCREEN_SHARE,
});

export const StopScreenShare = drawIcon({ solid: OPEN_PHONE, line: 'M4.5 9.75l5.5 5.5M10 9.75l-5.5 5.5' });

/** Has no size of its own: it fills its box. */
export const ScreenShareIndicator = drawIcon({
  solid:
    'M4 5.2h16a2 2 0 0 1 2 2v9.6a2 2 0 0 1-2 2H4a2 2 0 0 1-2-2V7.2a2 2 0 0 1 2-2ZM12 8l-3.8 4H11v4h2v-4h2.8Z',
  size: '100%',
  testID: IconTestIds.SCREEN_SHARE_INDICATOR,
});

export const BadNetwork = drawIcon({
  solid: circle(20, 19, 1.25),
  line: 'M4 19v-2M9 19v-6M14 19V9M20 6v8.5',
});

export const PinVertical = drawIcon({
  solid:
    'M8 3h8a1 1 0 0 1 0 2h-.5v4.5l2.3 3.3a1 1 0 0 1-.8 1.7H7a1 1 0 0 1-.8-1.7l2.3-3.3V5H8a1 1 0 0 1 0-2Z',
  line: 'M12 14v6.5',
});

export const Reaction = drawIcon({
  solid: circle(9, 10, 1.3) + circle(15, 10, 1.3),
  line: `${circle(12, 12, 9)}M8.5 14.5a4.3 4.3 0 0 0 7 0`,
});

export const Eye = drawIcon({
  solid: `M12 5c4.7 0 8.4 2.8 10.5 7-2.1 4.2-5.8 7-10.5 7S3.6 16.2 1.5 12C3.6 7.8 7.3 5 12 5Z${circle(12, 12, 4.5)}${circle(12, 12, 2.5)}`,
  size: '100%',
});

export const StartStreamIcon = drawIcon({
  solid: circle(12, 12, 3),
  line: 'M7 7a7 7 0 0 0 0 10M17 7a7 7 0 0 1 0 10M4 4a11.3 11.3 0 0 0 0 16M20 4a11.3 11.3 0 0 1 0 16',
  size: '100%',
});

export const EndBroadcastIcon = drawIcon({
  solid: 'M6 3h12a3 3 0 0 1 3 3v12a3 3 0 0 1-3 3H6a3 3 0 0 1-3-3V6a3 3 0 0 1 3-3Z',
  size: '100%',
});

export const Maximize = drawIcon({ line: 'M4 9V4h5M15 4h5v5M20 15v5h-5M9 20H4v-5' });

export const Back = drawIcon({ line: 'M20 12H4M11 5l-7 7 7 7' });

export const Lock = drawIcon({
  solid: `M7 10h10a2 2 0 0 1 2 2v7a2 2 0 0 1-2 2H7a2 2 0 0 1-2-2v-7a2 2 0 0 1 2-2Z${circle(12, 15.5, 1.75)}`,
  line: 'M8.5 10V7.5a3.5 3.5 0 0 1 7 0V10',
});

const SPEAKER =
  'M3 9h3.5l4.2-4a.8.8 0 0 1 1.3.6v12.8a.8.8 0 0 1-1.3.6l-4.2-4H3a1 1 0 0 1-1-1v-4a1 1 0 0 1 1-1Z';

export const VolumeOn = drawIcon({
  solid: SPEAKER,
  line: 'M15.5 9a4.2 4.2 0 0 1 0 6M18.5 5.8a8.7 8.7 0 0 1 0 12.4',
});

export const VolumeOff = drawIcon({ solid: SPEAKER, line: 'M16 9.5l5 5M21 9.5l-5 5' });

export const PlayIcon = drawIcon({
  solid: 'M8 6.3a1 1 0 0 1 1.5-.85l9.1 5.7a1 1 0 0 1 0 1.7l-9.1 5.7A1 1 0 0 1 8 17.7Z',
});

export const PauseIcon = drawIcon({
  solid: [6.5, 13.5]
    .map((x) => `M${x + 1} 5h2a1 1 0 0 1 1 1v12a1 1 0 0 1-1 1h-2a1 1 0 0 1-1-1V6a1 1 0 0 1 1-1Z`)
    .join(''),
});
