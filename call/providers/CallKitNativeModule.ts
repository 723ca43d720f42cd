import { capture, keepAlive, pictureInPicture } from '../../platform';

export const KEEP_CALL_ALIVE_HEADLESS_TASK_NAME = 'DravelVideoKeepCallAlive';

/** What the kit asks of the device itself. */
export const CallKitNativeModule = {
  ...capture,
  logTag: keepAlive.logTag,
  isCallAliveConfigured: () => keepAlive.isConfigured(),

  /** Shows the notification, then starts the keep-alive task with the call's cid. */
  startKeepCallAliveService: (
    cid: string,
    channelId: string,
    channelName: string,
    title: string,
    body: string,
    smallIcon: string | null,
  ) =>
    keepAlive.start(KEEP_CALL_ALIVE_HEADLESS_TASK_NAME, cid, {
      channel: { id: channelId, name: channelName },
      title,
      body,
      smallIcon,
    }),

  stopKeepCallAliveService: () => keepAlive.stop(),
  canAutoEnterPipMode: (allowed: boolean) => pictureInPicture.allowAutoEnter(allowed),
  exitPipMode: () => pictureInPicture.exit(),
};
