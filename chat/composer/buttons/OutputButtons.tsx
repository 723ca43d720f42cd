/*
 * Chooses the one button that ends the input row. `OutputButtons` gathers the settings, the
 * cooldown and the attachments, and `OutputButtonsWithContext` adds the state of the composition
 * and of the AI, then takes the first case that fits: stop, save, cooldown, microphone, send. The
 * order of those checks is the rule, since several can hold at once. The trailing view leaves the
 * whole button out in the later stages of a recording.
 */
import { asError, type ChatChannel } from '../../../clients/chat';
import { useRenewal } from '../../../platform';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useMessageComposer, useMessageComposerContext } from '../../root/contexts/MessageComposerContext';
import { useMessageInputContext } from '../../root/contexts/MessageInputContext';
import type { MessageInputSettings } from '../../root/contexts/messageInputSettings';
import { withInputs } from '../../root/contexts/withInputs';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { isAudioRecorderAvailable } from '../../root/native/NativeHandlers';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { AIStates, useAIState } from '../ai/useAIState';
import { ContentView } from '../ContentView';
import {
  useActiveCommand,
  useCompositionFlag,
  useHasAttachments,
  useIsCooldownActive,
  useMessageComposerHasSendableData,
} from '../composerState';
import { audioRecorderSelector, useRecorderState } from '../recording/recorderState';
import { Zooming } from '../Zooming';
import { EditButton } from './sendButtons';

type RecordingSettings = Pick<
  MessageInputSettings,
  | 'asyncMessagesLockDistance'
  | 'asyncMessagesMinimumPressDuration'
  | 'asyncMessagesSlideToCancelDistance'
  | 'audioRecordingEnabled'
  | 'audioRecordingSendOnComplete'
>;

export interface OutputButtonsProps extends Partial<RecordingSettings> {
  channel?: ChatChannel;
  cooldownIsActive?: boolean;
  hasAttachments?: boolean;
}

/** The one button at the end of the input row. */
export function OutputButtons(props: OutputButtonsProps) {
  // The recording settings arrive with the message-input context. The three values added here come
  // from elsewhere, and all of them can be replaced by props.
  const context = {
    ...useMessageInputContext(),
    channel: useMessageComposerContext().channel,
    cooldownIsActive: useIsCooldownActive(),
    hasAttachments: useHasAttachments(),
  };
  return <OutputButtonsWithContext {...withInputs(context, props)} />;
}

/** Gives what stops the channel's AI, for as long as that is answering. */
function useStopAnswer(channel?: ChatChannel) {
  const composer = useMessageComposer();
  const { t } = useTranslationContext();
  const { aiState } = useAIState(channel);
  // `undefined` tells the caller that there is nothing to stop. This also covers a missing
  // channel, whose state is idle.
  if (aiState !== AIStates.Thinking && aiState !== AIStates.Generating) return undefined;
  return () =>
    channel?.stopAIResponse().catch((error) => {
      // A failure ends here as a notice to the user, so the button can drop the promise without
      // leaving a rejection unhandled.
      const text = t('messageInput.stopAnswer.error', 'The answer could not be stopped. Please try again.');
      composer.notify('api:answer:stop:failed', text, { originalError: asError(error) });
    });
}

export function OutputButtonsWithContext(props: OutputButtonsProps) {
  const { audioRecordingEnabled, cooldownIsActive, hasAttachments } = props;
  const slots = useTheme().theme.messageComposer;
  const { CooldownTimer, SendButton, StartAudioRecordingButton, StopMessageStreamingButton } =
    useComponentsContext();
  const { editing } = useMessageComposerContext();
  const command = useActiveCommand();
  // Save and Send are held back by different tests: Save by an empty composition, Send by a lack
  // of sendable data.
  const isEmpty = useCompositionFlag((composer) => composer.compositionIsEmpty);
  const hasText = useCompositionFlag(({ textComposer }) => Boolean(textComposer.text));
  const isSendable = useMessageComposerHasSendableData();
  const stopAnswer = useStopAnswer(props.channel);
  // The microphone shares its place with Send. A single typed letter or one attachment takes it
  // away, and clearing both brings it back.
  const offersMicrophone = audioRecordingEnabled && isAudioRecorderAvailable() && !hasText && !hasAttachments;
  // A second tap on Save or Stop must not send what is half written, nor one on Send ask for a recording.
  useRenewal(Boolean(editing ?? stopAnswer));
  // Kept apart from the flag above. With an empty box and recording enabled, this one can be true
  // both during an answer and after it, while the other turns from true to false. Joined by "or",
  // the two would stay true and hide that change.
  useRenewal(Boolean(offersMicrophone));

  // Comes first, so Stop wins even over an edit in progress. An app that sets the component to
  // `null` falls through to the cases below.
  if (stopAnswer && StopMessageStreamingButton) return <StopMessageStreamingButton onPress={stopAnswer} />;
  // Checked before the cooldown, so an edit can be saved while slow mode is counting down.
  if (editing || command) {
    // Each case has a key of its own. Without one React would reuse the same `Zooming` for the
    // next button, and neither the zoom out nor the zoom in would play.
    return (
      <Zooming key="edit-button" style={slots.editButtonContainer}>
        <EditButton disabled={isEmpty} />
      </Zooming>
    );
  }
  if (cooldownIsActive) {
    return (
      <Zooming key="cooldown-timer" style={slots.cooldownButtonContainer}>
        <CooldownTimer />
      </Zooming>
    );
  }
  // Reached only without an edit, a command or a cooldown, so no recording can be started from
  // here during any of them.
  if (offersMicrophone) {
    return (
      <Zooming key="audio-recording-button" style={slots.audioRecordingButtonContainer}>
        <StartAudioRecordingButton
          asyncMessagesLockDistance={props.asyncMessagesLockDistance}
          asyncMessagesMinimumPressDuration={props.asyncMessagesMinimumPressDuration}
          asyncMessagesSlideToCancelDistance={props.asyncMessagesSlideToCancelDistance}
          audioRecordingSendOnComplete={props.audioRecordingSendOnComplete}
        />
      </Zooming>
    );
  }
  // What is left when no other case fits. The button is shown even with nothing to send, but
  // disabled.
  return (
    <Zooming key="send-button" style={slots.sendButtonContainer}>
      <SendButton disabled={!isSendable} />
    </Zooming>
  );
}

export function MessageInputTrailingView() {
  const styles = useStyles();
  const { micLocked, recordingStatus } = useRecorderState(audioRecorderSelector);
  // A locked or stopped recording has no use for this button. While recording goes on unlocked the
  // holder stays, so the microphone button is not unmounted under the finger that holds it.
  if (micLocked || recordingStatus === 'stopped') return null;
  return (
    <ContentView style={styles.holder}>
      <OutputButtons />
    </ContentView>
  );
}

const useStyles = createStyles(({ messageComposer }) => ({
  holder: { alignSelf: 'flex-end', padding: primitives.spacingXs, ...messageComposer.outputButtonsContainer },
}));
