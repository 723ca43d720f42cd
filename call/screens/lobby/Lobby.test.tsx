/*
 * Renders the lobby in a browser page against a fake call and checks what the user sees and what
 * reaches the service. Each test builds its scene with `outside`, shows it through `showCall` or
 * `prepareCall`, then drives the page by button names. The objects those helpers return let a test
 * change settings, hold back or refuse a join, and read the logs while the lobby is on screen.
 */
import { View } from 'react-native';
import { page } from 'vitest/browser';
import { type Call, CallingState } from '../../../clients/call';
import type { FakeCallScene } from '../../../clients/call/testing';
import { mediaPermissions } from '../../../platform';
import { DravelCallProvider } from '../../providers/bindings/contexts';
import { button, buttonNames, prepareCall, showCall } from '../../testing';
import { JoinCallButton } from './JoinCallButton';
import { Lobby } from './Lobby';

/**
 * A call not yet joined, with the camera off by default. The spread is shallow, so a scene that
 * brings its own `settings` replaces the whole object, camera default included.
 */
const outside = (scene?: FakeCallScene) => ({
  callingState: CallingState.IDLE,
  settings: { video: { camera_default_on: false } },
  ...scene,
});

// None, one and several: one row for each sentence the footer can choose.
test.each([
  [0, 'Currently there are no other participants in the call.'],
  [1, 'There is 1 more person in the call.'],
  [3, 'There are 3 more people in the call.'],
])('with %i in the call the footer says so', async (participants, sentence) => {
  await showCall(<Lobby />, outside({ participants }));
  await expect.element(page.getByText(`You are about to join a call. ${sentence}`)).toBeVisible();
});

test('the box shows the avatar or the camera under the name, and goes when the call has no video', async () => {
  // The camera permission is answered up front, so that turning the camera on does not depend on
  // the browser's own prompt.
  vi.spyOn(mediaPermissions, 'query').mockResolvedValue('granted');
  const { host, media, service } = await showCall(<Lobby />, outside());
  await expect.element(page.getByTestId('participant-avatar')).toHaveTextContent('A');

  await button('Turn camera on').click();
  await expect.poll(() => host.querySelector('video')).not.toBeNull();
  expect(page.getByTestId('participant-avatar').query()).toBeNull();
  await expect.element(page.getByText('Anna')).toBeVisible();

  // Disabling video while the camera runs must do two things: take the box with the name off the
  // page and leave no media running.
  service.setSettings({ video: { enabled: false } });
  await expect.element(page.getByText('Anna')).not.toBeInTheDocument();
  await expect.poll(() => media.running).toEqual([]);
});

// The content is centred, so if it were too tall it would stick out at both ends. That is why the
// heading's top is checked against 0 and the join button's bottom against the box height of 310.
test('everything fits onto a phone that lies on its side', async () => {
  const lobby = (
    <View style={{ width: 390, height: 310 }}>
      <Lobby landscape />
    </View>
  );
  await showCall(lobby, outside());
  await expect.element(page.getByTestId('participant-avatar')).toBeInTheDocument();
  expect(page.getByText('Before joining').element().getBoundingClientRect().top).toBeGreaterThanOrEqual(0);
  expect(button('Join').element().getBoundingClientRect().bottom).toBeLessThanOrEqual(310);
});

test('joining takes one press at a time, and only a success is handed on', async () => {
  const onJoin = vi.fn();
  const { call, logs, service } = await showCall(<Lobby onJoinCallHandler={onJoin} />, outside());
  const join = vi.spyOn(call, 'join');
  // The join stays pending until `answer()` is called, which gives the test time to see the
  // disabled button. Without the delay that state could pass unseen.
  const answer = service.delay('join');
  service.refusals.join = 'Not now.';

  await button('Join').click();
  await expect.element(button('Joining...')).toBeDisabled();
  answer();
  await expect.element(button('Join')).toBeEnabled();
  // The refused join is logged and the handler has no calls yet. Checking both in one `toEqual`
  // shows both values when either is wrong.
  expect([logs, onJoin.mock.calls]).toEqual([expect.arrayContaining(['error: Error joining call:']), []]);

  service.refusals.join = undefined;
  await button('Join').click();
  // `[[]]` means one call without arguments, so the earlier refused press has added nothing.
  await expect.poll(() => onJoin.mock.calls).toEqual([[]]);
  expect([call.state.callingState, join.mock.lastCall]).toEqual([CallingState.JOINED, [{ create: true }]]);
});

test('a handler that fails after the join is not taken for a failed join', async () => {
  const failures: string[] = [];
  // The handler's error leaves `join` as a rejected promise that nobody awaits, so it surfaces as
  // an unhandled rejection. Stopping the event here keeps it from the listeners that follow, which
  // could otherwise fail the run.
  const take = (event: PromiseRejectionEvent) => {
    event.preventDefault();
    event.stopImmediatePropagation();
    failures.push(event.reason.message);
  };
  window.addEventListener('unhandledrejection', take, true);
  // Removal needs the same function and the same capture flag as the registration, or the listener
  // would stay on for later tests.
  onTestFinished(() => window.removeEventListener('unhandledrejection', take, true));
  const onJoin = () => {
    throw new Error('No such page.');
  };
  const { logs } = await showCall(<Lobby onJoinCallHandler={onJoin} />, outside());
  await button('Join').click();
  await expect.poll(() => failures).toEqual(['No such page.']);
  await expect.element(button('Join')).toBeEnabled();
  expect(logs).not.toContain('error: Error joining call:');
});

test('a handler takes the place of the join, and the button stays disabled until there is another call', async () => {
  const onPress = vi.fn();
  const buttonOf = (shown: Call) => (
    <DravelCallProvider call={shown}>
      <JoinCallButton onPressHandler={onPress} />
    </DravelCallProvider>
  );
  const { call, client, service, show } = await prepareCall(outside());
  const { rerender } = show(buttonOf(call));
  await button('Join').click();
  await expect.element(button('Joining...')).toBeDisabled();
  // The handler ran once without arguments, and the empty request list shows that no join went out
  // beside it.
  expect([onPress.mock.calls, service.requests]).toEqual([[[]], []]);
  // Same handler, different call: only the change of call can have enabled the button again.
  rerender(buttonOf(client.call('default', 'next')));
  await expect.element(button('Join')).toBeEnabled();
});

test('pieces given as null are left out, and the texts follow the language', async () => {
  const texts = { language: 'de', translationsOverrides: { de: { 'Before joining': 'Gleich geht es los' } } };
  await showCall(<Lobby JoinCallButton={null} LobbyControls={null} />, outside(), { root: texts });
  await expect.element(page.getByText('Gleich geht es los')).toBeVisible();
  // With both pieces left out no button remains, although the heading is still shown.
  expect(buttonNames()).toEqual([]);
});
