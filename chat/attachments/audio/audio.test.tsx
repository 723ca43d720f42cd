/*
 * Plays audio cards in a real browser page, mostly against a fake speaker whose sounds the tests
 * drive by hand. A test presses the buttons or drags the bar, then calls report on a sound with
 * times in milliseconds, and reads the outcome from the time label, the list of playing addresses
 * and the calls the sound received. The label shows the time that is left, so a 45-second
 * recording at 10 seconds reads 00:35. Checks that depend on asynchronous work are polled.
 */
import { StrictMode, useImperativeHandle } from 'react';
import { page } from 'vitest/browser';
import type { MessageAttachment } from '../../../clients/chat';
import { directCid, ME, makeAttachment, makeMessage } from '../../../clients/chat/testing';
import { drag, flick } from '../../../testing/drag';
import { resize } from '../../../testing/resize';
import { Channel } from '../../channel/screen/Channel';
import { AudioPlayerProvider } from '../../root/audio/AudioPlayerContext';
import { interruptAudio } from '../../root/audio/interruptAudio';
import { Draveli18n } from '../../root/i18n/Draveli18n';
import type { SoundPlayerProps, SoundReturnType } from '../../root/native/mediaTypes';
import { NativeHandlers } from '../../root/native/NativeHandlers';
import {
  createDrawCounter,
  flushSync,
  openChannel,
  render,
  renderInChannel,
  renderMessage,
} from '../../testing';
import { fakeSpeaker, replaceHandlers } from '../../testing/fakeSound';
import { AudioAttachment } from './AudioAttachment';

/**
 * The name ends up in the address, which is how the tests tell from the playing list which
 * recording is heard.
 */
const voice = (name: string): MessageAttachment =>
  makeAttachment.voiceRecording({
    asset_url: `https://files.example/${name}`,
    custom: { duration: 45, mime_type: 'audio/aac', waveform_data: [0.2, 0.9] },
  });
/**
 * It carries no duration, so its length is unknown until a sound or a player view reports one.
 */
const SONG = { asset_url: 'https://files.example/song', type: 'audio' };

/**
 * The position counts cards from 0 in the order they stand on the page.
 */
const play = (position = 0) => page.getByRole('button', { name: 'Play Pause Button' }).nth(position).click();
/**
 * A locator looks up its element at each use, so one constant serves every test and survives
 * redraws. With several cards it means the first.
 */
const time = page.getByLabelText('Progress Duration').first();
const bar = page.getByTestId('wave-progress-bar').first();

/**
 * Draws a message that has attachments and no text. The speaker is put in place before the
 * drawing, and the spy before any press, so no start of playback slips past either.
 */
async function show(attachments = [voice('a')], props = {}) {
  const speaker = fakeSpeaker();
  const message = makeMessage({ attachments, text: '' });
  const view = await renderMessage({ groupStyles: ['single'], message }, { props });
  const marked = vi.spyOn(view.channel, 'markMessagePlayed').mockResolvedValue(undefined);
  // A function, so that a test reads the notices as they are at that moment.
  const notices = () => view.client.notifications.notifications.map((each) => each.message);
  return { ...view, ...speaker, marked, message, notices };
}

test('a voice message counts down by its own length, is marked as played, and rests at its start again', async () => {
  const { marked, message, sounds } = await show();
  await expect.element(time).toHaveTextContent('00:45');
  // Drawing the card loads nothing: the first sound comes with the first press.
  expect(sounds).toEqual([]);
  await play();
  await expect.poll(() => marked.mock.calls).toEqual([[message.id]]);

  // The sound claims 99 seconds, but the length given with the recording holds: 45 − 10 leaves 35,
  // where the claim would leave 89.
  sounds[0]?.report({ durationMillis: 99_000, positionMillis: 10_000 });
  await expect.element(time).toHaveTextContent('00:35');
  sounds[0]?.report({ didJustFinish: true });
  await expect.element(time).toHaveTextContent('00:45');
  expect(sounds[0]?.unloadAsync).toHaveBeenCalled();
});

test('a sound file learns its length as it plays', async () => {
  const { sounds } = await show([SONG]);
  await expect.element(time).toHaveTextContent('00:00');
  // Its bar cannot be dragged before: there is no telling where to.
  await expect.element(page.getByRole('progressbar')).toBeVisible();
  await play();
  // 3,724 seconds less the 1 already played leaves 3,723, which is 1 hour, 2 minutes and 3
  // seconds.
  sounds[0]?.report({ durationMillis: 3_724_000, positionMillis: 1000 });
  await expect.element(time).toHaveTextContent('01:02:03');
  // With the length known, a place on the bar stands for a time, and its role turns from
  // progressbar to slider.
  await expect.element(page.getByRole('slider')).toBeVisible();
});

test.each([300, 260, 195])('on a page %i points wide nothing in it overlaps or is cut off', async (width) => {
  await resize(width, 844);
  // 3,723 seconds need a label with hours, which takes more room than minutes and seconds alone.
  await show([makeAttachment.voiceRecording({ custom: { duration: 3723, waveform_data: [1] } })]);
  // A range measures the drawn waves themselves. The box around them could be narrower than what
  // it holds and hide an overflow.
  const waves = document.createRange();
  waves.selectNodeContents(bar.element().firstElementChild!);
  const card = page.getByTestId('audio-attachment').element();
  const around = [time, page.getByText('x1.0')].map((each) => each.element());
  await expect
    .poll(() => {
      // Two boxes overlap when each starts before the other ends, both across and down. The
      // comparisons are strict, so edges that merely touch do not count.
      const { bottom, left, right, top } = waves.getBoundingClientRect();
      const isUnderWaves = (element: Element) => {
        const other = element.getBoundingClientRect();
        return other.left < right && left < other.right && other.top < bottom && top < other.bottom;
      };
      // In order: the time overlaps the waves, the speed button does, the waves stick out of the
      // card on the right.
      return [...around.map(isUnderWaves), right > card.getBoundingClientRect().right];
    })
    .toEqual([false, false, false]);
});

test('a voice message that was wound to its end plays from its start at the first press', async () => {
  const { playing, sounds } = await show([
    makeAttachment.voiceRecording({ custom: { duration: 5, waveform_data: [1] } }),
  ]);
  const { height, width, x, y } = bar.element().getBoundingClientRect();
  // No further than the bar goes, which leaves a moment to play.
  await drag('mouse', [x + 5, y + height / 2], [x + width, y + height / 2]);
  // This also shows that the position stops just short of 5: at exactly 5 nothing would be left,
  // and the label would fall back to 00:05.
  await expect.element(time).toHaveTextContent('00:00');
  await play();
  await expect.poll(playing).toHaveLength(1);
  // A new sound starts at 0, so no call to set a position means that it plays from the start.
  expect(sounds[0]?.setPositionAsync).not.toHaveBeenCalled();
});

test('who rests on the thumb before winding gets no menu of the message', async () => {
  const { playing } = await show();
  const { height, width, x, y } = bar.element().getBoundingClientRect();
  // 700 ms is longer than a usual long press of about half a second, so a menu that opens on one
  // would have had its chance.
  const rest = () => new Promise((resolve) => setTimeout(resolve, 700));
  // Beside it, as a finger comes down.
  await flick([x + 18, y + height / 2], [x + 18 + width / 2, y + height / 2], rest);
  // Half the bar is half of 45 seconds, which leaves about 22. The pattern takes 20 to 29, so that
  // a few pixels do not decide.
  await expect.element(time).toHaveTextContent(/00:2\d/);
  await play();
  await expect.poll(playing).toHaveLength(1);
});

// By default the second start silences the first, so b is heard alone; with concurrent playback
// both go on.
test.each([
  [false, ['b']],
  [true, ['a', 'b']],
])(
  'with concurrent playback %s, %s play on, and a call silences all',
  async (allowConcurrentAudioPlayback, names) => {
    const { playing } = await show([voice('a'), voice('b')], { allowConcurrentAudioPlayback });
    await play(0);
    await play(1);
    await expect.poll(playing).toEqual(names.map((name) => `https://files.example/${name}`));
    // One call has to stop whatever is playing, be it one sound or two.
    interruptAudio();
    await expect.poll(playing).toEqual([]);
  },
);

test('it falls silent when its screen turns to another chat', async () => {
  const { playing } = fakeSpeaker();
  const { channel, client, open } = await openChannel();
  const other = await open(directCid('ben'));
  // Both chats show the same recording, so the change of channel is the one thing that can stop
  // it.
  const screenOf = (shown: typeof channel) => (
    <Channel channel={shown}>
      <AudioAttachment item={voice('a')} />
    </Channel>
  );
  const { rerender } = render(screenOf(channel), { client });
  await play();
  await expect.poll(playing).toHaveLength(1);
  rerender(screenOf(other));
  await expect.poll(playing).toEqual([]);
});

test('its words are those of the app’s language, and a screen reader hears the name of a file', async () => {
  const translations = {
    'attachment.audio.playPause.accessibilityLabel': 'Abspielen',
    'attachment.audio.voiceMessage.title': 'Sprachnachricht',
  };
  const { channel, client } = await openChannel();
  // The recording takes its title from the translations, the sound file from its own title.
  render(
    <Channel channel={channel}>
      <AudioAttachment item={voice('a')} />
      <AudioAttachment item={{ ...SONG, title: 'Waltz' }} />
    </Channel>,
    { chat: { i18nInstance: new Draveli18n({ language: 'de', translations }) }, client },
  );
  await expect.element(page.getByText('Sprachnachricht')).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Abspielen' }).first()).toBeVisible();
  // A label here would be read aloud instead of the name.
  await expect.element(page.getByText('Waltz')).not.toHaveAttribute('aria-label');
});

test('strict mode, which tries the effects of a new view, does not let two play at once', async () => {
  const { playing } = fakeSpeaker();
  // Strict mode in development runs the effects of a new component, cleans them up and runs them
  // again. The tree is drawn empty first, so that the provider and its cards arrive as new views
  // in a later draw.
  const { rerender, unmount } = await renderInChannel(<StrictMode>{null}</StrictMode>);
  rerender(
    <StrictMode>
      <AudioPlayerProvider value={{}}>
        <AudioAttachment item={voice('a')} />
        <AudioAttachment item={voice('b')} />
      </AudioPlayerProvider>
    </StrictMode>,
  );
  await play(0);
  await play(1);
  // A pool torn down by the trial cleanup must still know that a is playing when b starts, or both
  // would be heard.
  await expect.poll(playing).toEqual(['https://files.example/b']);
  unmount();
  await expect.poll(playing).toEqual([]);
});

test.each(['finger', 'mouse'] as const)(
  'a %s on the bar seeks, and is no swipe to reply',
  async (pointer) => {
    const { channel, sounds } = await show();
    // No sound is loaded yet, so the chosen rate has to be kept until there is one; the first and
    // only rate it is given is then 1.5.
    await page.getByRole('button', { name: 'x1.0' }).click();
    const { width, x, y } = bar.element().getBoundingClientRect();
    await drag(pointer, [x + 5, y + 10], [x + 5 + width / 2, y + 10]);
    await expect.element(time).toHaveTextContent(/00:2\d/);
    // A swipe to reply would have put the message into the composer as its quote.
    expect(channel.messageComposer.state.getLatestValue().quotedMessage).toBeFalsy();

    await play();
    await expect.poll(() => sounds[0]?.setRateAsync.mock.calls).toEqual([[1.5]]);
    // Half of 45 seconds is 22,500 ms. The bound of 15,000 leaves room for where exactly the drag
    // lands.
    expect(sounds[0]?.setPositionAsync.mock.lastCall?.[0]).toBeGreaterThan(15_000);
  },
);

test('it plays on while its row is away, and not once the screen is gone', async () => {
  const { playing, redraw, sounds, unmount } = await show();
  await play();
  redraw(null);
  await expect.element(time).not.toBeInTheDocument();
  // No card is on the page at this point, so the player has to take in the report by itself: 45 −
  // 20 gives the 00:25 that the returning card shows.
  sounds[0]?.report({ positionMillis: 20_000 });
  redraw({});
  await expect.element(time).toHaveTextContent('00:25');
  expect(playing()).toHaveLength(1);
  unmount();
  await expect.poll(playing).toEqual([]);
});

test.each(['soft', 'hard', 'for_me'] as const)(
  'a message that is deleted (%s) falls silent',
  async (mode) => {
    const { playing } = fakeSpeaker();
    const { channel, client, options, service } = await openChannel();
    // The drawn message takes the id that the service gave, which is what ties the card to the
    // message deleted later.
    const { id } = service.say(channel.cid ?? '', ME.id, { attachments: [voice('a')] });
    // The card stands outside a message list and is not taken away, so the silence cannot come
    // from its unmounting.
    render(<AudioAttachment item={voice('a')} message={makeMessage({ id })} />, options);
    await play();
    await expect.poll(playing).toHaveLength(1);
    await client.api.write('deleteMessage', { message_id: id, mode });
    await expect.poll(playing).toEqual([]);
  },
);

test('a recording that an edit takes out of its message falls silent, and no other', async () => {
  const { playing } = fakeSpeaker();
  const { channel, client, options, service } = await openChannel();
  const attachments = [voice('a'), voice('b')];
  const { id } = service.say(channel.cid ?? '', ME.id, { attachments });
  const edit = (kept: MessageAttachment[]) =>
    client.api.write('updateMessage', { content: { attachments: kept, text: 'Changed' }, message_id: id });
  render(<AudioAttachment item={attachments[0]!} message={makeMessage({ id })} />, options);
  await play();
  // This edit changes the text and keeps both recordings, so the playing one must go on. The next
  // keeps just the second, which takes the playing one out.
  await edit(attachments);
  expect(playing()).toHaveLength(1);
  await edit(attachments.slice(1));
  await expect.poll(playing).toEqual([]);
});

test('what is changed or taken back without a connection falls silent at once', async () => {
  const { playing } = fakeSpeaker();
  const { channel, options, service } = await openChannel();
  const { messageOperations, messagePaginator } = channel;
  const { id } = service.say(channel.cid ?? '', ME.id, { attachments: [voice('sent')] });
  // The paginator has to hold the message before it is read from there on the next line.
  await expect.poll(() => messagePaginator.getItem(id)).toBeDefined();
  const sent = messagePaginator.getItem(id)!;
  const waiting = makeMessage({ attachments: [voice('waiting')], user: ME });
  // From here on no answer can come from the service, so what stops the sound has to be the local
  // change.
  service.cut();
  void messageOperations.send({ localMessage: waiting });
  render(
    [sent, waiting].map((message) => (
      <AudioAttachment item={message.attachments![0]!} key={message.id} message={message} />
    )),
    options,
  );

  await play(0);
  await expect.poll(playing).toHaveLength(1);
  // The catch takes up a failure of this update, which would otherwise surface as an unhandled
  // rejection and fail the run.
  messageOperations.update({ localMessage: { ...sent, attachments: [], text: 'Hush' } }).catch(() => {});
  await expect.poll(playing).toEqual([]);
  // The second card is the message that is still waiting to be sent.
  await play(1);
  await expect.poll(playing).toHaveLength(1);
  void messageOperations.delete({ localMessage: waiting });
  await expect.poll(playing).toEqual([]);
});

test('playing draws neither its bars nor another card anew', async () => {
  const { sounds } = fakeSpeaker();
  const { Counted, takeDraws } = createDrawCounter();
  await renderInChannel(
    ['a', 'b'].map((name) => (
      <Counted id={name} key={name}>
        <AudioAttachment item={voice(name)} />
      </Counted>
    )),
  );
  await play();
  // The first report gets the draws that come with the start out of the way, so that the next one
  // measures plain progress.
  sounds[0]?.report({ positionMillis: 1000 });
  await expect.element(time).toHaveTextContent('00:44');
  // React notes on an element the props of its last draw.
  const lastDraws = () =>
    [...bar.element().querySelectorAll('[style*="height"]')].map(
      (element) => Object.entries(element).find(([name]) => name.startsWith('__reactProps'))?.[1],
    );
  // React makes a new props object whenever it draws an element again, so the same object after
  // the report proves that the bar was left alone.
  const before = lastDraws();
  takeDraws();

  // flushSync finishes the draws before the counts are read; without it they could come too late
  // and go unnoticed.
  flushSync(() => sounds[0]?.report({ positionMillis: 2000 }));
  expect(Object.keys(takeDraws())).toEqual(['a']);
  // Without this, an empty list would pass the comparison below while showing nothing.
  expect(before.filter(Boolean).length).toBeGreaterThan(40);
  expect(lastDraws().filter((props, at) => props !== before[at])).toEqual([]);
});

describe('a sound that is slow to load', () => {
  // Presses play and returns while the sound is still loading. Calling load lets the loading
  // finish.
  async function showSlow() {
    const view = await show();
    const { promise: loaded, resolve: load } = Promise.withResolvers<void>();
    // The speaker's own function is kept before the handlers are replaced, since the slow one
    // calls it once the promise resolves.
    const initialize = NativeHandlers.Sound?.initializeSound;
    const initializeSound = vi.fn<NonNullable<typeof initialize>>((...sound) =>
      loaded.then(() => initialize!(...sound)),
    );
    replaceHandlers({ Sound: { initializeSound, Player: null } });
    await play();
    await expect.poll(() => initializeSound.mock.calls).toHaveLength(1);
    return { ...view, load };
  }

  // With the press in showSlow there are three, an odd number, so the last of them asks for
  // playing again.
  test('is marked as played once, however often it is pressed meanwhile', async () => {
    const { load, marked, message, playing } = await showSlow();
    await play();
    await play();
    load();
    await expect.poll(playing).toHaveLength(1);
    await expect.poll(() => marked.mock.calls).toEqual([[message.id]]);
  });

  test('marks its own message, though its row shows another by then', async () => {
    const { load, marked, message, redraw } = await showSlow();
    // The row shows another message before the sound starts, so a callback that looked at the row
    // then would mark the wrong one.
    redraw({ message: makeMessage({ attachments: [voice('b')], text: '' }) });
    load();
    await expect.poll(() => marked.mock.calls).toEqual([[message.id]]);
  });
});

test('what the system has paused stays paused, and goes on from its place', async () => {
  const { sounds } = await show();
  await play();
  sounds[0]?.report({ positionMillis: 5000 });
  // Not playing while buffering is a wait for data and not a pause. Had it counted as one, the
  // place kept would be 5000 and not 6000.
  sounds[0]?.report({ isBuffering: true, isPlaying: false, positionMillis: 5000 });
  sounds[0]?.report({ isPlaying: false, positionMillis: 6000 });
  await expect.poll(() => sounds[0]?.unloadAsync).toHaveBeenCalled();
  await play();
  // The paused sound was unloaded, so the second press makes a new one, which has to be moved to
  // the kept place.
  await expect.poll(() => sounds[1]?.setPositionAsync.mock.calls).toEqual([[6000]]);
});

test.each([
  ['audio/mpeg', 'Failed to play the recording'],
  ['audio/amr', 'Recording format is not supported and cannot be reproduced'],
])(
  'the real player tells of a file of %s that it cannot play, and marks nothing',
  async (mime_type, notice) => {
    // The bytes are the same in both cases and are no audio, so it is the MIME type that decides
    // which notice is shown.
    const asset_url = URL.createObjectURL(new Blob(['no sound']));
    const message = makeMessage({
      attachments: [{ asset_url, custom: { mime_type }, type: 'audio' }],
      text: '',
    });
    const { client, service } = await renderMessage({ message });
    await play();
    await expect.poll(() => client.notifications.notifications.map((each) => each.message)).toEqual([notice]);
    expect(service.callsOf('markPlayed')).toEqual([]);
  },
);

test('an indicator that is not due leaves the time, the bar and the speed in their places', async () => {
  fakeSpeaker();
  // False is what the card gets when there is nothing to indicate. A check for undefined alone
  // would leave the middle of the card empty.
  await renderInChannel(<AudioAttachment indicator={false} item={voice('a')} showSpeedSettings />);
  await expect.element(time).toHaveTextContent('00:45');
  await expect.element(bar).toBeVisible();
});

test("an app's own player view follows the card, the card follows it, and neither plays on alone", async () => {
  const setPositionAsync = vi.fn(async () => {});
  // Holds the props of the view's latest draw, so the test can read what the card asks for and
  // call back as a player would.
  let view = {} as SoundPlayerProps;
  function Player(props: SoundPlayerProps) {
    view = props;
    useImperativeHandle(props.soundRef, () => ({ setPositionAsync }) as unknown as SoundReturnType, []);
    return null;
  }
  // With no initializeSound, playback has to go through the mounted view and its ref.
  replaceHandlers({ Sound: { initializeSound: null, Player } });
  const { rerender } = await renderInChannel(<AudioAttachment item={SONG} />);
  await play();
  expect(view).toMatchObject({ paused: false, rate: 1, uri: SONG.asset_url });
  // The view reports in seconds, unlike the sounds above: 30 − 10 leaves 20.
  view.onLoad?.({ duration: 30 });
  view.onProgress?.({ currentTime: 10 });
  await expect.element(time).toHaveTextContent('00:20');
  view.onEnd?.();
  await expect.poll(() => view.paused).toBe(true);
  // Winding back to 0 at the end lets the next press start from the beginning.
  expect(setPositionAsync).toHaveBeenCalledWith(0);

  await play();
  view.onProgress?.({ currentTime: 10 });
  await expect.element(time).toHaveTextContent('00:20');
  rerender(null);
  await expect.element(time).not.toBeInTheDocument();
  rerender(<AudioAttachment item={SONG} />);
  // The length is remembered although the new view has not reported one, while the position is
  // back at the start.
  await expect.element(time).toHaveTextContent('00:30');
  expect(view.paused).toBe(true);
});
