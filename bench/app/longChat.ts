import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright';
import type { Member } from '../../e2e/harness/Vinto';
import { FAMILIES } from './families';
import { ask, byTestId, watch } from './page';
import { idsOnScreen, watchTapUntilShown } from './probes';

const ROW_PREFIX = 'message-list-item-';
/** A person looks at a screen before acting on it. */
export const PAUSE_MS = 1000;

export const CID = 'messaging:group-0';
export const NEWEST = FAMILIES.longHistory.messages - 1;
export const LIST = byTestId('message-flat-list');
export const ROW = `[data-testid^="${ROW_PREFIX}"]`;

export const rowOf = (id: string) => byTestId(ROW_PREFIX + id);

/** From the top down. */
export const messagesOnScreen = async (page: Page) =>
  (await ask(page, idsOnScreen, ROW)).map((id) => id.slice(ROW_PREFIX.length));

/** Loads the app anew, so that nothing is left of an earlier visit. Gives the time from the tap to the messages. */
export async function openLongChat({ page }: Member) {
  await page.reload();
  const chat = page.getByTestId('channel-preview-button');
  await chat.waitFor();
  await sleep(PAUSE_MS);
  const end = await watch(page, watchTapUntilShown, ROW);
  await chat.tap();
  const delay = await end();
  await sleep(PAUSE_MS);
  return delay;
}
