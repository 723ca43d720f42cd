import { Subscription, takeWhile, timer } from 'rxjs';
import type { Call } from './Call';
import { videoLoggerSystem } from './logger';
import type { CallMedia } from './media';
import type { CallParticipant, LoopbackStreams } from './state/participants';

export const DEFAULT_LOOPBACK_RECORDING_DURATION_MS = 10_000;
export const LOOPBACK_STREAMS_WAIT_TIMEOUT_MS = 10_000;

export const clampLoopbackRecordingDuration = (ms: number): number =>
  Number.isNaN(ms) ? DEFAULT_LOOPBACK_RECORDING_DURATION_MS : Math.min(Math.max(ms, 1000), 60_000);

const log = videoLoggerSystem.getLogger('loopback');

/** Two connections within the phone, one sending to the other. */
class Loopback {
  private readonly sending: RTCPeerConnection;
  private readonly receiving: RTCPeerConnection;
  private readonly senders: RTCRtpSender[];
  private streams: MediaStream[] = [];

  constructor(
    private readonly media: CallMedia,
    private readonly onConnected: (streams: LoopbackStreams) => void,
  ) {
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
    for (const stream of this.streams) this.media.releaseStream?.(stream);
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
    if (this.receiving.connectionState !== 'connected' || !audioTrack || !videoTrack) return;
    if (this.streams.length > 0) return;
    this.streams = [audioTrack, videoTrack].map((track) => this.media.createStream([track]));
    const [loopbackAudioStream, loopbackVideoStream] = this.streams;
    this.onConnected({ audioTrack, videoTrack, loopbackAudioStream, loopbackVideoStream });
  }
}

const looping = new WeakSet<Call>();

/** It costs an encoder, so it starts when it is first waited for. It ends with the call, or when others come. */
function startLoopback(call: Call, { sessionId }: CallParticipant): void {
  const { state, host } = call;
  const show = (streams?: LoopbackStreams) => state.updateParticipant(sessionId, { loopback: streams });
  const loopback = new Loopback(host.media(), show);
  looping.add(call);
  state.participants$.pipe(takeWhile((all) => all.length === 1)).subscribe({
    next: ([own]) => own && loopback.send(own),
    complete() {
      looping.delete(call);
      loopback.close();
      show(undefined);
    },
  });
}

/** Nothing until `waitForLoopbackStreams` has set the loopback up, and only what the participant publishes. */
export function getLoopbackStreams(call?: Call, localParticipant?: CallParticipant): LoopbackStreams {
  const { audioTrack, loopbackAudioStream, videoTrack, loopbackVideoStream } =
    (call && localParticipant?.loopback) ?? {};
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
    undo.add(
      call.state.participants$.subscribe((all) => {
        const own = call.state.localParticipant;
        if (own && all.length === 1 && !looping.has(call)) startLoopback(call, own);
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
