/*
 * Holds video calls between two browsers and checks that picture and sound arrive, and by which
 * transport they are relayed. In a network of its own, `callAcross` gives each person a separate
 * network, starts the server and the chosen relay, connects the two and hands everything back for
 * the test to disturb. Elsewhere the calls run on loopback, with the relay's offer narrowed to one
 * transport. `HAS_OWN_NETWORK` decides which of the two groups runs.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { TEXTS } from '../../app/texts';
import { NO_GRAPHICS_CARD } from '../../testing/chromium.mjs';
import { readLinks, WITH_RELAY } from '../harness/callProbes';
import { callers, connect, hearsVoices, isFree, seesMoving } from '../harness/calls';
import { setUpJourney } from '../harness/journey';
import { type Member, Vinto } from '../harness/Vinto';
import { HAS_COTURN, startCoturn } from './coturn';
import { HAS_OWN_NETWORK, Network, SERVER_IP } from './Network';

async function seeAndHear(ann: Member, ben: Member) {
  await Promise.all([seesMoving(ann, ben), seesMoving(ben, ann), hearsVoices(ann, 1), hearsVoices(ben, 1)]);
}

/**
 * Without a link it is 0, so that a poll can go on comparing.
 */
const framesAt = async ({ page }: Member) => (await page.evaluate(readLinks))[0]?.frames ?? 0;

/** With a relay that gives out real addresses, one of the two may do without an allocation of their own. */
async function waysToRelay(...members: Member[]) {
  const links = await Promise.all(members.map(({ page }) => page.evaluate(readLinks)));
  // Links without a relay fall out and repeats become one: "udp", nothing and "udp" give ["udp"].
  return [...new Set(links.flat().flatMap(({ relayedBy }) => relayedBy ?? []))];
}

describe.skipIf(!HAS_OWN_NETWORK)('from two networks that reach only the server', () => {
  async function callAcross(relay: 'its own relay' | 'coturn', by: 'udp' | 'tcp') {
    const networks = [await Network.make(), await Network.make()] as const;
    const coturn = relay === 'coturn' ? await startCoturn(SERVER_IP) : undefined;
    const vinto = new Vinto();
    // Set up before the server starts, so that a failed start is cleaned up too. The page errors
    // come last, as a throw there would skip whatever followed.
    onTestFinished(async () => {
      await vinto.close();
      await Promise.all(networks.map((network) => network.close()));
      coturn?.stop();
      vinto.checkPageErrors();
    });
    // The browsers come in by `SERVER_IP`, so listening on loopback alone would not do. Without
    // coturn the spread adds no settings.
    await vinto.start({ childProcess: true, env: { HOST: '0.0.0.0', ...coturn?.env } }, NO_GRAPHICS_CARD);
    if (by === 'tcp') for (const network of networks) network.dropUdp();

    const [Ann, Ben] = await Promise.all(
      networks.map(async (network) => ({
        abroad: await network.openBrowser(vinto.server.port, NO_GRAPHICS_CARD),
      })),
    );
    // In the order of `networks`: Ann is on the first and Ben on the second, which the test of the
    // dead line relies on.
    const [ann, ben] = await callers(vinto, ['Ann', 'Ben'], { Ann: Ann!, Ben: Ben! });
    await connect('Video call', ann, ben);
    await seeAndHear(ann, ben);
    // The first way that works is taken, and not always left for a better one on both sides.
    await expect.poll(() => waysToRelay(ann, ben), { timeout: 30_000 }).toContain(by);
    return { ann, ben, networks };
  }

  test.each(['udp', 'tcp'] as const)(
    'two see and hear each other over %s, and go on when either changes their address',
    async (by) => {
      const { ann, ben, networks } = await callAcross('its own relay', by);
      // One after the other, so the second change meets a call that has recovered from the first.
      for (const network of networks) {
        network.changeAddress();
        // More than were under way when the line died.
        const wanted = (await Promise.all([ann, ben].map(framesAt))).map((frames) => frames + 20);
        // A member who stood at 300 frames has to get past 320.
        for (const [at, member] of [ann, ben].entries())
          await expect.poll(() => framesAt(member), { timeout: 30_000 }).toBeGreaterThan(wanted[at]!);
        await seeAndHear(ann, ben);
      }
      await ben.press('Hang up');
      await Promise.all([isFree(ann), isFree(ben)]);
    },
  );

  test('while a line is dead for 20 s both are told whose it is, and then the call goes on', async () => {
    const { ann, ben, networks } = await callAcross('its own relay', 'udp');
    const [onGoodLine, onDeadLine] = [TEXTS.calls.lost(['Ben']), TEXTS.calls.cutOff];
    networks[1].cut();
    // The clock runs beside the first check, so the 20 s count from the cut. The second check
    // shows that both notes are still there at the end.
    const isOver = sleep(20_000);
    await Promise.all([ann.sees(onGoodLine), ben.sees(onDeadLine)]);
    await isOver;
    await Promise.all([ann.sees(onGoodLine), ben.sees(onDeadLine)]);
    networks[1].mend();
    await Promise.all([ann.seesNo(onGoodLine), ben.seesNo(onDeadLine)]);
    await seeAndHear(ann, ben);
    await expect
      .poll(() => Promise.all([ann, ben].map(({ page }) => page.getByRole('status').count())))
      .toEqual([0, 0]);
  });

  test.skipIf(!HAS_COTURN).each(['udp', 'tcp'] as const)('coturn takes its place, over %s', async (by) => {
    await callAcross('coturn', by);
  });
});

describe.skipIf(HAS_OWN_NETWORK)('on loopback, with the relay as the only way', () => {
  const vinto = setUpJourney(WITH_RELAY);

  test.each(['udp', 'tcp'] as const)('two see and hear each other over %s', async (by) => {
    const { relay } = vinto.server.server!.context;
    const offered = relay.iceServersFor.bind(relay);
    const narrowed = vi
      .spyOn(relay, 'iceServersFor')
      .mockImplementation((request) =>
        offered(request).map((each) => ({ ...each, urls: each.urls.filter((url) => url.endsWith(by)) })),
      );
    // The server serves both cases. With the narrowing to "udp" still in place, the one to "tcp"
    // would find no address left.
    onTestFinished(() => narrowed.mockRestore());

    const [ann, ben] = await callers(vinto, ['Ann', 'Ben']);
    await connect('Video call', ann, ben);
    await seeAndHear(ann, ben);
    expect(await waysToRelay(ann, ben)).toEqual([by]);
  });
});
