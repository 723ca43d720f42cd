/*
 * Drives the keep-alive from a rendered fake call and watches it through spies on the native start
 * and stop and on the app's own task. Each test calls setUp first and show() afterwards, so the
 * spies already listen when the first effects run. The queue of starts and stops and the reference
 * to the served call are module state that the tests share, which is why setUp lets a frame pass
 * before it spies. Starts are asynchronous, so the tests poll for them.
 */
import { flushSync } from 'react-dom';
import { onTestFinished } from 'vitest';
import { setInFront } from '../../../chat/testing';
import { CallingState } from '../../../clients/call';
import type { FakeCallScene } from '../../../clients/call/testing';
import { keepAlive } from '../../../platform';
import { collectLog, fakeTheClock, passTime, render, startFakeCall } from '../../testing';
import { CallKitConfig } from '../CallKitConfig';
import { CallKitNativeModule } from '../CallKitNativeModule';
import { registerOptionalLibraries } from '../optionalLibraries';
import { keepCallAliveCallRef } from './keepCallAliveTask';

const CID = 'default:made-up';

async function setUp(scene?: FakeCallScene) {
  const fake = await startFakeCall(scene);
  // Whatever an earlier test's call had begun is over by the next frame.
  await new Promise(requestAnimationFrame);
  return {
    ...fake,
    log: collectLog(),
    start: vi.spyOn(CallKitNativeModule, 'startKeepCallAliveService'),
    stop: vi.spyOn(CallKitNativeModule, 'stopKeepCallAliveService'),
    task: vi.spyOn(CallKitConfig.getConfig().foregroundService.android, 'taskToRun'),
    show: () => render(null, fake),
  };
}

test('a call joined in the background starts the service once in front, and stops it with its end', async () => {
  const { call, show, start, stop, task } = await setUp();
  setInFront(false);
  show();
  await new Promise(requestAnimationFrame);
  expect(start).not.toHaveBeenCalled();

  setInFront(true);
  // One entry also shows that coming to the front starts the service once: the listener removes
  // itself before it starts anything.
  await expect.poll(() => task.mock.calls).toEqual([[call]]);
  // The last argument is null because no small icon is configured here, and undefined is turned
  // into null on the way.
  expect(start.mock.calls).toEqual([
    [CID, 'vinto_ongoing_call', 'Ongoing call', 'Call in progress', 'Tap to return to the call', null],
  ]);
  await call.leave();
  await expect.poll(() => stop).toHaveBeenCalledOnce();
  // Needs no poll of its own, since the reference is cleared before the native stop is called.
  expect(keepCallAliveCallRef.current).toBeUndefined();
});

// With a screen that the app outlives, the keeper waits 3000 ms for a new one and then leaves the
// call. Otherwise it stops the service at once and does not touch the call.
test.each([
  ['a phone, where nobody could hang up any more', true, CallingState.LEFT],
  ['a hidden tab, which the app merely redraws', false, CallingState.JOINED],
])('on %s, a call whose view is taken down is then %s', async (_where, outlivesScreen, expected) => {
  vi.spyOn(keepAlive, 'outlivesScreen', 'get').mockReturnValue(outlivesScreen);
  const { call, show, start } = await setUp();
  const { unmount } = show();
  // The wait for a new screen applies to a wanted service, so the start has to come before the
  // unmount.
  await expect.poll(() => start).toHaveBeenCalled();
  // Faked before the unmount, so that the keeper's timer of 3000 ms runs on this clock and the
  // 4000 below go past it.
  fakeTheClock();
  setInFront(false);
  unmount();
  await passTime(4000);
  expect(call.state.callingState).toBe(expected);
});

// The pending start holds the queue's single turn. The unmount withdraws the wish for the service
// at once, but the stop waits behind the start, and then finds a running service that nobody
// wants.
test('a call that ends while the service starts stops it once it has started', async () => {
  const { show, start, stop } = await setUp();
  let finishStart = () => {};
  start.mockReturnValue(
    new Promise((resolve) => {
      finishStart = resolve;
    }),
  );
  const { unmount } = show();
  await expect.poll(() => start).toHaveBeenCalled();
  unmount();
  await new Promise(requestAnimationFrame);
  expect(stop).not.toHaveBeenCalled();
  finishStart();
  await expect.poll(() => stop).toHaveBeenCalledOnce();
});

// Each row blocks a different step of the start. In the last one, the frame is asked for before
// show(), so it runs ahead of the frame that the start waits for, and the app is gone by the final
// check.
test.each([
  [
    /^warn: KeepCallAlive is not configured/,
    () => vi.spyOn(keepAlive, 'isConfigured').mockRejectedValue(new Error()),
  ],
  [
    /^info: Notification permission not granted/,
    () => vi.spyOn(keepAlive, 'mayNotify').mockResolvedValue(false),
  ],
  [
    /^warn: Failed to start keep-call-alive/,
    () => vi.spyOn(keepAlive, 'start').mockRejectedValue(new Error()),
  ],
  [/^info: App is no longer in the foreground/, () => requestAnimationFrame(() => setInFront(false))],
])('after %s no task runs and nothing is stopped', async (line, hinder) => {
  const { log, show, stop, task } = await setUp();
  hinder();
  const { unmount } = show();
  await expect.poll(() => log).toContainEqual(expect.stringMatching(line));
  unmount();
  await new Promise(requestAnimationFrame);
  // The service never counted as running, so the stop that the unmount queues returns before it
  // reaches the native module.
  expect([task.mock.calls, stop.mock.calls]).toEqual([[], []]);
});

// The task is called inside a promise chain, which turns even a synchronous throw into a logged
// rejection. The run itself stays pending until the keeper ends it.
test('a task of the app that fails at once leaves the call kept alive', async () => {
  const { log, show, stop, task } = await setUp();
  task.mockImplementation(() => {
    throw new Error();
  });
  show();
  await expect.poll(() => log).toContain('error: Keep-alive headless task failed');
  expect(stop).not.toHaveBeenCalled();
});

test('a task that was started for another call does not serve this one', async () => {
  const { log, show, task } = await setUp();
  show();
  await expect.poll(() => task).toHaveBeenCalledOnce();
  // Goes round the keeper, so the reference still holds the first call while the task is handed
  // another id.
  await CallKitNativeModule.startKeepCallAliveService('default:other', 'id', 'name', 'title', 'body', null);
  expect(log).toContain('warn: Keep-alive task callCid does not match active call; skipping.');
  expect(task).toHaveBeenCalledOnce();
});

// Ongoing calls are switched off in the library, so it is the ringing that makes the keeper take
// the task. Once its tag is held, joining starts no service.
test("the calling library's task is held from the ring to the end, in the service's place", async () => {
  const [acquireBackgroundTask, releaseBackgroundTask] = [vi.fn(async () => {}), vi.fn(async () => {})];
  const rellix = {
    isSetup: true,
    isOngoingCallsEnabled: false,
    acquireBackgroundTask,
    releaseBackgroundTask,
  };
  // Registered before the call is shown, because the keeper looks the library up whenever it
  // follows a state.
  onTestFinished(registerOptionalLibraries({ rellix }));
  const { call, show, start } = await setUp({ callingState: CallingState.RINGING, isCreatedByMe: false });
  show();
  await call.join();
  await new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)));
  expect(releaseBackgroundTask).not.toHaveBeenCalled();
  // React runs the render and its effects before flushSync returns, so the release can be checked
  // without a wait.
  flushSync(() => void call.leave());
  expect(acquireBackgroundTask.mock.calls).toEqual([[`keepalive:${CID}`]]);
  expect(releaseBackgroundTask.mock.calls).toEqual([[`keepalive:${CID}`]]);
  expect(start).not.toHaveBeenCalled();
});
