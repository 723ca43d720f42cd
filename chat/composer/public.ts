export { AITypingIndicatorView, type AITypingIndicatorViewProps } from './ai/AITypingIndicatorView';
export {
  StopMessageStreamingButton,
  type StopMessageStreamingButtonProps,
} from './ai/StopMessageStreamingButton';
export { AIStates, useAIState } from './ai/useAIState';
export { AttachButton, type AttachButtonProps } from './buttons/AttachButton';
export {
  InputButtons,
  type InputButtonsProps,
  InputButtonsWithContext,
  MessageComposerLeadingView,
} from './buttons/InputButtons';
export {
  MessageInputTrailingView,
  OutputButtons,
  type OutputButtonsProps,
  OutputButtonsWithContext,
} from './buttons/OutputButtons';
export { CooldownTimer, SendButton, type SendButtonProps } from './buttons/sendButtons';
export {
  useAttachmentManagerState,
  useCooldownRemaining,
  useMessageComposerHasSendableData,
} from './composerState';
export { MessageComposerTrailingView, MessageInputFooterView, MessageInputLeadingView } from './emptyViews';
export { AutoCompleteInput, type AutoCompleteInputProps } from './input/AutoCompleteInput';
export { GiphyChip } from './input/CommandChip';
export { InputView } from './input/InputView';
export {
  ShowThreadMessageInChannelButton,
  type ShowThreadMessageInChannelButtonProps,
  ShowThreadMessageInChannelButtonWithContext,
} from './input/ShowThreadMessageInChannelButton';
export { type CustomInputProps, MessageComposer, type MessageComposerProps } from './MessageComposer';
export { MessageInputHeaderView } from './MessageInputHeaderView';
export {
  MessageInputProvider,
  type MessageInputProviderProps,
  useCreateMessageInputContext,
} from './MessageInputProvider';
export {
  type MicPositionContextValue,
  MicPositionProvider,
  useMicPositionContext,
} from './MicPositionContext';
export {
  CircularProgressIndicator,
  type CircularProgressIndicatorProps,
} from './progress/CircularProgressIndicator';
export {
  MediaUploadProgressOverlay,
  type MediaUploadProgressOverlayProps,
} from './progress/MediaUploadProgressOverlay';
export {
  type PendingAttachmentUpload,
  usePendingAttachmentUpload,
} from './progress/usePendingAttachmentUpload';
export { AudioRecorder, type AudioRecorderProps } from './recording/AudioRecorder';
export type { AudioRecorderManager, AudioRecorderState } from './recording/AudioRecorderManager';
export {
  AudioRecordingButton,
  type AudioRecordingButtonProps,
  AudioRecordingButtonWithContext,
} from './recording/AudioRecordingButton';
export {
  AudioRecordingInProgress,
  type AudioRecordingInProgressProps,
  AudioRecordingWaveform,
  type AudioRecordingWaveformProps,
} from './recording/AudioRecordingInProgress';
export {
  AudioRecordingLockIndicator,
  type AudioRecordingLockIndicatorProps,
} from './recording/AudioRecordingLockIndicator';
export { AudioRecordingPreview } from './recording/AudioRecordingPreview';
export { useAudioRecorder } from './recording/useAudioRecorder';
export { Reply, type ReplyProps } from './reply/Reply';
export {
  MemoizedReply,
  type ReplyMode,
  ReplyWithContext,
  type ReplyWithContextProps,
} from './reply/ReplyBlock';
export { ReplyMessageView, type ReplyMessageViewProps } from './reply/ReplyMessageView';
export { SendMessageDisallowedIndicator } from './SendMessageDisallowedIndicator';
export {
  AutoCompleteSuggestionHeader,
  type AutoCompleteSuggestionHeaderProps,
  CommandsHeader,
  EmojiHeader,
} from './suggestions/AutoCompleteSuggestionHeader';
export {
  AutoCompleteSuggestionItem,
  type AutoCompleteSuggestionItemProps,
  EmojiSuggestionItem,
} from './suggestions/AutoCompleteSuggestionItem';
export { AutoCompleteSuggestionList, DEFAULT_LIST_HEIGHT } from './suggestions/AutoCompleteSuggestionList';
export { CommandSuggestionItem } from './suggestions/CommandSuggestionItem';
export {
  MentionBroadcastItem,
  MentionRoleItem,
  MentionSuggestionItem,
  MentionUserGroupItem,
  MentionUserItem,
} from './suggestions/MentionSuggestionItem';
export {
  EnhancedMentionContent,
  EnhancedMentionIcon,
  MentionItem,
  TokenizedSuggestionParts,
  type TokenizedSuggestionPartsProps,
} from './suggestions/mentionParts';
export { AttachmentUploadPreviewList } from './uploads/AttachmentUploadPreviewList';
export { AudioAttachmentUploadPreview } from './uploads/AudioAttachmentUploadPreview';
export { FileAttachmentUploadPreview } from './uploads/FileAttachmentUploadPreview';
export { ImageAttachmentUploadPreview } from './uploads/ImageAttachmentUploadPreview';
export type { UploadPreviewProps } from './uploads/PreviewFrame';
export {
  FileUploadInProgressIndicator,
  type FileUploadInProgressIndicatorProps,
  FileUploadNotSupportedIndicator,
  type FileUploadNotSupportedIndicatorProps,
  FileUploadRetryIndicator,
  type FileUploadRetryIndicatorProps,
  ImageUploadInProgressIndicator,
  type ImageUploadInProgressIndicatorProps,
  ImageUploadNotSupportedIndicator,
  ImageUploadRetryIndicator,
  type ImageUploadRetryIndicatorProps,
} from './uploads/uploadIndicators';
