import { flushSync } from 'react-dom';
import { Text } from 'react-native';
import { page } from 'vitest/browser';
import { setInFront, setOnline } from '../../chat/testing';
import { CallingState, DravelVideoClient, OwnCapability, TrackType } from '../../clients/call';
import { FakeMedia } from '../../clients/call/testing';
import { tones } from '../../platform';
import { mount } from '../../testing/mount';
import { collectLog, render, renderHook, startFakeCall } from '../testing';
import { callManager, getInCallManager } from './audio/callManager';
import { useCallStateHooks } from './bindings/callStateHooks';
import { useSpeakerLayoutSortPreset } from './bindings/participantHooks';
import { Restricted } from './bindings/Restricted';
import { CallKitConfig } from './CallKitConfig';
import { CallKitNativeModule } from './CallKitNativeModule';
import { DravelVideo } from './DravelVideo';
import { CameraPreview } from './media/CameraPreview';
import { disablePiPMode$ } from './pip/pipState';
import { useAutoEnterPiPEffect } from './pip/useAutoEnterPiPEffect';
import { canAddPushWSSubscriptionsRef, pushUnsubscriptionCallbacks } from './pushSubscriptions';
import { useScreenshotIosContext } from './ScreenshotIosContext';
import { useCreateVideoClient } from './useCreateVideoClient';

const { IDLE, JOINED, LEFT, RINGING } = CallingState;
const VIDEO_CALL = { video: { camera_default_on: true } };

describe('the root', () => {
  test('tells a client only of changes of the network, and has one that it leaves look for a network by itself', async () => {
    const [first, second] = [(await startFakeCall()).client, (await startFakeCall()).client];
    const toldFirst = vi.spyOn(first, 'updateNetworkConnectionStatus').mockReturnValue();
    const toldSecond = vi.spyOn(second, 'updateNetworkConnectionStatus').mockReturnValue();
    const { rerender } = mount(<DravelVideo client={first} />);
    for (const isOnline of [true, false, false, true, false]) setOnline(isOnline);
    rerender(<DravelVideo client={second} />);
    setOnline(true);
    const told = [toldFirst, toldSecond].map(({ mock }) => mock.calls.map(([{ type }]) => type).join(' '));
    expect(told).toEqual(['offline online offline online', 'offline online']);
  });

  test('has a client look for its socket when the app, or somebody at the device, is back', async () => {
    const { client } = await startFakeCall();
    const wake = vi.spyOn(client, 'onWake');
    const { unmount } = mount(<DravelVideo client={client} />);
    setInFront(false);
    setInFront(true);
    expect(wake).toHaveBeenCalledOnce();
    const move = () => window.dispatchEvent(new PointerEvent('pointermove'));
    onTestFinished(() => {
      vi.useRealTimers();
      move();
    });
    vi.useFakeTimers({ toFake: ['Date'] });
    vi.setSystemTime(Date.now() + 600_000);
    move();
    expect(wake).toHaveBeenCalledTimes(2);
    unmount();
    setInFront(false);
    setInFront(true);
    expect(wake).toHaveBeenCalledTimes(2);
  });

  async function rejections(isCreatedByMe: boolean) {
    const { client, service } = await startFakeCall({ isCreatedByMe });
    const play = vi.spyOn(CallKitConfig, 'playBusyTone').mockResolvedValue();
    const stop = vi.spyOn(CallKitConfig, 'stopBusyTone').mockResolvedValue();
    const { unmount } = render(null, { client });
    vi.useFakeTimers();
    const reject = (reason: 'busy' | 'decline') =>
      service.notify({ type: 'call.rejected', user: { id: 'ben' }, reason });
    return { play, reject, stop, unmount };
  }

  test('plays the busy tone for 1.5 s from the last busy rejection, and no longer than it lives', async () => {
    const { play, reject, stop, unmount } = await rejections(true);
    reject('busy');
    await vi.advanceTimersByTimeAsync(1000);
    reject('busy');
    await vi.advanceTimersByTimeAsync(1499);
    expect(stop).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect([play.mock.calls.length, stop.mock.calls.length]).toEqual([2, 1]);
    reject('busy');
    unmount();
    expect(stop).toHaveBeenCalledTimes(2);
  });

  test.each([
    [true, 'decline'],
    [false, 'busy'],
  ] as const)('plays none when the call is mine: %s, and the reason is %s', async (isMine, reason) => {
    const { play, reject } = await rejections(isMine);
    reject(reason);
    expect(play).not.toHaveBeenCalled();
  });

  test('takes no snapshot on this platform, and says so', async () => {
    const log = collectLog();
    const { result } = renderHook(useScreenshotIosContext, await startFakeCall());
    expect(await result.current.take({ userId: 'ben' }, 'videoTrack')).toBeNull();
    expect(log).toContain('error: Error taking participant snapshot:');
  });

  test("signing out ends the shared client, so that the user's next one is new", async () => {
    const { service, media } = await startFakeCall();
    const options = { media, openSocket: service.openSocket };
    const given = { apiKey: 'key', user: service.user, tokenProvider: async () => 'token', options };
    const client = DravelVideoClient.getOrCreateInstance(given);
    await client.call('default', 'made-up').join();
    await CallKitConfig.onPushLogout();
    expect(client.state).toMatchObject({ calls: [], connectedUser: undefined });
    expect(DravelVideoClient.sharedInstance).toBeUndefined();
  });

  test('a client that two views have made lasts until both are gone', async () => {
    const fake = await startFakeCall();
    const { service } = fake;
    const media = new FakeMedia();
    const options = { media, openSocket: service.openSocket };
    const make = () =>
      useCreateVideoClient({
        apiKey: 'key',
        user: service.user,
        tokenProvider: async () => 'token',
        options,
      });
    const [screen, button] = [renderHook(make, fake), renderHook(make, fake)];
    const client = screen.result.current!;
    expect(button.result.current).toBe(client);
    button.unmount();
    await client.call('default', 'made-up').join();
    expect(client.state.calls).toHaveLength(1);
    screen.unmount();
    expect([media.running, DravelVideoClient.sharedInstance]).toEqual([[], undefined]);
  });
});

describe('a call', () => {
  test("ends the push handling's subscriptions, and forbids new ones while it is shown", async () => {
    const unsubscribe = vi.fn();
    pushUnsubscriptionCallbacks.set('default:a', [unsubscribe]);
    const { unmount } = render(null, await startFakeCall());
    expect(unsubscribe).toHaveBeenCalledOnce();
    expect([pushUnsubscriptionCallbacks.size, canAddPushWSSubscriptionsRef.current]).toEqual([0, false]);
    unmount();
    expect(canAddPushWSSubscriptionsRef.current).toBe(true);
  });

  test.each([
    [false, 'ring'],
    [true, 'ringback'],
  ])(
    'that I made: %s sounds the %s until it is joined, and traces how long that took',
    async (isCreatedByMe, tone) => {
      const [play, stop] = [vi.spyOn(tones, 'play').mockResolvedValue(), vi.spyOn(tones, 'stop')];
      const fake = await startFakeCall({ callingState: RINGING, isCreatedByMe });
      const trace = vi.spyOn(fake.call.tracer, 'trace');
      render(null, fake);
      expect(play.mock.calls).toEqual([[tone]]);
      await fake.call.join();
      await expect.poll(() => stop.mock.calls).toEqual([[tone]]);
      expect(trace).toHaveBeenCalledWith('ringToJoinMs', expect.any(Number));
    },
  );

  test("plays the others' sound and never the own, and a mute ends with the audio session", async () => {
    const { host } = render(null, await startFakeCall({ participants: 3 }));
    const muted = () => [...host.querySelectorAll('audio')].map((element) => element.muted);
    await expect.poll(muted).toEqual([false, false]);
    callManager.speaker.setMute(true);
    await expect.poll(muted).toEqual([true, true]);
    getInCallManager()?.stop();
    await expect.poll(muted).toEqual([false, false]);
  });

  test('rests its camera in the background, also one that opens only then, and hangs up with the page', async () => {
    const fake = await startFakeCall({ settings: VIDEO_CALL });
    const { call, media } = fake;
    render(null, fake);
    setInFront(false);
    expect(media.running).toEqual(['microphone']);
    const allow = media.delay('camera');
    setInFront(true);
    setInFront(false);
    allow();
    await expect.poll(() => media.captured.length).toBe(3);
    await expect.poll(() => media.running).toEqual(['microphone']);
    setInFront(true);
    await expect.poll(() => media.running).toEqual(['camera', 'microphone']);

    window.dispatchEvent(new Event('pagehide'));
    expect([call.state.callingState, media.running]).toEqual([LEFT, []]);
  });

  test('keeps its camera at rest when its screen ends in the background, until the app is back', async () => {
    const fake = await startFakeCall({ settings: VIDEO_CALL });
    const { unmount } = render(null, fake);
    setInFront(false);
    const open = vi.spyOn(fake.media, 'getUserMedia');
    unmount();
    expect(open).not.toHaveBeenCalled();
    setInFront(true);
    await expect.poll(() => fake.media.running).toEqual(['camera', 'microphone']);
  });

  test('has its camera run for a preview only while that is active', async () => {
    const fake = await startFakeCall({ callingState: IDLE, settings: VIDEO_CALL });
    const { host, rerender } = render(<CameraPreview active />, fake);
    await expect.poll(() => host.querySelector('video')?.videoWidth).toBe(640);
    rerender(<CameraPreview active={false} />);
    expect(fake.media.running).toEqual([]);
  });

  test.each([
    [undefined, [true, false]],
    [true, [false, false]],
  ])('with picture-in-picture disabled: %s tells the phone %j from ring to end', async (isDisabled, told) => {
    const allow = vi.spyOn(CallKitNativeModule, 'canAutoEnterPipMode');
    const fake = await startFakeCall({ callingState: IDLE });
    const { rerender, unmount } = renderHook(() => useAutoEnterPiPEffect(isDisabled), fake);
    flushSync(() => fake.call.state.set({ callingState: JOINED }));
    rerender();
    expect(disablePiPMode$.value).toBe(isDisabled === true);
    unmount();
    expect(allow.mock.calls.flat()).toEqual(told);
  });
});

describe('the bindings', () => {
  test('give empty values without a call, and redraw only for what they read', async () => {
    const fake = await startFakeCall({ participants: 3 });
    function useState() {
      const { useCallCallingState, useParticipantCount, useMicrophoneState } = useCallStateHooks();
      return [useCallCallingState(), useParticipantCount(), useMicrophoneState().optimisticIsMute];
    }
    expect(renderHook(useState, { client: fake.client }).result.current).toEqual([IDLE, 0, true]);
    const { result } = renderHook(useState, fake);
    flushSync(() => fake.call.state.updateParticipant('session-ben', { isSpeaking: true }));
    expect(result).toEqual({ current: [JOINED, 3, false], draws: 1 });
    flushSync(() => fake.service.unseat('session-ben'));
    expect(result).toEqual({ current: [JOINED, 2, false], draws: 2 });
  });

  test('take a restricted view away with its capability', async () => {
    const fake = await startFakeCall();
    render(
      <Restricted requiredGrants={[OwnCapability.SEND_AUDIO, OwnCapability.SEND_VIDEO]}>
        <Text>Both</Text>
      </Restricted>,
      fake,
    );
    await expect.element(page.getByText('Both')).toBeVisible();
    fake.service.setCapabilities([OwnCapability.SEND_AUDIO]);
    await expect.element(page.getByText('Both')).not.toBeInTheDocument();
  });

  test('keep the spotlight on the other of two, unless the user shares their screen', async () => {
    const fake = await startFakeCall();
    const { call } = fake;
    const own = call.state.localParticipant!.sessionId;
    renderHook(() => useSpeakerLayoutSortPreset(call, true), fake);
    call.state.updateParticipant(own, { isDominantSpeaker: true });
    expect(call.state.participants[0]?.userId).toBe('ben');
    call.state.updateParticipant(own, { publishedTracks: [TrackType.SCREEN_SHARE] });
    expect(call.state.participants[0]?.userId).toBe('anna');
  });
});
