import { randomUUID } from 'node:crypto';
import type { App } from '../harness/App';
import type { Loose, Members } from '../harness/runtime';
import { WINDOW } from '../harness/views';
import type { StandIn } from './standIns';

const SERVICE_TASK = 'app.notifee.foreground-service-headless-task';
const MICROPHONE = 128;
/** What Android asks for before a service may name that kind of device. */
const PERMISSIONS = new Map([
  [64, 'android.permission.CAMERA'],
  [MICROPHONE, 'android.permission.RECORD_AUDIO'],
]);

const ASKED_FOR = /(CAMERA|RECORD_AUDIO|POST_NOTIFICATIONS|BLUETOOTH_CONNECT)$/;

/** What a journey sets or looks at of a phone's calls. */
export class CallHardware {
  /** The kinds of the microphone and camera tracks that are not released yet, by id. */
  readonly tracks = new Map<string, string>();
  /** Android's names of the permissions that the owner refuses. */
  readonly refused = new Set<string>();
  /** Those that the app has asked for. */
  readonly asked: string[] = [];
  readonly granted = new Set<string>();
  /** The native streams that the app made of received tracks, and has not released. */
  readonly streams = new Set<string>();
  /** How often an offer and its answer have passed. */
  rounds = 0;
  /** Those that the owner gives only once they are asked, and the promise has settled. */
  readonly slowAnswers = new Map<string, Promise<void>>();
  hasHeadset = false;
  isRinging = false;
  /** How often the app itself began to ring. */
  rings = 0;
  /** Set while an audio session runs. */
  output?: string;
  /** The notification of the foreground service, while that runs. */
  service?: Loose;
  entersPip = false;
  isInPip = false;

  /** One that the system asks for is held only after that. */
  holds(permission: string) {
    return !this.refused.has(permission) && (!ASKED_FOR.test(permission) || this.granted.has(permission));
  }

  /** As the system does when the app ends. */
  free() {
    this.tracks.clear();
    this.streams.clear();
    Object.assign(this, { isRinging: false, output: undefined, service: undefined, entersPip: false });
  }
}

/** Whether the others hear the microphone. Out of sight they don't, unless the service names it. */
export function isHeard({ state, device: { calls } }: App): boolean {
  if (![...calls.tracks.values()].includes('audio')) return false;
  return state === 'active' || Boolean(calls.service?.android.foregroundServiceTypes.includes(MICROPHONE));
}

/** Starts the foreground service, or gives the running one the types that the notification names. */
export function runService(app: App, notification: Loose) {
  const { calls } = app.device;
  if (app.state !== 'active' && !calls.isInPip) throw new Error('ForegroundServiceStartNotAllowedException');
  const missing = notification.android.foregroundServiceTypes.find(
    (type: number) => !calls.holds(PERMISSIONS.get(type) ?? ''),
  );
  if (missing) {
    // The service fails on its own, where nothing catches it.
    app.loop.fail(`The service names ${PERMISSIONS.get(missing)}, which is not granted.`);
    return app.end();
  }
  const isRunning = Boolean(calls.service);
  calls.service = notification;
  if (!isRunning) void app.runTask(SERVICE_TASK, { notification });
}

/** What the system does as the app becomes a small window, or a whole one again. */
export function resizeWindow(app: App, { isInPip }: Pick<CallHardware, 'isInPip'>) {
  app.device.calls.isInPip = isInPip;
  const window = isInPip ? { ...WINDOW, width: 180, height: 320 } : WINDOW;
  app.emit('didUpdateDimensions', { window, screen: WINDOW });
}

interface Link {
  transceivers: Loose[];
  descriptions: number;
}

/** Keeps the library's books of tracks and transceivers, and connects once both descriptions are set. No media flow. */
function media(app: App): Members {
  const { calls } = app.device;
  const { tracks, streams } = calls;
  const links = new Map<number, Link>();
  const rtpParameters = { codecs: [], headerExtensions: [], rtcp: {}, encodings: [{ active: true }] };
  const track = (kind: string) => ({ id: randomUUID(), kind, enabled: true, readyState: 'live' });

  function addTransceiver(peerConnectionId: number, kind: string) {
    const { transceivers } = links.get(peerConnectionId)!;
    const end = () => ({ id: randomUUID(), peerConnectionId, rtpParameters });
    const receiver = { ...end(), track: { ...track(kind), peerConnectionId, remote: true } };
    const transceiverOrder = transceivers.length;
    const transceiver = {
      peerConnectionId,
      mid: `${transceiverOrder}`,
      direction: 'sendrecv',
      sender: end(),
      receiver,
    };
    transceivers.push(transceiver);
    return { transceiver, transceiverOrder };
  }

  const describe = (type: string) => async (id: number) => {
    const sdp = links.get(id)!.transceivers.map(({ receiver }) => `m=${receiver.track.kind}\r\n`);
    return { sdpInfo: { type, sdp: sdp.join('') }, transceiversInfo: [] };
  };

  async function take(pcId: number, sdpInfo: Loose, isLocal: boolean, newTransceivers: unknown[] = []) {
    const link = links.get(pcId)!;
    const isAnswered = ++link.descriptions % 2 === 0;
    if (isAnswered) calls.rounds += 1;
    const offered = isLocal ? 'have-local-offer' : 'have-remote-offer';
    app.emit('peerConnectionSignalingStateChanged', {
      pcId,
      signalingState: isAnswered ? 'stable' : offered,
    });
    if (isAnswered) app.emit('peerConnectionStateChanged', { pcId, connectionState: 'connected' });
    await new Promise<void>((resolve) => app.loop.later(resolve));
    return { sdpInfo, newTransceivers, transceiversInfo: [] };
  }

  return {
    getUserMedia(constraints, succeed) {
      const opened = ['audio', 'video'].filter((kind) => constraints[kind]).map(track);
      for (const { id, kind } of opened) tracks.set(id, kind);
      app.loop.later(() => succeed(randomUUID(), opened));
    },
    mediaStreamCreate: (id) => streams.add(id),
    mediaStreamRelease: (id) => streams.delete(id),
    mediaStreamTrackRelease: (id) => tracks.delete(id),
    peerConnectionInit: (_configuration, id) => Boolean(links.set(id, { transceivers: [], descriptions: 0 })),
    peerConnectionAddTransceiver: (id, { type, trackId }) => addTransceiver(id, type ?? tracks.get(trackId)),
    peerConnectionCreateOffer: describe('offer'),
    peerConnectionCreateAnswer: describe('answer'),
    peerConnectionSetLocalDescription: (id, given) => take(id, given, true),
    peerConnectionSetRemoteDescription(pcId, given) {
      const { transceivers } = links.get(pcId)!;
      const kinds: string[] = given.sdp.match(/(?<=m=)\w+/g).slice(transceivers.length);
      const added = kinds.map((kind) => addTransceiver(pcId, kind));
      return take(pcId, given, false, added);
    },
    peerConnectionGetStats: async () => '[]',
    senderSetParameters: async (_id, _sender, parameters) => parameters,
    transceiverSetDirection: async () => {},
  };
}

function routing(app: App): Members {
  const { calls, power } = app.device;
  let headsets: string[] = [];
  let letSleep: (() => void) | undefined;
  /** The library holds a wake lock while it rings or carries a call. */
  function set(change: Partial<CallHardware>) {
    Object.assign(calls, change);
    letSleep?.();
    letSleep = calls.isRinging || calls.output ? power.keepOn() : undefined;
  }
  app.ended.addEventListener('abort', () => {
    calls.free();
    set({});
  });
  function start(kind: string) {
    if (calls.output) return;
    headsets = calls.hasHeadset && calls.holds('android.permission.BLUETOOTH_CONNECT') ? ['BLUETOOTH'] : [];
    choose(headsets[0] ?? (kind === 'video' ? 'SPEAKER_PHONE' : 'EARPIECE'));
  }
  function choose(output: string) {
    set({ output });
    const availableAudioDeviceList = JSON.stringify(['SPEAKER_PHONE', 'EARPIECE', ...headsets]);
    app.emit('onAudioDeviceChanged', { availableAudioDeviceList, selectedAudioDevice: output });
  }
  return {
    start,
    chooseAudioRoute: choose,
    stop: () => set({ output: undefined }),
    startRingtoneWithVibration: () => set({ isRinging: true, rings: calls.rings + 1 }),
    stopRingtone: () => set({ isRinging: false }),
  };
}

export const calls: StandIn = (app) => {
  const { calls } = app.device;
  return {
    turbo: {
      InCallManager: routing(app),
      PermissionsAndroid: {
        checkPermission: async (name) => calls.holds(name),
        async requestPermission(name) {
          calls.asked.push(name);
          await calls.slowAnswers.get(name);
          calls.slowAnswers.delete(name);
          if (!calls.refused.has(name)) calls.granted.add(name);
          return calls.holds(name) ? 'granted' : 'denied';
        },
      },
      WebRTCModule: media(app),
    },
    expo: {
      ExpoPip: {
        isInPipMode: () => calls.isInPip,
        setPictureInPictureParams: (params) => Object.assign(calls, { entersPip: params.autoEnterEnabled }),
      },
    },
  };
};
