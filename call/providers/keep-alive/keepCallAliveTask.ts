import { type Call, videoLoggerSystem } from '../../../clients/call';
import { keepAlive } from '../../../platform';
import { CallKitConfig } from '../CallKitConfig';
import { KEEP_CALL_ALIVE_HEADLESS_TASK_NAME } from '../CallKitNativeModule';

const logger = videoLoggerSystem.getLogger('KEEP_CALL_ALIVE_HEADLESS_TASK');

/** The call that the keep-alive serves. */
export const keepCallAliveCallRef: { current?: Call } = {};

let endRun: (() => void) | undefined;

export function endKeepCallAliveHeadlessTask(): void {
  endRun?.();
  endRun = undefined;
}

/** Stays pending until it is ended, also when `taskToRun` has finished or failed. */
async function runTask({ callCid }: { callCid?: string }): Promise<void> {
  const call = keepCallAliveCallRef.current;
  if (!call)
    return logger.warn('No active call instance available for keep-alive task; skipping.', { callCid });
  if (callCid && call.cid && callCid !== call.cid) {
    const cids = { callCid, activeCallCid: call.cid };
    return logger.warn('Keep-alive task callCid does not match active call; skipping.', cids);
  }
  const { taskToRun } = CallKitConfig.getConfig().foregroundService.android;
  endKeepCallAliveHeadlessTask();
  await new Promise<void>((resolve) => {
    endRun = resolve;
    // One that fails at once, and not through its promise, must not end the run either.
    Promise.resolve(call)
      .then(taskToRun)
      .then(
        () => logger.debug('Keep-alive taskToRun completed, keeping the call alive until the call ends'),
        (error) => logger.error('Keep-alive headless task failed', error),
      );
  });
}

keepAlive.registerTask(KEEP_CALL_ALIVE_HEADLESS_TASK_NAME, runTask);
