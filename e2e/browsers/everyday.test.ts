/*
 * Takes a member through everyday use in Firefox and in WebKit: signing in, writing, reacting,
 * sending a photo and going back. What the member sends is checked on the server through
 * `family.newest`, and what arrives is checked on the page. A second test, for WebKit alone, makes
 * one script fail to load and counts the requests for it.
 */
import path from 'node:path';
import { familyChat } from '../harness/familyChat';
import { setUpJourney } from '../harness/journey';
import { FIREFOX, visit, WEBKIT } from './harness/journey';

const TEXT_BOX = 'auto-complete-text-input';

describe.for([FIREFOX, WEBKIT])('$name', (engine) => {
  const vinto = setUpJourney();

  test.skipIf(engine.isMissing)('Cleo signs in, writes, reacts and sends a photo', async () => {
    const family = await familyChat(vinto.server);
    for (let number = 1; number <= 40; number++) await family.benSays(`News ${number}`);
    await vinto.server.call(family.cleo, 'markRead', { cid: family.cid });
    const cleo = await visit(engine, vinto.server);
    await cleo.signIn(family.cleo);

    await cleo.load();
    await cleo.press('Family');
    // The line break at the end is typed as Enter, which sends the message.
    await cleo.type(TEXT_BOX, 'Hello from here\n');
    await expect.poll(family.newest).toMatchObject({ text: 'Hello from here' });

    await family.benSays('Cake at four');
    await cleo.longPress('Cake at four', 'Copy Message');
    await cleo.press('reaction-button-love');
    await cleo.sees('reaction-list-item-love');
    await cleo.seesNo('Copy Message');

    await cleo.attach('Photo or video', path.resolve('app/assets/icon.png'));
    await cleo.sees('image-attachment-upload-preview');
    await cleo.press('Send');
    await expect.poll(family.newest).toMatchObject({ attachments: [{ type: 'image' }] });
    // `naturalWidth` stays 0 until the picture has been decoded, so a broken image does not pass.
    // Sources that do not begin with `http`, such as a local preview, are not counted.
    const shownWidth = () =>
      document.querySelector<HTMLImageElement>('[data-testid=gallery-container] img[src^=http]')
        ?.naturalWidth ?? 0;
    await expect.poll(() => cleo.inPage(shownWidth)).toBeGreaterThan(0);

    await cleo.inPage(() => history.back());
    await cleo.sees('home-page');
  });

  test.skipIf(engine.isMissing || engine === FIREFOX)(
    'a part that fails to come is asked for again',
    async () => {
      const asked = vi.fn();
      // The listener is put before the server's own, which therefore sees the changed address and
      // looks for a file that does not exist.
      vinto.server.server!.app.server.prependListener('request', (request) => {
        if (!/MemberScreens/.test(request.url!)) return;
        asked();
        request.url = '/assets/gone.js';
      });
      await visit(engine, vinto.server);
      // The first request is the normal one, so only a second shows that the app has tried again.
      await expect.poll(() => asked.mock.calls.length, { timeout: 20_000 }).toBeGreaterThan(1);
    },
  );
});
