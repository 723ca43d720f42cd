import type { TestServerOptions } from '../../server/testing';
import type { PersonOptions } from './Person';

export const WITH_RELAY: TestServerOptions = { relay: { port: 0, host: '127.0.0.1' } };
export const READY_TO_CALL: PersonOptions = { devices: ['microphone', 'camera'], firstRun: watchDevices };

export const tileOf = (userId: string) => `[data-testid^="participant-${userId}-"]`;

// What follows runs in the page, of any browser, and so stands each by itself.

declare global {
  interface Window {
    callWatch: { tracks: MediaStreamTrack[]; sounds: HTMLMediaElement[]; peers: RTCPeerConnection[] };
  }
}

/** Before the app loads: notes every track that it is given and every sound that it plays, and keeps it on loopback. */
function watchDevices() {
  window.callWatch = { tracks: [], sounds: [], peers: [] };
  const { play } = HTMLMediaElement.prototype;
  HTMLMediaElement.prototype.play = function () {
    const { sounds } = window.callWatch;
    if (!sounds.includes(this)) sounds.push(this);
    return play.call(this);
  };
  // Every other way would use the machine's own network. One that a test has made for itself is free to be tried.
  const policy: RTCConfiguration = location.hostname.startsWith('203.0.113.')
    ? {}
    : { iceTransportPolicy: 'relay' };
  window.RTCPeerConnection = class extends RTCPeerConnection {
    constructor(configuration?: RTCConfiguration) {
      super({ ...configuration, ...policy });
      window.callWatch.peers.push(this);
    }
    override setConfiguration(configuration?: RTCConfiguration) {
      super.setConfiguration({ ...configuration, ...policy });
    }
  };
  const devices = navigator.mediaDevices;
  if (!devices) return;
  const open = devices.getUserMedia.bind(devices);
  devices.getUserMedia = async (constraints) => {
    const stream = await open(constraints);
    window.callWatch.tracks.push(...stream.getTracks());
    return stream;
  };
}

/** A small picture and unfiltered sound take less than half the processor of what the app asks for. */
export function openDevicesCheaply() {
  const devices = navigator.mediaDevices;
  if (!devices) return;
  const open = devices.getUserMedia.bind(devices);
  devices.getUserMedia = ({ audio, video } = {}) =>
    open({
      audio: audio && { autoGainControl: false, echoCancellation: false, noiseSuppression: false },
      video: video && { width: 256, height: 144 },
    });
}

/** From now on, a timer that is set for one of these times runs after the other one. All are in milliseconds. */
export function shortenTimers(times: Record<number, number>) {
  const { setTimeout } = window;
  const shortened = (run: () => void, ms = 0, ...rest: unknown[]) =>
    setTimeout(run, times[ms] ?? ms, ...rest);
  Object.assign(window, { setTimeout: shortened });
}

/** The kinds of the devices that the page holds open. */
export const openDevices = () =>
  window.callWatch.tracks
    .filter(({ readyState }) => readyState === 'live')
    .map(({ kind }) => kind)
    .sort();

/** The names of the tones that are playing. */
export const playingTones = () =>
  window.callWatch.sounds
    .filter(({ currentTime, paused, src }) => src && !paused && currentTime > 0)
    .map(({ src }) => /(\w+)[^/]*\.wav/.exec(src)?.[1]);

/** Whether two looks at the picture in a tile differ. */
export async function isPictureMoving(tile: string) {
  const video = document.querySelector<HTMLVideoElement>(`${tile} video`);
  if (!video?.videoWidth) return false;
  const canvas = Object.assign(document.createElement('canvas'), { width: 64, height: 64 });
  const looks = [];
  while (looks.length < 2) {
    canvas.getContext('2d')!.drawImage(video, 0, 0, 64, 64);
    looks.push(canvas.toDataURL());
    await new Promise((resolve) => setTimeout(resolve, 250));
  }
  return looks[0] !== looks[1];
}

/** In how many of the page's playing elements a sound is heard. The made-up microphone beeps twice a second. */
export async function countVoices() {
  const context = new AudioContext();
  const ears = [...document.querySelectorAll('audio')]
    .filter(({ muted, paused, srcObject }) => srcObject && !muted && !paused)
    .map(({ srcObject }) => {
      const ear = new AnalyserNode(context, { fftSize: 16_384 });
      context.createMediaStreamSource(srcObject as MediaStream).connect(ear);
      return ear;
    });
  const heard = new Set<AnalyserNode>();
  const samples = new Float32Array(16_384);
  for (let look = 0; look < 12 && heard.size < ears.length; look++) {
    await new Promise((resolve) => setTimeout(resolve, 100));
    for (const ear of ears) {
      ear.getFloatTimeDomainData(samples);
      if (samples.some((sample) => Math.abs(sample) > 0.005)) heard.add(ear);
    }
  }
  await context.close();
  return heard.size;
}

/** For each open connection: how it reaches the relay, if it does, and what has passed so far. */
export function readLinks() {
  const open = window.callWatch.peers.filter(({ connectionState }) => connectionState !== 'closed');
  return Promise.all(
    open.map(async (peer) => {
      const entries = [...(await peer.getStats()).values()];
      const byId = (id?: string) => entries.find((entry) => entry.id === id);
      const transport = entries.find(({ type }) => type === 'transport');
      const pair = byId(transport?.selectedCandidatePairId);
      const receivedBy = (slot: string) =>
        entries.find(({ type, mid }) => type === 'inbound-rtp' && mid === slot);
      const [voice, camera] = [receivedBy('0'), receivedBy('1')];
      return {
        relayedBy: byId(pair?.localCandidateId)?.relayProtocol as string | undefined,
        frames: (camera?.framesDecoded ?? 0) as number,
        lines: (camera?.frameHeight ?? 0) as number,
        /** Of the other's sound, played and made up for what was lost. */
        samples: (voice?.totalSamplesReceived ?? 0) as number,
        lostSamples: (voice?.concealedSamples ?? 0) as number,
        bytesSent: (transport?.bytesSent ?? 0) as number,
      };
    }),
  );
}
