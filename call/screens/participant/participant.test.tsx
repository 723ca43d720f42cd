/*
 * Tests the participant tile and its pieces in a real browser, against a prepared call with fake
 * media. Most cases render Tile, which takes a person from the call's live list and lays test
 * values over the record, then look at the video element, the text and the accessible labels.
 * Results that arrive over time are polled, while a plain expect right after a rerender also
 * checks that the change comes without delay. One group spies on the call to see which tracks and
 * sizes the tile asks for.
 */
import { DeviceEventEmitter, View } from 'react-native';
import { page } from 'vitest/browser';
import {
  CallingState,
  type CallParticipant,
  ConnectionQuality,
  DebounceType,
  TrackType,
  VisibilityState,
} from '../../../clients/call';
import { FakeMedia } from '../../../clients/call/testing';
import { VideoView } from '../../../platform';
import { useParticipants } from '../../providers/bindings/callStateHooks';
import { button, fakeTheClock, passTime, prepareCall, showCall, stillPicture, TILE } from '../../testing';
import { Avatar } from './Avatar';
import { ParticipantLabel } from './ParticipantLabel';
import { ParticipantVideoFallback } from './ParticipantVideoFallback';
import { ParticipantView, type ParticipantViewProps } from './ParticipantView';
import { ScreenShareOverlay } from './ScreenShareOverlay';

const { AUDIO, SCREEN_SHARE, VIDEO } = TrackType;
/**
 * Turns the own camera on, for the cases that look at Anna's tile.
 */
const CAMERA_ON = { settings: { video: { camera_default_on: true } } };
const SIZE = { height: 204, width: 304 };
const BEN = 'session-ben';

/**
 * "of" is a user id, Ben's unless given. "seenAs" replaces fields in the record that the tile
 * receives and leaves the call's state as it is.
 */
type TileProps = Partial<Omit<ParticipantViewProps, 'participant'>> & {
  of?: string;
  seenAs?: Partial<CallParticipant>;
};

/**
 * Renders nothing while the person is not in the list. The props come after the style, so a case
 * can replace the size too.
 */
function Tile({ of = 'ben', seenAs, ...props }: TileProps) {
  const participant = useParticipants().find(({ userId }) => userId === of);
  return (
    participant && <ParticipantView participant={{ ...participant, ...seenAs }} style={SIZE} {...props} />
  );
}

const video = () => document.querySelector('video');
/**
 * Collects labels across the whole document and in document order, so expected lists must keep
 * that order.
 */
const marks = () => [...document.querySelectorAll('[aria-label]')].map((mark) => mark.ariaLabel);

describe('the picture', () => {
  // The square case pins the boundary: a picture is shown whole when it is wider than high, and 36
  // is not more than 36.
  test.each([
    [64, 36, undefined, 'contain'],
    [36, 64, undefined, 'cover'],
    [36, 36, undefined, 'cover'],
    [64, 36, 'cover', 'cover'],
  ] as const)('of %i × %i, asked to fit as %s, is drawn with "%s"', async (width, height, objectFit, fit) => {
    await showCall(<Tile objectFit={objectFit} seenAs={{ videoStream: stillPicture(width, height) }} />);
    await expect.poll(() => video()?.style.objectFit).toBe(fit);
  });

  test.each<[string, TileProps]>([
    ['is off screen', { isVisible: false }],
    ['is not published', { seenAs: { publishedTracks: [AUDIO] } }],
    ['is paused', { seenAs: { pausedTracks: [VIDEO] } }],
    ['has not arrived', { seenAs: { videoStream: undefined } }],
    ['has no track', { seenAs: { videoStream: new MediaStream() } }],
  ])('gives way to the name when it %s', async (_, props) => {
    // With the fit given, the picture does not depend on known dimensions. With the label left
    // out, the host's text is the fallback's alone, so an empty text means that the first frame
    // has been seen.
    const { host, rerender } = await showCall(<Tile objectFit="cover" ParticipantLabel={null} />);
    await expect.poll(() => [video(), host.textContent]).toEqual([expect.anything(), '']);
    rerender(<Tile objectFit="cover" ParticipantLabel={null} {...props} />);
    expect([video(), host.textContent]).toEqual([null, 'Ben']);
  });

  test('gives way to the name until the phones are connected, though its fit is given', async () => {
    const media = new FakeMedia();
    // Holds the connection back until connect is called.
    const connect = media.delay('path');
    const { host } = await showCall(<Tile objectFit="cover" ParticipantLabel={null} />, { media });
    expect([video(), host.textContent]).toEqual([null, 'Ben']);
    connect();
    await expect.poll(() => [video(), host.textContent]).toEqual([expect.anything(), '']);
  });

  test('has the name behind it until its first frame', async () => {
    // Nothing is painted yet, so the stream has a track but no frame. The video element is there,
    // and the name stays visible behind it.
    const canvas = Object.assign(document.createElement('canvas'), SIZE);
    const videoStream = canvas.captureStream();
    const { host } = await showCall(
      <Tile objectFit="cover" ParticipantLabel={null} seenAs={{ videoStream }} />,
    );
    expect([video(), host.textContent]).toEqual([expect.anything(), 'Ben']);
    // Painting a single pixel produces the first frame, upon which the fallback goes.
    canvas.getContext('2d')!.fillRect(0, 0, 1, 1);
    await expect.poll(() => [video(), host.textContent]).toEqual([expect.anything(), '']);
  });

  // The layouts show the list as it was a moment ago.
  test.each([true, false])('stays as it is when they leave (connected before: %s)', async (isConnected) => {
    const media = new FakeMedia();
    if (!isConnected) media.delay('path');
    const { call, service, show } = await prepareCall({ media, participants: 3 });
    // Keeps the record from before Ben leaves. The tile is later shown with it, although the call
    // no longer lists him.
    const ben = call.state.participants.find(({ sessionId }) => sessionId === BEN)!;
    service.update({ seats: service.record.seats.filter(({ session_id }) => session_id !== BEN) });
    await expect.poll(() => call.state.participants).toHaveLength(2);
    show(<ParticipantView objectFit="cover" participant={ben} style={SIZE} />);
    // With an earlier connection the picture stays and no waiting mark appears; without one it is
    // the other way round.
    expect([video() !== null, marks().includes('Connecting')]).toEqual([isConnected, !isConnected]);
  });

  test('is not drawn while incoming video is switched off', async () => {
    const { call } = await showCall(<Tile objectFit="cover" />);
    call.setParticipantVideoEnabled(BEN, false);
    await expect.poll(video).toBeNull();
    call.setParticipantVideoEnabled(BEN, true);
    await expect.poll(video).not.toBeNull();
  });

  test('changes its fit with the size that is reported for its own track', async () => {
    const videoStream = stillPicture(64, 36);
    await showCall(<Tile seenAs={{ videoStream }} />);
    // Waits for the element's own size first, so that the reports below come after it.
    await expect.poll(() => video()?.videoWidth).toBe(64);
    const report = (trackId: string, width: number) =>
      DeviceEventEmitter.emit('videoTrackDimensionChanged', { trackId, width, height: 36 });
    // 20 × 36 is higher than wide and turns the fit to cover. The second report, 90 × 36, would
    // turn it back to contain if the tile took sizes of foreign tracks, so it has to come last.
    report(videoStream.getVideoTracks()[0]!.id, 20);
    report('another', 90);
    await expect.poll(() => video()?.style.objectFit).toBe('cover');
  });

  test('has the shape from the start that an earlier view has found, whatever its settings say', async () => {
    const videoStream = stillPicture(36, 64);
    // The settings claim 64 × 36, which would give contain, while the real picture is 36 × 64 and
    // needs cover.
    vi.spyOn(videoStream.getVideoTracks()[0]!, 'getSettings').mockReturnValue({ width: 64, height: 36 });
    const onPicture = vi.fn();
    const { rerender } = await showCall(
      <VideoView onPicture={onPicture} stream={videoStream} style={SIZE} />,
    );
    await expect.poll(() => onPicture).toHaveBeenCalled();
    rerender(<Tile seenAs={{ videoStream }} />);
    // Not polled: the tile must use the size found by the earlier view in its very first render.
    expect(video()?.style.objectFit).toBe('cover');
  });

  test.each<[TileProps, string, boolean]>([
    [{ of: 'anna' }, 'front', true],
    [{ of: 'anna' }, 'back', false],
    [{ of: 'anna', mirror: false }, 'front', false],
    [{}, 'front', false],
    [{ mirror: true }, 'front', true],
    [{ mirror: true, trackType: 'screenShareTrack' }, 'front', false],
  ])('with %o and the %s camera is mirrored: %s', async (props, direction, isMirrored) => {
    const { call, service, show } = await prepareCall(CAMERA_ON);
    // Ben publishes both tracks, so that the last case has a shared screen to draw.
    service.setTracks(BEN, [VIDEO, SCREEN_SHARE]);
    if (direction === 'back') await call.camera.flip();
    show(<Tile objectFit="cover" {...props} />);
    await expect.poll(() => video()?.style.transform).toBe(isMirrored ? 'scaleX(-1)' : '');
  });
});

describe('what the call is told', () => {
  // Sets the spies after the call is prepared, so they record what happens from then on. They
  // still call through, so the state really changes.
  async function watchWishes(callingState = CallingState.JOINED) {
    const fake = await prepareCall({ callingState, ...CAMERA_ON });
    const record = vi.spyOn(fake.call.state, 'updateParticipantTracks');
    const apply = vi.spyOn(fake.call.trackSubscriptionManager, 'apply');
    // Pairs the size last recorded for Ben with the debounce last applied.
    const lastWish = () => [record.mock.lastCall?.[1][BEN]?.dimension, apply.mock.lastCall?.[0]];
    const visibility = (id: string) =>
      fake.call.state.participants.find(({ userId }) => userId === id)!.viewportVisibilityState;
    return { ...fake, lastWish, record, visibility };
  }
  // The tile is 304 × 204 with a border of 2 on each side, which leaves 300 × 200 for the video.
  const WANTED = [{ width: 300, height: 200 }, DebounceType.IMMEDIATE];
  const GIVEN_UP = [undefined, DebounceType.MEDIUM];

  test('a track is wanted at its size while it is on screen and published', async () => {
    const { lastWish, record, service, show, visibility } = await watchWishes();
    const { rerender } = show(<Tile />);
    // The size is unset until the first layout, so nothing may be asked for yet.
    expect(record).not.toHaveBeenCalled();
    await expect.poll(lastWish).toEqual(WANTED);
    expect(visibility('ben')).toEqual({
      videoTrack: VisibilityState.VISIBLE,
      screenShareTrack: VisibilityState.UNKNOWN,
    });

    rerender(<Tile isVisible={false} />);
    expect([lastWish(), visibility('ben')?.videoTrack]).toEqual([GIVEN_UP, VisibilityState.INVISIBLE]);
    rerender(<Tile />);
    // The size is still known from before, so the wish is repeated at once, without a new layout.
    expect(lastWish()).toEqual(WANTED);
    service.setTracks(BEN, [AUDIO]);
    expect(lastWish()).toEqual(GIVEN_UP);
    service.setTracks(BEN, [VIDEO]);
    // A height of 0 gives no usable size. The track is dropped at once here, unlike the delayed
    // giving up of a hidden tile.
    rerender(<Tile style={{ ...SIZE, height: 0 }} />);
    await expect.poll(lastWish).toEqual([undefined, DebounceType.IMMEDIATE]);
  });

  test('nothing for the own tile, and nothing until the call is joined', async () => {
    const { call, lastWish, record, show, visibility } = await watchWishes(CallingState.RECONNECTING);
    show(
      <>
        <Tile of="anna" />
        <Tile />
      </>,
    );
    // A drawn picture proves that the tiles are up, so the missing request below is not merely a
    // matter of time.
    await expect.poll(video).not.toBeNull();
    expect(record).not.toHaveBeenCalled();
    call.state.set({ callingState: CallingState.JOINED });
    await expect.poll(lastWish).toEqual(WANTED);
    // The single request is Ben's. The own tile neither subscribes to a track nor writes its
    // visibility.
    expect([record.mock.calls.length, visibility('anna')]).toEqual([1, undefined]);
  });

  test("a person's two tiles keep each other's visibility", async () => {
    const { call, show, visibility } = await watchWishes();
    // Both tiles get this same record, which knows of neither write. The second must merge with
    // the call's current state, or it would set the shared screen back to UNKNOWN.
    const participant = call.state.remoteParticipants[0]!;
    show(
      <>
        <ParticipantView participant={participant} trackType="screenShareTrack" />
        <ParticipantView isVisible={false} participant={participant} />
      </>,
    );
    expect(visibility('ben')).toEqual({
      videoTrack: VisibilityState.INVISIBLE,
      screenShareTrack: VisibilityState.VISIBLE,
    });
  });
});

describe('the label', () => {
  test.each<[TileProps, string, string[]]>([
    [{ of: 'anna' }, 'You', []],
    [{ seenAs: { name: undefined, publishedTracks: [] } }, 'ben', ['Microphone off', 'Camera off']],
    [{ seenAs: { audioStream: undefined } }, 'Ben', ['Connecting']],
    [{ seenAs: { pausedTracks: [VIDEO], pin: { isLocalPin: false } } }, 'Ben', ['Video paused', 'Pinned']],
    [{ of: 'anna', trackType: 'screenShareTrack' }, 'You are sharing your screen', []],
    [
      { seenAs: { name: undefined, publishedTracks: [] }, trackType: 'screenShareTrack' },
      'ben is sharing their screen',
      [],
    ],
  ])('with %o reads "%s" and marks %o', async (props, text, expected) => {
    // Without the renderer there is no fallback, whose text would otherwise mix with the label's.
    const { host } = await showCall(<Tile VideoRenderer={null} {...props} />, CAMERA_ON);
    expect([host.textContent, marks()]).toEqual([text, expected]);
  });

  // Each change of the list would start the layouts' wait anew, and hold the first picture back.
  test('stops waiting when the phones connect, which leaves the list of participants as it is', async () => {
    const media = new FakeMedia();
    const connect = media.delay('path');
    const { call } = await showCall(<Tile VideoRenderer={null} />, { media });
    expect(marks()).toEqual(['Connecting']);
    const { participants } = call.state;
    connect();
    await expect.poll(marks).toEqual([]);
    // Compares identity, not content: even an equal copy of the list would count as a change.
    expect(call.state.participants).toBe(participants);
  });

  test('cuts a long name and keeps its marks inside the tile', async () => {
    const seenAs = {
      connectionQuality: ConnectionQuality.GOOD,
      name: 'Ben '.repeat(40),
      publishedTracks: [],
    };
    await showCall(<Tile seenAs={seenAs} />);
    // Right edges are measured from the window, so comparing them with the tile's width relies on
    // the tile starting at its left edge.
    const rightOf = (name: string) => page.getByLabelText(name).element().getBoundingClientRect().right;
    expect(rightOf('Camera off')).toBeLessThan(rightOf('Good connection'));
    expect(rightOf('Good connection')).toBeLessThanOrEqual(SIZE.width);
  });

  test('removes an own pin at a press', async () => {
    const { call } = await showCall(<Tile />);
    call.pin(BEN);
    await button('Unpin').click();
    await expect.poll(marks).toEqual([]);
  });

  test('moves its bars only for a speaker who is heard', async () => {
    const { call, show } = await prepareCall();
    const speaker = { ...call.state.remoteParticipants[0]!, isDominantSpeaker: true };
    const { host, rerender } = show(<ParticipantLabel participant={speaker} />);
    // Finds the bars by their width of exactly 3, so a new bar width in the styles has to be
    // carried over here. The measured height includes the animated scale.
    const bars = () =>
      [...host.querySelectorAll('div')]
        .map((each) => each.getBoundingClientRect())
        .filter(({ width }) => width === 3);
    const heights = () => bars().map(({ height }) => Math.round(height));
    // Index 1 is the bar that turns at 1.1. Seeing it above 12 and then below 11 shows that it
    // moves.
    await expect.poll(() => heights()[1]).toBeGreaterThan(12);
    await expect.poll(() => heights()[1]).toBeLessThan(11);
    // The speaker no longer publishes audio, so all bars must fall back to their resting height.
    rerender(<ParticipantLabel participant={{ ...speaker, publishedTracks: [VIDEO] }} />);
    await expect.poll(heights).toEqual([4, 4, 4]);
  });
});

test.each([
  [ConnectionQuality.EXCELLENT, ['#00e2a1', '#00e2a1', '#00e2a1']],
  [ConnectionQuality.GOOD, ['#00e2a1', '#00e2a1', '#eff0f1']],
  [ConnectionQuality.POOR, ['#dc433b', '#eff0f1', '#eff0f1']],
  [ConnectionQuality.UNSPECIFIED, []],
])('a connection of grade %i has the bars %o, at the end of the tile', async (connectionQuality, colors) => {
  const { host } = await showCall(<Tile ParticipantLabel={null} seenAs={{ connectionQuality }} />);
  const bars = [...host.querySelectorAll('path')];
  expect(bars.map((bar) => bar.getAttribute('stroke'))).toEqual(colors);
  // The label is left out here, so this also checks that the footer moves a lone indicator to the
  // end: beyond 304 − 32 = 272.
  for (const bar of bars) expect(bar.getBoundingClientRect().left).toBeGreaterThan(SIZE.width - 32);
});

test.each([
  ['videoTrack', 'rgb(0, 95, 255)'],
  ['screenShareTrack', 'rgba(0, 0, 0, 0)'],
] as const)("the border of a speaker's %s is %s", async (trackType, borderTopColor) => {
  // The test id says "is-speaking" for both track types; the border alone tells them apart.
  await showCall(<Tile seenAs={{ isSpeaking: true }} trackType={trackType} />);
  expect(getComputedStyle(page.getByTestId('participant-ben-is-speaking').element()).borderTopColor).toBe(
    borderTopColor,
  );
});

test('a reaction stays for its time, which the next one begins anew', async () => {
  const { call, show } = await prepareCall();
  // Has to precede the render, so that the reaction's timeout is set on the fake clock.
  fakeTheClock();
  show(<Tile ParticipantLabel={null} VideoRenderer={null} />);
  const shown = () => page.getByTestId(TILE).element().textContent;
  const react = (emoji_code: string) =>
    call.state.updateParticipant(BEN, { reaction: { type: 'reaction', emoji_code, custom: {} } });

  react(':like:');
  await passTime(3000);
  expect(shown()).toBe('👍');
  react(':fireworks:');
  // The second reaction came at 3000 and started a new wait of 5500. At 5499 it still stands,
  // though the first one's time has long run out, and one more millisecond removes it.
  await passTime(5499);
  expect(shown()).toBe('🎉');
  await passTime(1);
  expect(shown()).toBe('');

  // An emoji that is not supported is not drawn, yet its timer runs all the same and clears it
  // from the call's state.
  react(':unknown:');
  await passTime(0);
  expect(shown()).toBe('');
  await passTime(5500);
  expect(call.state.remoteParticipants[0]!.reaction).toBeUndefined();
});

// Initials come from the first and last word, an empty name gives way to the user id, and an emoji
// counts as one character.
test.each([
  [{ name: 'Red Big Fox', userId: 'u1' }, 'RF'],
  [{ name: '', userId: 'u1' }, 'U'],
  [{ name: '🌻 Oma' }, '🌻O'],
  [{}, '?'],
  [{ image: 'data:,', name: 'Red' }, ''],
])('the avatar of %o reads "%s"', async (participant, initials) => {
  const { host } = await showCall(<Avatar participant={participant} size={60} />);
  expect(host.textContent).toBe(initials);
  // Empty initials stand for the image case, where the picture replaces the text.
  expect(page.getByTestId('avatar-image').elements()).toHaveLength(initials ? 0 : 1);
  await expect
    .element(page.getByTestId('participant-avatar'))
    .toHaveStyle({ borderTopLeftRadius: '30px', width: '60px' });
});

test('a long name without a blank stays within a small tile', async () => {
  const participant = { name: 'Urgroßmutter-Annegret', userId: 'u1' } as CallParticipant;
  await showCall(
    <View style={{ height: 120, width: 90 }}>
      <ParticipantVideoFallback participant={participant} />
    </View>,
  );
  const label = page.getByText(participant.name!).element();
  // The scroll width catches text that runs out of its box, the rectangle a box that is itself too
  // wide.
  expect(label.scrollWidth).toBeLessThanOrEqual(90);
  expect(label.getBoundingClientRect().width).toBeLessThanOrEqual(90);
});

test("the own screen's panel logs a stop that failed, and stops at the next press", async () => {
  const { call, logs, media } = await showCall(<ScreenShareOverlay />);
  await call.screenShare.enable();
  // Rejects one call only; the next press reaches the real disable.
  vi.spyOn(call.screenShare, 'disable').mockRejectedValueOnce(new Error());
  await button('Stop Screen Sharing').click();
  await expect.poll(() => logs).toContain('error: Error stopping the screen share');
  await button('Stop Screen Sharing').click();
  await expect.poll(() => media.running).not.toContain('screen');
});
