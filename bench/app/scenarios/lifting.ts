/*
 * Lifts messages out of the long chat with a held finger and puts them back with a tap beside
 * them, first at full speed and then slowed. Each round gives the delay beyond the holding time,
 * and the frames of both movements in one list. The same rate is applied to a fading bare page,
 * which shows what the machine can do at that moment. Within a round the order matters: each watch
 * must be listening before the touch that it waits for.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright';
import type { Stage } from '../families';
import { fingerOn } from '../finger';
import { messagesOnScreen, openLongChat, PAUSE_MS, rowOf } from '../longChat';
import { ask, byTestId, onBarePage, repeat, SLOWDOWN, slowed, watch } from '../page';
import { framesOfFade, watchLift, watchPuttingBack } from '../probes';
import { type Figure, spread, tries } from '../table';

const LIFTS = 7;
/** How long the toolkit lets a finger rest before it calls that a long press. */
const HOLD_MS = 500;
/**
 * How long frames are collected once the lifted message has been painted. It also sets the length
 * of the bare fade: 7 lifts of 300 ms make 2100 ms.
 */
const RISE_MS = 300;
const BUBBLE = byTestId('message-content-wrapper');
const BACKDROP = byTestId('message-overlay-backdrop');
const BARE_BACKDROP = '<main style="height: 100vh; background: gray"></main>';

async function liftAndPutBack(page: Page, id: string) {
  const finger = await fingerOn(page);
  const { height, width, x, y } = (await page.locator(`${rowOf(id)} ${BUBBLE}`).boundingBox())!;
  const endLift = await watch(
    page,
    watchLift,
    `${byTestId('message-overlay-message')} ${BUBBLE}`,
    HOLD_MS,
    RISE_MS,
  );
  // In the middle of the bubble's width and 12 pixels above its lower edge.
  await finger.down({ x: x + width / 2, y: y + height - 12 });
  // Settles only after the rise has been watched, so the finger stays down until then.
  const { delay, frames: up } = await endLift();
  await finger.up();
  await sleep(PAUSE_MS / 2);

  const endPuttingBack = await watch(page, watchPuttingBack, BACKDROP);
  // A tap in the corner of the screen. Its `touchend` starts the second watch, which runs until
  // the backdrop has left the document.
  await page.touchscreen.tap(4, 4);
  const down = await endPuttingBack();
  await sleep(PAUSE_MS / 2);
  return { delay, frames: [...up, ...down] };
}

export async function lifting({ reader }: Stage): Promise<Figure[]> {
  const { page } = reader;
  const figures: Figure[] = [];
  for (const rate of [1, SLOWDOWN]) {
    await openLongChat(reader);
    // Leaves out the first message on screen. The rounds wrap around the others: with five ids,
    // round 5 takes the first of them again. At least two messages must be on screen, or there is
    // no id to take.
    const ids = (await messagesOnScreen(page)).slice(1);
    const lifts = await slowed(
      page,
      () => repeat(LIFTS, (round) => liftAndPutBack(page, ids[round % ids.length]!)),
      rate,
    );
    const bare = await onBarePage(page, BARE_BACKDROP, (barePage) =>
      slowed(barePage, () => ask(barePage, framesOfFade, 'main', LIFTS * RISE_MS), rate),
    );
    const how = rate === 1 ? 'at full speed' : `slowed ${rate} times`;
    figures.push(
      ...tries(
        `${how}: until it is lifted`,
        lifts.map(({ delay }) => delay),
        100,
      ),
      ...spread(
        '  frame on the way up and down',
        lifts.flatMap(({ frames }) => frames),
        [17, 34],
        bare,
      ),
    );
  }
  return figures;
}
