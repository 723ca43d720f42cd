import { flushSync } from 'react-dom';
import { TextInput } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { page, userEvent } from 'vitest/browser';
import { type AudioDevice, CallingState, callManager, DravelVideoClient } from '../../call';
import { fakeTheClock, passTime, showCall, startFakeCall } from '../../call/testing';
import { renderHook } from '../../chat/testing';
import { callRecordOf, FakeMedia } from '../../clients/call/testing';
import { showAlert } from '../../platform';
import { mount } from '../../testing/mount';
import { pending } from '../../testing/pending';
import { zoomPage } from '../../testing/resize';
import { saved } from '../circle/circle';
import { RecentCalls } from '../screens/RecentCalls';
import { alertButton, button } from '../testing/browser';
import { BEN, CLEO } from '../testing/records';
import { CallLayer } from './CallLayer';
import { DeviceNotice } from './DeviceNotice';
import { InCall } from './InCall';
import { LineNotice } from './LineNotice';
import { SoundButton } from './SoundButton';
import { startCall } from './startCall';
import { useVideoClient } from './useVideoClient';
import { videoClient } from './videoClient';

const sees = (text: string | RegExp) => expect.element(page.getByText(text, { exact: true })).toBeVisible();

describe('starting a call', () => {
  test.each([
    [false, 'earpiece'],
    [true, 'speaker'],
  ])(
    'with video %s rings the others once, however often it is pressed, for the %s',
    async (video, output) => {
      const { client, service } = await startFakeCall({ callingState: CallingState.IDLE });
      await Promise.all([1, 2].map(() => startCall(client, 'anna', [{ id: 'cleo' }, { id: 'ben' }], video)));
      await startCall(client, 'anna', [], video);
      expect(service.asked('getOrCreate')).toMatchObject([
        {
          cid: expect.stringMatching(/^default:c[0-9a-z]{16}$/),
          ring: true,
          data: {
            members: [{ user_id: 'anna' }, { user_id: 'cleo' }, { user_id: 'ben' }],
            settings_override: { audio: { default_device: output }, video: { camera_default_on: video } },
          },
        },
      ]);
    },
  );

  test('waits for a client that is still on its way', async () => {
    const { client, service } = await startFakeCall({ callingState: CallingState.IDLE });
    vi.spyOn(DravelVideoClient, 'getOrCreateInstance').mockReturnValue(client);
    await Promise.all([saved.setDravelKey('key'), saved.setMe(BEN), saved.setSession('a session')]);
    await startCall(undefined, 'anna', [{ id: 'ben' }], false).finally(() => saved.clear());
    expect(service.asked('getOrCreate')).toHaveLength(1);
  });

  test('says why it does not start', async () => {
    await Promise.all([1, 2].map(() => startCall(undefined, 'anna', [], false)));
    await sees('Calls are not ready');
    await alertButton('OK').click();
    const { client, service } = await startFakeCall({ callingState: CallingState.IDLE });
    mount(
      <SafeAreaProvider>
        <CallLayer client={client} />
      </SafeAreaProvider>,
    );
    service.refusals.getOrCreate = 'Not today.';
    const answer = service.delay('getOrCreate');
    const starting = startCall(client, 'anna', [{ id: 'ben', name: 'Ben' }], false);
    await sees('Calling...');
    answer();
    await starting;
    await sees('The call did not start');
    await sees('Not today.');
    await alertButton('OK').click();
    await expect.element(page.getByTestId('call-overlay')).not.toBeInTheDocument();
  });
});

describe('the call client', () => {
  test('is made only for a stored member with a session', async () => {
    const made = vi.spyOn(DravelVideoClient, 'getOrCreateInstance').mockReturnValue({} as DravelVideoClient);
    await Promise.all([saved.setDravelKey('key'), saved.setMe(BEN)]);
    expect(await videoClient()).toBeUndefined();
    await Promise.all([saved.setSession('a session'), saved.setMe(CLEO)]);
    expect(await videoClient()).toBeUndefined();
    await saved.setMe(BEN);
    await videoClient().finally(() => saved.clear());
    expect(made.mock.calls).toMatchObject([[{ apiKey: 'key', user: { id: BEN.id, name: BEN.name } }]]);
  });

  test('is held only while ready, and not when it comes too late', async () => {
    const { client } = await startFakeCall();
    const late = pending<DravelVideoClient>();
    const factory = vi.fn(async () => client).mockReturnValueOnce(late.promise);
    const { result, rerender } = renderHook((ready: boolean) => useVideoClient(factory, ready), {
      initialProps: true,
    });
    rerender(false);
    late.resolve(client);
    await new Promise(requestAnimationFrame);
    expect(result.current).toBeUndefined();
    rerender(true);
    await expect.poll(() => result.current).toBe(client);
    rerender(false);
    await expect.poll(() => result.current).toBeUndefined();
  });
});

describe('as a call comes up', () => {
  const show = (client: DravelVideoClient) =>
    mount(
      <SafeAreaProvider>
        <CallLayer client={client} />
      </SafeAreaProvider>,
    );

  test.each([true, false])('typing on presses none of its buttons (made here: %s)', async (isCreatedByMe) => {
    const { call, client } = await startFakeCall({ callingState: CallingState.RINGING, isCreatedByMe });
    show(client);
    await expect.element(page.getByTestId('call-overlay')).toHaveFocus();
    await userEvent.keyboard(' {Enter}');
    expect(call.state.callingState).toBe(CallingState.RINGING);
    expect(call.microphone.state.optimisticIsMute).toBe(false);
  });

  test('a second press selects none of its words', async () => {
    const { client } = await startFakeCall({ callingState: CallingState.RINGING, isCreatedByMe: false });
    show(client);
    await page.getByText('Incoming Call...').dblClick();
    expect(getSelection()?.toString()).toBe('');
  });

  test('whoever was typing types on after it', async () => {
    const { client } = await startFakeCall({ callingState: CallingState.RINGING, isCreatedByMe: false });
    mount(<TextInput autoFocus testID="text-box" />);
    show(client);
    await button('Decline call').click();
    await expect.element(page.getByTestId('text-box')).toHaveFocus();
  });

  test('a question that stood open lets it be answered, and stands there again afterwards', async () => {
    const { client } = await startFakeCall({ callingState: CallingState.RINGING, isCreatedByMe: false });
    const onPress = vi.fn();
    showAlert('Delete this message?', undefined, [{ text: 'Delete', onPress }]);
    show(client);
    await button('Decline call').click();
    await expect.element(page.getByTestId('call-overlay')).not.toBeInTheDocument();
    expect(onPress).not.toHaveBeenCalled();
    await alertButton('Delete').click();
    expect(onPress).toHaveBeenCalledOnce();
  });

  test('a tap that was meant for the chat does not answer it', async () => {
    const { client, service } = await startFakeCall({
      callingState: CallingState.IDLE,
      isCreatedByMe: false,
    });
    show(client);
    fakeTheClock();
    await passTime(0);
    const members = service.record.members.map((member) => ({ ...member, ring: 'ringing' as const }));
    service.update({ is_rung: true, members });
    await passTime(900);
    const accept = button('Accept call').element();
    const { x, y, width, height } = accept.getBoundingClientRect();
    const isInReach = () => accept.contains(document.elementFromPoint(x + width / 2, y + height / 2));
    expect(isInReach()).toBe(false);
    await passTime(100);
    expect(isInReach()).toBe(true);
  });
});

test('the sound button names its output, swaps between two and asks among more', async () => {
  const listen = vi.spyOn(callManager.audioDevices, 'addChangeListener').mockReturnValue(() => {});
  const select = vi.spyOn(callManager.audioDevices, 'select').mockReturnValue();
  const device = (type: string): AudioDevice => ({ id: type, name: `My ${type}`, type });
  const report = (types: string[], selectedDeviceId?: string) =>
    flushSync(() => listen.mock.lastCall![0]({ devices: types.map(device), selectedDeviceId }));
  mount(<SoundButton />);
  await expect.element(button('Sound: Phone. Change')).toHaveTextContent(/^Sound$/);
  report(['Speaker'], 'Speaker');
  await expect.element(button('Sound: Speaker. Change')).toBeDisabled();

  report(['Earpiece', 'Speaker'], 'Earpiece');
  await button('Sound: Phone. Change').click();
  report(['Speaker', 'Bluetooth Device', 'Car'], 'Bluetooth Device');
  await button('Sound: Bluetooth. Change').click();
  await alertButton('My Car').click();
  expect(select.mock.calls.flat()).toEqual(['Speaker', 'Car']);
});

describe('the list of calls', () => {
  const [anna, ben, nameless] = [{ id: 'anna', name: 'Anna' }, { id: 'ben', name: 'Ben' }, { id: 'x' }];
  const show = (video?: DravelVideoClient) =>
    mount(<RecentCalls video={video} me={{ ...BEN, ...anna }} onBack={() => {}} />);

  test('tells made, answered and missed calls apart, and calls the same people back', async () => {
    const { client, service } = await startFakeCall({ callingState: CallingState.IDLE });
    const ended_at = new Date().toISOString();
    const answered = callRecordOf([ben, anna, nameless], { cid: 'default:2', ended_at });
    answered.members[2]!.accepted_at = ended_at;
    service.history = [
      callRecordOf([anna], { cid: 'default:1', ended_at }),
      answered,
      callRecordOf([ben, anna], {
        cid: 'default:3',
        seats: [{ number: 1, session_id: 's', user_id: 'ben', tracks: [] }],
      }),
    ];
    const answer = service.delay('queryCalls');
    show(client);
    await sees('Loading…');
    answer();
    const rows = page.getByRole('listitem');
    await expect
      .poll(() => rows.elements().map(({ textContent }) => textContent.split(' · ')[0]))
      .toEqual(['CallYou called', 'Ben, SomeoneCalled you', 'BenMissed call']);

    await button('Call', rows.nth(1)).click();
    const members = ['anna', 'ben', 'x'].map((user_id) => ({ user_id }));
    await expect.poll(() => service.asked('getOrCreate')).toMatchObject([{ data: { members } }]);
  });

  test('says why it is empty, and tries again', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    onTestFinished(() => void vi.useRealTimers());
    show();
    await sees('Calls are not ready. Check your internet.');
    await sees('No calls in the last 30 days.');
    const { client, service } = await startFakeCall();
    service.refusals.queryCalls = 'Not today.';
    show(client);
    await sees('Not today.');
    delete service.refusals.queryCalls;
    service.history = [callRecordOf([anna, ben], { ended_at: new Date().toISOString() })];
    await vi.advanceTimersByTimeAsync(5000);
    await expect.element(page.getByRole('listitem')).toHaveTextContent('Ben');
  });
});

describe('when a line is dead', () => {
  test('each side is told whose it is', async () => {
    const { call } = await showCall(<LineNotice />, { participants: 4 });
    expect(page.getByRole('status').query()).toBeNull();
    const show = (isCutOff: boolean, ...lost: string[]) =>
      call.state.setOutage({ isCutOff, lostSessions: lost.map((id) => `session-${id}`) });
    show(false, 'ben');
    await sees('Ben has no connection. Trying again…');
    show(false, 'ben', 'cleo', 'david');
    await sees('Ben, Cleo and David have no connection. Trying again…');
    show(true);
    await sees('No connection. Trying again…');
  });

  test('and the call is over for it, the chat does not just stand there again', async () => {
    const { call, client, media, service } = await startFakeCall({ ringing: true });
    mount(
      <SafeAreaProvider>
        <CallLayer client={client} />
      </SafeAreaProvider>,
    );
    // It shows before its listeners are in place, which come with the focus.
    await expect.element(page.getByTestId('call-overlay')).toHaveFocus();
    media.peers[0]?.disconnect();
    call.state.setOutage({ isCutOff: false, lostSessions: ['session-ben'] });
    service.end();
    await sees('The call broke off');
    await alertButton('OK').click();
    await expect.element(page.getByTestId('call-overlay')).not.toBeInTheDocument();
  });
});

test('a microphone that failed does not hide what is wrong with the camera', async () => {
  const media = new FakeMedia();
  Object.assign(media.refusals, { microphone: 'No microphone.', camera: 'No camera.' });
  const { call } = await showCall(<DeviceNotice />, {
    media,
    settings: { video: { camera_default_on: false } },
  });
  await sees('No microphone.');
  await button('OK').click();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  await call.camera.enable().catch(() => {});
  await sees('No camera.');
  await call.microphone.enable().catch(() => {});
  await sees(/No microphone.\sNo camera./);
});

test('on a zoomed page one can hang up', async () => {
  await zoomPage();
  await showCall(<InCall />);
  await expect.element(button('Hang up')).toBeInViewport({ ratio: 1 });
});
