import type { Ref } from 'react';
import type { TextInput, TextInputProps } from 'react-native';
import type { MessageInputHeightStore } from '../MessageInputHeightStore';

/** What a channel screen says of its composer. */
export interface MessageInputSettings {
  additionalTextInputProps?: TextInputProps;
  /** How many points the finger slides up to lock a recording. */
  asyncMessagesLockDistance: number;
  /** How many milliseconds the microphone is held before it records. */
  asyncMessagesMinimumPressDuration: number;
  /** How many points the finger slides aside to cancel a recording. */
  asyncMessagesSlideToCancelDistance: number;
  attachmentPickerBottomSheetHeight: number;
  attachmentSelectionBarHeight: number;
  audioRecordingEnabled: boolean;
  audioRecordingSendOnComplete: boolean;
  /** From 0 to 1; without it pictures are sent as they are. */
  compressImageQuality?: number;
  createPollOptionGap?: number;
  focusInputOnPickerClose: boolean;
  /** Runs in place of opening the kit's picker. */
  handleAttachButtonPress?: () => void;
  hasCameraPicker: boolean;
  hasCommands: boolean;
  hasFilePicker: boolean;
  hasImagePicker: boolean;
  /** The composer floats over the message list. */
  messageInputFloating: boolean;
  messageInputHeightStore: MessageInputHeightStore;
  openPollCreationDialog?: ((dialog: { sendMessage: () => Promise<void> }) => void) | null;
  setInputRef?: Ref<TextInput>;
  showPollCreationDialog?: boolean;
}
