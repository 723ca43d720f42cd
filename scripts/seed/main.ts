/*
 * Fills an empty data folder with a made-up family, so that the server can be tried by hand. It
 * takes the numbers from the command line, refuses a folder that already has a database, lets
 * `seedFamily` do the work and prints how to sign in. A failure ends in its message and exit code
 * 1.
 */
import { existsSync } from 'node:fs';
import path from 'node:path';
import { parseArgs } from 'node:util';
import { DATABASE_FILE } from '../../server/core/dataFolder';
import { seedFamily } from './seedFamily';

function count(name: string, text: string, least: number) {
  if (!/^\d+$/.test(text) || Number(text) < least)
    throw new Error(`--${name} takes a whole number from ${least}.`);
  return Number(text);
}

async function main() {
  const { values } = parseArgs({
    options: {
      people: { type: 'string', default: '12' },
      chats: { type: 'string', default: '30' },
      messages: { type: 'string', default: '20000' },
    },
  });
  const dataFolder = path.resolve(process.env.VINTO_DATA || 'data');
  if (existsSync(path.join(dataFolder, DATABASE_FILE))) {
    throw new Error(`${dataFolder} already holds a circle. Name an empty folder in VINTO_DATA.`);
  }
  // The counts are checked while this argument is built, so a bad one throws before anything is
  // written.
  const [admin] = await seedFamily({
    dataFolder,
    people: count('people', values.people, 2),
    chats: count('chats', values.chats, 1),
    messages: count('messages', values.messages, 0),
  });
  console.log(
    `Filled ${dataFolder}. Start Vinto on it and sign in as the admin, ${admin?.name}, with the setup key.`,
  );
  console.log('"People" hands out a code for anyone else. What was read goes after 12 hours, as always.');
}

main().catch((error) => {
  console.error(error.message);
  process.exit(1);
});
