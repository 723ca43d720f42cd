/*
 * Runs the call scenarios that are named on the command line, or all of them, and prints their
 * figures beside the aims. A scenario is a name, a title and a function that starts what it needs
 * and gives back figures; they run one after the other once the app is built. Groups are measured
 * by making a call and then comparing two readings of its links, and moving by changing a
 * network's address under a running call. A scenario that can't run here gets only its heading.
 * The exit code is 1 when an aim is missed or something throws.
 */
import { cpus, loadavg } from 'node:os';
import { setTimeout as sleep } from 'node:timers/promises';
import { setup as build } from '../../e2e/harness/buildOnce';
import { READY_TO_CALL } from '../../e2e/harness/callProbes';
import type { Member, Vinto } from '../../e2e/harness/Vinto';
import { HAS_COTURN, startCoturn } from '../../e2e/networks/coturn';
import { HAS_OWN_NETWORK, Network } from '../../e2e/networks/Network';
import { repeat } from '../app/page';
import { type Figure, isMissed, median, printFigure, printHeading } from '../app/table';
import { busyCamera } from './busyCamera';
import { connectBarePeers, lastIceServers, timeOfNoticing } from './inPage';
import { CAN_SPOIL_LINES, LINES, measureLine, measureTunnel } from './lines';
import { call, gather, linksOf, withServer } from './people';

/** A connection takes this long to find out how much the line carries. */
const WARMING_MS = 10_000;
const WATCHED_MS = 5000;
/** "About 1.5 Mbit/s": the caps count the media, and the packets' headers come on top. */
const UPLOAD_AIM_KBPS = 1700;

async function watchTraffic(members: Member[]) {
  await sleep(WARMING_MS);
  // The clock is read after the links, here and at the end, so the time that a reading takes is
  // counted in `seconds`.
  const [before, started] = [await linksOf(members), performance.now()];
  await sleep(WATCHED_MS);
  const [after, seconds] = [await linksOf(members), (performance.now() - started) / 1000];
  // Links are matched by their place in the list, so none may come or go between the two readings.
  // A count that rises from 300 to 450 in 5 s gives 30.
  const rates = (of: 'frames' | 'bytesSent') =>
    after.map((links, member) => links.map((link, at) => (link[of] - before[member]![at]![of]) / seconds));
  const frames = rates('frames').flat();
  // Bytes a second divided by 125 are kbit/s: three links with 60,000 each make 180,000, or 1440
  // kbit/s. The sum has no starting value, so a member without links makes it throw.
  return {
    frames: median(frames),
    fewestFrames: Math.min(...frames),
    lines: median(after.flat().map(({ lines }) => lines)),
    upload: Math.max(...rates('bytesSent').map((links) => links.reduce((sum, bytes) => sum + bytes) / 125)),
  };
}

/** While the call goes on without a picture or a sound, so that its pass for the relay holds. */
async function measureBare(vinto: Vinto, members: Member[]) {
  const iceServers = await members[0]!.page.evaluate(lastIceServers);
  for (const member of members)
    for (const device of ['camera', 'microphone']) await member.press(`Turn ${device} off`);
  const [bare] = await vinto.family(['Admin'], READY_TO_CALL);
  const firstPicture = await bare.page.evaluate(connectBarePeers, iceServers);
  const traffic = await watchTraffic([bare]);
  // Both ends are in the one page, so its sum holds two uploads: 3000 kbit/s there are 1500 for
  // each end.
  return { ...traffic, firstPicture, upload: traffic.upload / 2 };
}

async function measureGroup(vinto: Vinto, people: number): Promise<Figure[]> {
  const members = await gather(vinto, Array(people).fill({}));
  const firstPicture = await call(members);
  const traffic = await watchTraffic(members);
  // Only a call of two can be compared with the bare pair. This comes after the members' own
  // traffic is measured, because it turns their cameras off.
  const bare = people === 2 ? await measureBare(vinto, members) : undefined;
  // The median of the frames is rounded before it meets its aim, so 14.6 passes as 15. The worst
  // link is shown as it is.
  return [
    {
      name: 'from "accept" to the first picture',
      value: firstPicture,
      unit: 'ms',
      aim: 1000,
      bare: bare?.firstPicture,
    },
    {
      name: 'frames a second, median',
      value: Math.round(traffic.frames),
      aim: 15,
      moreIsBetter: true,
      bare: bare?.frames,
    },
    { name: '  on the worst link', value: traffic.fewestFrames, bare: bare?.fewestFrames },
    { name: 'lines, median', value: traffic.lines, bare: bare?.lines },
    {
      name: 'upload of the busiest, kbit/s',
      value: traffic.upload,
      aim: UPLOAD_AIM_KBPS,
      bare: bare?.upload,
    },
  ];
}

async function timeChange(network: Network, mover: Member, members: Member[]) {
  // Not awaited yet: it listens in the page while the address is changed below, and the pause
  // gives it time to get ready.
  const noticed = mover.page.evaluate(timeOfNoticing);
  await sleep(3000);
  const changed = Date.now();
  network.changeAddress();
  // What was under way is shown first.
  await sleep(300);
  const framesNow = async () => (await linksOf(members)).map(([link]) => link?.frames ?? 0);
  const frozen = await framesNow();
  // Each member's picture must gain at least three frames: one that stood at 200 is back at 203.
  while (!(await framesNow()).every((frames, at) => frames > frozen[at]! + 2)) await sleep(50);
  const back = Date.now();
  // If the page has noticed nothing by now, the time of the change stands in for it. The first
  // figure is then 0, and the whole wait falls to the second.
  const noticedAt = await Promise.race([noticed, sleep(0, changed)]);
  // An evaluation that is still open fails when its page closes, and that is of no interest here.
  noticed.catch(() => {});
  return [
    { name: `${mover.name}: from the change to noticing it`, value: noticedAt - changed, unit: 'ms' },
    { name: `${mover.name}: from then to both pictures`, value: back - noticedAt, unit: 'ms', aim: 4000 },
  ];
}

async function measureMoving(): Promise<Figure[]> {
  const networks = await repeat(2, () => Network.make());
  return withServer({ HOST: '0.0.0.0' }, async (vinto) => {
    const browsers = await repeat(2, (at) => networks[at]!.openBrowser(vinto.server.port, [busyCamera()]));
    const members = await gather(
      vinto,
      browsers.map((abroad) => ({ abroad })),
    );
    const firstPicture = await call(members);
    // The two move in turn within the same call, and each time both pictures must come back.
    const changes = await repeat(2, (at) => timeChange(networks[at]!, members[at]!, members));
    return [
      { name: 'from "accept" to the first picture', value: firstPicture, unit: 'ms', aim: 1000 },
      ...changes.flat(),
    ];
  }).finally(() => Promise.all(networks.map((network) => network.close())));
}

async function throughCoturn(people: number) {
  const coturn = await startCoturn('127.0.0.1');
  // The server learns of coturn through its environment. coturn stops only after the server has
  // closed, also after a failure.
  return withServer(coturn.env, (vinto) => measureGroup(vinto, people)).finally(coturn.stop);
}

/**
 * The name is what is typed on the command line, and canRun goes by it too.
 */
type Scenario = [name: string, title: string, measure: () => Promise<Figure[]>];

/**
 * Gives 2, coturn-2, 4, coturn-4, 6 and coturn-6, in the order in which they run.
 */
const SCENARIOS: Scenario[] = [2, 4, 6].flatMap((people): Scenario[] => [
  [
    `${people}`,
    `${people} people through the relay`,
    () => withServer({}, (vinto) => measureGroup(vinto, people)),
  ],
  [`coturn-${people}`, `${people} people through coturn`, () => throughCoturn(people)],
]);
// An entry added to LINES becomes a scenario by itself, under its key.
SCENARIOS.push(
  ['moving', 'two networks, and a change of address', measureMoving],
  ...Object.entries(LINES).map(([name, line]): Scenario => [name, line.title, () => measureLine(line)]),
  ['tunnel', 'a line on which nothing passes for a while', measureTunnel],
);

function canRun(name: string) {
  if (name === 'tunnel' || name in LINES) return CAN_SPOIL_LINES;
  // The plain groups need nothing special: for a name without "coturn" the last test is true.
  return name === 'moving' ? HAS_OWN_NETWORK : HAS_COTURN || !name.startsWith('coturn');
}

async function main(asked: string[]) {
  const known = SCENARIOS.map(([name]) => name);
  // A mistyped name ends the run before the build. No names at all pass, and then everything runs.
  if (!asked.every((name) => known.includes(name)))
    throw new Error(`The scenarios are: ${known.join(', ')}.`);
  await build();
  console.log(
    `The app in Chromium, with a busy camera; ${cpus().length} cores, load ${loadavg()[0]!.toFixed(1)}`,
  );
  console.log('"bare" is two plain peer connections in one page, without caps, on the same relay.\n');
  let misses = 0;
  // The order is that of the list, whatever the order on the command line.
  for (const [name, title, measure] of SCENARIOS.filter(
    ([name]) => asked.length === 0 || asked.includes(name),
  )) {
    printHeading(`${name}: ${title}${canRun(name) ? '' : ' (not possible here)'}`);
    const figures = canRun(name) ? await measure() : [];
    figures.forEach(printFigure);
    misses += figures.filter(isMissed).length;
  }
  console.log(`\nAims missed: ${misses}.`);
  process.exitCode = misses > 0 ? 1 : 0;
}

// Ends the process at once, even if something that a failed scenario started is still open.
main(process.argv.slice(2)).catch((error) => {
  console.error(error);
  process.exit(1);
});
