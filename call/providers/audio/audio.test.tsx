import { flushSync } from 'react-dom';
import { onTestFinished } from 'vitest';
import type { AudioDeviceStatus } from '../../../platform';
import { collectLog, render, renderHook, startFakeCall } from '../../testing';
import { registerOptionalLibraries } from '../optionalLibraries';
import { callManager } from './callManager';
import { useAudioDeviceStatus } from './useAudioDeviceStatus';

test('the status of the outputs redraws only for a real change, which wins over the slower first answer', async () => {
  const [ear, speaker] = ['Earpiece', 'Speaker'].map((type) => ({ id: type, name: type, type }));
  const report = (status: AudioDeviceStatus) => flushSync(() => listen.mock.lastCall![0](status));
  const remove = vi.fn();
  const { client } = await startFakeCall();
  const listen = vi.spyOn(callManager.audioDevices, 'addChangeListener').mockReturnValue(remove);
  const answer = Promise.resolve({ devices: [] });
  vi.spyOn(callManager.audioDevices, 'getStatus').mockReturnValue(answer);
  const { result, unmount } = renderHook(useAudioDeviceStatus, { client });

  report({ devices: [ear!, speaker!] });
  await answer;
  report({ devices: [{ ...ear! }, { ...speaker! }] });
  expect(result).toEqual({ current: { devices: [ear, speaker] }, draws: 2 });
  report({ devices: [speaker!, ear!] });
  expect(result.draws).toBe(3);
  unmount();
  expect(remove).toHaveBeenCalled();
});

describe("mixing a shared screen's sound", () => {
  async function share({ isCancellingNoise = true, starting = async () => {} } = {}) {
    const steps: string[] = [];
    const step = (name: string) => async () => void steps.push(name);
    onTestFinished(
      registerOptionalLibraries({
        noiseCancellation: {
          isEnabled: async () => isCancellingNoise,
          enable: step('on'),
          disable: step('off'),
        },
        screenShareAudioMixer: {
          startScreenShareAudioMixing: () => step('start')().then(starting),
          stopScreenShareAudioMixing: step('stop'),
        },
      }),
    );
    const fake = await startFakeCall();
    const { screenShare } = fake.call;
    const { unmount } = render(null, fake);
    await screenShare.enable();
    await new Promise(requestAnimationFrame);
    expect(steps).toEqual([]);
    screenShare.enableScreenShareAudio();
    await expect.poll(() => steps).toContain('start');
    return { screenShare, steps, unmount };
  }

  test.each([
    [true, 'off start stop on'],
    [false, 'start stop'],
  ])('leaves noise cancellation as it was: %s', async (isCancellingNoise, expected) => {
    const { screenShare, steps } = await share({ isCancellingNoise });
    screenShare.disableScreenShareAudio();
    await expect.poll(() => steps.join(' ')).toBe(expected);
  });

  test('restores it at once when the start fails', async () => {
    const log = collectLog();
    const { steps } = await share({ starting: () => Promise.reject(new Error()) });
    await expect.poll(() => steps.join(' ')).toBe('off start on');
    expect(log).toContain('warn: Failed to start screen share audio mixing');
  });

  test.each(['the sharing', 'the call view'])(
    'stops once started when %s ends during the start',
    async (what) => {
      let finishStart = () => {};
      const starting = () =>
        new Promise<void>((resolve) => {
          finishStart = resolve;
        });
      const { screenShare, steps, unmount } = await share({ starting });
      if (what === 'the sharing') await screenShare.disable();
      else unmount();
      await new Promise(requestAnimationFrame);
      expect(steps).not.toContain('stop');
      finishStart();
      await expect.poll(() => steps.join(' ')).toBe('off start stop on');
    },
  );
});
