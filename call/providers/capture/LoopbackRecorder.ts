import { BehaviorSubject } from 'rxjs';
import {
  type Call,
  clampLoopbackRecordingDuration,
  DEFAULT_LOOPBACK_RECORDING_DURATION_MS,
  LOOPBACK_STREAMS_WAIT_TIMEOUT_MS,
  type LoopbackStreams,
  videoLoggerSystem,
  waitForLoopbackStreams,
  withLoopbackAudioEnabled,
} from '../../../clients/call';
import type { TrackRecording } from '../../../platform';
import { CallKitNativeModule } from '../CallKitNativeModule';

export type LoopbackRecordingState = 'idle' | 'awaiting-streams' | 'recording';

export interface LoopbackRecordingOptions {
  /** On unless it is switched off. */
  includeVideo?: boolean;
  /** Ten seconds unless given; one second to one minute. */
  maxDurationMs?: number;
}

const log = videoLoggerSystem.getLogger('useLoopbackRecording');

async function orFail<Result>(text: string, work: () => Promise<Result>): Promise<Result> {
  try {
    return await work();
  } catch (cause) {
    log.error(text, cause);
    throw new Error(text, { cause });
  }
}

function refuse(reason: string) {
  log.warn(reason);
  return null;
}

function record(call: Call, streams: LoopbackStreams, maxDurationMs: number) {
  const { audioTrack, videoTrack } = streams;
  const size = call.getMaxVideoPublishDimension();
  const request = {
    videoTrackId: videoTrack?.id,
    maxDurationMs: clampLoopbackRecordingDuration(maxDurationMs),
    targetWidth: size?.width,
    targetHeight: size?.height,
  };
  const tracks = [audioTrack, videoTrack].filter((track) => track !== undefined);
  return withLoopbackAudioEnabled(streams, () => CallKitNativeModule.startTrackRecording(request, tracks));
}

export const clearRecordings = () =>
  orFail('failed to clear recordings', () => CallKitNativeModule.clearTrackRecordings());

export const getRecordings = async (): Promise<TrackRecording[]> =>
  (await orFail('failed to get recordings', () => CallKitNativeModule.getTrackRecordings())) ?? [];

/** One recording at a time of what the user's own microphone and camera send. */
export class LoopbackRecorder {
  readonly state$ = new BehaviorSubject<LoopbackRecordingState>('idle');
  private wait?: AbortController;

  /** Resolves when the recording has ended; with null when none was made. */
  async start(
    call: Call | undefined,
    options: LoopbackRecordingOptions = {},
  ): Promise<TrackRecording | null> {
    const { includeVideo = true, maxDurationMs = DEFAULT_LOOPBACK_RECORDING_DURATION_MS } = options;
    if (!call) return null;
    if (this.state$.value !== 'idle') return refuse('a recording is already running');
    if (call.state.values.participantCount > 1)
      return refuse('cannot start recording with other participants present');

    this.wait = new AbortController();
    const { signal } = this.wait;
    this.state$.next('awaiting-streams');
    try {
      const timeoutMs = LOOPBACK_STREAMS_WAIT_TIMEOUT_MS;
      const streams = await waitForLoopbackStreams(call, { includeVideo, signal, timeoutMs }).catch(
        (error) => {
          if (!signal.aborted) throw error;
        },
      );
      if (signal.aborted) return null;
      if (!streams) return refuse('timed out waiting for loopback streams');
      this.state$.next('recording');
      return await orFail('failed to start recording', () => record(call, streams, maxDurationMs));
    } finally {
      this.wait = undefined;
      this.state$.next('idle');
    }
  }

  readonly stop = async (): Promise<void> => {
    if (this.state$.value === 'awaiting-streams') {
      log.debug('aborting awaiting-streams wait');
      this.wait?.abort();
    } else if (this.state$.value === 'recording') {
      await orFail('failed to stop recording', () => CallKitNativeModule.stopTrackRecording());
    }
  };

  stopQuietly(logLine: string): void {
    log.debug(logLine);
    this.stop().catch(() => {});
  }
}
