/*
 * Measures how fast the long chat opens, how fast a tap on a quote leads to its message, and how
 * far the rows being read move when something changes around them. Other members' messages and
 * edits go straight to the server, while the reader's page is watched. For steadiness, `movement`
 * wraps each change in a watch on one row, and the changes follow one another in the same open
 * chat. The request for older messages is held back, so that it is answered while the watch is
 * running.
 */
import { randomUUID } from 'node:crypto';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Page, Route } from 'playwright';
import type { MessageContent } from '../../../clients/protocol';
import type { Stage } from '../families';
import { CID, LIST, messagesOnScreen, NEWEST, openLongChat, PAUSE_MS, rowOf } from '../longChat';
import { repeat, watch } from '../page';
import { watchMovement, watchTapUntilShown } from '../probes';
import { type Figure, tries } from '../table';

const TRIES = 5;
const JUMP_ROWS = 5000;

/**
 * Speaks as the second person of the family. The id is made here, so that the caller can find the
 * message's row.
 */
async function say({ people, vinto }: Stage, content: MessageContent) {
  const id = randomUUID();
  await vinto.server.call(people[1]!, 'sendMessage', { cid: CID, content, id });
  return id;
}

export async function opening({ reader }: Stage): Promise<Figure[]> {
  return tries('from the tap to the first messages', await repeat(TRIES, () => openLongChat(reader)), 300);
}

export async function jump(stage: Stage): Promise<Figure[]> {
  const { page } = stage.reader;
  const delays = await repeat(TRIES, async (round) => {
    // Each round goes 100 rows farther back, from 5000 to 5400 behind the newest, so that it does
    // not aim at a message that an earlier round has already shown.
    const target = `seed-${NEWEST - JUMP_ROWS - 100 * round}`;
    const quote = await say(stage, { quoted_message_id: target, text: 'Do you remember?' });
    await openLongChat(stage.reader);
    const end = await watch(page, watchTapUntilShown, rowOf(target));
    await page.locator(rowOf(quote)).getByTestId('quoted-message').tap();
    return end();
  });
  return tries('from the tap on a quote to its message', delays, 300);
}

/** `change` gets the messages on screen, and settles once it can be seen to have arrived. */
async function movement(
  page: Page,
  name: string,
  change: (ids: string[]) => Promise<unknown>,
): Promise<Figure> {
  await sleep(PAUSE_MS);
  const ids = await messagesOnScreen(page);
  // Follows the row in the middle: of nine ids, the one at index 4. Should that row leave the
  // document, its top counts as Infinity and so does the movement.
  const end = await watch(page, watchMovement, rowOf(ids[ids.length >> 1]!));
  await change(ids);
  // The watch goes on for a while after the change, to catch a row that is moved late.
  await sleep(PAUSE_MS);
  return { name, value: await end(), unit: 'px', aim: 2 };
}

/** A picture's place is reserved before it loads, so it is an edit that makes a row grow by one. */
async function addPicture({ people, reader, vinto: { server } }: Stage, id: string) {
  const { messages } = await server.call(reader.account, 'queryMessages', { cid: CID, limit: 300 });
  const picture = messages.flatMap(({ attachments }) => attachments ?? []).slice(0, 1);
  // The edit is made in the name of whoever wrote the message. That one must be among the 300
  // fetched, or no author is found.
  const author = people.find((person) => person.id === messages.find((each) => each.id === id)?.user_id)!;
  await server.call(author, 'updateMessage', {
    content: { attachments: picture, text: 'Look!' },
    message_id: id,
  });
  await reader.page.locator(rowOf(id)).getByText('Look!').waitFor({ state: 'attached' });
}

export async function steadiness(stage: Stage): Promise<Figure[]> {
  const { page } = stage.reader;
  await openLongChat(stage.reader);
  const heldBack: Route[] = [];
  // Keeps each request without answering it. The first change below lets the first of them go,
  // after `movement` has paused and begun to watch.
  await page.route('**/queryMessages', (route) => void heldBack.push(route));
  await page.locator(LIST).hover();
  await page.mouse.wheel(0, -900);
  // The entries are awaited in order, so no two changes overlap in one watch.
  return [
    await movement(page, 'a page arrives above', () =>
      Promise.all([page.waitForResponse('**/queryMessages'), heldBack[0]?.continue()]),
    ),
    await movement(page, 'a message arrives below', async () => {
      await say(stage, { text: 'Anyone there?' });
      // The unread count tells that the message has arrived, as its row is below what the reader
      // sees.
      await page.getByTestId('unread-count').waitFor();
    }),
    await movement(page, 'a row above gets a picture', (ids) => addPicture(stage, ids[0]!)),
    await movement(page, 'a row below gets a picture', (ids) => addPicture(stage, ids.at(-1)!)),
  ];
}
