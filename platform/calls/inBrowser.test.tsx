import { onNetworkSwitch } from '../network';
import { mediaPermissions } from './permissions';
import { tones } from './tones/tones';

test('a ring that the browser refuses begins with the next press, unless it has stopped', async () => {
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue();
  const press = () => window.dispatchEvent(new PointerEvent('pointerup'));
  play.mockRejectedValueOnce(new DOMException('Untouched', 'NotAllowedError'));
  await tones.play('ring');
  press();
  tones.stop('ring');
  press();
  expect(play).toHaveBeenCalledTimes(2);

  play.mockRejectedValueOnce(new DOMException('No decoder', 'NotSupportedError'));
  await expect(tones.play('ring')).rejects.toThrow('No decoder');
  tones.stop('ring');
});

test('asking for a permission leaves the device off, and a refusal is an answer', async () => {
  const sound = new AudioContext();
  onTestFinished(() => sound.close());
  const { stream } = sound.createMediaStreamDestination();
  const open = vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockResolvedValueOnce(stream);
  expect(await mediaPermissions.request('microphone')).toBe(true);
  expect(stream.active).toBe(false);
  open.mockRejectedValueOnce(new DOMException('Refused', 'NotAllowedError'));
  expect(await mediaPermissions.request('camera')).toBe(false);
  expect(open.mock.calls).toEqual([[{ audio: true }], [{ video: true }]]);
});

test('only a change from one kind of network straight to another is a switch', () => {
  const connection = Object.assign(new EventTarget(), { type: 'wifi' });
  Object.defineProperty(navigator, 'connection', { configurable: true, value: connection });
  onTestFinished(() => void Reflect.deleteProperty(navigator, 'connection'));
  const switches: string[] = [];
  onTestFinished(onNetworkSwitch(() => switches.push(connection.type)));
  for (const type of ['wifi', 'cellular', 'none', 'wifi'])
    Object.assign(connection, { type }).dispatchEvent(new Event('change'));
  expect(switches).toEqual(['cellular']);
});
