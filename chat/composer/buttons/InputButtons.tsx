/*
 * Decides whether the member can attach anything at the moment, and draws the attach button at the
 * start of the input row if so. The flags come from the message-input context and the member's
 * capabilities, and props can be laid over them. The leading view makes the same check before it
 * draws its holder, and also hides the button while a recording is under way.
 */
import Animated from 'react-native-reanimated';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useMessageInputContext } from '../../root/contexts/MessageInputContext';
import type { MessageInputSettings } from '../../root/contexts/messageInputSettings';
import { useOwnCapabilitiesContext } from '../../root/contexts/OwnCapabilitiesContext';
import { withInputs } from '../../root/contexts/withInputs';
import { useAttachmentPickerState } from '../../root/state-hooks/useAttachmentPickerState';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { ContentView } from '../ContentView';
import { useActiveCommand } from '../composerState';
import { floatingShadow } from '../look';
import { idleRecordingStateSelector, useRecorderState } from '../recording/recorderState';
import { Zooming } from '../Zooming';

/**
 * Lets Reanimated ease a change of `transform` over 200 milliseconds. Without it the plus would
 * jump to its new angle.
 */
const TURNING = { transitionDuration: 200, transitionProperty: 'transform' } as const;

export interface InputButtonsProps
  extends Partial<
    Pick<MessageInputSettings, 'hasCameraPicker' | 'hasCommands' | 'hasFilePicker' | 'hasImagePicker'>
  > {
  /** The member may upload files. */
  uploadFile?: boolean;
}

/**
 * Shared by the button and the leading view, so that both judge by the same flags. The leading
 * view passes no props and so goes by the contexts alone.
 */
function useInputs(props: InputButtonsProps = {}): InputButtonsProps {
  const { hasCameraPicker, hasFilePicker, hasImagePicker } = useMessageInputContext();
  const { uploadFile } = useOwnCapabilitiesContext();
  return withInputs({ hasCameraPicker, hasFilePicker, hasImagePicker, uploadFile }, props);
}

/**
 * Needs at least one kind of picker, the right to upload, and no active command. A member with
 * `hasFilePicker` and `uploadFile` set loses the button as soon as a command is chosen. The result
 * may be `undefined` rather than `false`, so test it for truth only.
 */
function useCanAttach({ hasCameraPicker, hasFilePicker, hasImagePicker, uploadFile }: InputButtonsProps) {
  const command = useActiveCommand();
  return (hasCameraPicker || hasFilePicker || hasImagePicker) && uploadFile && !command;
}

/** The attach button, whose plus turns into a cross while a picker is open. */
export function InputButtons(props: InputButtonsProps) {
  return <InputButtonsWithContext {...useInputs(props)} />;
}

/**
 * Takes the four flags from its props alone. Rendered directly without them, it draws nothing.
 */
export function InputButtonsWithContext(props: InputButtonsProps) {
  const { attachButtonContainer } = useTheme().theme.messageComposer;
  const { AttachButton } = useComponentsContext();
  // The same animated view stays mounted while this value changes, and that is what lets the turn
  // be animated.
  const rotate = useAttachmentPickerState().selectedPicker ? '45deg' : '0deg';

  if (!useCanAttach(props)) return null;
  return (
    <Zooming>
      <Animated.View style={[TURNING, { transform: [{ rotate }] }, attachButtonContainer]}>
        <AttachButton />
      </Animated.View>
    </Zooming>
  );
}

export function MessageComposerLeadingView() {
  const styles = useStyles();
  const { messageInputFloating } = useMessageInputContext();
  // In the test below, `useCanAttach` must stay to the left of `||`. On the right it would be
  // skipped during a recording, and React does not allow a hook to be called in some renders only.
  const { isRecordingStateIdle } = useRecorderState(idleRecordingStateSelector);
  // Even an empty holder would take the row's gap.
  if (!useCanAttach(useInputs()) || !isRecordingStateIdle) return null;
  return (
    <ContentView style={[messageInputFloating && styles.floating, styles.holder]}>
      <InputButtons />
    </ContentView>
  );
}

/**
 * `flex-end` keeps the button at the bottom of the row when the text grows to several lines. The
 * theme's container comes last and may override this.
 */
const useStyles = createStyles(({ messageComposer, semantics }) => ({
  floating: {
    ...floatingShadow,
    backgroundColor: semantics.backgroundCoreElevation1,
    borderRadius: primitives.radiusMax,
  },
  holder: { alignSelf: 'flex-end', ...messageComposer.inputButtonsContainer },
}));
