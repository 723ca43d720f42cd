export type { AudioDevice, AudioDeviceStatus } from '../../platform';
export { callManager } from './audio/callManager';
export { useAudioDeviceStatus } from './audio/useAudioDeviceStatus';
export { useScreenShareAudioMixing } from './audio/useScreenShareAudioMixing';
export { useCallStateHooks } from './bindings/callStateHooks';
export {
  DravelCallProvider,
  DravelVideoProvider,
  useCall,
  useCalls,
  useConnectedUser,
  useDravelVideoClient,
} from './bindings/contexts';
export {
  useIsAudioConnecting,
  useIsVideoConnecting,
  useSpeakerLayoutSortPreset,
} from './bindings/participantHooks';
export { Restricted } from './bindings/Restricted';
export { CallKitConfig, type PushConfig } from './CallKitConfig';
export { DravelCall, type DravelCallProps } from './DravelCall';
export { DravelVideo, type DravelVideoProps } from './DravelVideo';
export { useAndroidKeepCallAliveEffect } from './keepAlive/useAndroidKeepCallAliveEffect';
export { type OptionalLibraries, registerOptionalLibraries } from './optionalLibraries';
export { useIsInPiPMode } from './pip/pipState';
export { useAutoEnterPiPEffect } from './pip/useAutoEnterPiPEffect';
export { usePushRegisterEffect } from './push/usePushRegisterEffect';
export { ButtonTestIds, ComponentTestIds, IconTestIds, ImageTestIds } from './testIds';
