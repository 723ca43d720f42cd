/*
 * Draws a checkbox below a thread's input box, backed by the composer's own `showReplyInChannel`.
 * The outer component gathers the thread values and the translator from their contexts and joins
 * the props to them; the inner one works from what it is handed. A press asks the composer to
 * toggle, and the new value comes back through its state and redraws the box, so no copy of the
 * flag is kept here.
 */
import { Pressable, Text, View } from 'react-native';
import type { MessageComposerState } from '../../../clients/chat';
import { spaceKeyProps } from '../../../platform';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useMessageComposer } from '../../root/contexts/MessageComposerContext';
import { type ThreadContextValue, useThreadContext } from '../../root/contexts/ThreadContext';
import { withInputs } from '../../root/contexts/withInputs';
import { type TranslationContextValue, useTranslationContext } from '../../root/i18n/TranslationContext';
import { useStateStore } from '../../root/useStateStore';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { centred, square } from '../../ui/shapes';
import { finePrint } from '../../ui/textStyles';
import { ContentView } from '../ContentView';
import { dimmedWhilePressed, row } from '../look';

type Inputs = ThreadContextValue & Pick<TranslationContextValue, 't'>;

export type ShowThreadMessageInChannelButtonProps = Partial<Inputs>;

/**
 * Reduces the edited message to whether there is one, so going from one edited message straight to
 * another changes neither value.
 */
const selectFlags = ({ editedMessage, showReplyInChannel }: MessageComposerState) => ({
  isEditing: Boolean(editedMessage),
  showReplyInChannel,
});

/** The checkbox with which a reply in a thread goes to the channel as well. */
export function ShowThreadMessageInChannelButton(props: ShowThreadMessageInChannelButtonProps) {
  const context = { ...useThreadContext(), t: useTranslationContext().t };
  return <ShowThreadMessageInChannelButtonWithContext {...withInputs(context, props)} />;
}

export function ShowThreadMessageInChannelButtonWithContext({
  allowThreadMessagesInChannel,
  t,
  thread,
}: Inputs) {
  // All hooks come before the early return below, since their order may not change between
  // renders, and the checkbox comes and goes as an edit begins and ends.
  const styles = useStyles();
  const { messageComposer, semantics } = useTheme().theme;
  const { icons } = useComponentsContext();
  const composer = useMessageComposer();
  const { isEditing, showReplyInChannel } = useStateStore(composer.state, selectFlags);
  // An edit leaves the reply where it was sent.
  if (!thread || !allowThreadMessagesInChannel || isEditing) return null;

  const { check } = messageComposer.showThreadMessageInChannelButton;
  return (
    <ContentView style={styles.container} testID="show-thread-message-in-channel-button">
      <Pressable
        {...spaceKeyProps}
        aria-checked={showReplyInChannel}
        onPress={() => composer.toggleShowReplyInChannel()}
        role="checkbox"
        style={(state) => [dimmedWhilePressed(state), styles.line]}
      >
        <View style={showReplyInChannel ? styles.checked : styles.unchecked}>
          {showReplyInChannel && (
            <icons.Check size={16} stroke={semantics.controlRadioCheckIcon} style={check} />
          )}
        </View>
        <Text style={styles.label}>{t('messageInput.alsoSendToChannel.label', 'Also send to channel')}</Text>
      </Pressable>
    </ContentView>
  );
}

ShowThreadMessageInChannelButton.displayName =
  'ShowThreadMessageInChannelButton{messageComposer{showThreadMessageInChannelButton}}';

/**
 * Both looks share one square of 20. The border of the unchecked one is drawn within that size, so
 * the label does not move when the tick changes.
 */
const box = { ...centred, ...square(20), borderRadius: primitives.radiusSm };

/**
 * The theme's slot is spread last in each entry and so wins key by key: a `borderWidth` of 2 in
 * `checkBoxInactive` replaces the 1 and leaves the other keys as they are.
 */
const useStyles = createStyles(
  ({ messageComposer: { showThreadMessageInChannelButton: slot }, semantics }) => ({
    container: {
      alignItems: 'flex-start',
      paddingBottom: primitives.spacingSm,
      paddingStart: primitives.spacingMd,
      ...slot.container,
    },
    line: { ...row, gap: primitives.spacingXs, ...slot.innerContainer },
    checked: { ...box, backgroundColor: semantics.controlRadioCheckBgSelected, ...slot.checkBoxActive },
    unchecked: {
      ...box,
      borderColor: semantics.controlRadioCheckBorder,
      borderWidth: 1,
      ...slot.checkBoxInactive,
    },
    label: { ...finePrint, color: semantics.textTertiary, ...slot.text },
  }),
);
