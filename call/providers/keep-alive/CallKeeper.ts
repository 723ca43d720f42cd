import pLimit from 'p-limit';
import { type Call, CallingState, videoLoggerSystem } from '../../../clients/call';
import { appState, keepAlive } from '../../../platform';
import { getRellixLibIfAvailable, type RellixLib } from '../optionalLibraries';
import { startForegroundService, stopForegroundServiceNoThrow } from './foregroundService';
import { endKeepCallAliveHeadlessTask, keepCallAliveCallRef } from './keepCallAliveTask';

const logger = videoLoggerSystem.getLogger('useAndroidKeepCallAliveEffect');

/** Android ends a screen for good when the app is swiped away, but also to make it anew, as after a change of language. */
const NEW_SCREEN_MS = 3000;

/** There is one service for all calls. Its starts and stops take turns, so a stop never overtakes a start. */
const inTurn = pLimit(1);

const isOver = (state: CallingState) => state === CallingState.IDLE || state === CallingState.LEFT;

/** Keeps one call alive in the background: by a task of the calling library where that applies, else by the service. */
class CallKeeper {
  private isServiceWanted = false;
  private isServiceRunning = false;
  private taskTag?: string;
  private farewell?: ReturnType<typeof setTimeout>;

  constructor(private readonly call: Call) {}

  /** Acts on a state of the call. What it returns withdraws a start that waits for the app to come to the front. */
  follow(callingState: CallingState, isRinging: boolean): (() => void) | undefined {
    if (!this.call.cid) return undefined;
    clearTimeout(this.farewell);
    const rellix = getRellixLibIfAvailable();
    if (isOver(callingState)) {
      this.releaseTask(() => {});
      this.stopService();
    } else if (rellix?.isSetup && (isRinging || rellix.isOngoingCallsEnabled)) {
      if (!this.taskTag && !this.isServiceRunning) this.acquireTask(rellix);
    } else if (callingState === CallingState.JOINED && !this.taskTag && !this.isServiceRunning) {
      return this.startInFront();
    }
    return undefined;
  }

  /** The call's screen has gone. */
  end() {
    const isLeftRunning = keepAlive.outlivesScreen && this.isServiceWanted && !appState.isActive();
    if (isLeftRunning && !isOver(this.call.state.callingState))
      this.farewell = setTimeout(() => this.endWithoutScreen(), NEW_SCREEN_MS);
    else this.stopService();
    this.releaseTask((tag) => logger.warn('Failed to release rellix keep-alive background task', tag));
  }

  /** The service has kept the app alive: the others would hear and be heard, with nothing to hang up with. */
  private endWithoutScreen() {
    if (!appState.isActive()) this.call.leave().catch(() => {});
    this.stopService();
  }

  private acquireTask(rellix: RellixLib) {
    const tag = `keepalive:${this.call.cid}`;
    this.taskTag = tag;
    rellix.acquireBackgroundTask(tag).catch((error) => {
      this.taskTag = undefined;
      logger.warn('Failed to acquire rellix keep-alive background task', error);
    });
  }

  private releaseTask(onFailure: (tag: string) => void) {
    const tag = this.taskTag;
    if (!tag) return;
    this.taskTag = undefined;
    getRellixLibIfAvailable()
      ?.releaseBackgroundTask(tag)
      .catch(() => onFailure(tag));
  }

  private startInFront() {
    if (appState.isActive()) this.startService();
    const stopListening = appState.onActive(() => {
      stopListening();
      this.startService();
    });
    return stopListening;
  }

  private startService() {
    this.isServiceWanted = true;
    void inTurn(async () => {
      if (!this.isServiceWanted || this.isServiceRunning) return;
      keepCallAliveCallRef.current = this.call;
      try {
        this.isServiceRunning = await startForegroundService(this.call.cid);
      } catch (error) {
        logger.warn('Failed to start the keep-call-alive foreground service', error);
      }
    });
  }

  private stopService() {
    this.isServiceWanted = false;
    void inTurn(async () => {
      if (!this.isServiceRunning || this.isServiceWanted) return;
      this.isServiceRunning = false;
      keepCallAliveCallRef.current = undefined;
      endKeepCallAliveHeadlessTask();
      await stopForegroundServiceNoThrow();
    });
  }
}

const keepers = new WeakMap<Call, CallKeeper>();

/** The call's one keeper, also for its next screen. */
export function keeperOf(call: Call): CallKeeper {
  const keeper = keepers.get(call) ?? new CallKeeper(call);
  keepers.set(call, keeper);
  return keeper;
}
