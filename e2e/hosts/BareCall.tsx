import { useEffect } from 'react';
import * as library from '../../clients/call';
import type { HostProps } from './shell/signIn';

/** What a journey finds as `bare` on the page. */
export interface Bare {
  library: typeof library;
  client: library.DravelVideoClient;
  peers: RTCPeerConnection[];
  captured: MediaStreamTrack[];
  /** How many different pictures a video element shows within that time. */
  picturesIn(stream: MediaStream | undefined, ms: number): Promise<number>;
  /** The highest level within that time, from 0 to 1. */
  loudestIn(stream: MediaStream | undefined, ms: number): Promise<number>;
}

async function sample<Value>(stream: MediaStream, ms: number, read: (player: HTMLVideoElement) => Value) {
  // Chromium decodes another phone's sound only while an element plays it.
  const player = Object.assign(document.createElement('video'), {
    muted: true,
    autoplay: true,
    srcObject: stream,
  });
  document.body.append(player);
  const values: Value[] = [];
  const timer = setInterval(() => values.push(read(player)), 40);
  await new Promise((resolve) => setTimeout(resolve, ms));
  clearInterval(timer);
  player.remove();
  return values;
}

async function picturesIn(stream: MediaStream | undefined, ms: number) {
  if (!stream) return 0;
  const canvas = Object.assign(document.createElement('canvas'), { width: 64, height: 36 });
  const pictures = await sample(stream, ms, (player) => {
    if (player.readyState < player.HAVE_CURRENT_DATA) return '';
    canvas.getContext('2d')?.drawImage(player, 0, 0, canvas.width, canvas.height);
    return canvas.toDataURL();
  });
  return new Set(pictures.filter(Boolean)).size;
}

async function loudestIn(stream: MediaStream | undefined, ms: number) {
  if (!stream) return 0;
  const context = new AudioContext();
  const analyser = context.createAnalyser();
  context.createMediaStreamSource(stream).connect(analyser);
  const wave = new Float32Array(analyser.fftSize);
  const peaks = await sample(stream, ms, () => {
    analyser.getFloatTimeDomainData(wave);
    return Math.max(...wave);
  });
  await context.close();
  return Math.max(0, ...peaks);
}

/** The call client on the browser's own WebRTC, without the kit. With the parameter "relayOnly" no direct way is tried. */
export default function BareCall({ apiKey, user, tokenProvider, params }: HostProps) {
  useEffect(() => {
    const peers: RTCPeerConnection[] = [];
    const captured: MediaStreamTrack[] = [];
    const policy: RTCConfiguration = { iceTransportPolicy: params.relayOnly ? 'relay' : 'all' };
    const note = (stream: MediaStream) => {
      captured.push(...stream.getTracks());
      return stream;
    };
    class Peer extends RTCPeerConnection {
      constructor(configuration: RTCConfiguration) {
        super({ ...configuration, ...policy });
        peers.push(this);
      }

      override setConfiguration(configuration: RTCConfiguration) {
        super.setConfiguration({ ...configuration, ...policy });
      }
    }
    const media: library.CallMedia = {
      createPeerConnection: (configuration) => new Peer(configuration),
      createStream: (tracks) => new MediaStream(tracks),
      getUserMedia: (constraints) => navigator.mediaDevices.getUserMedia(constraints).then(note),
      getDisplayMedia: (options) => navigator.mediaDevices.getDisplayMedia(options).then(note),
    };
    const client = new library.DravelVideoClient({ apiKey, user, tokenProvider, options: { media } });
    Object.assign(window, {
      bare: { library, client, peers, captured, picturesIn, loudestIn } satisfies Bare,
    });
    return () => void client.disconnectUser();
  }, [apiKey, user, tokenProvider, params]);
  return null;
}
