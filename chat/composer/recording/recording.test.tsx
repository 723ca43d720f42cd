import { commands, page, userEvent } from 'vitest/browser';
import { directCid, FakeService, ME, makeLocalAttachment, makeMessage } from '../../../clients/chat/testing';
import { flick } from '../../../testing/drag';
import { painted } from '../../../testing/painted';
import { resize } from '../../../testing/resize';
import { slowHand } from '../../../testing/slowHand';
import { Channel } from '../../channel/screen/Channel';
import { interruptAudio } from '../../root/audio/interruptAudio';
import {
  type MessageInputContextValue,
  useMessageInputContext,
} from '../../root/contexts/MessageInputContext';
import type { SoundPlayerProps } from '../../root/native/mediaTypes';
import { NativeHandlers } from '../../root/native/NativeHandlers';
import { openChannel, render } from '../../testing';
import { fakeMicrophone, fakeSpeaker, replaceHandlers } from '../../testing/fakeSound';
import { MessageComposer } from '../MessageComposer';
import { box, renderComposer } from '../testing/renderComposer';

const mic = page.getByTestId('audio-recording-button');
const control = (name: string) => page.getByRole('button', { exact: true, name });
const FAILED = 'The recording failed. Delete it and try again.';

async function setUp(props: NonNullable<Parameters<typeof renderComposer>[0]>['props'] = {}) {
  const [microphone, speaker] = [fakeMicrophone(), fakeSpeaker()];
  const view = await renderComposer({
    props: { asyncMessagesMinimumPressDuration: 50, audioRecordingEnabled: true, ...props },
  });
  const state = () => view.kit.audioRecorderManager.state.getLatestValue();

  /** Holds the microphone until `meanwhile` has run, slides by that much and lets go. */
  async function hold(meanwhile: () => unknown, [dx, dy] = [0, 0]) {
    await mic.hover();
    const { x, y } = mic.element().getBoundingClientRect();
    await commands.mouse([x + 16, y + 16, 'down']);
    try {
      await meanwhile();
      await commands.mouse([x + 16 + dx, y + 16 + dy]);
    } finally {
      await commands.mouse([x + 16 + dx, y + 16 + dy, 'up']);
    }
  }
  const record = (ms: number, slide?: [number, number]) =>
    hold(async () => {
      await expect.element(page.getByText('Slide to Cancel')).toBeVisible();
      microphone.speak(ms);
    }, slide);

  return { ...view, hold, lock: (ms = 2000) => record(ms, [0, -30]), microphone, record, speaker, state };
}

test('the microphone gives way to the send button while there is something to send', async () => {
  const { composer } = await setUp();
  await expect.element(mic).toBeVisible();
  await box.fill('a');
  await expect.element(mic).not.toBeInTheDocument();
  await box.fill('');
  await expect.element(mic).toBeVisible();
  composer.attachmentManager.upsertAttachments([makeLocalAttachment('finished')]);
  await expect.element(page.getByTestId('send-button')).toBeVisible();
});

test('a tap only tells how to record', async () => {
  const { notices, microphone } = await setUp({ asyncMessagesMinimumPressDuration: 60_000 });
  await mic.click();
  await expect.poll(notices).toEqual(['Hold to record. Release to save.']);
  expect(microphone.isOn()).toBe(false);
});

test('the second half of a double tap on Send is no tap on the microphone, and after a letter Send counts at once', async () => {
  const { notices, sentTexts } = await setUp({ asyncMessagesMinimumPressDuration: 60_000 });
  const tap = slowHand();
  await box.fill('a');
  await control('Send').click();
  const place = await tap(mic, 250);
  await box.fill('b');
  // A button that still zooms in can be missed. To the hand, no time passes between the tries.
  await expect.poll(() => tap(place).then(sentTexts)).toEqual(['a', 'b']);
  expect(notices()).toEqual([]);
});

test.each([
  ['a release', 2000, [0, 0], 'attached'],
  ['a slide short of both marks', 2000, [-30, -20], 'attached'],
  ['a slide right and down', 2000, [10, 40], 'attached'],
  ['a release after a moment', 200, [0, 0], 'deleted'],
  ['a slide past both marks', 2000, [-45, -30], 'deleted'],
  ['a slide up, however early', 100, [0, -30], 'locked'],
] as const)('%s', async (_, ms, slide, outcome) => {
  const { composer, microphone, record, state } = await setUp();
  await record(ms, [...slide]);
  await expect
    .poll(() => ({
      attached: composer.attachmentManager.attachments.length === 1,
      deleted: microphone.deleted.length === 1,
      locked: state().micLocked,
    }))
    .toEqual({ attached: false, deleted: false, locked: false, [outcome]: true });
  expect(microphone.isOn()).toBe(outcome === 'locked');
});

test('sent on completion, a long recording travels with its length and a hundred amplitudes', async () => {
  const { composer, record, service } = await setUp({ audioRecordingSendOnComplete: true });
  await record(12_300);
  await expect
    .poll(() => service.callsOf('sendMessage')[0]?.content.attachments)
    .toMatchObject([
      {
        custom: { duration: 12.3, mime_type: 'audio/aac', waveform_data: Array(100).fill(0.5) },
        title: expect.stringMatching(/^audio_recording_[\d-]+T\d\d_\d\d_\d\d_\d{3}Z\.aac$/),
        type: 'voiceRecording',
      },
    ]);
  expect(service.uploads).toMatchObject([{ file: { uri: 'file:///recording.aac' } }]);
  expect(composer.attachmentManager.attachments).toEqual([]);
});

test("an app's own player view plays a stopped recording too", async () => {
  const { lock } = await setUp();
  const Player = vi.fn((_: SoundPlayerProps) => null);
  replaceHandlers({ Sound: { initializeSound: null, Player } });
  await lock();
  await control('Stop recording').click();
  await control('Play or pause').click();
  await expect
    .poll(() => Player.mock.lastCall?.[0])
    .toMatchObject({ paused: false, uri: 'file:///recording.aac' });
});

test('a locked recording is stopped, heard and deleted', async () => {
  const { lock, microphone, notices, speaker } = await setUp();
  await lock(6100);
  await expect
    .poll(() => page.getByTestId('audio-recording-waveform').query()?.firstChild?.childNodes.length)
    .toBe(60);
  await control('Stop recording').click();
  await expect.element(page.getByLabelText('Progress Duration')).toHaveTextContent('00:06');
  await control('Play or pause').click();
  await expect.poll(speaker.playing).toEqual(['file:///recording.aac']);
  speaker.sounds[0]?.report({ positionMillis: 2000 });
  await expect.element(page.getByLabelText('Progress Duration')).toHaveTextContent('00:02');
  await expect.element(page.getByTestId('recording-lock-indicator')).not.toBeInTheDocument();

  await control('Delete the recording').click();
  await expect.poll(notices).toEqual(['Voice message deleted']);
  await expect.poll(speaker.playing).toEqual([]);
  expect(microphone.deleted).toEqual(['file:///recording.aac']);
});

test('a finger that flicks up to lock the recording can stop it at once', async () => {
  const { microphone } = await setUp();
  const centreOf = (target: typeof mic) => {
    const { height, width, x, y } = target.element().getBoundingClientRect();
    return [x + width / 2, y + height / 2] as const;
  };
  await mic.click({ trial: true });
  const [x, y] = centreOf(mic);
  await flick([x, y], [x, y - 200], () => expect.element(page.getByText('Slide to Cancel')).toBeVisible());
  const stop = control('Stop recording');
  await expect.element(stop).toBeVisible();
  await flick(centreOf(stop), centreOf(stop));
  await expect.poll(microphone.isOn).toBe(false);
});

test.each([
  ['100 %', 390],
  ['150 %', 260],
  ['200 %', 195],
])('on a page zoomed to %s the hint is whole, and stands still while the time runs', async (_, width) => {
  await resize(width, 844);
  const { hold, kit, microphone } = await setUp();
  await hold(async () => {
    const hint = page.getByText('Slide to Cancel');
    await expect.element(hint).toBeVisible();
    microphone.speak(1000);
    async function placesAt(duration: number, label: string) {
      kit.audioRecorderManager.state.partialNext({ duration });
      const time = page.getByText(label);
      await expect.element(time).toBeVisible();
      return [hint, time].map((text) => text.element().getBoundingClientRect().toJSON());
    }
    const [words, time] = await placesAt(9000, '00:09');
    expect(hint.element().scrollWidth).toBe(hint.element().clientWidth);
    expect(words.left >= time.right || words.top >= time.bottom).toBe(true);
    expect(await placesAt(600_000, '10:00')).toEqual([words, time]);
  });
});

test('the screen stays on for as long as a recording runs', async () => {
  const release = vi.fn();
  const request = vi.spyOn(navigator.wakeLock, 'request').mockResolvedValue({ release } as never);
  onTestFinished(() => request.mockRestore());
  const { lock } = await setUp();
  await lock();
  expect([request.mock.calls, release.mock.calls]).toEqual([[['screen']], []]);
  await control('Stop recording').click();
  await expect.poll(() => release).toHaveBeenCalledOnce();
});

test('pressing Send twice attaches the recording once', async () => {
  const { composer, kit, lock } = await setUp();
  await lock();
  await Promise.all([kit.uploadVoiceRecording(false), kit.uploadVoiceRecording(false)]);
  expect(composer.attachmentManager.attachments).toHaveLength(1);
  await expect
    .element(page.getByTestId('audio-attachment-upload-preview'))
    .toHaveTextContent('Voice Message');
});

describe('a finger that lifts while the permission is asked for', () => {
  async function liftEarly(slide: [number, number], isGranted: boolean) {
    const view = await setUp();
    const answer = Promise.withResolvers<boolean>();
    view.microphone.permission = answer.promise;
    const start = vi.spyOn(view.kit.audioRecorderManager, 'startRecording');
    await view.hold(() => expect.poll(() => start).toHaveBeenCalled(), slide);
    answer.resolve(isGranted);
    await start.mock.results[0]?.value;
    return view;
  }

  test.each([0, -30])('%i points up leaves the microphone off', async (dy) => {
    const { microphone, notices, state } = await liftEarly([0, dy], true);
    expect([microphone.isOn(), state().status, notices()]).toEqual([false, 'idle', []]);
    expect(microphone.deleted).toHaveLength(1);
  });

  test('still hears of a refusal', async () => {
    const { notices } = await liftEarly([0, 0], false);
    await expect.poll(notices).toEqual(['Please allow Audio permissions in settings.']);
  });
});

test('a microphone that the browser refuses is told, and records nothing', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => logged.mockRestore());
  const refusal = new DOMException('Permission denied', 'NotAllowedError');
  const ask = vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockRejectedValue(refusal);
  onTestFinished(() => ask.mockRestore());
  const { kit, notices } = await renderComposer({
    props: { asyncMessagesMinimumPressDuration: 50, audioRecordingEnabled: true },
  });
  await mic.click({ delay: 200 });
  await expect.poll(notices).toEqual(['Please allow Audio permissions in settings.']);
  expect(kit.audioRecorderManager.state.getLatestValue().status).toBe('idle');
});

test("a start that fails in an app's own handler is told like a refusal", async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { hold, notices } = await setUp();
  vi.spyOn(NativeHandlers.Audio!, 'startRecording').mockRejectedValue(new Error('The microphone is in use.'));
  await hold(() => expect.poll(notices).toEqual(['Please allow Audio permissions in settings.']));
});

test('a recording that may not be uploaded is kept, and the member is told', async () => {
  const { composer, notices, record, state } = await setUp();
  vi.spyOn(composer.attachmentManager, 'isUploadEnabled', 'get').mockReturnValue(false);
  await record(2000);
  await expect.element(control('Delete the recording')).toBeVisible();
  expect([state().status, notices()]).toEqual(['stopped', ["You can't send voice messages in this chat."]]);
});

test.each(['no file', 'stays on'] as const)('after a failed stop (%s) nothing is sent', async (failure) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { microphone, notices, record, service, state } = await setUp({ audioRecordingSendOnComplete: true });
  microphone.failure = failure;
  await record(2000);
  await expect.poll(notices).toEqual([FAILED]);
  expect([state().status, service.callsOf('sendMessage')]).toEqual(['recording', []]);

  await control('Delete the recording').click();
  await expect.poll(notices).toEqual([FAILED, microphone.isOn() ? FAILED : 'Voice message deleted']);
  microphone.failure = undefined;
});

test('a call stops a recording under the finger, and keeps it', async () => {
  const { hold, microphone, state } = await setUp({ audioRecordingSendOnComplete: true });
  await hold(async () => {
    await expect.poll(microphone.isOn).toBe(true);
    microphone.speak(1000);
    interruptAudio();
    await expect.poll(microphone.isOn).toBe(false);
  });
  await expect.element(control('Send the recording')).toBeVisible();
  expect(state()).toMatchObject({ duration: 1000, status: 'stopped' });
});

test('a locked recording stops when the member may no longer send, and is there again afterwards', async () => {
  const { channel, lock, microphone } = await setUp();
  const { ownCapabilities } = channel.state.getLatestValue();
  await lock();
  expect(microphone.isOn()).toBe(true);
  channel.state.partialNext({ ownCapabilities: [] });
  await expect.poll(microphone.isOn).toBe(false);
  channel.state.partialNext({ ownCapabilities });
  await expect.element(page.getByTestId('audio-recording-preview')).toBeVisible();
});

test('an edit comes before a recording, which waits for it and stays out of the edited message', async () => {
  const { cid, composer, kit, lock, microphone, service } = await setUp();
  const { id } = service.say(cid, ME.id, 'Se you');
  await lock();
  kit.setEditingState(makeMessage({ cid, id, text: 'Se you', user: ME }));
  await expect.element(box).toHaveValue('Se you');
  expect(microphone.isOn()).toBe(false);
  await userEvent.type(box, ' soon{Enter}');
  await expect.element(page.getByTestId('audio-recording-preview')).toBeVisible();
  await control('Send the recording').click();
  await expect.poll(() => composer.attachmentManager.attachments).toHaveLength(1);
  expect(service.callsOf('updateMessage').map(({ content }) => content)).toEqual([{ text: 'Se you soon' }]);
});

test('an edit that fails while the member speaks does not cut them off', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { cid, kit, lock, microphone, notices, service } = await setUp();
  const { id } = service.say(cid, ME.id, 'Se you');
  const release = service.hold('updateMessage');
  service.fail('updateMessage');
  kit.setEditingState(makeMessage({ cid, id, text: 'Se you', user: ME }));
  await userEvent.type(box, ' soon{Enter}');
  await lock();
  release();
  await expect.poll(notices).toHaveLength(1);
  expect(microphone.isOn()).toBe(true);
  await expect.element(control('Stop recording')).toBeVisible();
});

test('the microphone is off when the screen is left, and what was said is there when its chat is opened again', async () => {
  const { channel, client, lock, microphone, unmount } = await setUp();
  await lock();
  unmount();
  await expect.poll(microphone.isOn).toBe(false);

  render(
    <Channel audioRecordingEnabled channel={channel}>
      <MessageComposer />
    </Channel>,
    { client },
  );
  await expect.element(control('Send the recording')).toBeVisible();
  expect(page.getByTestId('recording-lock-indicator').query()).toBeNull();
  await control('Send the recording').click();
  await expect.element(page.getByTestId('audio-attachment-upload-preview')).toBeVisible();
});

test('a recording ends, and is kept, when a screen above its chat takes the microphone', async () => {
  const microphone = fakeMicrophone();
  const { channel, client, open } = await openChannel();
  const kits: MessageInputContextValue[] = [];
  const Kit = ({ at }: { at: number }) => {
    kits[at] = useMessageInputContext();
    return null;
  };
  const screens = [channel, await open(directCid('ben'))].map((shown, at) => (
    <Channel channel={shown} key={shown.cid}>
      <Kit at={at} />
    </Channel>
  ));
  render(screens, { client });
  const states = () => kits.map(({ audioRecorderManager }) => audioRecorderManager.state.getLatestValue());

  await kits[0]?.startVoiceRecording();
  microphone.speak(1000);
  await kits[1]?.startVoiceRecording();
  expect(states()).toMatchObject([
    { duration: 1000, micLocked: true, status: 'stopped' },
    { status: 'recording' },
  ]);
  expect(microphone.isOn()).toBe(true);
});

describe('in a screen that changes its chat', () => {
  async function setUpScreen() {
    const microphone = fakeMicrophone();
    const { channel: first, client, open, service } = await openChannel();
    const second = await open(directCid('ben'));
    const kit = {} as MessageInputContextValue;
    const Kit = () => void Object.assign(kit, useMessageInputContext());
    const screenOf = (channel: typeof first) => (
      <Channel audioRecordingEnabled channel={channel}>
        <Kit />
        <MessageComposer />
      </Channel>
    );
    const { rerender } = render(screenOf(first), { client });
    await kit.startVoiceRecording();
    kit.audioRecorderManager.micLocked = true;
    microphone.speak(1000);
    return {
      first,
      kit,
      microphone,
      second,
      service,
      show: (channel: typeof first) => rerender(screenOf(channel)),
    };
  }

  test('a recording stays with the chat for which it was spoken', async () => {
    const { first, microphone, second, show } = await setUpScreen();
    show(second);
    await expect.element(box).toBeVisible();
    await expect.poll(microphone.isOn).toBe(false);
    show(first);
    await expect.element(page.getByTestId('audio-recording-preview')).toBeVisible();
  });

  test('one that is sent during the change takes nothing of the other chat with it', async () => {
    const { first, kit, second, service, show } = await setUpScreen();
    second.messageComposer.textComposer.load({ text: 'Not yet' });
    const sending = kit.uploadVoiceRecording(true);
    show(second);
    await sending;
    await expect.poll(() => service.callsOf('sendMessage').map(({ cid }) => cid)).toEqual([first.cid]);
    expect(second.messageComposer.textComposer.text).toBe('Not yet');
  });
});

test('a recording that cannot be sent yet shows beside the upload for which it waits', async () => {
  const { composer, lock, notices } = await setUp({ audioRecordingSendOnComplete: true });
  await lock();
  // A film may take its time between the picker and the composer.
  composer.attachmentManager.upsertAttachments([makeLocalAttachment('uploading')]);
  await control('Send the recording').click();
  await expect.element(page.getByTestId('audio-attachment-upload-preview')).toBeVisible();
  expect(notices()).toEqual(['Wait until all attachments have uploaded']);
});

describe('what was said and not sent', () => {
  /** Lasts for one test. Each run of the app begins with a client of its own. */
  function makeDevice() {
    const entries = new Map<number, string>();
    const unsentFileStorage = {
      claim: async (_owner: string, inHand: number[]) =>
        [...entries].flatMap(([id, text]) => (inHand.includes(id) ? [] : { id, text })),
      put: async (text: string, _files: string[], id = entries.size + 1) => {
        entries.set(id, text);
        return id;
      },
      remove: async (id: number) => void entries.delete(id),
    };
    const service = new FakeService();
    const cids = [service.addChat({ with: ['ben'] }), service.addChat({ with: ['max'] })];
    async function startApp({ chat = 0, isReply = false, text = '' } = {}) {
      const { channel, client } = await openChannel({ cid: cids[chat], service });
      client.config.set({ client: { unsentFileStorage } });
      channel.messageComposer.textComposer.load({ text });
      if (isReply) channel.messageComposer.setQuotedMessage(makeMessage());
      const kit = {} as MessageInputContextValue;
      const Kit = () => void Object.assign(kit, useMessageInputContext());
      const openChat = () =>
        render(
          <Channel audioRecordingEnabled channel={channel}>
            <Kit />
            <MessageComposer />
          </Channel>,
          { client },
        );
      return { channel, kit, openChat, ...openChat() };
    }
    return { entries, service, startApp };
  }

  async function recordAndEnd(device: ReturnType<typeof makeDevice>) {
    const microphone = fakeMicrophone();
    const { kit, unmount } = await device.startApp();
    await kit.startVoiceRecording();
    microphone.speak(12_300);
    // The app ends with the screen.
    unmount();
    await expect.poll(() => device.entries.size).toBe(1);
    return microphone;
  }

  test('outlasts the app in its own chat, with its length and waveform, until it is attached', async () => {
    const device = makeDevice();
    await recordAndEnd(device);
    const elsewhere = await device.startApp({ chat: 1 });
    await expect.element(mic).toBeVisible();
    elsewhere.unmount();

    const { channel } = await device.startApp();
    await expect.element(page.getByLabelText('Progress Duration')).toHaveTextContent('00:12');
    const release = device.service.hold('upload');
    await control('Send the recording').click();
    await expect.element(page.getByTestId('audio-attachment-upload-preview')).toBeVisible();
    expect(device.entries.size).toBe(1);
    release();
    await expect.poll(() => device.entries.size).toBe(0);
    expect(channel.messageComposer.attachmentManager.attachments).toMatchObject([
      { custom: { duration: 12.3, mime_type: 'audio/aac', waveform_data: Array(100).fill(0.5) } },
    ]);
  });

  test('does not come back once it is deleted', async () => {
    const device = makeDevice();
    const microphone = await recordAndEnd(device);
    await device.startApp();
    await control('Delete the recording').click();
    await expect.poll(() => device.entries.size).toBe(0);
    expect(microphone.deleted).toEqual(['file:///recording.aac']);
  });

  test('comes back beside the message that it answers', async () => {
    const device = makeDevice();
    await recordAndEnd(device);
    const { channel } = await device.startApp({ isReply: true });
    await expect.element(control('Send the recording')).toBeVisible();
    expect(channel.messageComposer.quotedMessage).toBeDefined();
  });

  test('shows beside the photo that comes back with it', async () => {
    const device = makeDevice();
    const microphone = fakeMicrophone();
    onTestFinished(device.service.hold('upload'));
    const { channel, kit, unmount } = await device.startApp();
    void channel.messageComposer.attachmentManager.uploadFile(makeLocalAttachment());
    await kit.startVoiceRecording();
    microphone.speak(1000);
    unmount();
    await expect.poll(() => device.entries.size).toBe(2);

    await device.startApp();
    await expect.element(page.getByTestId('image-attachment-upload-preview')).toBeVisible();
    await expect.element(page.getByTestId('audio-attachment-upload-preview')).toBeVisible();
  });

  test('shows beside what is being written, once there is room for it', async () => {
    const device = makeDevice();
    await recordAndEnd(device);
    const { settings } = device.service;
    device.service.settings = { ...settings, max_attachments: 0 };
    const { unmount } = await device.startApp({ text: 'On my way' });
    for (let frame = 0; frame < 10; frame++) await painted();
    await expect.element(box).toHaveValue('On my way');
    unmount();

    device.service.settings = settings;
    const { channel } = await device.startApp({ text: 'On my way' });
    await expect.element(page.getByTestId('audio-attachment-upload-preview')).toHaveTextContent('00:12');
    await expect.element(box).toHaveValue('On my way');
    await expect.poll(() => device.entries.size).toBe(0);
    expect(channel.messageComposer.attachmentManager.successfulUploadsCount).toBe(1);
  });
});
