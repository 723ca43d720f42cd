/*
 * Opens a photo full screen and plays a video, in Firefox and in WebKit. `misfit` runs in the page
 * and measures how far the slide is from filling the window, and the test polls it until the
 * gallery has settled.
 */
import { albumOf } from '../harness/album';
import { familyChat } from '../harness/familyChat';
import { setUpJourney } from '../harness/journey';
import { FIREFOX, visit, WEBKIT } from './harness/journey';

/** Where the slide in the middle of the window begins, and by how much it is wider than that. */
function misfit() {
  const slide = document
    .elementFromPoint(innerWidth / 2, innerHeight / 2)
    ?.closest('[aria-label="Image Item"]');
  const rect = slide?.getBoundingClientRect();
  // A slide at left -12.4, top 0 and 390 wide in a window of 390 gives [12, 0, 0]. Without a slide
  // the result is undefined, so the poll goes on.
  return rect && [rect.left, rect.top, rect.width - innerWidth].map((points) => Math.abs(Math.round(points)));
}

describe.for([FIREFOX, WEBKIT])('$name', (engine) => {
  const vinto = setUpJourney();

  test.skipIf(engine.isMissing)('Cleo looks at a photo full screen, and plays a video', async () => {
    const family = await familyChat(vinto.server);
    const album = albumOf(vinto.server, family.ben, family.cid);
    await album.send(await album.video(), await album.photo('teal'));
    const cleo = await visit(engine, vinto.server);
    await cleo.signIn(family.cleo);
    await cleo.press('Family');

    await cleo.press('Picture');
    // The video was sent first, which makes the photo the second of the two.
    await cleo.sees('2 of 2');
    await expect.poll(() => cleo.inPage(misfit)).toEqual([0, 0, 0]);
    await cleo.press('image-gallery-close-button');
    await cleo.press('Video');
    await cleo.sees('00:08');
    await cleo.press('Play or pause');
    const played = () => document.querySelector('video')?.currentTime ?? 0;
    // A player that merely opens stays at 0, so the time has to have moved on.
    await expect.poll(() => cleo.inPage(played)).toBeGreaterThan(0.5);
  });
});
