import axe from 'axe-core';
import type { Locator } from 'playwright';
import { expect } from 'vitest';
import type { Person } from './Person';

const GRAVE = ['serious', 'critical'];

/** Findings that stay, each for its reason. */
const ACCEPTED = [
  // The theme's own red, on the dark menu: 4 to 1.
  /^color-contrast: .*foreground color: #fc526a, background color: #323232/s,
  // The button keeps its name while the count on it changes; a screen reader has the count as its description.
  /^label-content-name-mismatch: <button aria-label="People"/,
  // A person's row in the details is named after them, and not after the initials in their picture.
  /^label-content-name-mismatch: <button aria-label="(Select [^"]+|[^"]+, (Online|Offline|Last seen [^"]+))"/,
];

async function graveFindings({ page }: Person) {
  // The page's content policy would refuse a script element.
  if (await page.evaluate(() => !('axe' in window))) await page.evaluate(axe.source);
  const { violations } = await page.evaluate(() =>
    (window as unknown as { axe: typeof axe }).axe.run({ resultTypes: ['violations'] }),
  );
  const plain = (html: string) => html.replace(/ (class|style)="[^"]*"/g, '');
  return violations
    .flatMap(({ id, nodes }) =>
      nodes
        .filter(({ impact }) => GRAVE.includes(impact!))
        .map(({ failureSummary, html }) => `${id}: ${plain(html)}\n${failureSummary}`),
    )
    .filter((finding) => !ACCEPTED.some((pattern) => pattern.test(finding)));
}

/**
 * Once `what` shows, axe-core finds nothing serious on the page. It looks again while something still fades in or
 * loads, for which the page needs the pauses.
 */
export async function expectAccessible(person: Person, what: string | RegExp | Locator) {
  await person.sees(what);
  const pauses = { interval: 500, timeout: 20_000 };
  await expect.poll(() => graveFindings(person), { message: `With ${what}`, ...pauses }).toEqual([]);
}
