/*
 * Checks the screen share button and its hook against a prepared call with simulated media. The
 * tests through the button cover what a user sees, including refusals and failures; the last two
 * call the hook directly, because they need to swap a handler between or during steps.
 */
import { button, buttonNames, prepareCall, renderHook, showCall } from '../../testing';
import { ScreenShareToggleButton } from './ScreenShareToggleButton';
import { useScreenShareButton } from './useScreenShareButton';

const handlers = () => ({ onScreenShareStartedHandler: vi.fn(), onScreenShareStoppedHandler: vi.fn() });

test.each([
  [undefined, ['video']],
  [{ includeAudio: true }, ['video', 'audio']],
])('with the options %o a press shares %o, and the next one stops', async (options, kinds) => {
  const on = handlers();
  const { call, media } = await showCall(<ScreenShareToggleButton {...on} screenShareOptions={options} />);
  // Switches the sound on beforehand, so the case without options shows that the press leaves it
  // out again.
  if (!options) call.screenShare.enableScreenShareAudio();

  await button('Share screen').click();
  await expect.element(button('Stop sharing screen')).toHaveStyle({ backgroundColor: 'rgb(220, 67, 59)' });
  expect(media.captured.filter(({ device }) => device === 'screen').map(({ track }) => track.kind)).toEqual(
    kinds,
  );

  await button('Stop sharing screen').click();
  await expect.element(button('Share screen')).toBeVisible();
  expect(media.running).not.toContain('screen');
  // Each handler was called once, without arguments.
  expect(Object.values(on).map(({ mock }) => mock.calls)).toEqual([[[]], [[]]]);
});

test('a double press starts one share', async () => {
  const on = handlers();
  const { media } = await showCall(<ScreenShareToggleButton {...on} />);
  // Holds the capture back, so the second press arrives while the first start is still under way.
  const allow = media.delay('screen');
  await button('Share screen').dblClick();
  allow();
  await expect.element(button('Stop sharing screen')).toBeVisible();
  expect(on.onScreenShareStartedHandler.mock.calls).toEqual([[]]);
});

test('a refused capture is only logged', async () => {
  const on = handlers();
  const { logs, media } = await showCall(<ScreenShareToggleButton {...on} />);
  // A refusal leaves the button as it was, and the started handler is not called.
  media.refusals.screen = 'No.';
  await button('Share screen').click();
  await expect
    .poll(() => logs)
    .toContain('info: User opted to not give permissions to start a screen share stream');
  expect([buttonNames(), on.onScreenShareStartedHandler.mock.calls]).toEqual([['Share screen'], []]);
});

test('neither a failure to leave the sound out nor one to stop gets past the log', async () => {
  const on = handlers();
  const { call, logs } = await showCall(<ScreenShareToggleButton {...on} />);
  // Throws at once instead of rejecting, and the share must start all the same, or the stop button
  // would not appear.
  vi.spyOn(call.screenShare, 'disableScreenShareAudio').mockImplementationOnce(() => {
    throw new Error();
  });
  await button('Share screen').click();
  vi.spyOn(call.screenShare, 'disable').mockRejectedValueOnce(new Error());
  await button('Stop sharing screen').click();
  await expect
    .poll(() => logs)
    .toEqual(
      expect.arrayContaining([
        'warn: Failed to disable screen share audio',
        'error: Failed to stop the screen share',
      ]),
    );
  // Called even though stopping failed, since it does not wait for the share's end.
  expect(on.onScreenShareStoppedHandler).toHaveBeenCalledOnce();
});

test('the button goes when the call allows no sharing', async () => {
  const { service } = await showCall(<ScreenShareToggleButton />);
  // The settings change during the call, and the button must follow without a new draw from
  // outside.
  service.setSettings({ screensharing: { enabled: false } });
  await expect.poll(buttonNames).toEqual([]);
});

test('without the right, a press only calls the handler of the latest draw', async () => {
  const { call, client, media } = await prepareCall({ capabilities: [] });
  const [first, latest] = [vi.fn(), vi.fn()];
  const { rerender, result } = renderHook(
    (onMissing: () => void) => useScreenShareButton(undefined, undefined, undefined, onMissing),
    { call, client, initialProps: first },
  );
  // Taken before the new draw on purpose: even this older function has to reach the newer handler.
  const { onPress } = result.current;
  rerender(latest);
  await onPress!();
  expect([first.mock.calls, latest.mock.calls, media.running]).toEqual([[], [[]], []]);
});

test('the handler of the latest draw hears of the start, however long the phone asked', async () => {
  const { call, client } = await prepareCall();
  const [first, latest] = [vi.fn(), vi.fn()];
  const { rerender, result } = renderHook(
    (onStarted: () => void) => useScreenShareButton(undefined, onStarted),
    {
      call,
      client,
      initialProps: first,
    },
  );
  // Swaps the handler while the start is pending, so a handler remembered at the press would be
  // the wrong one.
  vi.spyOn(call.screenShare, 'enable').mockImplementationOnce(async () => rerender(latest));
  await result.current.onPress!();
  expect([first.mock.calls, latest.mock.calls]).toEqual([[], [[]]]);
});
