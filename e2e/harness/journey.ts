import { afterAll, afterEach, beforeAll, expect } from 'vitest';
import type { TestServerOptions } from '../../server/testing';
import { findChromium, findWindowless, NO_GRAPHICS_CARD } from '../../testing/chromium.mjs';
import type { Person } from './Person';
import { Vinto } from './Vinto';

/**
 * A fresh server and browser for the calling test file, or `describe` block. An error on any page fails the test,
 * and a failed test leaves a screenshot of every open page.
 */
export function setUpJourney(options?: TestServerOptions, browserArguments: string[] = []): Vinto {
  const vinto = new Vinto();
  // Only the whole browser has what calls and recordings need.
  const program = options?.relay || browserArguments.length > 0 ? findChromium() : findWindowless();
  beforeAll(() => vinto.start(options, [...NO_GRAPHICS_CARD, ...browserArguments], program));
  afterAll(() => vinto.close());
  afterEach(async ({ task }) => {
    if (task.result?.state === 'fail') {
      const folder = `failed/${task.name.replace(/\W+/g, '-').slice(0, 80)}`;
      await Promise.allSettled(
        vinto.people.map((person, at) => person.screenshot(`${folder}/${at}-${person.name}`)),
      );
    }
    vinto.checkPageErrors();
  });
  return vinto;
}

/** Waits until the text box of the open chat holds exactly this. */
export const expectInBox = (person: Person, text: string) =>
  expect.poll(() => person.textBox.inputValue(), { timeout: 20_000 }).toBe(text);
