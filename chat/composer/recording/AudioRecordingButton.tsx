import { memo } from 'react';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import {
  type MessageInputContextValue,
  useMessageInputContext,
  type VoiceActions,
} from '../../root/contexts/MessageInputContext';
import { withInputs } from '../../root/contexts/withInputs';
import { useStateStore } from '../../root/useStateStore';
import { useTheme } from '../../theme/ThemeContext';
import { useButtonStyles } from '../../ui/button/useButtonStyles';
import { round, square } from '../../ui/shapes';
import type { AudioRecorderState } from './AudioRecorderManager';
import { useMicGesture } from './useMicGesture';
import { useMicHandlers } from './useMicHandlers';

export interface AudioRecordingButtonInputs
  extends VoiceActions,
    Pick<AudioRecorderState, 'recording' | 'status'>,
    Pick<
      MessageInputContextValue,
      | 'asyncMessagesLockDistance'
      | 'asyncMessagesMinimumPressDuration'
      | 'asyncMessagesSlideToCancelDistance'
      | 'audioRecorderManager'
      | 'audioRecordingSendOnComplete'
    > {
  /** Too little is recorded to be worth keeping. */
  cancellableDuration: boolean;
  /** Runs in place of starting a recording. */
  handleLongPress?: () => void;
  /** Runs before the hint that a tap brings. */
  handlePress?: () => void;
}

export type AudioRecordingButtonProps = Partial<AudioRecordingButtonInputs>;

const SHORTEST_RECORDING_MS = 300;
const CIRCLE = { ...round, ...square(32) };
/** A browser's gestures begin only within the view itself, whatever their `hitSlop`. */
const REACH = { margin: -8, padding: 8 };

const selectState = ({ duration, recording, status }: AudioRecorderState) => ({
  cancellableDuration: duration < SHORTEST_RECORDING_MS,
  recording,
  status,
});

/** The microphone: held it records, slid aside it cancels, and slid up it locks the recording. */
export function AudioRecordingButton(props: AudioRecordingButtonProps) {
  const inputs = withInputs(useMessageInputContext(), props);
  const state = useStateStore(inputs.audioRecorderManager.state, selectState);
  return <AudioRecordingButtonWithContext {...withInputs(state, inputs)} />;
}

AudioRecordingButton.displayName = 'AudioRecordingButton{messageComposer}';

export const AudioRecordingButtonWithContext = memo(function AudioRecordingButtonWithContext(
  inputs: AudioRecordingButtonInputs,
) {
  const { messageComposer, semantics } = useTheme().theme;
  const { backgroundUtilityPressed } = semantics;
  const { Mic } = useComponentsContext().icons;
  const { foregroundColor } = useButtonStyles({ type: 'ghost', variant: 'secondary' });
  const label = useA11yLabel('messageInput.audioRecorder.start.accessibilityLabel');
  const { gesture, isPressed, scale } = useMicGesture({
    ...useMicHandlers(inputs),
    cancelDistance: inputs.asyncMessagesSlideToCancelDistance,
    holdMs: inputs.asyncMessagesMinimumPressDuration,
    lockDistance: inputs.asyncMessagesLockDistance,
  });
  const pressedLook = useAnimatedStyle(() => ({
    backgroundColor: isPressed.get() ? backgroundUtilityPressed : 'transparent',
    transform: [{ scale: scale.get() }],
  }));

  return (
    <GestureDetector gesture={gesture}>
      <Animated.View
        accessible
        aria-label={label}
        role="button"
        style={REACH}
        testID="audio-recording-button"
      >
        <Animated.View style={[CIRCLE, pressedLook, messageComposer.micButtonContainer]}>
          <Mic height={20} stroke={foregroundColor} strokeWidth={1.5} width={20} />
        </Animated.View>
      </Animated.View>
    </GestureDetector>
  );
});
