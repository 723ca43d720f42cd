/*
 * Tests the three moderation hooks in small components on a fake call: the questions about
 * requested permissions, the notice of a changed permission, and the blur that the service orders.
 * Events come in through the fake service or the call, and results are read from the open alerts,
 * the requests sent, the running media or the effect on the camera's stream. The blur tests fake
 * the clock after the first render, and let frames pass wherever a hook has to see a newly drawn
 * value.
 */
import type { ReactNode } from 'react';
import { page, userEvent } from 'vitest/browser';
import {
  type Call,
  CallingState,
  type CallUser,
  type Capability,
  OwnCapability,
} from '../../../clients/call';
import type { FakeCallScene } from '../../../clients/call/testing';
import {
  button,
  fakeTheClock,
  installFakeFilters,
  passFrames,
  passTime,
  showCall,
  startFakeCall,
} from '../../testing';
import { DravelCallProvider } from '../bindings/contexts';
import {
  type BackgroundFilters,
  BackgroundFiltersProvider,
  useBackgroundFilters,
} from '../filters/BackgroundFilters';
import { type ModerationOptions, useModeration } from './useModeration';
import { usePermissionNotification } from './usePermissionNotification';
import { usePermissionRequest } from './usePermissionRequest';

const { CREATE_REACTION, SCREENSHARE, SEND_AUDIO, SEND_VIDEO } = OwnCapability;

/**
 * Gives the titles or the messages of all open alerts, so a list of one also proves that no second
 * alert is open.
 */
const alerts = (part: 'h2' | 'p') =>
  page
    .getByRole('alertdialog')
    .elements()
    .map((alert) => alert.querySelector(part)?.textContent);

describe('requests', () => {
  function Deciding() {
    usePermissionRequest();
    return null;
  }

  async function deciding(scene?: FakeCallScene) {
    const view = await showCall(<Deciding />, scene);
    const ask = (permissions: Capability[], user: CallUser = { id: 'ben', name: 'Ben' }) =>
      view.service.notify({ type: 'call.permission_request', permissions, user });
    return { ...view, ask };
  }

  // Five permissions are asked for, but four alerts come: Ben's second wish to speak is dropped,
  // as the same one still waits. Cleo has no name, so the id is shown, and her permission has no
  // wording of its own, so it is named as it is.
  test('come one at a time, and each answer holds for the permission that it names', async () => {
    const { ask, service } = await deciding();
    ask([SEND_AUDIO, SEND_VIDEO, SCREENSHARE]);
    ask([SEND_AUDIO]);
    ask([CREATE_REACTION], { id: 'cleo' });
    expect([alerts('h2'), alerts('p')]).toEqual([['Permissions Request'], ['Ben is requesting to speak']]);
    await button('Allow').click();
    expect(alerts('p')).toEqual(['Ben is requesting to share their camera']);
    await button('Reject').click();
    expect(alerts('p')).toEqual(['Ben is requesting to present their screen']);
    // Escape closes the alert without an answer: the next request moves up and nothing is sent,
    // which is why two requests are expected below for four alerts.
    await userEvent.keyboard('{Escape}');
    expect(alerts('p')).toEqual([`cleo is requesting permission: ${CREATE_REACTION}`]);
    await userEvent.keyboard('{Escape}');
    expect(alerts('p')).toEqual([]);
    expect(service.requests).toMatchObject([
      { name: 'grantPermissions', body: { user_id: 'ben', permissions: [SEND_AUDIO] } },
      { name: 'revokePermissions', body: { user_id: 'ben', permissions: [SEND_VIDEO] } },
    ]);
  });

  test('end with the right to decide, and a refused answer is logged', async () => {
    const { ask, logs, service } = await deciding();
    ask([SEND_AUDIO, SEND_VIDEO]);
    // Losing the right empties the queue and stops the listening, but the open alert stays and can
    // still be answered. Its refused grant is logged, and neither the waiting camera request nor
    // the new one for the screen brings up an alert.
    service.setCapabilities([]);
    service.refusals.grantPermissions = 'You may not.';
    await button('Allow').click();
    await expect.poll(() => logs).toContain('error: error handling permissions: ');
    ask([SCREENSHARE]);
    expect(alerts('p')).toEqual([]);
  });
});

// The permission granted before the join, and the first draw as joined, bring no alert, because
// the hook compares two draws that are both joined.
test('the user is told of a changed permission only in a joined call, in the latest words', async () => {
  function Told({ name }: { name: string }) {
    usePermissionNotification({
      permission: SEND_AUDIO,
      messageApproved: `Speak, ${name}`,
      messageRevoked: `Hush, ${name}`,
    });
    return null;
  }
  const scene = { callingState: CallingState.IDLE, capabilities: [] };
  const { call, rerender, service } = await showCall(<Told name="you" />, scene);
  service.setCapabilities([SEND_AUDIO]);
  await call.join();
  await passFrames();
  // A new name redraws the hook with the permission unchanged, so there is still no alert, but the
  // later ones use the new words.
  rerender(<Told name="Anna" />);
  expect(alerts('h2')).toEqual([]);

  // The permission is held by now, so taking it away comes first. Each alert is closed before the
  // next change, which keeps the list at one title.
  for (const [held, title] of [
    [[], 'Hush, Anna'],
    [[SEND_AUDIO], 'Speak, Anna'],
  ] as const) {
    service.setCapabilities([...held]);
    await expect.poll(() => alerts('h2')).toEqual([title]);
    await button('OK').click();
  }
});

describe('an order to blur', () => {
  const BEACH = { uri: 'beach.jpg' };
  // Set anew at each draw of Probe, so the tests can choose filters as a user would, from outside
  // React.
  let filters: BackgroundFilters;

  function Moderated(options: ModerationOptions) {
    useModeration(options);
    return null;
  }

  function Probe() {
    filters = useBackgroundFilters();
    return null;
  }

  // With null as the child, the provider and its filters stay and just the moderated component
  // goes.
  const provided = (child: ReactNode) => (
    <BackgroundFiltersProvider>
      <Probe />
      {child}
    </BackgroundFiltersProvider>
  );

  async function moderated(options?: ModerationOptions) {
    const { effectOn, library } = installFakeFilters();
    const view = await showCall(provided(<Moderated {...options} />));
    fakeTheClock();
    async function effectAfter(milliseconds: number) {
      await passTime(milliseconds);
      return effectOn(view.call.camera.state.mediaStream);
    }
    // The frames let React draw a filter chosen just before, since the order takes the user's
    // choice from the value that was last drawn.
    async function order() {
      await passFrames();
      view.call.emit({ type: 'call.moderation_blur' });
    }
    return { ...view, effectAfter, effectOn, library, order };
  }

  // No provider surrounds the component, so the hook finds no filters and disables the camera
  // instead.
  test('turns the camera off where there are no filters', async () => {
    const { call, media } = await showCall(<Moderated />);
    call.emit({ type: 'call.moderation_blur' });
    expect(media.running).toEqual(['microphone']);
  });

  // The choices read `filters` when they are called, after the render has set it. The second order
  // comes 3000 ms into the first and starts the 5000 anew: the blur is still there after 4999
  // more, past the first order's end, and gone 1 ms later. It also finds the heavy blur of the
  // first order in place and keeps the choice remembered before that.
  test.each([
    [null, async () => {}],
    ['BackgroundBlurLight', () => filters.applyBackgroundBlurFilter('light')],
    ['VirtualBackground-beach.jpg', () => filters.applyBackgroundImageFilter(BEACH)],
  ])('lasts from the latest order on, and then the effect is %s again', async (effect, choose) => {
    const { effectAfter, order } = await moderated();
    await choose();
    await order();
    expect(await effectAfter(3000)).toBe('BlurHeavy');
    await order();
    expect(await effectAfter(4999)).toBe('BlurHeavy');
    expect(await effectAfter(1)).toBe(effect);
  });

  test('stays without a duration', async () => {
    // With 0 no timer is set, and the 9000 ms below go well past the default of 5000.
    const { effectAfter, order } = await moderated({ duration: 0 });
    await order();
    expect(await effectAfter(9000)).toBe('BlurHeavy');
  });

  // The end queues behind the blur that is still being applied, so it clears the timer which that
  // blur sets. Cleared at once, there would be no timer yet, and the later one would take the blur
  // away.
  test('stays once its caller is gone, even when that went before the blur was in place', async () => {
    const { effectAfter, order, rerender } = await moderated();
    await order();
    rerender(provided(null));
    expect(await effectAfter(9000)).toBe('BlurHeavy');
  });

  // The ordered blur reads BlurHeavy and the user's own BackgroundBlurHeavy, yet both count as
  // heavy to the hook. Only the reset on a change of call tells them apart: without it the second
  // order would take the user's blur for an earlier order's and restore the choice from the first
  // call.
  test("takes another call's own blur for the user's choice", async () => {
    const { call, effectOn, rerender } = await moderated();
    const next = await startFakeCall();
    const inCall = (shown: Call) => (
      <DravelCallProvider call={shown}>{provided(<Moderated />)}</DravelCallProvider>
    );
    // Puts the call's provider in place first, so that the later switch changes nothing but the
    // call.
    rerender(inCall(call));
    await passFrames();
    call.emit({ type: 'call.moderation_blur' });
    // Stops short of the 5000 ms, so the first call is still blurred when the next one takes its
    // place.
    await passTime(1000);
    rerender(inCall(next.call));
    await passFrames();
    await filters.applyBackgroundBlurFilter('heavy');
    await passFrames();
    next.call.emit({ type: 'call.moderation_blur' });
    await passTime(5000);
    expect(effectOn(next.call.camera.state.mediaStream)).toBe('BackgroundBlurHeavy');
  });

  test('turns the camera off when the blur fails', async () => {
    const { library, media, order } = await moderated();
    library.registerBlurVideoFilters.mockRejectedValue(new Error());
    await order();
    // The blur fails inside a queued step, so the camera goes off a little after the order, unlike
    // in the test without filters.
    await passFrames();
    expect(media.running).toEqual(['microphone']);
  });
});
