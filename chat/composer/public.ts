export * from './AttachmentRemoveControl';
export { AITypingIndicatorView, type AITypingIndicatorViewProps } from './ai/AITypingIndicatorView';
export {
  StopMessageStreamingButton,
  type StopMessageStreamingButtonProps,
} from './ai/StopMessageStreamingButton';
export { AIStates, useAIState } from './ai/useAIState';
export * from './buttons/AttachButton';
export * from './buttons/InputButtons';
export * from './buttons/OutputButtons';
export * from './buttons/sendButtons';
export * from './composerState';
export { MessageComposerTrailingView, MessageInputFooterView, MessageInputLeadingView } from './emptyViews';
export * from './input/AutoCompleteInput';
export * from './input/CommandChip';
export * from './input/InputView';
export * from './input/ShowThreadMessageInChannelButton';
export * from './LinkPreviewList';
export * from './MessageComposer';
export * from './MessageInputHeaderView';
export * from './MessageInputProvider';
export * from './MicPositionContext';
export * from './progress/CircularProgressIndicator';
export * from './progress/MediaUploadProgressOverlay';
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
export * from './reply/Reply';
export * from './reply/ReplyBlock';
export * from './reply/ReplyComposerAnnouncer';
export * from './reply/ReplyMessageView';
export * from './SendMessageDisallowedIndicator';
export * from './suggestions/AutoCompleteSuggestionHeader';
export * from './suggestions/AutoCompleteSuggestionItem';
export * from './suggestions/AutoCompleteSuggestionList';
export * from './suggestions/CommandSuggestionItem';
export * from './suggestions/MentionSuggestionItem';
export * from './suggestions/mentionParts';
export * from './uploads/AttachmentUploadPreviewList';
export { AudioAttachmentUploadPreview } from './uploads/AudioAttachmentUploadPreview';
export * from './uploads/FileAttachmentUploadPreview';
export * from './uploads/ImageAttachmentUploadPreview';
export * from './uploads/indicatorType';
export type { UploadPreviewProps } from './uploads/PreviewFrame';
export * from './uploads/uploadIndicators';
export * from './uploads/VideoAttachmentUploadPreview';
