/*
 * Shows a voice recording in progress and offers the actions on it. AudioRecorder gathers its
 * inputs from the message input context, its props and the recorder's state, and passes them to a
 * memoized view that picks one of two layouts by micLocked. While the microphone is held there are
 * only the time and the hint; once locked, each button runs its action through Control, which
 * gives the haptic and handles a failure.
 */
import { type ComponentProps, memo } from 'react';
import { Text, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { NOTICE_DURATION_MS } from '../../root/constants';
import {
  type MessageInputContextValue,
  useMessageInputContext,
  type VoiceActions,
} from '../../root/contexts/MessageInputContext';
import { withInputs } from '../../root/contexts/withInputs';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { NativeHandlers } from '../../root/native/NativeHandlers';
import { useNotificationApi } from '../../root/notifications/useNotificationApi';
import { useStateStore } from '../../root/useStateStore';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { Button, type ButtonProps } from '../../ui/button/Button';
import type { IconProps } from '../../ui/icons/IconProps';
import { formatPlaybackTime } from '../../ui/playback/StableDurationLabel';
import { bodyText } from '../../ui/textStyles';
import { row } from '../look';
import type { AudioRecorderState } from './AudioRecorderManager';
import { ICON_SIZE, iconAndTime, runningTime } from './look';
import { told } from './recorderState';

/**
 * Leaves out startVoiceRecording, since no control here begins a recording.
 */
interface AudioRecorderInputs
  extends Omit<VoiceActions, 'startVoiceRecording'>,
    Pick<AudioRecorderState, 'duration' | 'micLocked' | 'status'>,
    Pick<MessageInputContextValue, 'audioRecorderManager' | 'audioRecordingSendOnComplete'> {
  /** Fades the hint as the finger slides towards it. */
  slideToCancelStyle?: ComponentProps<typeof Animated.View>['style'];
}

export type AudioRecorderProps = Partial<AudioRecorderInputs>;

/**
 * Narrows the recorder's state to the three fields that the layouts use.
 */
const selectState = ({ duration, micLocked, status }: AudioRecorderState) => ({
  duration,
  micLocked,
  status,
});

/** Stands in place of the text box: the running time while the microphone is held, the controls once it is locked. */
export function AudioRecorder(props: AudioRecorderProps) {
  // Props are laid over the context here, and the result over the recorder's state below, so a
  // duration, micLocked or status given as a prop can stand in for the live one.
  const inputs = withInputs(useMessageInputContext(), props);
  const state = useStateStore(inputs.audioRecorderManager.state, selectState);
  return <AudioRecorderWithContext {...withInputs(state, inputs)} />;
}

AudioRecorder.displayName = 'AudioRecorder{messageComposer}';

/**
 * The inputs arrive spread out as separate props, so memo compares them one by one, and the new
 * object built on each render of the parent does not defeat it.
 */
const AudioRecorderWithContext = memo(function AudioRecorderWithContext(inputs: AudioRecorderInputs) {
  const styles = useStyles();
  if (!inputs.micLocked) return <HeldRecording {...inputs} />;
  return (
    <View style={styles.controls}>
      <DeleteRecording {...inputs} />
      {inputs.status !== 'stopped' && <StopRecording {...inputs} />}
      <UploadRecording {...inputs} />
    </View>
  );
});

function HeldRecording({ duration, slideToCancelStyle }: AudioRecorderInputs) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { messageComposer, semantics } = useTheme().theme;
  const { arrowLeftIcon, micIcon } = messageComposer.audioRecorder;
  const { ChevronLeft, Mic } = useComponentsContext().icons;
  return (
    <View style={styles.held}>
      <View style={styles.mic} testID="recording-active-container">
        <Mic {...ICON_SIZE} stroke={semantics.accentError} {...micIcon} />
        <Text style={styles.time}>{formatPlaybackTime(duration)}</Text>
      </View>
      <Animated.View style={[styles.slide, slideToCancelStyle]}>
        <Text style={styles.hint}>
          {t('messageInput.audioRecorder.slideToCancel.text', 'Slide to Cancel')}
        </Text>
        <ChevronLeft {...ICON_SIZE} stroke={semantics.textTertiary} {...arrowLeftIcon} />
      </Animated.View>
    </View>
  );
}

function Control({ onPress, ...button }: Omit<ButtonProps, 'onPress'> & { onPress: () => Promise<void> }) {
  function press() {
    NativeHandlers.triggerHaptic?.('impactMedium');
    onPress().catch(told);
  }
  return <Button hitSlop={8} iconOnly onPress={press} size="sm" {...button} />;
}

function DeleteRecording({ deleteVoiceRecording }: AudioRecorderInputs) {
  const { t } = useTranslationContext();
  const { addNotification } = useNotificationApi();
  async function remove() {
    await deleteVoiceRecording();
    addNotification({
      message: t('messageInput.audioRecorder.recordingDeleted.text', 'Voice message deleted'),
      options: { duration: NOTICE_DURATION_MS, severity: 'info', type: 'audioRecording:cancel:success' },
      origin: { emitter: 'AudioRecorder' },
    });
  }
  return (
    <Control
      accessibilityLabelKey="messageInput.audioRecorder.delete.accessibilityLabel"
      LeadingIcon={useComponentsContext().icons.Delete}
      onPress={remove}
      type="outline"
      variant="secondary"
    />
  );
}

function StopIcon(props: IconProps) {
  const { Stop } = useComponentsContext().icons;
  return <Stop {...props} fill={useTheme().theme.semantics.buttonDestructiveBg} />;
}

function StopRecording({ stopVoiceRecording }: AudioRecorderInputs) {
  return (
    <Control
      accessibilityLabelKey="messageInput.audioRecorder.stop.accessibilityLabel"
      LeadingIcon={StopIcon}
      onPress={() => stopVoiceRecording()}
      type="outline"
      variant="destructive"
    />
  );
}

function UploadRecording({ audioRecordingSendOnComplete, uploadVoiceRecording }: AudioRecorderInputs) {
  return (
    <Control
      accessibilityLabelKey="messageInput.audioRecorder.send.accessibilityLabel"
      LeadingIcon={useComponentsContext().icons.Tick}
      onPress={() => uploadVoiceRecording(audioRecordingSendOnComplete)}
      type="solid"
      variant="primary"
    />
  );
}

const useStyles = createStyles(({ messageComposer: { audioRecorder }, semantics }) => ({
  controls: { ...row, flex: 1, justifyContent: 'space-between', padding: primitives.spacingXs },
  // With large text, or on a zoomed page, the hint goes under the time.
  held: { ...row, flex: 1, flexWrap: 'wrap', paddingVertical: primitives.spacingXxs },
  mic: { ...iconAndTime, paddingStart: primitives.spacingSm, ...audioRecorder.micContainer },
  time: { ...runningTime, color: semantics.textPrimary },
  slide: {
    ...row,
    // A phone would squeeze what may also shrink, instead of giving it a line of its own.
    flexGrow: 1,
    gap: primitives.spacingXxs,
    justifyContent: 'center',
    maxWidth: '100%',
    paddingHorizontal: primitives.spacingXs,
    ...audioRecorder.slideToCancelContainer,
  },
  hint: { ...bodyText, color: semantics.textPrimary, flexShrink: 1 },
}));
