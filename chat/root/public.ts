export { isPatch, MergedStateStore, StateStore } from '../../clients/chat';
export {
  AccessibilityAnnouncerContext,
  useAccessibilityAnnouncer,
} from './accessibility/AccessibilityAnnouncer';
export {
  AccessibilityContext,
  type AccessibilityContextValue,
  AccessibilityProvider,
  type AccessibilitySettings,
  accessibilityContextDefaultValue,
  useAccessibilityContext,
} from './accessibility/AccessibilityContext';
export { CompositeAccessibilityProbe } from './accessibility/CompositeAccessibilityProbe';
export { HiddenA11yText } from './accessibility/HiddenA11yText';
export { NotificationAnnouncer } from './accessibility/NotificationAnnouncer';
export { useIncomingMessageAnnouncements } from './accessibility/useIncomingMessageAnnouncements';
export {
  type AnimationOverrides,
  type AnimationsContextValue,
  DEFAULT_ANIMATIONS,
  noTransitions,
  useAnimationsContext,
  WithAnimations,
} from './animations/AnimationsContext';
export type { AudioPlayer, AudioPlayerOptions, AudioPlayerState } from './audio/AudioPlayer';
export {
  AudioPlayerContext,
  type AudioPlayerContextValue,
  AudioPlayerProvider,
  useActiveAudioPlayer,
  useAudioPlayerContext,
} from './audio/AudioPlayerContext';
export type { AudioPlayerPool } from './audio/AudioPlayerPool';
export { interruptAudio } from './audio/interruptAudio';
export { useMarkMessagePlayed } from './audio/markPlayed';
export { useAudioPlayer } from './audio/useAudioPlayer';
export {
  type ComponentOverrides,
  useComponentsContext,
  WithComponents,
} from './components/ComponentsContext';
export type { ComponentTable } from './components/ComponentTable';
export * from './connection/connectionState';
export * from './connection/useConnectionLifecycle';
export * from './connection/useCreateChatClient';
export { version } from './constants';
export * from './contexts/AttachmentPickerContext';
export * from './contexts/BottomSheetContext';
export * from './contexts/ChannelContext';
export * from './contexts/ChannelsContext';
export * from './contexts/ChatConfigContext';
export * from './contexts/ChatContext';
export * from './contexts/KeyboardContext';
export * from './contexts/MessageComposerContext';
export * from './contexts/MessageContext';
export { type MessageInputContextValue, useMessageInputContext } from './contexts/MessageInputContext';
export * from './contexts/MessageOverlayContexts';
export * from './contexts/MessagesContext';
export type * from './contexts/messageActionTypes';
export * from './contexts/OverlayContext';
export * from './contexts/OwnCapabilitiesContext';
export * from './contexts/ThreadContext';
export * from './contexts/ThreadListItemContext';
export * from './contexts/ThreadsContext';
export { Draveli18n } from './i18n/Draveli18n';
export { englishCalendarFormats } from './i18n/dateTimeParser';
export {
  TranslationContext,
  type TranslationContextValue,
  useTranslationContext,
} from './i18n/TranslationContext';
export { getTranslatedMessage, useTranslatedMessage } from './i18n/translatedMessage';
export { useDraveli18n } from './i18n/useDraveli18n';
export { useGroupedAttachments } from './messagePreview/useGroupedAttachments';
export * from './messagePreview/useMessageDeliveryStatus';
export * from './messagePreview/useMessagePreview';
export type { PlaybackStatus, RecordingStatus, SoundReturnType } from './native/mediaTypes';
export { iOS14RefreshGallerySelection, registerNativeHandlers } from './native/NativeHandlers';
export type { PickImageOptions } from './native/types';
export * from './notifications/filters';
export * from './notifications/inAppNotifications';
export * from './notifications/NotificationTargetContext';
export * from './notifications/targetRegistries';
export {
  addExactNotificationTargetTag,
  addNotificationTargetTag,
  getChannelNotificationHostId,
  getNotificationTarget,
  getNotificationTargetFromComposer,
  getNotificationTargetPanel,
  getNotificationTargetPanels,
  getNotificationTargetTag,
  getThreadNotificationHostId,
  hasNotificationTargetTag,
  isBuiltInNotificationTargetPanel,
  isNotificationForPanel,
  isNotificationForTarget,
  isNotificationTargetEqual,
  isNotificationTargetPanel,
  type NotificationTarget,
  parseNotificationTargetTag,
} from './notifications/targets';
export { useNotificationApi } from './notifications/useNotificationApi';
export { useClientNotifications } from './notifications/useNotifications';
export { openUrlSafely } from './openUrlSafely';
export { useClosingPortalHostBlacklist } from './overlay/closingPortals';
export { measureInWindow } from './overlay/measureInWindow';
export * from './overlay/overlayStore';
export { PortalWhileClosingView, type PortalWhileClosingViewProps } from './overlay/PortalWhileClosingView';
export * from './stateHooks/activeChannel';
export { useAttachmentPickerState } from './stateHooks/useAttachmentPickerState';
export { useLoadingImage } from './stateHooks/useLoadingImage';
export { useMessageReminder } from './stateHooks/useMessageReminder';
export { useQueryReminders } from './stateHooks/useQueryReminders';
export { useStableCallback } from './useStableCallback';
export { useStateStore } from './useStateStore';
export * from './viewHooks/dimensions';
export { getDisplayName } from './viewHooks/getDisplayName';
export { useAfterKeyboardOpenCallback } from './viewHooks/useAfterKeyboardOpenCallback';
export { useAppStateListener } from './viewHooks/useAppStateListener';
export { isSvgUri, useIsSvg } from './viewHooks/useIsSvg';
export { useLazyRef } from './viewHooks/useLazyRef';
export { usePortalSettledCallback } from './viewHooks/usePortalSettledCallback';
export { useRAFCoalescedValue } from './viewHooks/useRAFCoalescedValue';
