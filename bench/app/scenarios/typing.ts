import { setTimeout as sleep } from 'node:timers/promises';
import type { Locator } from 'playwright';
import type { Stage } from '../families';
import { openLongChat, PAUSE_MS } from '../longChat';
import { devToolsOf, onBarePage, repeat, slowed, watch } from '../page';
import { watchTyping } from '../probes';
import { type Figure, spread } from '../table';

/** Quick thumbs, and out of step with the frames. */
const KEY_EVERY_MS = 123;
const SENTENCE = 'We walked all the way round the lake today, and the children found a frog.';
const MENTIONS = '@ann @ros @be @ott @cla @le @ma @pau @fel @nor @mi @sa';
/** A key that comes just after a frame has begun waits for the next, so the slowest are allowed two. */
const AIMS = [17, 34];
/** One sentence has too few keys: by where they fall between the frames, its median swings by half. */
const ROUNDS = 4;

/** Like real thumbs it doesn't wait for the page. */
async function timeRound(box: Locator, text: string) {
  const page = box.page();
  const devTools = await devToolsOf(page);
  await box.fill('');
  await sleep(PAUSE_MS);
  const end = await watch(page, watchTyping);
  await slowed(page, async () => {
    const presses: Promise<unknown>[] = [];
    for (const key of text) {
      presses.push(devTools.send('Input.dispatchKeyEvent', { key, text: key, type: 'keyDown' }));
      presses.push(devTools.send('Input.dispatchKeyEvent', { key, type: 'keyUp' }));
      await sleep(KEY_EVERY_MS);
    }
    await Promise.all(presses);
  });
  return { delays: await end(), isIntact: (await box.inputValue()) === text };
}

async function timeKeys(box: Locator, text: string) {
  const rounds = await repeat(ROUNDS, () => timeRound(box, text));
  return {
    delays: rounds.flatMap(({ delays }) => delays),
    isIntact: rounds.every(({ isIntact }) => isIntact),
  };
}

export async function typing({ reader }: Stage): Promise<Figure[]> {
  await openLongChat(reader);
  const plain = await timeKeys(reader.textBox, SENTENCE);
  const mentions = await timeKeys(reader.textBox, MENTIONS);
  await reader.sees(reader.page.getByTestId('suggestion-item'));
  const bare = await onBarePage(reader.page, '<textarea></textarea>', (page) =>
    timeKeys(page.locator('textarea'), SENTENCE),
  );
  return [
    ...spread('from a key to its letter', plain.delays, AIMS, bare.delays),
    ...spread('the same behind "@"', mentions.delays, AIMS, bare.delays),
    {
      name: 'texts with a lost or misplaced letter',
      value: [plain, mentions].filter(({ isIntact }) => !isIntact).length,
      aim: 0,
    },
  ];
}
