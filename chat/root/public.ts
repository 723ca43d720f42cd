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
export {
  useNetworkConnectionState,
  useNetworkConnectionStateSelector,
  useSettledWSConnectionHealth,
  useWSConnectionState,
  useWSConnectionStateSelector,
} from './connection/connectionState';
export { netInfoStatusReporter, useConnectionLifecycle } from './connection/useConnectionLifecycle';
export { type CreateChatClientOptions, useCreateChatClient } from './connection/useCreateChatClient';
export { version } from './constants';
export {
  AttachmentPickerContext,
  type AttachmentPickerContextValue,
  AttachmentPickerProvider,
  type AttachmentPickerSettings,
  type AttachmentPickerSheet,
  useAttachmentPickerContext,
} from './contexts/AttachmentPickerContext';
export {
  BottomSheetContext,
  type BottomSheetContextValue,
  BottomSheetProvider,
  useBottomSheetContext,
} from './contexts/BottomSheetContext';
export {
  ChannelContext,
  type ChannelContextValue,
  ChannelProvider,
  useChannelContext,
} from './contexts/ChannelContext';
export {
  ChannelsContext,
  type ChannelsContextValue,
  ChannelsProvider,
  type MarkPosition,
  useChannelsContext,
} from './contexts/ChannelsContext';
export {
  ChatConfigContext,
  type ChatConfigContextValue,
  ChatConfigProvider,
  chatConfigContextDefaultvalue,
  type PlaybackStart,
  useChatConfigContext,
} from './contexts/ChatConfigContext';
export {
  ChatContext,
  type ChatContextValue,
  ChatProvider,
  useChatContext,
  useCreateChatContext,
} from './contexts/ChatContext';
export {
  KeyboardContext,
  type KeyboardContextValue,
  KeyboardProvider,
  useKeyboardContext,
} from './contexts/KeyboardContext';
export {
  MessageComposerAPIContext,
  type MessageComposerAPIContextValue,
  MessageComposerAPIProvider,
  pendingUploadsEnabledSelector,
  useMessageComposer,
  useMessageComposerAPIContext,
  usePendingUploadsEnabled,
} from './contexts/MessageComposerContext';
export {
  type Alignment,
  type MessageActionHandlers,
  MessageContext,
  type MessageContextValue,
  MessageProvider,
  type ReactionSummary,
  useMessageContext,
} from './contexts/MessageContext';
export { type MessageInputContextValue, useMessageInputContext } from './contexts/MessageInputContext';
export {
  MessageOverlayRuntimeProvider,
  type MessageOverlayRuntimeValue,
  MessageOverlayTargetProvider,
  type OverlayRect,
  useMessageOverlayRuntimeContext,
  useMessageOverlayTargetContext,
} from './contexts/MessageOverlayContexts';
export {
  type MessageActionObservers,
  type MessageContentType,
  MessagesContext,
  type MessagesContextValue,
  MessagesProvider,
  type SupportedReaction,
  useMessagesContext,
} from './contexts/MessagesContext';
export type {
  MessageActionItem,
  MessageActionsChooser,
  MessageActionsParams,
  MessageActionType,
} from './contexts/messageActionTypes';
export type { MessagePressEvent, MessagePressPayload } from './contexts/messagePress';
export {
  type Overlay,
  OverlayContext,
  type OverlayContextValue,
  useOverlayContext,
} from './contexts/OverlayContext';
export {
  allOwnCapabilities,
  OwnCapabilitiesContext,
  type OwnCapabilitiesContextValue,
  OwnCapabilitiesProvider,
  type OwnCapability,
  useOwnCapabilitiesContext,
} from './contexts/OwnCapabilitiesContext';
export {
  ThreadContext,
  type ThreadContextValue,
  ThreadProvider,
  useThreadContext,
} from './contexts/ThreadContext';
export {
  ThreadListItemContext,
  type ThreadListItemContextValue,
  ThreadListItemProvider,
  useThreadListItemContext,
} from './contexts/ThreadListItemContext';
export {
  ThreadsContext,
  type ThreadsContextValue,
  ThreadsProvider,
  useThreadsContext,
} from './contexts/ThreadsContext';
export { Draveli18n } from './i18n/Draveli18n';
export { type DateTimeParser, englishCalendarFormats } from './i18n/dateTimeParser';
export {
  TranslationContext,
  type TranslationContextValue,
  useTranslationContext,
} from './i18n/TranslationContext';
export { getTranslatedMessage, useTranslatedMessage } from './i18n/translatedMessage';
export { useDraveli18n } from './i18n/useDraveli18n';
export { useGroupedAttachments } from './message-preview/useGroupedAttachments';
export { MessageDeliveryStatus, useMessageDeliveryStatus } from './message-preview/useMessageDeliveryStatus';
export { useMessagePreviewIcon, useMessagePreviewText } from './message-preview/useMessagePreview';
export type { PlaybackStatus, RecordingStatus, SoundReturnType } from './native/mediaTypes';
export { iOS14RefreshGallerySelection, registerNativeHandlers } from './native/NativeHandlers';
export type { NativeMultipartRequest, NativeMultipartResponse, PickImageOptions } from './native/types';
export { excludeCanceledUploadNotifications, type NotificationFilter } from './notifications/filters';
export {
  closeInAppNotification,
  inAppNotificationsStore,
  openInAppNotification,
  useInAppNotificationsState,
} from './notifications/inAppNotifications';
export {
  NotificationTargetProvider,
  useNotificationTargetContext,
  useResolvedNotificationTarget,
} from './notifications/NotificationTargetContext';
export {
  getActiveNotificationTarget,
  getNotificationActionTarget,
  registerActiveNotificationTarget,
  registerNotificationActionTarget,
  resolveNotificationTargetTagIfNeeded,
} from './notifications/targetRegistries';
export {
  addExactNotificationTargetTag,
  addNotificationTargetTag,
  getChannelNotificationHostId,
  getExplicitNotificationTargetPanels,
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
  setNotificationTargetTag,
} from './notifications/targets';
export { useNotificationApi } from './notifications/useNotificationApi';
export { useClientNotifications } from './notifications/useNotifications';
export { PortalWhileClosingView, type PortalWhileClosingViewProps } from './overlay/PortalWhileClosingView';
export { coverScreens } from './readerPresence';
export { useChannel, useIsTargetedMessage, useMessagePaginator } from './state-hooks/activeChannel';
export { useAttachmentPickerState } from './state-hooks/useAttachmentPickerState';
export { useLoadingImage } from './state-hooks/useLoadingImage';
export { useMessageReminder } from './state-hooks/useMessageReminder';
export { useQueryReminders } from './state-hooks/useQueryReminders';
export { useStableCallback } from './useStableCallback';
export { useStateStore } from './useStateStore';
export { useScreenDimensions, useScreenOrientation, useViewport } from './view-hooks/dimensions';
export { getDisplayName } from './view-hooks/getDisplayName';
export { useAfterKeyboardOpenCallback } from './view-hooks/useAfterKeyboardOpenCallback';
export { useAppStateListener } from './view-hooks/useAppStateListener';
export { isSvgUri, useIsSvg } from './view-hooks/useIsSvg';
export { useLazyRef } from './view-hooks/useLazyRef';
export { usePortalSettledCallback } from './view-hooks/usePortalSettledCallback';
export { useRAFCoalescedValue } from './view-hooks/useRAFCoalescedValue';
