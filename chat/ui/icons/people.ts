/*
 * Defines the icons for people, faces and message bubbles. Heads, shoulders, eyes and mouths are
 * shared fragments joined into longer path data, which works because each starts with its own
 * absolute move.
 */
import { drawIcon, drawOutline } from './drawIcon';
import { circle, dot, RING } from './shapes';

const HEAD = circle(8, 6.5, 3.25);
const PERSON = `${HEAD}M2 16.75c.8-2.7 3-4.25 6-4.25s5.2 1.55 6 4.25`;
const EYES = dot(7.4, 8.25) + dot(12.6, 8.25);
const MOUTH = 'M7 12.1a3.6 3.6 0 0 0 6 0';

/**
 * Only the left half of the shoulders is drawn. It ends at x 8, clear of the ring, which starts at
 * 14.5 - 3.6 = 10.9.
 */
export const BlockUser = drawIcon({
  line: `${HEAD}M2 16.75c.8-2.7 3-4.25 6-4.25${circle(14.5, 14, 3.6)}M12 11.5l5 5`,
  mirrorIn: 'rtl',
});
/**
 * As an outline it shows no line until a caller passes `stroke`, and `fill` paints the bubble's
 * inside.
 */
export const MessageBubbleEmpty = drawOutline({
  line: 'M6.3 16.52a7.5 7.5 0 1 0-2.82-2.82L2.5 17.5Z',
  mirrorIn: 'rtl',
});
/**
 * The ring runs three quarters round, leaving the upper right free for the plus.
 */
export const MoreEmojis = drawIcon({
  line: `M17.5 10A7.5 7.5 0 1 1 10 2.5${MOUTH}M16 1.75v4.5M13.75 4h4.5`,
  solid: EYES,
});
export const PeopleIcon = drawIcon({
  line: `${circle(7.5, 6.75, 3)}M2 16.25c.7-2.4 2.7-3.75 5.5-3.75s4.8 1.35 5.5 3.75M13.25 3.95a3 3 0 0 1 0 5.6M15 12.85c1.5.6 2.5 1.7 3 3.4`,
});
export const Smile = drawIcon({ line: RING + MOUTH, solid: EYES });
export const ThreadReply = drawIcon({
  line: 'M10.3 16.875a7.19 7.19 0 1 0-7.175-7.175v7.175ZM7.5 8.75h5.3125M7.5 11.25h5.3125',
  fixedWidth: true,
  mirrorIn: 'rtl',
});
/**
 * The bubble's line stops short on both sides of the filled dot, so the two do not touch.
 */
export const UnreadIndicator = drawIcon({
  line: 'M10.75 2.54A7.5 7.5 0 0 0 3.48 13.7L2.5 17.5l3.8-.98A7.5 7.5 0 0 0 17.46 9.25',
  solid: circle(15.25, 4.75, 2.6),
  mirrorIn: 'rtl',
});
export const UserAdd = drawIcon({ line: `${PERSON}M13.5 9h5M16 6.5v5`, mirrorIn: 'rtl' });
export const UserDelete = drawIcon({ line: `${PERSON}M13.75 9h4.5`, mirrorIn: 'rtl' });
