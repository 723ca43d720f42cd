import { cdp, commands } from 'vitest/browser';
import type { MouseStep as Step } from './commands';

type Point = readonly [x: number, y: number];

export type Pointer = 'finger' | 'mouse';

const TOUCH_EVENTS = { down: 'touchStart', move: 'touchMove', up: 'touchEnd' } as const;
const MOVES = 12;
const RESTING_MOVES = 22;

function touch([x, y, action]: Step) {
  // The page under test is an iframe, which the runner may have scaled down.
  const frame = window.frameElement!.getBoundingClientRect();
  const scale = frame.width / window.innerWidth;
  return cdp().send('Input.dispatchTouchEvent', {
    touchPoints: action === 'up' ? [] : [{ x: frame.x + x * scale, y: frame.y + y * scale }],
    type: TOUCH_EVENTS[action ?? 'move'],
  });
}

async function finger(...steps: Step[]) {
  for (const step of steps) await touch(step);
}

/**
 * Drags with a real pointer and comes to rest before it lets go, so that the distance decides and not the
 * machine's speed. `whileHeld` runs just before the release.
 */
export async function drag(pointer: Pointer, from: Point, to: Point, whileHeld?: () => unknown) {
  const go: typeof finger = pointer === 'finger' ? finger : commands.mouse;
  const moves = pointer === 'finger' ? MOVES : 2;
  const [[fromX, fromY], [x, y]] = [from, to];
  const pointAfter = (move: number): Step => [
    fromX + ((x - fromX) * move) / moves,
    fromY + ((y - fromY) * move) / moves,
  ];
  // Had the first move of a mouse to wait, a busy machine would make a long press of it.
  await go([fromX, fromY, 'down'], pointAfter(1));
  try {
    for (let move = 2; move <= moves; move++) await go(pointAfter(move));
    // Speed is judged from the last twenty moves, and a move to the same point is not sent.
    const rests = pointer === 'finger' ? RESTING_MOVES : 3;
    for (let rest = 1; rest <= rests; rest++) await go([x + rest / 100, y + rest / 100]);
    await whileHeld?.();
  } finally {
    await go([x, y, 'up']);
  }
}

/** A real finger lets go in full motion. Where the two points are one, it taps. `whileHeld` runs before it moves. */
export async function flick([fromX, fromY]: Point, [x, y]: Point, whileHeld?: () => unknown) {
  if (fromX === x && fromY === y && !whileHeld) {
    // Had it to wait for frames, a busy machine would make a long press of it.
    await finger([x, y, 'down'], [x, y, 'up']);
    return;
  }
  await finger([fromX, fromY, 'down']);
  await whileHeld?.();
  for (const share of [0.2, 0.5, 1]) {
    await finger([fromX + (x - fromX) * share, fromY + (y - fromY) * share]);
    // Moves within one frame come as one, and the first only tells that there is a drag.
    await new Promise(requestAnimationFrame);
  }
  await finger([x, y, 'up']);
}
