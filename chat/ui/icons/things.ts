/*
 * Defines the icons that picture objects, such as files, locks and pins, almost wholly as lines.
 * The lines have no fill, so nothing hides what lies behind: where one part covers another, the
 * path data itself leaves the covered part out.
 */
import { drawIcon } from './drawIcon';
import { box, circle } from './shapes';

/**
 * Shared so that the body stays in place when an icon changes between locked and unlocked.
 */
const PADLOCK = `${box(4, 8.5, 12, 9)}M10 12.25v1.5`;

export const Archive = drawIcon({
  line: `${box(2.5, 3.5, 15, 4, 1)}M4 7.5v7a2 2 0 0 0 2 2h8a2 2 0 0 0 2-2v-7M8 11h4`,
});
export const Bell = drawIcon({
  line: 'M5 7.75a5 5 0 0 1 10 0c0 3.5.8 5.2 1.5 6.5h-13c.7-1.3 1.5-3 1.5-6.5ZM8 16.9a2.8 2.8 0 0 0 4 0',
});
export const Bookmark = drawIcon({ line: 'M5 17.25V4.75a2 2 0 0 1 2-2h6a2 2 0 0 1 2 2v12.5l-5-3.5Z' });
/**
 * The back sheet is an open line that stops at the front sheet's edges, at 13 7 and 7 13.
 */
export const Copy = drawIcon({
  line: `${box(7, 7, 10, 10)}M13 7V5a2 2 0 0 0-2-2H5a2 2 0 0 0-2 2v6a2 2 0 0 0 2 2h2`,
});
export const Delete = drawIcon({
  line: 'M3 5.5h14M7.25 5.5V4.25a1.5 1.5 0 0 1 1.5-1.5h2.5a1.5 1.5 0 0 1 1.5 1.5V5.5M4.75 5.5l.6 9.9a2 2 0 0 0 2 1.85h5.3a2 2 0 0 0 2-1.85l.6-9.9M8.4 9v4.75M11.6 9v4.75',
});
export const Edit = drawIcon({
  line: 'M3 17v-3.75l9.6-9.6a2 2 0 0 1 2.83 0l.92.92a2 2 0 0 1 0 2.83L6.75 17ZM11.25 5 15 8.75',
});
export const EyeOpen = drawIcon({
  line: `M1.75 10C3.5 6.25 6.4 4.25 10 4.25s6.5 2 8.25 5.75c-1.75 3.75-4.65 5.75-8.25 5.75S3.5 13.75 1.75 10Z${circle(10, 10, 2.5)}`,
});
/**
 * The cut corner runs from 11 2.5 to 16 7.5, and the fold's line joins the same two points.
 */
export const File = drawIcon({
  line: 'M11 2.5H6a2 2 0 0 0-2 2v11a2 2 0 0 0 2 2h8a2 2 0 0 0 2-2v-8ZM11 2.5v3a2 2 0 0 0 2 2h3',
});
export const FilePickerIcon = File;
export const Flag = drawIcon({
  line: 'M4 17.5V3.75c4.5-3 7.5 3 12.5 0v8.75c-5 3-8-3-12.5 0',
  mirrorIn: 'rtl',
});
export const MessageFlag = Flag;
export const Folder = drawIcon({
  line: 'M2.5 5.75a2 2 0 0 1 2-2h3l2 2.25h6a2 2 0 0 1 2 2v6.25a2 2 0 0 1-2 2h-11a2 2 0 0 1-2-2Z',
});
export const Lightning = drawIcon({ line: 'M11.25 2.25 4 11.5h5.5l-.75 6.25L16 8.5h-5.5Z' });
/**
 * The second half is the first turned by 180 degrees about 10 10, with each relative step's sign
 * reversed. Change both together.
 */
export const Link = drawIcon({
  line: 'M8.5 11.5a3.5 3.5 0 0 0 4.95 0l2.8-2.8a3.5 3.5 0 0 0-4.95-4.95l-.9.9M11.5 8.5a3.5 3.5 0 0 0-4.95 0l-2.8 2.8a3.5 3.5 0 0 0 4.95 4.95l.9-.9',
});
export const Lock = drawIcon({ line: `${PADLOCK}M6.75 8.5V5.75a3.25 3.25 0 0 1 6.5 0V8.5` });
/**
 * The shackle starts on the body at the left and ends in the air at about 13 4.4, while that of
 * `Lock` comes down to 8.5 on both sides.
 */
export const Unlock = drawIcon({ line: `${PADLOCK}M6.75 8.5v-3a3.25 3.25 0 0 1 6.3-1.1` });
export const MapPin = drawIcon({
  line: `M4 8.25a6 6 0 0 1 12 0c0 4.25-3.6 7.6-6 9.5-2.4-1.9-6-5.25-6-9.5Z${circle(10, 8.25, 2.1)}`,
});
export const Megaphone = drawIcon({
  line: 'M8 6.25H5.25a2.75 2.75 0 0 0 0 5.5H8c3.25 0 6.25 1.25 8.75 3.25V3C14.25 5 11.25 6.25 8 6.25ZM6.5 11.75 7.75 17',
  mirrorIn: 'rtl',
});
export const Pin = drawIcon({
  line: 'M6.25 2.75h7.5M7.5 2.75V8l-2.75 3v1.5h10.5V11L12.5 8V2.75M10 12.5v5.25',
});
/**
 * The slash runs where x equals y. The pin's left side therefore starts again at 7.5 7.5 and its
 * base stops at 12.5 12.5, both on the slash.
 */
export const Unpin = drawIcon({
  line: 'M7.5 2.75h6.25M12.5 2.75V8l2.75 3v.5M7.5 7.5V8l-2.75 3v1.5h7.75M10 12.5v5.25M3.25 3.25l13.5 13.5',
});
export const PollIcon = drawIcon({
  line: 'M7.5 10.5H4a1 1 0 0 0-1 1v4a1 1 0 0 0 1 1h12a1 1 0 0 0 1-1v-7a1 1 0 0 0-1-1h-3.5M7.5 16.5v-12a1 1 0 0 1 1-1h3a1 1 0 0 1 1 1v12',
});
export const PollThumbnail = PollIcon;
/**
 * The handle starts on the lens: 8.75 + 6.25 × 0.707 is about 13.17. The test id here replaces a
 * caller's.
 */
export const Search = drawIcon({
  line: `${circle(8.75, 8.75, 6.25)}M13.17 13.17 17.5 17.5`,
  fixedWidth: true,
  mirrorIn: 'rtl',
  testID: 'search-icon',
});
/**
 * Both halves mirror each other about x 10, so it needs no `mirrorIn`.
 */
export const Shield = drawIcon({
  line: 'M10 2.5c2 1.4 4.1 2 6.25 2.1V9.5c0 4-2.5 6.6-6.25 8.25C6.25 16.1 3.75 13.5 3.75 9.5V4.6C5.9 4.5 8 3.9 10 2.5Z',
});
