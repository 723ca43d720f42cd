export type {
  CallReaction,
  CallRecording,
  CallSettings,
  CallType,
  CallUser,
  Capability,
  NewCallData,
  PushNotice,
  RejectReason,
} from '../protocol';
export { OwnCapability, RING_MS, TrackType } from '../protocol';
export { isNetworkError } from '../shared';
export type { LeaveOptions } from './Attendance';
export { Call, type GetOrCreateRequest } from './Call';
export * from './clientDetails';
export * from './DravelVideoClient';
export type { CameraDirection, DeviceState } from './devices/DeviceState';
export type { Camera, Microphone, ScreenShare } from './devices/devices';
export { EncryptionManager } from './EncryptionManager';
export type { CallEvent, CallEventType, CallRejectedEvent } from './events';
export { humanize } from './humanize';
export * from './logger';
export * from './loopback';
export { type CallMedia, setCallMedia } from './media';
export { DebounceType } from './mesh/TrackSubscriptionManager';
export * as SfuModels from './SfuModels';
export {
  type CallMember,
  type CallSession,
  type CallState,
  type CallValues,
  EMPTY_CALL_VALUES,
  type IncomingVideoSettings,
} from './state/CallState';
export { CallingState, isInCall } from './state/callingState';
export type { ValueObservable } from './state/ObservableStore';
export {
  type CallParticipant,
  ConnectionQuality,
  hasAudio,
  hasPausedTrack,
  hasScreenShare,
  hasVideo,
  type LoopbackStreams,
  type VideoDimension,
  type VideoTrackKind,
  VisibilityState,
} from './state/participants';
export * from './state/sorting';
