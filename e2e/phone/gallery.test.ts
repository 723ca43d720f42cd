import { albumOf } from '../harness/album';
import { familyChat } from '../harness/familyChat';
import { ACTIVE, ENDED } from './harness/Gestures';
import { signIn, startServer } from './harness/journey';
import { TEXT_BOX } from './harness/Phone';
import { WINDOW } from './harness/views';

const SLIDES = 'image-gallery-slides';

/** Ann's phone in a chat where Ben has sent two photos and a video. */
async function openChat() {
  const server = await startServer();
  const { ann, ben, cid } = await familyChat(server);
  const album = albumOf(server, ben, cid);
  const id = await album.send(await album.photo('red'), await album.photo('green'), await album.video());
  const phone = await signIn(server, ann);
  await phone.openChat('Family');
  return { ben, id, phone };
}

test('photos are zoomed, paged, shared and closed', async () => {
  const { ben, id, phone } = await openChat();
  await phone.press('Picture');
  await phone.sees('2 of 3');
  await phone.swipe(SLIDES, 250);
  await phone.sees('1 of 3');

  const { target, x, y } = await phone.reach(SLIDES);
  const picture = phone.app.screen.views.find(({ props }) => props.accessibilityLabel === 'Image Item');
  const isZoomed = (times: number) =>
    phone.until(() => picture?.animated.transform?.at(-1).scale === times / 8, `a zoom of ${times}`);
  const pinch = phone.app.gestures.begin('Pinch', target, { focalX: x, focalY: y, numberOfPointers: 2 });
  for (const scale of [1, 2, 3]) pinch?.(ACTIVE, { scale });
  pinch?.(ENDED, { scale: 3 });
  await isZoomed(3);
  await phone.swipe(SLIDES, -40, 30);
  // A press begins the first tap that it finds, which is the double one.
  await phone.press(SLIDES);
  await isZoomed(1);

  await phone.press('Share');
  await phone.until(() => phone.device.shared.length > 0 && phone.device.cache.size === 0, 'the copy to go');
  expect(phone.device.shared).toEqual([`${phone.device.documents}cache/${ben.id}-${id}-0.jpeg`]);

  await phone.press('Show all');
  await phone.sees('Image Grid');
  phone.back();
  await phone.seesNo('Image Grid');
  await phone.swipe(SLIDES, 0, WINDOW.height / 2);
  await phone.seesNo(SLIDES);
  await phone.reach(TEXT_BOX);
});

test('a screen reader turns the pages, and stops at the first', async () => {
  const { phone } = await openChat();
  await phone.press('Picture');
  await phone.sees('2 of 3');
  const { screen } = phone.app;
  const gallery = screen.views.find(({ props }) => props.accessibilityLabel === 'Image Gallery')!;
  const turn = (actionName: string) => screen.emit(gallery, 'topAccessibilityAction', { actionName });
  turn('decrement');
  turn('decrement');
  await phone.sees('1 of 3');
  turn('increment');
  await phone.sees('2 of 3');
});

test('a video plays, ends, and is let go with the back button', async () => {
  const { phone } = await openChat();
  await phone.press('Video');
  await phone.sees('00:08');
  const [player] = phone.device.videos;
  await phone.press('Play or pause');
  await phone.until(() => player?.playing, 'the video to play');
  player?.report('timeUpdate', { currentTime: 3 });
  await phone.sees('00:03');

  player?.report('playToEnd');
  await phone.seesNo('00:03');
  expect(player).toMatchObject({ currentTime: 0, playing: false });

  await phone.press('Play or pause');
  player?.report('sourceLoad', { availableVideoTracks: [{ isSupported: false }] });
  await phone.sees("This video can't be shown here.");
  expect(player?.playing).toBe(false);

  phone.back();
  await phone.until(() => phone.device.videos.size === 0, 'the player to be released');
  await phone.reach(TEXT_BOX);
});
