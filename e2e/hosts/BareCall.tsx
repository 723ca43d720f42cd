import { useEffect } from 'react';
import * as library from '../../clients/call';
import type { HostProps } from './shell/signIn';

/** What a journey finds as `bare` on the page. */
export interface Bare {
  library: typeof library;
  client: library.DravelVideoClient;
  peers: RTCPeerConnection[];
  captured: MediaStreamTrack[];
  /** Whether a video element shows three different pictures. */
  isMoving(stream: MediaStream | undefined): Promise<boolean>;
  /** The highest level within that time, from 0 to 1. */
  loudestIn(stream: MediaStream | undefined, ms: number): Promise<number>;
}

/** Looks at the playing stream until `look` has seen enough, or the time is up. */
async function sample(stream: MediaStream, ms: number, look: (player: HTMLVideoElement) => boolean) {
  // Chromium decodes another phone's sound only while an element plays it.
  const player = Object.assign(document.createElement('video'), {
    muted: true,
    autoplay: true,
    srcObject: stream,
  });
  document.body.append(player);
  const end = performance.now() + ms;
  do await new Promise((resolve) => setTimeout(resolve, 40));
  while (!look(player) && performance.now() < end);
  player.remove();
}

async function isMoving(stream: MediaStream | undefined) {
  if (!stream) return false;
  const canvas = Object.assign(document.createElement('canvas'), { width: 64, height: 36 });
  const pictures = new Set<string>();
  // A busy machine shows as few as one a second.
  await sample(stream, 4000, (player) => {
    if (player.readyState < player.HAVE_CURRENT_DATA) return false;
    canvas.getContext('2d')?.drawImage(player, 0, 0, canvas.width, canvas.height);
    return pictures.add(canvas.toDataURL()).size > 2;
  });
  return pictures.size > 2;
}

async function loudestIn(stream: MediaStream | undefined, ms: number) {
  if (!stream) return 0;
  const context = new AudioContext();
  const analyser = context.createAnalyser();
  context.createMediaStreamSource(stream).connect(analyser);
  const wave = new Float32Array(analyser.fftSize);
  let peak = 0;
  await sample(stream, ms, () => {
    analyser.getFloatTimeDomainData(wave);
    peak = Math.max(peak, ...wave);
    return false;
  });
  await context.close();
  return peak;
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
      bare: { library, client, peers, captured, isMoving, loudestIn } satisfies Bare,
    });
    return () => void client.disconnectUser();
  }, [apiKey, user, tokenProvider, params]);
  return null;
}
