export {
  CallControls,
  type CallControlsProps,
  IncomingCallControls,
  type IncomingCallControlsProps,
  LobbyControls,
  OutgoingCallControls,
  type OutgoingCallControlsProps,
} from './controls/bars';
export { CallControlsButton, type CallControlsButtonProps } from './controls/CallControlsButton';
export {
  AcceptCallButton,
  type AcceptCallButtonProps,
  HangUpCallButton,
  type HangUpCallButtonProps,
  RejectCallButton,
  type RejectCallButtonProps,
} from './controls/callButtons';
export {
  ToggleAudioPreviewButton,
  ToggleAudioPublishingButton,
  ToggleCameraFaceButton,
  type ToggleCameraFaceButtonProps,
  ToggleVideoPreviewButton,
  ToggleVideoPublishingButton,
} from './controls/deviceButtons';
export {
  FloatingParticipantView,
  type FloatingParticipantViewProps,
} from './floating/FloatingParticipantView';
export { CallContent, type CallContentProps } from './in-call/CallContent';
export { CallParticipantsGrid, type CallParticipantsGridProps } from './layouts/CallParticipantsGrid';
export { CallParticipantsList, type CallParticipantsListProps } from './layouts/CallParticipantsList';
export {
  CallParticipantsSpotlight,
  type CallParticipantsSpotlightProps,
} from './layouts/CallParticipantsSpotlight';
export {
  DurationBadge,
  type DurationBadgeProps,
  FollowerCount,
  type FollowerCountProps,
  LiveIndicator,
} from './livestream/badges';
export { HostLivestream, type HostLivestreamProps } from './livestream/host/HostLivestream';
export {
  HostLivestreamControls,
  type HostLivestreamControlsProps,
} from './livestream/host/HostLivestreamControls';
export {
  HostStartStreamButton,
  type HostStartStreamButtonProps,
} from './livestream/host/HostStartStreamButton';
export {
  LivestreamAudioControlButton,
  LivestreamMediaControls,
  LivestreamScreenShareToggleButton,
  LivestreamVideoControlButton,
} from './livestream/host/mediaControls';
export { LivestreamLayout, type LivestreamLayoutProps } from './livestream/LivestreamLayout';
export {
  HostLivestreamTopView,
  type LivestreamTopViewProps,
  ViewerLivestreamTopView,
} from './livestream/topViews';
export {
  ViewerLeaveStreamButton,
  type ViewerLeaveStreamButtonProps,
} from './livestream/viewer/ViewerLeaveStreamButton';
export { ViewerLivestream, type ViewerLivestreamProps } from './livestream/viewer/ViewerLivestream';
export {
  ViewerLivestreamControls,
  type ViewerLivestreamControlsProps,
} from './livestream/viewer/ViewerLivestreamControls';
export { JoinCallButton, type JoinCallButtonProps } from './lobby/JoinCallButton';
export { Lobby, type LobbyProps } from './lobby/Lobby';
export { LobbyFooter, type LobbyFooterProps } from './lobby/LobbyFooter';
export { Avatar, type AvatarProps } from './participant/Avatar';
export { ParticipantLabel, type ParticipantLabelProps } from './participant/ParticipantLabel';
export {
  ParticipantNetworkQualityIndicator,
  type ParticipantNetworkQualityIndicatorProps,
} from './participant/ParticipantNetworkQualityIndicator';
export { ParticipantReaction, type ParticipantReactionProps } from './participant/ParticipantReaction';
export {
  ParticipantVideoFallback,
  type ParticipantVideoFallbackProps,
} from './participant/ParticipantVideoFallback';
export { ParticipantView, type ParticipantViewProps } from './participant/ParticipantView';
export { ScreenShareOverlay } from './participant/ScreenShareOverlay';
export { useTrackDimensions } from './participant/tracks';
export { VideoRenderer, type VideoRendererProps } from './participant/VideoRenderer';
export {
  type NativePip,
  NativePipContext,
  type RTCViewPipNativeProps,
  shouldDisableIOSLocalVideoOnBackgroundRef,
} from './pip/nativePip';
export { RTCViewPipIOS, type RTCViewPipIOSProps } from './pip/RTCViewPipIOS';
export { ReactionsButton, type ReactionsButtonProps } from './reactions/ReactionsButton';
export { IncomingCall, type IncomingCallProps, styles } from './ringing/IncomingCall';
export { LobbyCameraPreview, type LobbyCameraPreviewProps } from './ringing/LobbyCameraPreview';
export { OutgoingCall, type OutgoingCallProps } from './ringing/OutgoingCall';
export { RingingCallContent, type RingingCallContentProps } from './ringing/RingingCallContent';
export {
  ScreenShareToggleButton,
  type ScreenShareToggleButtonProps,
} from './screen-share/ScreenShareToggleButton';
export {
  type ScreenShareOptions,
  useIsIosScreenshareBroadcastStarted,
  useScreenShareButton,
} from './screen-share/useScreenShareButton';
