import type { ComponentType } from 'react';
import type { MentionSuggestion } from '../../clients/chat';
import type { Piece } from '../root/components/Piece';
import {
  StopMessageStreamingButton,
  type StopMessageStreamingButtonProps,
} from './ai/StopMessageStreamingButton';
import { AttachButton, type AttachButtonProps } from './buttons/AttachButton';
import { InputButtons, type InputButtonsProps, MessageComposerLeadingView } from './buttons/InputButtons';
import { MessageInputTrailingView } from './buttons/OutputButtons';
import { CooldownTimer, SendButton, type SendButtonProps } from './buttons/sendButtons';
import { MessageComposerTrailingView, MessageInputFooterView, MessageInputLeadingView } from './emptyViews';
import type { AutoCompleteInputProps } from './input/AutoCompleteInput';
import { InputView } from './input/InputView';
import {
  ShowThreadMessageInChannelButton,
  type ShowThreadMessageInChannelButtonProps,
} from './input/ShowThreadMessageInChannelButton';
import type { CustomInputProps } from './MessageComposer';
import { MessageInputHeaderView } from './MessageInputHeaderView';
import { MessageInputProvider, type MessageInputProviderProps } from './MessageInputProvider';
import {
  CircularProgressIndicator,
  type CircularProgressIndicatorProps,
} from './progress/CircularProgressIndicator';
import {
  MediaUploadProgressOverlay,
  type MediaUploadProgressOverlayProps,
} from './progress/MediaUploadProgressOverlay';
import { AudioRecorder, type AudioRecorderProps } from './recording/AudioRecorder';
import { AudioRecordingButton, type AudioRecordingButtonProps } from './recording/AudioRecordingButton';
import {
  AudioRecordingInProgress,
  type AudioRecordingInProgressProps,
  AudioRecordingWaveform,
  type AudioRecordingWaveformProps,
} from './recording/AudioRecordingInProgress';
import {
  AudioRecordingLockIndicator,
  type AudioRecordingLockIndicatorProps,
} from './recording/AudioRecordingLockIndicator';
import { AudioRecordingPreview } from './recording/AudioRecordingPreview';
import { Reply, type ReplyProps } from './reply/Reply';
import { SendMessageDisallowedIndicator } from './SendMessageDisallowedIndicator';
import {
  AutoCompleteSuggestionHeader,
  type AutoCompleteSuggestionHeaderProps,
} from './suggestions/AutoCompleteSuggestionHeader';
import {
  AutoCompleteSuggestionItem,
  type AutoCompleteSuggestionItemProps,
} from './suggestions/AutoCompleteSuggestionItem';
import { AutoCompleteSuggestionList } from './suggestions/AutoCompleteSuggestionList';
import { MentionSuggestionItem } from './suggestions/MentionSuggestionItem';
import { AttachmentUploadPreviewList } from './uploads/AttachmentUploadPreviewList';
import { AudioAttachmentUploadPreview } from './uploads/AudioAttachmentUploadPreview';
import { FileAttachmentUploadPreview } from './uploads/FileAttachmentUploadPreview';
import { ImageAttachmentUploadPreview } from './uploads/ImageAttachmentUploadPreview';
import type { UploadPreviewProps } from './uploads/PreviewFrame';
import {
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
import { VideoAttachmentUploadPreview } from './uploads/VideoAttachmentUploadPreview';

export interface ComposerSlots {
  AttachButton: Piece<AttachButtonProps>;
  AttachmentUploadPreviewList: ComponentType;
  AudioAttachmentUploadPreview: ComponentType<UploadPreviewProps>;
  AudioRecorder: Piece<AudioRecorderProps, 'slideToCancelStyle'>;
  AudioRecordingInProgress: Piece<AudioRecordingInProgressProps>;
  AudioRecordingLockIndicator: ComponentType<AudioRecordingLockIndicatorProps>;
  AudioRecordingPreview: ComponentType;
  AudioRecordingWaveform: ComponentType<AudioRecordingWaveformProps>;
  AutoCompleteSuggestionHeader: ComponentType<AutoCompleteSuggestionHeaderProps> | null;
  AutoCompleteSuggestionItem: ComponentType<AutoCompleteSuggestionItemProps> | null;
  AutoCompleteSuggestionList: ComponentType;
  CircularProgressIndicator: ComponentType<CircularProgressIndicatorProps>;
  CooldownTimer: ComponentType;
  FileAttachmentUploadPreview: ComponentType<UploadPreviewProps>;
  FileUploadInProgressIndicator: ComponentType<FileUploadInProgressIndicatorProps>;
  FileUploadNotSupportedIndicator: ComponentType<FileUploadNotSupportedIndicatorProps>;
  FileUploadRetryIndicator: ComponentType<FileUploadRetryIndicatorProps>;
  ImageAttachmentUploadPreview: ComponentType<UploadPreviewProps>;
  ImageUploadInProgressIndicator: ComponentType<ImageUploadInProgressIndicatorProps>;
  ImageUploadNotSupportedIndicator: ComponentType;
  ImageUploadRetryIndicator: ComponentType<ImageUploadRetryIndicatorProps>;
  /** Takes the place of the whole row of buttons and input box. */
  Input?: ComponentType<CustomInputProps>;
  /** Read by an app's own views alone: the leading view always draws the kit's own buttons. */
  InputButtons: Piece<InputButtonsProps>;
  InputView: ComponentType<AutoCompleteInputProps>;
  MediaUploadProgressOverlay: ComponentType<MediaUploadProgressOverlayProps>;
  MentionSuggestionItem: ComponentType<MentionSuggestion>;
  MessageComposerLeadingView: ComponentType;
  MessageComposerTrailingView: ComponentType;
  /** Placed by an app's own `Input` alone, and by no view of the kit. */
  MessageInputFooterView: ComponentType;
  MessageInputHeaderView: ComponentType;
  /** Placed by an app's own `Input` alone. Before the kit's box stands `MessageComposerLeadingView`. */
  MessageInputLeadingView: ComponentType;
  MessageInputProvider: ComponentType<MessageInputProviderProps>;
  MessageInputTrailingView: ComponentType;
  Reply: Piece<ReplyProps, 'mode' | 'onDismiss' | 'quotedMessage' | 'styles'>;
  SendButton: Piece<SendButtonProps, 'disabled'>;
  SendMessageDisallowedIndicator: ComponentType | null;
  /** Read by an app's own views alone: `InputView` always draws the kit's own checkbox. */
  ShowThreadMessageInChannelButton: Piece<ShowThreadMessageInChannelButtonProps>;
  StartAudioRecordingButton: Piece<
    AudioRecordingButtonProps,
    | 'asyncMessagesLockDistance'
    | 'asyncMessagesMinimumPressDuration'
    | 'asyncMessagesSlideToCancelDistance'
    | 'audioRecordingSendOnComplete'
  >;
  StopMessageStreamingButton: ComponentType<StopMessageStreamingButtonProps> | null;
  VideoAttachmentUploadPreview: ComponentType<UploadPreviewProps>;
}

export const composerSlots: ComposerSlots = {
  AttachButton,
  AttachmentUploadPreviewList,
  AudioAttachmentUploadPreview,
  AudioRecorder,
  AudioRecordingInProgress,
  AudioRecordingLockIndicator,
  AudioRecordingPreview,
  AudioRecordingWaveform,
  AutoCompleteSuggestionHeader,
  AutoCompleteSuggestionItem,
  AutoCompleteSuggestionList,
  CircularProgressIndicator,
  CooldownTimer,
  FileAttachmentUploadPreview,
  FileUploadInProgressIndicator,
  FileUploadNotSupportedIndicator,
  FileUploadRetryIndicator,
  ImageAttachmentUploadPreview,
  ImageUploadInProgressIndicator,
  ImageUploadNotSupportedIndicator,
  ImageUploadRetryIndicator,
  InputButtons,
  InputView,
  MediaUploadProgressOverlay,
  MentionSuggestionItem,
  MessageComposerLeadingView,
  MessageComposerTrailingView,
  MessageInputFooterView,
  MessageInputHeaderView,
  MessageInputLeadingView,
  MessageInputProvider,
  MessageInputTrailingView,
  Reply,
  SendButton,
  SendMessageDisallowedIndicator,
  ShowThreadMessageInChannelButton,
  StartAudioRecordingButton: AudioRecordingButton,
  StopMessageStreamingButton,
  VideoAttachmentUploadPreview,
};
