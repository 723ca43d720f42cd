/*
 * Times how fast a client without a connection gets its chat list from a store on disk. fillStore
 * sends the messages through a server, lets one connected client load the whole list and flushes
 * it to the file; each later start opens the same file with the connection down. A client is
 * killed before the next one takes the file. The runs become figures with a goal each, and one
 * missed goal fails the process.
 */
import { ChannelPaginator, type DravelChat } from '../../clients/chat';
import { RealFamily } from '../../clients/chat/testing/realFamily';
import { startStored } from '../../clients/chat/testing/startStored';
import { StoreFile } from '../../testing/offlineStore';
import { type Figure, isMissed, printFigure, printHeading, tries } from '../app/table';

// How long a client without a connection takes from its start until a list holds its stored chats. Drawing is left to
// `bench:app`: only the rows on screen are drawn, however many there are.

const CHATS = 500;
const MESSAGES = 25;
const STARTS = 7;

const family = await RealFamily.start();
const file = new StoreFile();
const { server } = family;
const people = [await server.admin('Ann'), await server.admit('Ben'), await server.admit('Cleo')];
const ann = people[0]!;

function listOf(client: DravelChat) {
  const paginator = new ChannelPaginator({ client, id: 'chats' });
  client.channelManager.insertPaginator({ paginator });
  client.channelManager.registerSubscriptions();
  return paginator;
}

/**
 * The messages of a chat go out together, so the order in which they arrive is not fixed. Senders
 * take turns: message 4 of chat 7 has the id 7-4 and comes from Ben, since 4 % 3 is 1.
 */
async function fillChat(number: number) {
  const member_ids = people.map(({ id }) => id);
  const chat = { id: `chat-${number}`, name: `Chat ${number}`, member_ids, message_limit: 0 };
  const { cid } = (await server.call(ann, 'watchChannel', chat)).channel;
  await Promise.all(
    Array.from({ length: MESSAGES }, (_, index) =>
      server.call(people[index % people.length]!, 'sendMessage', {
        cid,
        id: `${number}-${index}`,
        content: { text: `Message ${index}, about as long as what a family writes in passing.` },
      }),
    ),
  );
}

async function fillStore() {
  for (let number = 0; number < CHATS; number++) await fillChat(number);
  const { client, connected, db } = await startStored(family, file, ann);
  await connected;
  const list = listOf(client);
  // Each start waits for all 500 chats, so the list is read to its end before the store is
  // flushed.
  while (list.state.getLatestValue().hasMoreTail) await list.toTail();
  await db.flush();
  await file.kill(client);
}

async function start() {
  const began = performance.now();
  const { client, db } = await startStored(family, file, ann, { isDown: true });
  const { state } = listOf(client);
  // Checked without a wait in between: the top has to be there as soon as the list is made.
  if (!state.getLatestValue().items?.length) throw new Error('The store brought no chats.');
  const top = performance.now() - began;
  await new Promise<void>((resolve) => state.subscribe(({ items }) => items?.length === CHATS && resolve()));
  const all = performance.now() - began;
  await db.flush();
  // The flush before has dealt with what the start changed, so this one times the search for
  // changes rather than the writing.
  const looking = performance.now();
  await db.flush();
  const look = performance.now() - looking;
  await file.kill(client);
  return { top, all, look };
}

try {
  await fillStore();
  const runs = [];
  for (let count = 0; count < STARTS; count++) runs.push(await start());
  const figures: Figure[] = [
    ...tries(
      'the list shows its top',
      runs.map(({ top }) => top),
      300,
    ),
    ...tries(
      'it holds every chat',
      runs.map(({ all }) => all),
      300,
    ),
    ...tries(
      'finding what has changed, before each write',
      runs.map(({ look }) => look),
      16,
    ),
  ];
  printHeading(`${CHATS} stored chats of ${MESSAGES} messages, no connection`);
  for (const figure of figures) printFigure(figure);
  // Sets the code instead of exiting, so that the cleanup below still runs.
  if (figures.some(isMissed)) process.exitCode = 1;
} finally {
  await family.close();
  file.remove();
}
