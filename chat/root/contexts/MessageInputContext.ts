import { type RefObject, useContext } from 'react';
import type { TextInput } from 'react-native';
import type { PickedFile } from '../../../clients/chat';
import type { AudioRecorderManager } from '../../composer/recording/AudioRecorderManager';
import type { MessageInputSettings } from './messageInputSettings';
import { createScopedContext } from './scopedContext';

/** The composer's text input. */
export interface InputBox extends TextInput {
  /** Empties the shown text and leaves the composer alone. */
  clearState: () => void;
  /** Shows that text and leaves the composer alone. */
  restoreState: (text: string) => void;
}

/** A stop or a deletion that fails rejects, and the user has then been told. */
export interface VoiceActions {
  deleteVoiceRecording: () => Promise<void>;
  /** True once it records, false without the microphone, and nothing when a stop came first. */
  startVoiceRecording: () => Promise<boolean | undefined>;
  stopVoiceRecording: (discard?: boolean) => Promise<void>;
  /** Stops the recording and sends it, or adds it to the message that is being written. */
  uploadVoiceRecording: (sendOnComplete: boolean) => Promise<void>;
}

/** Each keeps its identity while the channel is shown, and acts on the composer that is active when it is called. */
export interface MessageInputOperations extends VoiceActions {
  audioRecorderManager: AudioRecorderManager;
  closeAttachmentPicker: () => void;
  closePollCreationDialog: () => void;
  /** Holds the composer's text input while it is shown. */
  inputBoxRef: RefObject<InputBox | null>;
  openAttachmentPicker: () => void;
  /** Opens the phone's library of photos and videos; what is picked uploads at once. */
  pickAndUploadImageFromNativePicker: () => Promise<void>;
  pickFile: () => Promise<void>;
  /** Sends the new message or saves the edit. It rejects on a failure, of which the user has then been told. */
  sendMessage: () => Promise<void>;
  setInputBoxRef: (input: InputBox | null) => void;
  takeAndUploadImage: (kind: 'image' | 'video') => Promise<{ askToOpenSettings?: boolean } | undefined>;
  uploadNewFile: (asset: PickedFile) => Promise<void>;
}

/** What the composer offers to the views of a channel screen. */
export interface MessageInputContextValue extends MessageInputSettings, MessageInputOperations {}

export const MessageInputContext = createScopedContext<MessageInputContextValue>('MessageInputContext');

/** Never fails: outside a channel screen every field is absent. */
export const useMessageInputContext = () => useContext(MessageInputContext);
