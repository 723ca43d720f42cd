/*
 * Checks what the iOS window is told during a call, with a mocked native side. The mock component
 * draws nothing but records the latest props of each view, so a test reads from them what the
 * window would show and plays the window by calling their callbacks. Handles carry the view's
 * number, which ties a recorded native call to the view it was meant for.
 */
import { useImperativeHandle, useState } from 'react';
import { type Call, CallingState, TrackType } from '../../../clients/call';
import type { FakeCallScene } from '../../../clients/call/testing';
import { DravelCallProvider } from '../../providers/bindings/contexts';
import { isInPiPMode$ } from '../../providers/pip/pipState';
import { prepareCall, showCall, startFakeCall } from '../../testing';
import {
  NativePipContext,
  type RTCViewPipNativeProps,
  shouldDisableIOSLocalVideoOnBackgroundRef,
} from './nativePip';
import { RTCViewPipIOS, type RTCViewPipIOSProps } from './RTCViewPipIOS';

const CAMERA_ON = { settings: { video: { camera_default_on: true } } };

async function showWindow(props: RTCViewPipIOSProps = {}, scene?: FakeCallScene) {
  /** The native views in the order of their making, each with its latest inputs. */
  const views: RTCViewPipNativeProps[] = [];
  const native = {
    onNativeCallClosed: vi.fn(),
    onNativeDimensionsUpdated: vi.fn(),
    RTCViewPipNative(inputs: RTCViewPipNativeProps) {
      // The initial state is taken on the first render only, so a view keeps its number and later
      // renders overwrite its own entry; a remounted view takes the next index.
      const [number] = useState(views.length);
      views[number] = inputs;
      useImperativeHandle(inputs.ref, () => ({ number }), [number]);
      return null;
    },
  };
  // The merge is shallow: a scene that brings its own settings replaces the camera default as a
  // whole.
  const fake = await prepareCall({ ...CAMERA_ON, ...scene });
  const ui = (call: Call) => (
    <NativePipContext value={native}>
      <DravelCallProvider call={call}>
        <RTCViewPipIOS {...props} />
      </DravelCallProvider>
    </NativePipContext>
  );
  const { rerender, unmount } = fake.show(ui(fake.call));
  return { ...fake, changeCall: (call: Call) => rerender(ui(call)), native, unmount, views };
}

test('without a native side it draws nothing', async () => {
  const { host } = await showCall(<RTCViewPipIOS />);
  expect(host.querySelectorAll('div')).toHaveLength(1);
});

// Ben is preferred because he is remote. Alone, Anna is shown and mirrored if the own picture is
// allowed; otherwise nobody is shown, and hasAudio falls back to true.
test.each([
  [2, true, { participantName: 'Ben', mirror: false }],
  [1, true, { participantName: 'Anna', mirror: true }],
  [1, false, { participantName: undefined, streamURL: undefined, hasAudio: true }],
])(
  'of %i people (own picture allowed: %s) it shows %o',
  async (participants, includeLocalParticipantVideo, shown) => {
    const { views } = await showWindow({ includeLocalParticipantVideo }, { participants });
    expect(views[0]).toMatchObject(shown);
    expect(shouldDisableIOSLocalVideoOnBackgroundRef.current).toBe(!includeLocalParticipantVideo);
  },
);

test("it follows the participant's tracks and the connection", async () => {
  const { call, native, service, views } = await showWindow({ mirror: true });
  await expect.poll(() => native.onNativeDimensionsUpdated.mock.calls).toEqual([[{ number: 0 }, 640, 360]]);
  service.setTracks('session-ben', [TrackType.VIDEO, TrackType.SCREEN_SHARE]);
  // OFFLINE counts as reconnecting, and the new track list has no audio. The screen share turns
  // mirroring off although the prop asks for it.
  call.state.set({ callingState: CallingState.OFFLINE });
  await expect
    .poll(() => views[0])
    .toMatchObject({ hasAudio: false, isReconnecting: true, isScreenSharing: true, mirror: false });
  expect(views[0]!.streamURL).toBe(call.state.remoteParticipants[0]!.screenShareStream!.id);
});

test('an open window asks for the picture at its size, and is closed once by the end of the call', async () => {
  const onPiPChange = vi.fn();
  const { call, native, service, unmount, views } = await showWindow({
    includeLocalParticipantVideo: true,
    onPiPChange,
  });
  views[0]!.onPiPChange(true);
  views[0]!.onPiPChange(true);
  views[0]!.onWindowSizeChange({ width: 160, height: 90 });
  await expect.poll(() => Object.values(call.state.wantedOf('session-ben'))).toEqual([90]);
  expect(isInPiPMode$.value).toBe(true);

  service.end();
  // This report comes after the close and is ignored, and the unmount below finds the window
  // closed already; hence a single false and a single native close.
  views[0]!.onPiPChange(true);
  expect([isInPiPMode$.value, shouldDisableIOSLocalVideoOnBackgroundRef.current]).toEqual([false, true]);
  unmount();
  expect(onPiPChange.mock.calls).toEqual([[true], [false]]);
  expect(native.onNativeCallClosed.mock.calls).toEqual([[{ number: 0 }]]);
});

test('another call gets a new view, and the old one is closed and no longer heard', async () => {
  const { changeCall, native, views } = await showWindow();
  changeCall((await startFakeCall()).call);
  // The first entry still holds the callbacks of the old call's view, whose window is closed, so
  // this cannot switch the shared flag on.
  views[0]!.onPiPChange(true);
  expect([views.length, isInPiPMode$.value]).toEqual([2, false]);
  expect(native.onNativeCallClosed.mock.calls).toEqual([[{ number: 0 }]]);
});
