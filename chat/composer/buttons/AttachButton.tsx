/*
 * Draws the plus button that leads to attachments and decides what a press does. The picker store
 * says whether a picker is open, and from that come the label and the choice between opening and
 * closing. Props can replace single inputs or, with `handleOnPress`, the whole action.
 */
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useAttachmentPickerContext } from '../../root/contexts/AttachmentPickerContext';
import {
  type MessageInputContextValue,
  useMessageInputContext,
} from '../../root/contexts/MessageInputContext';
import { withInputs } from '../../root/contexts/withInputs';
import { useAttachmentPickerState } from '../../root/state-hooks/useAttachmentPickerState';
import { useTheme } from '../../theme/ThemeContext';
import { Button } from '../../ui/button/Button';

export interface AttachButtonProps {
  disabled?: boolean;
  handleAttachButtonPress?: () => void;
  /** Takes the place of all that a press would do. */
  handleOnPress?: () => void;
  /**
   * Changes the label alone: the default toggle goes by the picker store and not by this prop.
   */
  isAttachmentPickerOpen?: boolean;
  toggleAttachmentPicker?: () => void;
}

/**
 * Tries images first, then files, and the camera last. With `hasImagePicker` false and
 * `hasFilePicker` true, for example, it calls `pickFile`.
 */
function openPhonePicker(input: MessageInputContextValue) {
  if (input.hasImagePicker) return input.pickAndUploadImageFromNativePicker();
  return input.hasFilePicker ? input.pickFile() : input.takeAndUploadImage('image');
}

/** Opens and closes the screen's picker sheet. A screen without one goes straight to the phone's own picker. */
function useTogglePicker(isOpen: boolean) {
  const input = useMessageInputContext();
  const { bottomSheetRef } = useAttachmentPickerContext();
  // The sheet's ref is read at the time of the press, not while rendering, because a ref that gets
  // filled causes no redraw.
  return () => {
    // With a sheet there are three cases: closed, it opens; open with `focusInputOnPickerClose`,
    // the input box gets the focus and `closeAttachmentPicker` is not called here; otherwise it
    // closes.
    if (!bottomSheetRef.current) void openPhonePicker(input);
    else if (!isOpen) input.openAttachmentPicker();
    else if (input.focusInputOnPickerClose) input.inputBoxRef.current?.focus();
    else input.closeAttachmentPicker();
  };
}

export function AttachButton(props: AttachButtonProps) {
  const { icons } = useComponentsContext();
  const { handleAttachButtonPress } = useMessageInputContext();
  const isAttachmentPickerOpen = Boolean(useAttachmentPickerState().selectedPicker);
  const toggleAttachmentPicker = useTogglePicker(isAttachmentPickerOpen);
  const inputs = withInputs(
    { handleAttachButtonPress, isAttachmentPickerOpen, toggleAttachmentPicker },
    props,
  );
  // The first handler that is set wins, so an app's `handleAttachButtonPress` keeps the picker
  // from being toggled. It is called below without the press event.
  const press = inputs.handleOnPress ?? inputs.handleAttachButtonPress ?? inputs.toggleAttachmentPicker;
  return (
    <Button
      accessibilityLabelKey={`messageInput.${inputs.isAttachmentPickerOpen ? 'closeAttachments' : 'addAttachment'}.accessibilityLabel`}
      disabled={inputs.disabled}
      iconOnly
      LeadingIcon={icons.Plus}
      onPress={() => press()}
      size="lg"
      style={useTheme().theme.messageComposer.attachButton}
      testID="attach-button"
      type="outline"
      variant="secondary"
    />
  );
}

AttachButton.displayName = 'AttachButton{messageComposer}';
