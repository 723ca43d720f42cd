/*
 * Shows a row of buttons for choosing what to attach. Each button draws nothing unless its kind is
 * on offer, and leaves the rest to a shared pane button that works in two ways. In a picker with
 * panes, a press writes the pane to the picker's store, and the selection read back from there
 * marks the button. In a picker without panes the store is left alone, and the press does the work
 * itself, through the message input or a sheet of commands.
 */
import { useState } from 'react';
import { type GestureResponderEvent, View } from 'react-native';
import type { PickerPane } from '../../root/AttachmentPickerStore';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useAttachmentPickerContext } from '../../root/contexts/AttachmentPickerContext';
import { useMessageInputContext } from '../../root/contexts/MessageInputContext';
import { useMessagesContext } from '../../root/contexts/MessagesContext';
import { useOwnCapabilitiesContext } from '../../root/contexts/OwnCapabilitiesContext';
import { useThreadContext } from '../../root/contexts/ThreadContext';
import { useAttachmentPickerState } from '../../root/state-hooks/useAttachmentPickerState';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { BottomSheetModal } from '../../ui/bottom-sheet/BottomSheetModal';
import { Button } from '../../ui/button/Button';
import type { IconComponent } from '../../ui/icons/IconProps';
import { AttachmentCommandPicker } from './AttachmentCommandPicker';

/**
 * Enlarges the touch area above and below only, since the buttons stand side by side in a row.
 */
const HIT_SLOP = { bottom: 15, top: 15 };
const COMMANDS_SHEET_HEIGHT = 338;

export interface AttachmentTypePickerButtonProps {
  accessibilityLabelKey?: string;
  Icon: IconComponent;
  /** Not called while the button shows as selected. */
  onPress?: (event: GestureResponderEvent) => void;
  /** Counts only while the picker has panes. */
  selected?: boolean;
  testID?: string;
}

export function AttachmentTypePickerButton({
  Icon,
  onPress,
  selected,
  ...names
}: AttachmentTypePickerButtonProps) {
  // Without panes nothing counts as selected, so each press reaches `onPress`. With them, a press
  // on the selected button is swallowed.
  const isSelected = useAttachmentPickerContext().disableAttachmentPicker ? undefined : selected;
  return (
    <Button
      {...names}
      hitSlop={HIT_SLOP}
      iconOnly
      LeadingIcon={Icon}
      onPress={(event) => isSelected || onPress?.(event)}
      selected={isSelected}
      size="lg"
      type="ghost"
      variant="secondary"
    />
  );
}

interface PaneButtonProps extends Pick<AttachmentTypePickerButtonProps, 'Icon' | 'testID'> {
  /** What the button does in a picker without panes. */
  act: () => unknown;
  /** It does so over its pane as well. */
  alwaysActs?: boolean;
  name: string;
  pane: PickerPane;
}

/**
 * `files` gives `attachmentPicker.typeButton.files.accessibilityLabel`. The commands sheet uses
 * the same key as its button, so the two share one name.
 */
const labelKeyOf = (name: string) => `attachmentPicker.typeButton.${name}.accessibilityLabel`;

function PaneButton({ act, alwaysActs, name, pane, ...button }: PaneButtonProps) {
  const { attachmentPickerStore, disableAttachmentPicker } = useAttachmentPickerContext();
  const { selectedPicker } = useAttachmentPickerState();
  // With panes, a press on `images` only selects that pane, while one on `files` selects it and
  // then acts, because of `alwaysActs`. Without panes both just act. A second press on the
  // selected pane never gets here, so it does not repeat the act either.
  const press = () => {
    if (!disableAttachmentPicker) attachmentPickerStore.setSelectedPicker(pane);
    if (disableAttachmentPicker || alwaysActs) act();
  };
  return (
    <AttachmentTypePickerButton
      {...button}
      accessibilityLabelKey={labelKeyOf(name)}
      onPress={press}
      selected={selectedPicker === pane}
    />
  );
}

/**
 * With panes this only switches to the `images` pane; the native picker is called just where there
 * are none.
 */
export function MediaPickerButton() {
  const { icons } = useComponentsContext();
  const { hasImagePicker, pickAndUploadImageFromNativePicker } = useMessageInputContext();
  if (!hasImagePicker) return null;
  return (
    <PaneButton
      act={pickAndUploadImageFromNativePicker}
      Icon={icons.Picture}
      name="images"
      pane="images"
      testID="upload-photo-touchable"
    />
  );
}

/**
 * One check decides over both buttons, but each has a pane of its own, so only one of them can
 * show as selected. The arrows fix the kind of media and keep the press event out of the call.
 */
export function CameraPickerButton() {
  const { icons } = useComponentsContext();
  const { hasCameraPicker, takeAndUploadImage } = useMessageInputContext();
  if (!hasCameraPicker) return null;
  return (
    <>
      <PaneButton
        act={() => takeAndUploadImage('image')}
        Icon={icons.Camera}
        name="camera"
        pane="camera-photo"
        testID="take-photo-touchable"
      />
      <PaneButton
        act={() => takeAndUploadImage('video')}
        Icon={icons.VideoIcon}
        name="videoRecorder"
        pane="camera-video"
      />
    </>
  );
}

/**
 * The pane and `pickFile` belong together here: the same press selects the one and calls the
 * other.
 */
export function FilePickerButton() {
  const { icons } = useComponentsContext();
  const { hasFilePicker, pickFile } = useMessageInputContext();
  if (!hasFilePicker) return null;
  return (
    <PaneButton
      act={pickFile}
      alwaysActs
      Icon={icons.FilePickerIcon}
      name="files"
      pane="files"
      testID="upload-file-touchable"
    />
  );
}

/**
 * A poll needs three things at once: a place outside a thread, a chat with polls turned on, and
 * the user's own right to send them. `sendMessage` is handed to the dialog's opener. Where there
 * is no opener, a press still selects the pane.
 */
export function PollPickerButton() {
  const { icons } = useComponentsContext();
  const { openPollCreationDialog, sendMessage } = useMessageInputContext();
  const { thread } = useThreadContext();
  const { hasCreatePoll } = useMessagesContext();
  const { sendPoll } = useOwnCapabilitiesContext();
  if (thread || !hasCreatePoll || !sendPoll) return null;
  return (
    <PaneButton
      act={() => openPollCreationDialog?.({ sendMessage })}
      alwaysActs
      Icon={icons.PollThumbnail}
      name="poll"
      pane="polls"
      testID="create-poll-touchable"
    />
  );
}

export function CommandsPickerButton() {
  const { icons } = useComponentsContext();
  const { hasCommands } = useMessageInputContext();
  // Stands before the early return, because hooks must run in the same order at each render, also
  // when `hasCommands` changes. Only `act` sets it to true, so the sheet opens just in a picker
  // without panes; otherwise the press selects the `commands` pane.
  const [showsSheet, setShowsSheet] = useState(false);
  if (!hasCommands) return null;
  return (
    <>
      <PaneButton
        act={() => setShowsSheet(true)}
        Icon={icons.CommandsIcon}
        name="commands"
        pane="commands"
        testID="commands-touchable"
      />
      <BottomSheetModal
        accessibilityLabelKey={labelKeyOf('commands')}
        height={COMMANDS_SHEET_HEIGHT}
        lazy
        onClose={() => setShowsSheet(false)}
        visible={showsSheet}
      >
        <AttachmentCommandPicker />
      </BottomSheetModal>
    </>
  );
}

/** One button for each kind of attachment that this chat and this phone offer. */
export function AttachmentPickerSelectionBar() {
  // The bar does not ask what is on offer. A button that has nothing to offer returns null and
  // takes no room in the row.
  return (
    <View style={useStyles().bar}>
      <MediaPickerButton />
      <CameraPickerButton />
      <FilePickerButton />
      <PollPickerButton />
      <CommandsPickerButton />
    </View>
  );
}

/**
 * The theme's container comes last, so it can replace the paddings and the background.
 */
const useStyles = createStyles(({ attachmentSelectionBar, semantics }) => ({
  bar: {
    alignItems: 'center',
    backgroundColor: semantics.backgroundCoreElevation1,
    flexDirection: 'row',
    paddingHorizontal: primitives.spacingMd,
    paddingVertical: primitives.spacingSm,
    ...attachmentSelectionBar.container,
  },
}));
