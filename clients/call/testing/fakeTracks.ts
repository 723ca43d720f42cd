import { generateRandomId } from '../../shared';

export type Kind = 'audio' | 'video';

const SIZE = { width: 640, height: 360 };
const FRAME_MS = 200;
const isBrowser = typeof document !== 'undefined';

class PlainTrack extends EventTarget {
  readonly id = generateRandomId();
  enabled = true;
  readyState = 'live';

  constructor(readonly kind: Kind) {
    super();
  }

  getSettings = () => (this.kind === 'video' ? { width: 1280, height: 720 } : {});

  stop() {
    this.readyState = 'ended';
  }
}

let pictures = 0;

/** A ball that crosses a field of the next colour. */
function movingPicture(): MediaStreamTrack {
  const canvas = Object.assign(document.createElement('canvas'), SIZE);
  const pen = canvas.getContext('2d')!;
  const track = canvas.captureStream().getVideoTracks()[0]!;
  const hue = (pictures++ * 47) % 360;
  const draw = () => {
    if (track.readyState === 'ended') return;
    pen.fillStyle = `hsl(${hue} 35% 40%)`;
    pen.fillRect(0, 0, SIZE.width, SIZE.height);
    pen.fillStyle = `hsl(${hue} 50% 80%)`;
    pen.beginPath();
    pen.arc(SIZE.width / 2 + 40 * Math.sin(performance.now() / 900), SIZE.height / 2, 60, 0, 2 * Math.PI);
    pen.fill();
    setTimeout(draw, FRAME_MS);
  };
  draw();
  return track;
}

let sound: AudioContext | undefined;

function silence(): MediaStreamTrack {
  sound ??= new AudioContext();
  return sound.createMediaStreamDestination().stream.getAudioTracks()[0]!;
}

/** In a browser a real track, which a video element shows. */
export function fakeTrack(kind: Kind): MediaStreamTrack {
  if (isBrowser) return kind === 'video' ? movingPicture() : silence();
  return new PlainTrack(kind) as unknown as MediaStreamTrack;
}

export function fakeStream(tracks: MediaStreamTrack[]): MediaStream {
  if (isBrowser) return new MediaStream(tracks);
  return {
    id: generateRandomId(),
    getTracks: () => tracks,
    getAudioTracks: () => tracks.filter(({ kind }) => kind === 'audio'),
    getVideoTracks: () => tracks.filter(({ kind }) => kind === 'video'),
  } as MediaStream;
}
