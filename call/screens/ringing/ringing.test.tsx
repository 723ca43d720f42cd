/*
 * Checks the ringing screens in a real browser page: which screen fits which state, how names and
 * photos are laid out, and when the camera's picture and permission are used. Most tests show a
 * component within a prepared call and then read the text, the images or the computed styles.
 * Where a spy must be in place before the first draw, the call is prepared first and shown
 * afterwards.
 */
import { Text } from 'react-native';
import { page } from 'vitest/browser';
import { CallingState, type CallUser } from '../../../clients/call';
import { PEOPLE } from '../../../clients/call/testing';
import { mediaPermissions } from '../../../platform';
import { resize } from '../../../testing/resize';
import { button, buttonNames, prepareCall, showCall } from '../../testing';
import { IncomingCall } from './IncomingCall';
import { LobbyCameraPreview } from './LobbyCameraPreview';
import { RingingCallContent } from './RingingCallContent';
import { UserInfo } from './UserInfo';

const { IDLE, JOINED, JOINING, LEFT, OFFLINE, RECONNECTING, RINGING } = CallingState;
const CAMERA_ON = { video: { camera_default_on: true } };
/**
 * Skips the first of the people, who is the connected user in these scenes.
 */
const [, ben, cleo, david, emma] = PEOPLE as [CallUser, CallUser, CallUser, CallUser, CallUser];

/**
 * The id stands after the `#`, which leaves the image itself unchanged but tells whose picture an
 * `img` shows.
 */
const pictured = (user: CallUser) => ({
  ...user,
  image: `data:image/svg+xml;base64,${btoa('<svg xmlns="http://www.w3.org/2000/svg"/>')}#${user.id}`,
});
/**
 * Gives each image as owner and drawn width, such as 'ben 160'.
 */
const picturesIn = (host: Element) =>
  [...host.querySelectorAll('img')].map(({ src, width }) => `${src.split('#')[1]} ${width}`);

/**
 * One plain text in place of the default content, so that the host's whole text can be compared.
 */
const InCall = () => <Text>In the call</Text>;

// Name and line run together, as in 'BenCalling...', because `textContent` puts nothing between
// elements. The last four states share the default branch of the switch.
test.each<readonly [CallingState, boolean, string]>([
  [RINGING, true, 'BenCalling...'],
  [RINGING, false, 'BenIncoming Call...'],
  [IDLE, true, 'Preparing call'],
  [LEFT, true, 'You have left the call'],
  ...[JOINING, JOINED, RECONNECTING, OFFLINE].map((state) => [state, true, 'In the call'] as const),
])('a call that is %s (made here: %s) shows "%s"', async (callingState, isCreatedByMe, text) => {
  const { host } = await showCall(<RingingCallContent CallContent={InCall} />, {
    callingState,
    isCreatedByMe,
  });
  expect(host.textContent).toBe(text);
});

test('the callee goes from the ring through the call to its end', async () => {
  const onBack = vi.fn();
  const scene = { callingState: RINGING, isCreatedByMe: false, participants: 1 };
  const { host, rerender } = await showCall(<RingingCallContent />, scene);
  expect(buttonNames()).toEqual(['Decline call', 'Accept call']);
  // Each click waits for its button to appear, so the steps need no pause between them.
  await button('Accept call').click();
  await button('Hang up').click();
  await expect.element(page.getByText('You have left the call')).toBeVisible();
  // No `onBackPress` has been passed so far, hence no button.
  expect(buttonNames()).toEqual([]);

  rerender(<RingingCallContent onBackPress={onBack} />);
  await button('Back').click();
  // One call with no arguments: the press event is not handed on.
  expect(onBack.mock.calls).toEqual([[]]);
  rerender(<RingingCallContent CallLeftIndicator={null} />);
  expect(host.textContent).toBe('');
});

// The size goes by the number of users shown and not of photos: Ben gets 160 alone, but 100 beside
// Cleo, who has no photo. Cleo's entry has no name either, so her id is printed. Emma is fourth,
// beyond the limit of three, and so her picture is missing as well.
test.each([
  { members: [pictured(ben)], title: 'Ben', size: '34px', pictures: ['ben 160'] },
  { members: [pictured(ben), { id: 'cleo' }], title: 'Ben and cleo', size: '24px', pictures: ['ben 100'] },
  {
    members: [ben, pictured(cleo), david, pictured(emma)],
    title: 'Ben, Cleo, and David',
    size: '24px',
    pictures: ['cleo 90'],
  },
])('the others are shown as "$title"', async ({ members, pictures, size, title }) => {
  const { host } = await showCall(<UserInfo />, { callingState: RINGING, members });
  await expect.element(page.getByText(title, { exact: true })).toHaveStyle({ fontSize: size });
  await expect.poll(() => picturesIn(host)).toEqual(pictures);
});

// The photos must shrink here. On its side the phone has an upper half of 195; less 130 for the
// texts and 8 for the gaps, a single photo gets 57. On the zoomed page three photos need two rows
// in a half of 211, which leaves (211 - 130) / 2 - 8 = 32.5 for each.
test.each([
  ['a phone on its side', 844, 390],
  ['a small phone', 320, 568],
  ['a zoomed page', 195, 422],
])('on %s photos, names and buttons stand one under the other', async (_, width, height) => {
  await resize(width, height);
  for (const members of [[pictured(ben)], [ben, cleo, david].map(pictured)]) {
    const { host, unmount } = await showCall(<RingingCallContent />, { callingState: RINGING, members });
    await expect.poll(() => host.querySelectorAll('img').length).toBe(members.length);
    // The order counts: photos first, then names, line, camera button and cancel button, as the
    // slices below rely on it.
    const parts = [
      ...host.querySelectorAll('img'),
      page.getByText(/^Ben/).element(),
      page.getByText('Calling...').element(),
      button('Turn camera off').element(),
      button('Cancel call').element(),
    ].map((part) => part.getBoundingClientRect());
    // Nothing may stick out of the window at the top or the bottom.
    expect(Math.min(...parts.map(({ top }) => top))).toBeGreaterThanOrEqual(0);
    expect(Math.max(...parts.map(({ bottom }) => bottom))).toBeLessThanOrEqual(height);
    const [names, line, camera, cancel] = parts.slice(members.length);
    // The lowest photo is compared, since the photos can stand in several rows.
    expect(Math.max(...parts.slice(0, members.length).map(({ bottom }) => bottom))).toBeLessThan(names!.top);
    expect(names!.bottom).toBeLessThan(line!.top);
    expect(line!.bottom).toBeLessThan(camera!.top);
    expect(camera!.bottom).toBeLessThan(cancel!.top);
    // Both rounds share one page, so the first screen must go before the second is searched for
    // its texts.
    unmount();
  }
});

// The first and last scenes show the incoming screen with and without a photo, the second the
// outgoing one.
test.each([
  ['a photo', true, { isCreatedByMe: false, members: [pictured(ben)] }],
  ['the own camera', true, { settings: CAMERA_ON }],
  ['a plain colour', false, { isCreatedByMe: false }],
])('over %s the texts have a dark plate: %s', async (_, hasPlate, scene) => {
  await showCall(<RingingCallContent />, { callingState: RINGING, ...scene });
  // Matches the name and the line that ends in three dots, which makes two texts on either screen.
  const texts = page.getByText(/^Ben$|\.\.\.$/).elements();
  // A fully transparent colour is what the browser reports for an element without a background.
  const plates = texts.map((text) => getComputedStyle(text).backgroundColor !== 'rgba(0, 0, 0, 0)');
  expect(plates).toEqual([hasPlate, hasPlate]);
});

// The user stands behind the first three members, so the cut drops her. She is then put in the
// first place, and Ben gives way.
test('the user, when wanted, takes the place of the first of too many', async () => {
  const scene = { callingState: RINGING, isCreatedByMe: false, members: [ben, cleo, david] };
  const { host } = await showCall(<UserInfo includeSelf />, scene);
  expect(host.textContent).toBe('Anna, Cleo, and David');
});

// The user has a picture too and must be passed over. Since none of the three named members has
// one, Emma's cover is the sole image, as wide as the screen.
test("the first of the others' pictures covers the incoming screen, even of somebody not named", async () => {
  const members = [ben, cleo, david, pictured(emma)];
  const { host } = await showCall(<IncomingCall />, {
    callingState: RINGING,
    members,
    user: pictured(PEOPLE[0]!),
  });
  await expect.poll(() => picturesIn(host)).toEqual(['emma 390']);
});

describe('the own picture', () => {
  test('stands mirrored behind the outgoing screen for as long as the camera is on', async () => {
    vi.spyOn(mediaPermissions, 'query').mockResolvedValue('granted');
    const request = vi.spyOn(mediaPermissions, 'request');
    const { call, host } = await showCall(<RingingCallContent />, {
      callingState: RINGING,
      settings: CAMERA_ON,
    });
    // Tells three cases apart: a mirrored video, an empty string for one that is not mirrored, and
    // undefined when there is no video.
    const turn = () => host.querySelector('video')?.style.transform;

    await expect.poll(turn).toBe('scaleX(-1)');
    await call.camera.flip();
    await expect.poll(turn).toBe('');
    await button('Turn camera off').click();
    await expect.poll(turn).toBeUndefined();
    expect(request).not.toHaveBeenCalled();
  });

  test('asks for the camera each time that it is switched on, until it is allowed', async () => {
    // The first draw meets the rejected query and asks for nothing. The next two times the state
    // is 'denied' and a request follows, refused once and then allowed.
    const query = vi
      .spyOn(mediaPermissions, 'query')
      .mockRejectedValueOnce(new Error())
      .mockResolvedValue('denied');
    vi.spyOn(mediaPermissions, 'request').mockResolvedValueOnce(false).mockResolvedValue(true);
    const { call, host, media } = await showCall(<LobbyCameraPreview />, {
      callingState: IDLE,
      settings: CAMERA_ON,
    });
    async function switchOffAndOn() {
      await call.camera.toggle();
      // Waits a frame so that the switched-off state is drawn; two toggles in a row could cancel
      // out before the effect sees a change.
      await new Promise(requestAnimationFrame);
      await call.camera.toggle();
      await new Promise(requestAnimationFrame);
    }

    await switchOffAndOn();
    // Without the permission there is neither a video nor a running capture.
    expect([host.querySelector('video'), media.running]).toEqual([null, []]);
    await switchOffAndOn();
    await expect.poll(() => host.querySelector('video')).not.toBeNull();
    await switchOffAndOn();
    // One query at the first draw and two from switching; the last switch asks nothing, as the yes
    // is kept.
    expect(query).toHaveBeenCalledTimes(3);
  });

  test('is captured with its wider side first', async () => {
    vi.spyOn(mediaPermissions, 'query').mockResolvedValue('granted');
    // The settings are upright, 480 by 640, yet the capture has to ask for 640 by 480.
    const video = { camera_default_on: true, target_resolution: { width: 480, height: 640 } };
    const { media, show } = await prepareCall({ callingState: IDLE, settings: { video } });
    const open = vi.spyOn(media, 'getUserMedia');
    show(<LobbyCameraPreview />);
    await expect.poll(() => open.mock.lastCall?.[0].video).toMatchObject({ width: 640, height: 480 });
  });

  test("follows the camera's side, the chosen device and a size that becomes known later", async () => {
    vi.spyOn(mediaPermissions, 'query').mockResolvedValue('granted');
    const { call, media, service, show } = await prepareCall({ callingState: IDLE, settings: CAMERA_ON });
    const open = vi.spyOn(media, 'getUserMedia');
    // Looks at the latest capture only, and polls because a change reaches it some time later.
    const opensWith = (video: object) =>
      expect.poll(() => open.mock.lastCall?.[0].video).toMatchObject(video);
    show(<LobbyCameraPreview />);
    await opensWith({ facingMode: 'user', width: 1280, height: 720 });
    await call.camera.flip();
    await opensWith({ facingMode: 'environment' });
    await call.camera.select('wide');
    const { settings } = service.record;
    // Higher than wide again, so the capture is expected with the two numbers swapped.
    const target_resolution = { width: 640, height: 720 };
    service.update({ settings: { ...settings, video: { ...settings.video, target_resolution } } });
    await opensWith({ deviceId: 'wide', width: 720, height: 640 });
  });

  test('asks nothing more once it has gone', async () => {
    let answer = (_: string) => {};
    // Keeps the query open until `answer` is called, which lets the component go while it still
    // waits.
    vi.spyOn(mediaPermissions, 'query').mockReturnValue(new Promise((resolve) => (answer = resolve)));
    const request = vi.spyOn(mediaPermissions, 'request');
    const { show } = await prepareCall({ callingState: IDLE, settings: CAMERA_ON });
    show(<LobbyCameraPreview />).unmount();
    // 'prompt' would lead to a request if the component were still there.
    answer('prompt');
    // Gives the promise chain time to run; checked at once, a missing call would prove nothing.
    await new Promise(requestAnimationFrame);
    expect(request).not.toHaveBeenCalled();
  });
});
