import { type PropsWithChildren, useCallback, useRef, useState } from 'react';
import { keyboard } from '../../platform';
import { useSteadyRecord } from '../channel/screen/contextBuilders';
import { useAttachmentPickerContext } from '../root/contexts/AttachmentPickerContext';
import { useMessageComposer } from '../root/contexts/MessageComposerContext';
import {
  type InputBox,
  MessageInputContext,
  type MessageInputContextValue,
  type MessageInputOperations,
} from '../root/contexts/MessageInputContext';
import type { MessageInputSettings } from '../root/contexts/messageInputSettings';
import { noteReaderActivity } from '../root/readerActivity';
import { setRef } from '../root/setRef';
import { useMessagePaginator } from '../root/state-hooks/activeChannel';
import { useStableCallback } from '../root/useStableCallback';
import { reportTyping } from './input/TypingReporter';
import { useAudioRecorder } from './recording/useAudioRecorder';
import { useRecorder } from './recording/useRecorder';
import { useFilePicking } from './uploads/useFilePicking';

export type MessageInputProviderProps = PropsWithChildren<{ value: MessageInputSettings }>;

/** A channel that is given an `openPollCreationDialog` shows a dialog of its own, and this one never opens. */
function usePollCreationDialog(settings: MessageInputSettings) {
  const [showPollCreationDialog, setIsShown] = useState(false);
  const open = useCallback(() => setIsShown(true), []);
  const closePollCreationDialog = useCallback(() => setIsShown(false), []);
  const openPollCreationDialog = settings.openPollCreationDialog ?? open;
  return { closePollCreationDialog, openPollCreationDialog, showPollCreationDialog };
}

function useMessageInputOperations(
  settings: MessageInputSettings,
): Omit<MessageInputOperations, 'closePollCreationDialog'> {
  const composer = useMessageComposer();
  const paginator = useMessagePaginator();
  const picker = useAttachmentPickerContext();
  const inputBoxRef = useRef<InputBox>(null);

  const setInputBoxRef = useStableCallback((input: InputBox | null) => {
    inputBoxRef.current = input;
    setRef(settings.setInputRef, input);
  });

  const sendMessage = useStableCallback(() => {
    reportTyping(composer.textComposer);
    const sent = composer.send();
    noteReaderActivity(paginator);
    // The composer has told the user of a failure already, so callers may ignore the outcome.
    sent.catch(() => {});
    return sent;
  });

  const openAttachmentPicker = useStableCallback(() => {
    // With a picker selected the composer keeps room for the sheet, so there has to be one.
    if (picker.bottomSheetRef.current) {
      keyboard.dismiss();
      picker.attachmentPickerStore.setSelectedPicker('images');
    }
    picker.openPicker();
  });

  const closeAttachmentPicker = useStableCallback(() => {
    if (!picker.attachmentPickerStore.state.getLatestValue().selectedPicker) return;
    picker.attachmentPickerStore.setSelectedPicker();
    picker.closePicker();
  });

  const picking = useFilePicking(settings.compressImageQuality);
  const audioRecorderManager = useRecorder();
  const voiceActions = useAudioRecorder({ audioRecorderManager, sendMessage });
  return {
    ...picking,
    ...voiceActions,
    audioRecorderManager,
    closeAttachmentPicker,
    inputBoxRef,
    openAttachmentPicker,
    sendMessage,
    setInputBoxRef,
  };
}

/** The operations change only with the chat, so the record is new only with that, its settings or the poll dialog. */
export const useCreateMessageInputContext = (value: MessageInputContextValue) => useSteadyRecord(value);

/** Completes the channel's input settings with the operations that act on the composer from outside. */
export function MessageInputProvider({ children, value }: MessageInputProviderProps) {
  const operations = useMessageInputOperations(value);
  const pollDialog = usePollCreationDialog(value);
  const completed = useCreateMessageInputContext({ ...value, ...operations, ...pollDialog });
  return <MessageInputContext value={completed}>{children}</MessageInputContext>;
}
