/*
 * Exercises the bars and buttons in a mounted call that runs on a fake service and fake media.
 * `showCall` and `prepareCall` hand back the call, the collected logs and the fakes. A test sets
 * delays or refusals on the fakes, presses buttons by their spoken names, and checks the handlers,
 * the logs, the call's state or the drawn style. Results are often polled for, since a press does
 * not wait for the work it starts.
 */
import { type Call, CallingState, OwnCapability } from '../../../clients/call';
import { FakeMedia } from '../../../clients/call/testing';
import { DravelCallProvider } from '../../providers/bindings/contexts';
import { button, buttonNames, prepareCall, showCall, startFakeCall } from '../../testing';
import { CallControls, IncomingCallControls, LobbyControls, OutgoingCallControls } from './bars';
import { CallControlsButton } from './CallControlsButton';
import { AcceptCallButton, HangUpCallButton, RejectCallButton } from './callButtons';
import {
  ToggleAudioPublishingButton,
  ToggleCameraFaceButton,
  ToggleVideoPreviewButton,
} from './deviceButtons';

const CALLEE = { callingState: CallingState.RINGING, isCreatedByMe: false };
const CAMERA_ON = { settings: { video: { camera_default_on: true } } };
const CAMERA_OFF = { settings: { video: { camera_default_on: false } } };
/**
 * Backgrounds as the browser reports them, for a device button that is off and one that is on.
 */
const [RED, DARK] = ['rgb(220, 67, 59)', 'rgb(25, 35, 45)'];

test('accept takes no second press while it joins, and can be pressed again after a failure', async () => {
  const onAccept = vi.fn();
  const { call, logs, service } = await showCall(
    <IncomingCallControls onAcceptCallHandler={onAccept} />,
    CALLEE,
  );
  // The join stays pending until `answer` is called, which leaves time to see the button disabled.
  const answer = service.delay('join');
  service.refusals.join = 'Not now.';

  await button('Accept call').click();
  await expect.element(button('Accept call')).toBeDisabled();
  answer();
  await expect.element(button('Accept call')).toBeEnabled();
  expect(logs).toContain('error: Error joining Call');

  // With the refusal gone the second join succeeds, so the handler gets the error first and then
  // no argument at all.
  service.refusals.join = undefined;
  await button('Accept call').click();
  await expect
    .poll(() => onAccept.mock.calls)
    .toEqual([[expect.objectContaining({ message: 'Not now.' })], []]);
  expect(call.state.callingState).toBe(CallingState.JOINED);
});

test('the next call can be accepted while the one before is still being joined', async () => {
  // Both renders have the same shape, so React would keep the button's state if it were not bound
  // to the call.
  const buttonOf = (shown: Call) => (
    <DravelCallProvider call={shown}>
      <AcceptCallButton />
    </DravelCallProvider>
  );
  const [{ call, service, show }, next] = [await prepareCall(CALLEE), await startFakeCall(CALLEE)];
  // Not released here, so the first join is still pending when the next call is shown.
  service.delay('join');
  const { rerender } = show(buttonOf(call));
  await button('Accept call').click();
  await expect.element(button('Accept call')).toBeDisabled();
  rerender(buttonOf(next.call));
  expect(button('Accept call').element()).toBeEnabled();
});

const LEAVING = [
  {
    name: 'Decline call',
    bar: IncomingCallControls,
    options: [{ reject: true, reason: 'decline' }],
    log: 'Error rejecting Call',
  },
  {
    name: 'Cancel call',
    bar: OutgoingCallControls,
    options: [{ reject: true, reason: 'cancel' }],
    log: 'Error rejecting Call',
  },
  { name: 'Hang up', bar: CallControls, options: [], log: 'Error leaving Call' },
];

test.each(LEAVING)(
  '"$name" reports a failure, leaves at the next press, and then does nothing',
  async ({ bar: Bar, log, name, options }) => {
    const onResult = vi.fn();
    // The bars name their handler differently, so both names are given and the one that fits is
    // called.
    const handlers = { onHangupCallHandler: onResult, onRejectCallHandler: onResult };
    const { call, logs } = await showCall(<Bar {...handlers} />, CALLEE);
    const failure = new Error('No way out.');
    // Only the first leave fails; the second goes through to the real method and ends the call.
    const leave = vi.spyOn(call, 'leave').mockRejectedValueOnce(failure);

    await button(name).click();
    await button(name).click();
    await expect.poll(() => onResult.mock.calls).toEqual([[failure], []]);
    // The call has been left by now, so this press must add no third entry to `leave.mock.calls`.
    await button(name).click();

    expect(leave.mock.calls).toEqual([options, options]);
    expect(logs).toContain(`error: ${log}`);
  },
);

test.each([
  ['Accept call', AcceptCallButton],
  ['Decline call', RejectCallButton],
  ['Hang up', HangUpCallButton],
  ['Turn microphone off', ToggleAudioPublishingButton],
  ['Turn camera off', ToggleVideoPreviewButton],
  ['Switch camera', ToggleCameraFaceButton],
])('a handler takes the place of "%s"', async (name, Control) => {
  const onPress = vi.fn();
  const { media, service } = await showCall(<Control onPressHandler={onPress} />, CAMERA_ON);
  await button(name).click();
  // One call with an empty argument list: the press event is not passed on.
  expect(onPress.mock.calls).toEqual([[]]);
  // The unchanged name shows that a toggle did not switch its device.
  expect([service.requests, media.captured.length, buttonNames()]).toEqual([[], 2, [name]]);
});

test('outside a call a press does nothing and logs nothing', async () => {
  const onResult = vi.fn();
  const ui = <IncomingCallControls onAcceptCallHandler={onResult} onRejectCallHandler={onResult} />;
  // The third argument takes the call out of the context, so `useCall` finds none.
  const { logs } = await showCall(ui, {}, { call: undefined });
  await button('Accept call').click();
  await button('Decline call').click();
  expect([logs, onResult.mock.calls]).toEqual([[], []]);
});

test('the bar follows the settings and the rights as they change', async () => {
  const { service } = await showCall(<CallControls />, CAMERA_ON);
  expect(buttonNames()).toEqual(['Turn camera off', 'Turn microphone off', 'Switch camera', 'Hang up']);
  // The new list replaces the old one: with only video allowed, the microphone toggle goes, while
  // hanging up needs no right.
  service.setCapabilities([OwnCapability.SEND_VIDEO]);
  await expect.poll(buttonNames).toEqual(['Turn camera off', 'Switch camera', 'Hang up']);
  service.setSettings({ video: { enabled: false } });
  await expect.poll(buttonNames).toEqual(['Hang up']);
});

test('the preview toggles need no right', async () => {
  await showCall(<LobbyControls />, { callingState: CallingState.IDLE, capabilities: [], ...CAMERA_OFF });
  // `CAMERA_OFF` says nothing of the microphone, so only part of that button's name is matched.
  expect(buttonNames()).toEqual([expect.stringContaining('microphone'), 'Turn camera on']);
});

test('a toggle switches its device and shows it', async () => {
  const { call, media } = await showCall(<CallControls />, CAMERA_OFF);
  // There is nothing to switch while the camera is off.
  await expect.element(button('Switch camera')).toBeDisabled();

  await button('Turn microphone off').click();
  await expect.element(button('Turn microphone on')).toHaveStyle({ backgroundColor: RED });
  await button('Turn camera on').click();
  await expect.element(button('Turn camera off')).toHaveStyle({ backgroundColor: DARK });
  expect(media.running).toContain('camera');

  await button('Switch camera').click();
  await expect.poll(() => call.camera.state.direction).toBe('back');
  // The icon is filled in this colour once the back camera is in use.
  expect(button('Switch camera').element().querySelector('path')).toHaveAttribute('fill', '#005fff');
});

test('a camera that does not start is logged, and its button shows it off', async () => {
  const media = new FakeMedia();
  const { logs, show } = await prepareCall({ ...CAMERA_OFF, media });
  // Set before the view is shown, so the first attempt to start the camera is the one refused.
  media.refusals.camera = 'No camera.';
  show(<CallControls />);
  await button('Turn camera on').click();
  await expect.poll(() => logs).toContain('error: Error toggling the camera');
  await expect.element(button('Turn camera on')).toHaveStyle({ backgroundColor: RED });
});

test("a button takes its size and its caller's style, and the theme's slot wins over both", async () => {
  const own = { container: { borderRadius: 3, marginTop: 5 } };
  const ui = (
    <>
      <CallControlsButton accessibilityLabel="Plain" disabled size={0} />
      <CallControlsButton accessibilityLabel="Styled" size={60} style={own} />
    </>
  );
  await showCall(ui, {}, { root: { style: { callControlsButton: { container: { borderRadius: 7 } } } } });
  // A size of 0 counts as not given, so the width is the theme's 44.
  await expect.element(button('Plain')).toHaveStyle({ backgroundColor: 'rgb(27, 44, 67)', width: '44px' });
  // The slot's radius of 7 beats the caller's 3, while `marginTop` stays because the slot does not
  // name it.
  await expect
    .element(button('Styled'))
    .toHaveStyle({ borderTopLeftRadius: '7px', marginTop: '5px', width: '60px' });
});
