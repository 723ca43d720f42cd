import { followNetwork, onNetworkSwitch } from '../network';
import { mediaLayer } from './media';
import { mediaPermissions } from './permissions';
import { tones } from './tones/tones';
import { showStream } from './video/showStream';

test('a ring that the browser refuses begins with the next press, unless it has stopped', async () => {
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue();
  const press = () => window.dispatchEvent(new MouseEvent('click'));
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

test('a browser without calls says so, in place of a silent call', async () => {
  vi.stubGlobal('RTCPeerConnection', undefined);
  onTestFinished(() => void vi.unstubAllGlobals());
  await expect(mediaLayer.getUserMedia({ audio: true })).rejects.toThrow('has calls switched off');
});

test('a gap between two networks is told of, though it is over when the page hears of it', () => {
  const reports: boolean[] = [];
  onTestFinished(followNetwork((isOnline) => reports.push(isOnline)));
  for (const type of ['offline', 'online']) window.dispatchEvent(new Event(type));
  expect(reports).toEqual([true, false, true]);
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

// As Chromium paints a track black whose connection was closed.
test('a picture stands still once its track has ended, whatever comes after', async () => {
  const painter = document.createElement('canvas').getContext('2d')!;
  const streams = [painter.canvas.captureStream(), painter.canvas.captureStream()];
  const [ended, running] = streams.map((stream) => {
    const element = document.createElement('video');
    document.body.append(element);
    onTestFinished(() => element.remove());
    onTestFinished(showStream(element, stream));
    return element;
  });
  const eye = new OffscreenCanvas(1, 1).getContext('2d')!;
  function greenIn(video?: HTMLVideoElement) {
    eye.drawImage(video!, 0, 0, 1, 1);
    return eye.getImageData(0, 0, 1, 1).data[1]! > 100;
  }
  const paint = (colour: string) =>
    expect.poll(() => {
      Object.assign(painter, { fillStyle: colour }).fillRect(0, 0, 300, 150);
      return [greenIn(ended), greenIn(running)];
    });

  await paint('lime').toEqual([true, true]);
  streams[0]!.getVideoTracks()[0]!.dispatchEvent(new Event('ended'));
  await paint('black').toEqual([true, false]);
});
