/*
 * Starts and stops the native service that keeps a call going in the background. A start passes
 * three gates in turn: the app's configuration, the permission to notify, and an app that is still
 * in front. A gate that stays shut logs a line and gives false. CallKeeper queues starts and stops
 * one behind the other, and takes the answer as its record of whether there is a service to stop.
 */
import { videoLoggerSystem } from '../../../clients/call';
import { appState, keepAlive } from '../../../platform';
import { CallKitConfig } from '../CallKitConfig';
import { CallKitNativeModule } from '../CallKitNativeModule';

const logger = videoLoggerSystem.getLogger('startForegroundService');

async function mayStart() {
  // A check that fails counts as not configured, so its own warning is followed by the one below.
  const isConfigured = await CallKitNativeModule.isCallAliveConfigured().catch((error) => {
    logger.warn('Failed to check whether KeepCallAlive is configured', error);
    return false;
  });
  if (!isConfigured) {
    logger.warn(
      'KeepCallAlive is not configured, the call will not survive the app going to the background: audio publishing ' +
        'stops and the user is eventually dropped from the call. Declare android.permission.FOREGROUND_SERVICE and ' +
        'android.permission.FOREGROUND_SERVICE_MEDIA_PLAYBACK in the app manifest (see logcat, tag ' +
        `${CallKitNativeModule.logTag}, for the exact list of missing permissions).`,
    );
    return false;
  }
  if (await keepAlive.mayNotify()) return true;
  logger.info('Notification permission not granted, can not start foreground service to keep the call alive');
  return false;
}

/** Answers whether the service was started. Android allows that only while the app is in front. */
export async function startForegroundService(cid: string): Promise<boolean> {
  if (!(await mayStart())) return false;
  const { foregroundService, push } = CallKitConfig.getConfig();
  const { channel, notificationTexts } = foregroundService.android;
  await new Promise((resolve) => requestAnimationFrame(resolve));
  // The checks and the frame take time in which the user may have left the app, so its state is
  // read again right before the start.
  if (!appState.isActive()) {
    logger.info('App is no longer in the foreground, not starting the keep-call-alive foreground service');
    return false;
  }
  try {
    const { title, body } = notificationTexts;
    const smallIcon = push.android.smallIcon ?? null;
    await CallKitNativeModule.startKeepCallAliveService(
      cid,
      channel.id,
      channel.name,
      title,
      body,
      smallIcon,
    );
    return true;
  } catch (error) {
    logger.warn('Failed to start keep-call-alive foreground service', error);
    return false;
  }
}

/**
 * CallKeeper awaits this in a queued step whose promise it drops, so a rejection would end up
 * unhandled there.
 */
export async function stopForegroundServiceNoThrow(): Promise<void> {
  try {
    await CallKitNativeModule.stopKeepCallAliveService();
  } catch (error) {
    videoLoggerSystem
      .getLogger('stopForegroundServiceNoThrow')
      .warn('Failed to stop keep-call-alive foreground service', error);
  }
}
