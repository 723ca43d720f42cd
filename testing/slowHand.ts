import { vi } from 'vitest';
import type { Locator } from 'vitest/browser';
import { flick } from './drag';

type Place = readonly [x: number, y: number];

function middleOf(element: Element): Place {
  const { height, width, x, y } = element.getBoundingClientRect();
  return [x + width / 2, y + height / 2];
}

/** A finger that taps so many milliseconds after its last tap, however long a busy machine takes. Gives the place. */
export function slowHand() {
  // A whole number: added to a fraction, 600 and 400 can make a little less than a second.
  let time = Math.round(performance.now());
  vi.spyOn(Event.prototype, 'timeStamp', 'get').mockImplementation(() => time);
  return async function tap(what: Locator | Place, pauseMs = 0) {
    time += pauseMs;
    const place = 'element' in what ? middleOf(what.element()) : what;
    // It comes after the release, also where it counts for nothing.
    const click = new Promise((resolve) =>
      window.addEventListener('click', () => setTimeout(resolve), { capture: true, once: true }),
    );
    await flick(place, place);
    await click;
    return place;
  };
}
