import { familyChat, makeGroup } from '../harness/familyChat';
import { setUpJourney } from '../harness/journey';
import {
  countUnsentFiles,
  earsOf,
  holdMicrophone,
  listenTo,
  NOTES,
  singingMicrophone,
} from '../harness/sound';
import { FIREFOX, visit, WEBKIT } from './harness/journey';

const PLAY = 'Play Pause Button';
// What the browsers' own made-up microphones hum.
const MADE_UP_NOTES: Record<string, number> = { Firefox: 1000, WebKit: 200 };

describe.for([FIREFOX, WEBKIT])('$name', (engine) => {
  const vinto = setUpJourney(undefined, singingMicrophone());

  test.skipIf(engine.isMissing)('Cleo hears what Ann said in Chromium', async () => {
    const family = await familyChat(vinto.server);
    await family.benSays('Say something');
    const [ann, cleo] = await Promise.all([vinto.signIn(family.ann), visit(engine, vinto.server)]);
    await ann.page.context().grantPermissions(['microphone']);
    await ann.openChat('Family');
    // Long enough for a browser whose sound is slow to start.
    await holdMicrophone(ann, 'mouse', [0, 0], () => ann.sees(/^00:(?!0[0-2])/));
    await ann.press('Send');

    await cleo.signIn(family.cleo);
    await cleo.press('Family');
    const atCleo = await earsOf((work) => cleo.inPage(work));
    await cleo.press(PLAY);
    await expect.poll(atCleo.heard).toEqual(NOTES);
    await ann.sees('Played by 1');

    const recorded = () => document.querySelector('[data-testid=recording-active-container]')?.textContent;
    await cleo.hold('Record a voice message', () =>
      expect.poll(() => cleo.inPage(recorded), { timeout: 30_000 }).toMatch(/^00:(?!0[01])/),
    );
    await cleo.press('Send');
    const atAnn = await listenTo(ann);
    await ann.press(PLAY, ann.page.getByTestId('audio-attachment').nth(1));
    await expect.poll(atAnn.heard).toContain(MADE_UP_NOTES[engine.name]);
  });

  // This WebKit is a private window, which keeps no files.
  test.skipIf(engine.isMissing || engine === WEBKIT)(
    'what Dan said outlasts a new start, and then waits for the connection',
    async () => {
      const { server } = vinto;
      const accounts = [await server.admit('Dan'), await server.admit('Eve')] as const;
      await makeGroup(vinto, 'Lake', [...accounts]);
      const dan = await visit(engine, server);
      await dan.signIn(accounts[0]);
      await dan.press('Lake');
      await dan.hold('Record a voice message', async () => {
        await dan.sees('00:01');
        await dan.inPage(() => history.back());
        await dan.sees('home-page');
      });
      await expect.poll(() => dan.inPage(countUnsentFiles)).toBe(1);
      await dan.load();
      await dan.press('Lake');
      await dan.sees('Send the recording');
      await server.stop();
      await dan.press('Send the recording');
      await dan.press('Send');
      await expect.poll(() => dan.inPage(countUnsentFiles)).toBe(0);
      await server.start();
      const messages = async () =>
        (await server.call(accounts[1], 'watchChannel', { id: 'lake', message_limit: 1 })).page.messages;
      await expect
        .poll(messages, { timeout: 30_000 })
        .toMatchObject([{ attachments: [{ type: 'voiceRecording' }] }]);
    },
  );
});
