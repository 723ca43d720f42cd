export type { AudioDevice, AudioDeviceStatus, TrackRecording } from '../../platform';
export { callManager } from './audio/callManager';
export { useAudioDeviceStatus } from './audio/useAudioDeviceStatus';
export { useScreenShareAudioMixing } from './audio/useScreenShareAudioMixing';
export { CallKitConfig, type PushConfig } from './CallKitConfig';
export type { LoopbackRecordingOptions, LoopbackRecordingState } from './capture/LoopbackRecorder';
export { useLoopbackRecording } from './capture/useLoopbackRecording';
export { useScreenshot } from './capture/useScreenshot';
export { DravelCall, type DravelCallProps } from './DravelCall';
export { DravelVideo, type DravelVideoProps } from './DravelVideo';
export {
  type BackgroundFilters,
  BackgroundFiltersProvider,
  useBackgroundFilters,
} from './filters/BackgroundFilters';
export type { BackgroundFilter, BlurIntensity } from './filters/CameraFilters';
export { useAndroidKeepCallAliveEffect } from './keep-alive/useAndroidKeepCallAliveEffect';
export { type ModerationOptions, useModeration } from './moderation/useModeration';
export {
  type PermissionNotificationProps,
  usePermissionNotification,
} from './moderation/usePermissionNotification';
export { usePermissionRequest } from './moderation/usePermissionRequest';
export { type OptionalLibraries, registerOptionalLibraries } from './optionalLibraries';
export { useIsInPiPMode } from './pip/pipState';
export { useAutoEnterPiPEffect } from './pip/useAutoEnterPiPEffect';
export { usePushRegisterEffect } from './push/usePushRegisterEffect';
export { ButtonTestIds, ComponentTestIds, IconTestIds, ImageTestIds } from './testIds';
export { useCreateVideoClient } from './useCreateVideoClient';
