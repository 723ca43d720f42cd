import { BehaviorSubject, combineLatest, Subscription, timer } from 'rxjs';
import type { Call } from './Call';
import { videoLoggerSystem } from './logger';
import type { CallMedia } from './media';
import type { CallParticipant } from './state/participants';

export const DEFAULT_LOOPBACK_RECORDING_DURATION_MS = 10_000;
export const LOOPBACK_STREAMS_WAIT_TIMEOUT_MS = 10_000;

export const clampLoopbackRecordingDuration = (ms: number): number =>
  Number.isNaN(ms) ? DEFAULT_LOOPBACK_RECORDING_DURATION_MS : Math.min(Math.max(ms, 1000), 60_000);

/** The user's own tracks as another phone would get them. */
export interface LoopbackStreams {
  loopbackVideoStream?: MediaStream;
  loopbackAudioStream?: MediaStream;
  videoTrack?: MediaStreamTrack;
  audioTrack?: MediaStreamTrack;
}

const log = videoLoggerSystem.getLogger('loopback');

/** Two connections within the phone, one sending to the other. */
class Loopback {
  /** Empty until the two are connected. */
  readonly received$ = new BehaviorSubject<LoopbackStreams>({});
  private readonly sending: RTCPeerConnection;
  private readonly receiving: RTCPeerConnection;
  private readonly senders: RTCRtpSender[];

  constructor(private readonly media: CallMedia) {
    this.sending = media.createPeerConnection({ bundlePolicy: 'max-bundle' });
    this.receiving = media.createPeerConnection({ bundlePolicy: 'max-bundle' });
    this.senders = ['audio', 'video'].map((kind) => this.sending.addTransceiver(kind).sender);
    this.receiving.addEventListener('connectionstatechange', () => this.takeTracks());
    this.negotiate().catch((error) => log.warn('The loopback did not connect', error));
  }

  send({ audioStream, videoStream }: CallParticipant): void {
    const tracks = [audioStream?.getAudioTracks()[0], videoStream?.getVideoTracks()[0]];
    for (const [slot, sender] of this.senders.entries()) {
      sender.replaceTrack(tracks[slot] ?? null).catch((error) => log.warn('A track was not taken', error));
    }
  }

  close(): void {
    this.sending.close();
    this.receiving.close();
  }

  private async negotiate(): Promise<void> {
    const { sending, receiving } = this;
    const offer = await sending.createOffer();
    await receiving.setRemoteDescription(offer);
    // A phone plays every track that it receives.
    for (const { receiver } of receiving.getTransceivers())
      receiver.track.enabled = receiver.track.kind === 'video';
    sending.addEventListener('icecandidate', ({ candidate }) => this.pass(candidate, receiving));
    await sending.setLocalDescription(offer);
    const answer = await receiving.createAnswer();
    await sending.setRemoteDescription(answer);
    receiving.addEventListener('icecandidate', ({ candidate }) => this.pass(candidate, sending));
    await receiving.setLocalDescription(answer);
  }

  private pass(candidate: RTCIceCandidate | null, to: RTCPeerConnection): void {
    if (candidate) to.addIceCandidate(candidate).catch((error) => log.debug('A path was not taken', error));
  }

  private takeTracks(): void {
    const [audioTrack, videoTrack] = this.receiving.getTransceivers().map(({ receiver }) => receiver.track);
    const isNew = this.receiving.connectionState === 'connected' && !this.received$.getValue().audioTrack;
    if (!isNew || !audioTrack || !videoTrack) return;
    this.received$.next({
      audioTrack,
      videoTrack,
      loopbackAudioStream: this.media.createStream([audioTrack]),
      loopbackVideoStream: this.media.createStream([videoTrack]),
    });
  }
}

const loopbacks = new WeakMap<Call, Loopback>();

/** It costs an encoder, so it starts when it is first waited for. It ends with the call, or when others come. */
function loopbackOf(call: Call): Loopback {
  const running = loopbacks.get(call);
  if (running) return running;
  const loopback = new Loopback(call.host.media());
  loopbacks.set(call, loopback);
  let hasRun = false;
  const following = call.state.participants$.subscribe((participants) => {
    const own = call.state.localParticipant;
    if (own && (!hasRun || participants.length === 1)) {
      hasRun = true;
      loopback.send(own);
    } else if (hasRun) {
      following.unsubscribe();
      loopbacks.delete(call);
      loopback.close();
    }
  });
  return loopback;
}

/** Nothing until `waitForLoopbackStreams` has set the loopback up, and only what the participant publishes. */
export function getLoopbackStreams(call?: Call, localParticipant?: CallParticipant): LoopbackStreams {
  const received = (call && loopbacks.get(call)?.received$.getValue()) ?? {};
  const { audioTrack, loopbackAudioStream, videoTrack, loopbackVideoStream } = received;
  return {
    ...(localParticipant?.audioStream && { audioTrack, loopbackAudioStream }),
    ...(localParticipant?.videoStream && { videoTrack, loopbackVideoStream }),
  };
}

/** Gives null when the time is up, and rejects when the signal aborts. */
export function waitForLoopbackStreams(
  call: Call,
  options: { includeVideo?: boolean; signal?: AbortSignal; timeoutMs?: number } = {},
): Promise<LoopbackStreams | null> {
  const { includeVideo = true, signal, timeoutMs = LOOPBACK_STREAMS_WAIT_TIMEOUT_MS } = options;
  const undo = new Subscription();
  return new Promise<LoopbackStreams | null>((resolve, reject) => {
    const abort = () => reject(Object.assign(new Error('The wait was stopped.'), { name: 'AbortError' }));
    if (signal?.aborted) return abort();
    signal?.addEventListener('abort', abort);
    undo.add(() => signal?.removeEventListener('abort', abort));
    undo.add(timer(timeoutMs).subscribe(() => resolve(null)));
    const changes = combineLatest([call.state.localParticipant$, loopbackOf(call).received$]);
    undo.add(
      changes.subscribe(([own]) => {
        const { videoTrack, loopbackVideoStream, ...sound } = getLoopbackStreams(call, own);
        if (!sound.audioTrack || (includeVideo && !videoTrack)) return;
        resolve(includeVideo ? { ...sound, videoTrack, loopbackVideoStream } : sound);
      }),
    );
  }).finally(() => undo.unsubscribe());
}

export async function withLoopbackAudioEnabled<Result>(
  { audioTrack }: LoopbackStreams,
  action: () => Promise<Result>,
): Promise<Result> {
  if (audioTrack) audioTrack.enabled = true;
  try {
    return await action();
  } finally {
    if (audioTrack) audioTrack.enabled = false;
  }
}
