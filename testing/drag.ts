import { cdp, commands } from 'vitest/browser';

type Point = readonly [x: number, y: number];
type Step = (x: number, y: number, action?: 'down' | 'up') => Promise<unknown>;

export type Pointer = 'finger' | 'mouse';

const TOUCH_EVENTS = { down: 'touchStart', move: 'touchMove', up: 'touchEnd' } as const;
const MOVES = 12;
const RESTING_MOVES = 22;

const finger: Step = (x, y, action) => {
  // The page under test is an iframe, which the runner may have scaled down.
  const frame = window.frameElement!.getBoundingClientRect();
  const scale = frame.width / window.innerWidth;
  return cdp().send('Input.dispatchTouchEvent', {
    touchPoints: action === 'up' ? [] : [{ x: frame.x + x * scale, y: frame.y + y * scale }],
    type: TOUCH_EVENTS[action ?? 'move'],
  });
};

/**
 * Drags with a real pointer and comes to rest before it lets go, so that the distance decides and not the
 * machine's speed. `whileHeld` runs just before the release.
 */
export async function drag(pointer: Pointer, from: Point, to: Point, whileHeld?: () => unknown) {
  const step: Step = pointer === 'finger' ? finger : commands.mouse;
  const [[fromX, fromY], [x, y]] = [from, to];
  await step(fromX, fromY, 'down');
  try {
    const moves = pointer === 'finger' ? MOVES : 2;
    for (let move = 1; move <= moves; move++) {
      await step(fromX + ((x - fromX) * move) / moves, fromY + ((y - fromY) * move) / moves);
    }
    // Speed is judged from the last twenty moves, and a move to the same point is not sent.
    const rests = pointer === 'finger' ? RESTING_MOVES : 3;
    for (let rest = 1; rest <= rests; rest++) await step(x + rest / 100, y + rest / 100);
    await whileHeld?.();
  } finally {
    await step(x, y, 'up');
  }
}

/** A real finger lets go in full motion. Where the two points are one, it taps. `whileHeld` runs before it moves. */
export async function flick([fromX, fromY]: Point, [x, y]: Point, whileHeld?: () => unknown) {
  if (fromX === x && fromY === y && !whileHeld) {
    // Had it to wait for frames, a busy machine would make a long press of it.
    await finger(x, y, 'down');
    await finger(x, y, 'up');
    return;
  }
  await finger(fromX, fromY, 'down');
  await whileHeld?.();
  for (const share of [0.2, 0.5, 1]) {
    await finger(fromX + (x - fromX) * share, fromY + (y - fromY) * share);
    // Moves within one frame come as one, and the first only tells that there is a drag.
    await new Promise(requestAnimationFrame);
  }
  await finger(x, y, 'up');
}
