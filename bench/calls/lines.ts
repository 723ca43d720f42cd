/*
 * Measures calls over lines that are slow, lossy or dead for a while. On the spoilt lines a plain
 * WebRTC pair suffers the same faults beside Vinto's, while the dead line is tried with Vinto
 * alone. Both kinds of pair stand behind one interface, so the same routines connect them, listen
 * and time their recovery. The good end comes first in each pair and the bad one second, and much
 * of the code leans on that order. withPairs sets up the networks, the relay and the server, hands
 * out functions that open the pairs, and clears up at the end.
 */
import { once } from 'node:events';
import type { AddressInfo } from 'node:net';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright';
import { WebSocketServer } from 'ws';
import { READY_TO_CALL, readLinks, tileOf } from '../../e2e/harness/callProbes';
import type { Member, Vinto } from '../../e2e/harness/Vinto';
import { type Faults, HAS_WIREFILTER } from '../../e2e/networks/BadWire';
import { HAS_COTURN, startCoturn } from '../../e2e/networks/coturn';
import { HAS_OWN_NETWORK, Network, SERVER_IP } from '../../e2e/networks/Network';
import { startRelay } from '../../server/relay/startRelay';
import { repeat, watch } from '../app/page';
import { watchFirstPicture, watchPress } from '../app/probes';
import { type Figure, median } from '../app/table';
import { busyCamera } from './busyCamera';
import { prepareBareEnd } from './inPage';
import { gather, withServer } from './people';
import { HAS_SPEECH, talking } from './voices';

/**
 * Where this is false, main.ts prints only the headings of the scenarios that need a spoilt line.
 */
export const CAN_SPOIL_LINES = HAS_OWN_NETWORK && HAS_COTURN && HAS_WIREFILTER && HAS_SPEECH;

interface BadLine {
  title: string;
  faults: Faults;
}

/** One of the two has it; the other's is good. */
export const LINES: Record<string, BadLine> = {
  far: { title: 'a round trip of 200 ms', faults: { delayMs: 100 } },
  lossy: { title: 'one packet in ten is lost', faults: { lossPercent: 10 } },
  cellar: { title: 'an upload of 300 kbit/s', faults: { uploadKbps: 300 } },
  narrow: { title: 'an upload of 100 kbit/s', faults: { uploadKbps: 100 } },
  train: {
    title: 'delay, jitter, loss and 500 kbit/s',
    faults: { delayMs: 150, jitterMs: 50, lossPercent: 3, uploadKbps: 500 },
  },
};

const CALLS = 3;
/** Long enough for what a full upload brings down by and by. */
const WATCHED_MS = 60_000;
/**
 * Also what is reported, more or less, when the picture doesn't recover: a figure near 60,000 ms
 * means that the waiting was given up.
 */
const LONGEST_WAIT_MS = 60_000;
const GOOD_LINES = 360;

/** Two pages that call each other. The second has the bad line. */
interface Pair {
  /**
   * The good end first. timeOfRecovery and tryLine read only that one's link, which shows what
   * arrives from the bad end.
   */
  pages: Page[];
  /**
   * The second page's, which is spoilt, cut and mended while the pair is in a call.
   */
  network: Network;
  /** Gives the time until both show a picture. */
  connect(): Promise<number>;
  hangUp(): Promise<unknown>;
  /**
   * Whether the call is gone at either end though nobody hung up.
   */
  isOver(): Promise<boolean>;
}

/**
 * The order counts: openBrowsers hands on the second as the one to spoil.
 */
const makeNetworks = async () => [await Network.make(), await Network.makeWithBadWire()] as const;

async function openBrowsers(networks: Awaited<ReturnType<typeof makeNetworks>>, serverPort: number) {
  const browsers = await repeat(2, (at) =>
    networks[at]!.openBrowser(serverPort, [busyCamera(), talking(at === 0 ? 'en+f2' : 'en+m3')]),
  );
  return { network: networks[1], browsers };
}

type Opened = Awaited<ReturnType<typeof openBrowsers>>;

async function vintoPair(vinto: Vinto, { network, browsers }: Opened): Promise<Pair> {
  const members = await gather(
    vinto,
    browsers.map((abroad) => ({ abroad })),
  );
  // gather keeps the order of its options, so ann has the good line and ben the bad one.
  const [ann, ben] = members as [Member, Member];
  const overlays = members.map(({ page }) => page.getByTestId('call-overlay'));
  return {
    pages: members.map(({ page }) => page),
    network,
    async connect() {
      await ann.press('Video call');
      await ben.sees(ben.page.getByLabel('Accept call'));
      await sleep(1000);
      const pressed = await watch(ben.page, watchPress);
      // Both watches begin before the press, so that no picture comes unseen. Each gives a
      // function that is awaited later for the time.
      const shown = [
        await watch(ann.page, watchFirstPicture, `${tileOf(ben.account.id)} video`),
        await watch(ben.page, watchFirstPicture, `${tileOf(ann.account.id)} video`),
      ];
      await ben.press('Accept call');
      const times = await Promise.all(shown.map((end) => end()));
      // The later picture counts: with a press at 5000 and pictures at 5400 and 5900 it gives 900.
      return Math.max(...times) - (await pressed());
    },
    async hangUp() {
      await ann.press('Hang up');
      // Waits for both ends, so that the next call doesn't begin while one of them still shows the
      // old.
      await Promise.all(overlays.map((overlay) => overlay.waitFor({ state: 'detached' })));
    },
    // The overlay goes with the call, so a count of 0 at one end is enough.
    isOver: async () => (await Promise.all(overlays.map((overlay) => overlay.count()))).includes(0),
  };
}

/** Its origin may use the devices, and its content policy would forbid the signalling. */
async function openBarePage({ browser, origin }: Opened['browsers'][number]) {
  const profile = await browser.newContext({ permissions: ['camera', 'microphone'], bypassCSP: true });
  // An init script runs at each load, before any script of the page.
  await profile.addInitScript(`window.__name = (f) => f; (${READY_TO_CALL.firstRun})()`);
  const page = await profile.newPage();
  // The manifest gives the page the right origin without starting the app in it.
  await page.goto(`${origin}/manifest.webmanifest`);
  return page;
}

/** Signalled over the same lines, as Vinto's phones are. */
async function barePair({ network, browsers }: Opened, iceServers: RTCIceServer[]): Promise<Pair> {
  // Port 0 lets the system choose a free one, which is known only once the server listens.
  const signalling = new WebSocketServer({ host: SERVER_IP, port: 0 });
  await once(signalling, 'listening');
  signalling.on('connection', (socket) =>
    socket.on('message', (signal) => {
      // To everyone but the sender. ws hands over a Buffer, and as a string it reaches the page as
      // text that JSON.parse can take.
      for (const other of signalling.clients) if (other !== socket) other.send(String(signal));
    }),
  );
  const address = `ws://${SERVER_IP}:${(signalling.address() as AddressInfo).port}`;
  const pages = await repeat(2, async (at) => {
    const page = await openBarePage(browsers[at]!);
    // Comes back only when the page's socket is open, so the server can stop taking new ones
    // below.
    await page.evaluate(prepareBareEnd, [address, iceServers] as [string, RTCIceServer[]]);
    return page;
  });
  // Both keep their sockets, and nothing else holds up the end.
  signalling.close();
  return {
    pages,
    network,
    async connect() {
      const started = Date.now();
      await pages[1]!.evaluate(() => window.bare.connect());
      // The other end replaces its firstPicture only when the offer arrives. Read at once, it
      // would still be the 0 from the beginning or the time of the call before.
      await sleep(500);
      const times = await Promise.all(pages.map((page) => page.evaluate(() => window.bare.firstPicture)));
      return Math.max(...times) - started;
    },
    // Nothing to do: the next `connect` closes the old connection at both ends.
    hangUp: async () => {},
    isOver: async () => false,
  };
}

/**
 * Only the last link of each page, as the calls before may have left theirs in the list. It is
 * undefined where there is none, and those who read it then count 0.
 */
const linksOf = ({ pages }: Pair) =>
  Promise.all(pages.map(async (page) => (await page.evaluate(readLinks)).at(-1)));

/** The share of the sound that is heard at the worse end. */
async function listen(pair: Pair) {
  const before = await linksOf(pair);
  await sleep(WATCHED_MS);
  const after = await linksOf(pair);
  const heard = after.map((link, at) => {
    const since = (of: 'samples' | 'lostSamples') => (link?.[of] ?? 0) - (before[at]?.[of] ?? 0);
    // Of 2,880,000 new samples with 144,000 lost, 0.95 was heard. An end that got no new samples
    // has heard nothing, and the test also keeps the division from 0 by 0.
    return since('samples') > 0 ? 1 - since('lostSamples') / since('samples') : 0;
  });
  return 100 * Math.min(...heard);
}

/** The time until the good end sees a full picture from the bad one. */
async function timeOfRecovery(pair: Pair) {
  const started = Date.now();
  while (Date.now() - started < LONGEST_WAIT_MS) {
    const [before] = await linksOf(pair);
    await sleep(500);
    const [now] = await linksOf(pair);
    // Size alone isn't enough, the picture must also move: 7 new frames in the half second are
    // about 14 a second. The frames are compared within one turn, so those from before the
    // recovery don't help.
    if ((now?.lines ?? 0) >= GOOD_LINES && (now?.frames ?? 0) - (before?.frames ?? 0) >= 7) break;
  }
  return Date.now() - started;
}

async function tryLine(pair: Pair, faults: Faults) {
  // Before the first call, so that connecting suffers from the bad line too.
  pair.network.spoil(faults);
  const pictures = await repeat(CALLS, async (round) => {
    // Hangs up before each call but the first, which leaves the last one running for all that
    // follows.
    if (round > 0) await pair.hangUp();
    return pair.connect();
  });
  const heard = await listen(pair);
  const isOver = await pair.isOver();
  // Read while the line is still bad. The next step takes the faults away, and the recovery is
  // timed from there.
  const [link] = await linksOf(pair);
  pair.network.spoil({});
  return {
    firstPicture: median(pictures),
    heard,
    isOver,
    lines: link?.lines ?? 0,
    recovery: await timeOfRecovery(pair),
  };
}

/** Two people who call through Vinto's relay, and beside them a bare pair that goes through coturn. */
async function withPairs(
  measure: (ours: () => Promise<Pair>, bare: () => Promise<Pair>) => Promise<Figure[]>,
) {
  // Each pair gets two networks of its own, so that the two can be tried at the same time without
  // sharing a line.
  const networks = await repeat(2, makeNetworks);
  const coturn = await startCoturn(SERVER_IP);
  const { VINTO_TURN_URLS, VINTO_TURN_SECRET } = coturn.env;
  // Serves here only to make the iceServers for the bare pair. The server below isn't told of
  // coturn.
  const relay = await startRelay({ urls: VINTO_TURN_URLS.split(','), secret: VINTO_TURN_SECRET });
  const iceServers = relay.iceServersFor({ cid: '', userId: '', host: SERVER_IP });
  return withServer({ HOST: '0.0.0.0' }, async (vinto) => {
    // Browsers are opened only when a pair is asked for, so measureTunnel never starts those of
    // the bare one.
    const open = (at: number) => openBrowsers(networks[at]!, vinto.server.port);
    return measure(
      async () => vintoPair(vinto, await open(0)),
      async () => barePair(await open(1), iceServers),
    );
  }).finally(async () => {
    // Comes after withServer has closed Vinto, and also when the measuring fails.
    coturn.stop();
    await Promise.all(networks.flat().map((network) => network.close()));
  });
}

export const measureLine = ({ faults }: BadLine) =>
  withPairs(async (...openers) => {
    const pairs = await repeat(2, (at) => openers[at]!());
    // Side by side, so that a busy machine weighs on both alike.
    const [ours, bare] = await Promise.all(pairs.map((pair) => tryLine(pair, faults)));
    // The first aim isn't fixed: it is the bare pair's own median, which Vinto must not exceed.
    // The lines at the end have no aim and only inform.
    return [
      {
        name: `from "accept" to both first pictures, median of ${CALLS}`,
        value: ours!.firstPicture,
        unit: 'ms',
        aim: bare!.firstPicture,
        bare: bare!.firstPicture,
      },
      {
        name: 'sound heard in a minute',
        value: ours!.heard,
        unit: '%',
        aim: 95,
        moreIsBetter: true,
        bare: bare!.heard,
      },
      { name: 'calls that ended by themselves', value: Number(ours!.isOver), aim: 0 },
      { name: 'lines of its picture at the end', value: ours!.lines, bare: bare!.lines },
      {
        name: `from a good line to a picture of ${GOOD_LINES} lines`,
        value: ours!.recovery,
        unit: 'ms',
        aim: 10_000,
        bare: bare!.recovery,
      },
    ];
  });

export const measureTunnel = () =>
  withPairs(async (open) => {
    const pair = await open();
    await pair.connect();
    // The same call goes through both rounds, 20 s and then 40 s, so the second starts from what
    // the first has left. The recovery counts from the mending, not from the cut.
    const figures = await repeat(2, async (round) => {
      const seconds = 20 * (round + 1);
      pair.network.cut();
      await sleep(seconds * 1000);
      pair.network.mend();
      const recovery = await timeOfRecovery(pair);
      return [
        {
          name: `after ${seconds} s of nothing, to a full picture`,
          value: recovery,
          unit: 'ms',
          aim: 10_000,
        },
        { name: '  calls that ended by themselves', value: Number(await pair.isOver()), aim: 0 },
      ];
    });
    return figures.flat();
  });
