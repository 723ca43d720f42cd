import { cpus, loadavg } from 'node:os';
import { type FamilyName, type Stage, withFamily } from './families';
import { SLOWDOWN } from './page';
import { calling } from './scenarios/calling';
import { gallery } from './scenarios/gallery';
import { lifting } from './scenarios/lifting';
import { firstChats, firstLoad, firstPage, poorLine } from './scenarios/loading';
import { jump, opening, steadiness } from './scenarios/reading';
import { flingChats, flingMessages, memory } from './scenarios/scrolling';
import { typing } from './scenarios/typing';
import { type Figure, isMissed, printFigure, printHeading } from './table';

type Scenario = [title: string, family: FamilyName, measure: (stage: Stage) => Promise<Figure[]>];

const SLOWED = `slowed ${SLOWDOWN} times`;

const SCENARIOS: Record<string, Scenario> = {
  start: ['the first page, with an empty cache', 'manyChats', firstPage],
  size: ['the first load', 'threePeople', firstLoad],
  poor: ['the first screen over 400 kbit/s, with 300 ms to the server', 'threePeople', poorLine],
  chats: ['a list of 500 chats', 'manyChats', firstChats],
  'chats-fling': [`down through 500 chats, ${SLOWED}`, 'manyChats', flingChats],
  open: ['a chat of 100,000 messages', 'longHistory', opening],
  fling: [`back through 2,000 messages, ${SLOWED}`, 'longHistory', flingMessages],
  memory: ['against the distance scrolled', 'longHistory', memory],
  steady: ['movement of the row being read', 'longHistory', steadiness],
  jump: ['to a message 5,000 rows away', 'longHistory', jump],
  typing: [`8 keys a second, ${SLOWED}`, 'longHistory', typing],
  gallery: ['200 photos, full screen', 'longHistory', gallery],
  lift: ['a long press on a message', 'longHistory', lifting],
  calls: ['video calls through the relay', 'threePeople', calling],
};

async function main(asked: string[]) {
  const known = Object.keys(SCENARIOS);
  if (!asked.every((name) => known.includes(name)))
    throw new Error(`The scenarios are: ${known.join(', ')}.`);
  console.log(`Chromium at 390 × 844; ${cpus().length} cores, load ${loadavg()[0]!.toFixed(1)} at the start`);
  console.log('"bare" is the same measurement on plain elements, taken right afterwards.\n');
  let misses = 0;
  for (const name of asked.length > 0 ? asked : known) {
    const [title, family, measure] = SCENARIOS[name]!;
    await withFamily(family, async (stage) => {
      printHeading(`${name}: ${title}`);
      const figures = await measure(stage);
      figures.forEach(printFigure);
      misses += figures.filter(isMissed).length;
    });
  }
  console.log(`\nAims missed: ${misses}. Load ${loadavg()[0]!.toFixed(1)} at the end.`);
  process.exitCode = misses > 0 ? 1 : 0;
}

main(process.argv.slice(2)).catch((error) => {
  console.error(error);
  process.exit(1);
});
