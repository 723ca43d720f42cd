/*
 * Decides whether a member gets the writing bar or the notice that sending is not allowed, and
 * builds the bar. `MessageComposer` lays its props over the surrounding contexts and provides the
 * result again, so the pieces below read one merged set of settings. `ComposerBar` places the bar,
 * docked or floating, and runs the effects that live as long as it does. `ComposerContent` then
 * fills it with the slots, or with an app's own `Input`. The phase of a recording travels down as
 * props and switches the text row for the recording row.
 */
import { memo, type PropsWithChildren, useEffect, useMemo } from 'react';
import { View } from 'react-native';
import Animated, { LayoutAnimationConfig, useSharedValue } from 'react-native-reanimated';
import type {
  ChannelState,
  ChatChannel,
  ChatUser,
  LocalAttachment,
  MessageComposerState,
} from '../../clients/chat';
import { textBox } from '../../platform';
import { useSteadyRecord } from '../channel/screen/contextBuilders';
import { useAnimationsContext } from '../root/animations/AnimationsContext';
import { useComponentsContext } from '../root/components/ComponentsContext';
import { useAttachmentPickerContext } from '../root/contexts/AttachmentPickerContext';
import { useMessageComposerContext } from '../root/contexts/MessageComposerContext';
import {
  MessageInputContext,
  type MessageInputContextValue,
  useMessageInputContext,
} from '../root/contexts/MessageInputContext';
import type { MessageInputSettings } from '../root/contexts/messageInputSettings';
import { useOwnCapabilitiesContext } from '../root/contexts/OwnCapabilitiesContext';
import { withInputs } from '../root/contexts/withInputs';
import { PortalWhileClosingView } from '../root/overlay/PortalWhileClosingView';
import { useStableCallback } from '../root/useStableCallback';
import { useStateStore } from '../root/useStateStore';
import { createStyles } from '../theme/createStyles';
import { useTheme } from '../theme/ThemeContext';
import { primitives } from '../theme/tokens/primitives';
import { useWindowContentWidth } from '../ui/useWindowContentWidth';
import { ContentView } from './ContentView';
import type { AutoCompleteInputProps } from './input/AutoCompleteInput';
import { floatingShadow, row } from './look';
import { MicPositionProvider } from './MicPositionContext';
import { PollCreationDialog } from './PollCreationDialog';
import { audioRecorderSelector } from './recording/recorderState';
import {
  type RecorderPhase,
  RecordingHeader,
  RecordingLock,
  RecordingRow,
} from './recording/recordingPlaces';
import { interruptRecording } from './recording/useAudioRecorder';
import { useComposerLayout, useKeyboardVisibility } from './useComposerLayout';
import { useScreenReaderMountFocus } from './useScreenReaderMountFocus';

/** On a page zoomed to 200 % the buttons beside the text box would leave it the width of a word: they go under it. */
const NARROW = 260;
/**
 * The box has `flex: 1` and so no width of its own when a wrapping row is divided into lines. This
 * minimum is what makes the row break instead of squeezing the box in beside the buttons.
 */
const NARROWEST_BOX = 140;

type People = Pick<ChannelState, 'members' | 'watchers'>;

/**
 * What the bar takes as props and not from the message-input context. `members` and `watchers`
 * replace the channel's own lists when an app's `Input` asks for the people.
 */
interface BarProps
  extends Pick<AutoCompleteInputProps, 'TextInputComponent'>,
    Partial<People>,
    RecorderPhase {
  channel: ChatChannel;
  isKeyboardVisible?: boolean;
}

/** A field of the message-input context that is given here holds for the whole composer, its pieces too. */
export interface MessageComposerProps extends Partial<BarProps>, Partial<MessageInputContextValue> {
  /** While a message is edited, even a member who may not send has the composer. */
  editing?: boolean;
}

/** What an app's own `Input` is given. */
export interface CustomInputProps extends Pick<MessageInputSettings, 'additionalTextInputProps'> {
  /** The channel's members and watchers, each once. */
  getUsers: () => ChatUser[];
}

/**
 * An empty list counts as known, since an array is truthy; a missing one does not. So nobody is
 * refused before the channel's rights have arrived.
 */
const selectAreRightsKnown = ({ ownCapabilities }: ChannelState) => Boolean(ownCapabilities);

/**
 * The id is enough: the effect that depends on it does not run again when the same quoted message
 * comes as a new object.
 */
const selectQuotedId = ({ quotedMessage }: MessageComposerState) => ({ quotedId: quotedMessage?.id });

const selectCount = ({ attachments }: { attachments: LocalAttachment[] }) => ({ count: attachments.length });

/**
 * Members come first, then the watchers who are not yet among them. Say members a and b, where b
 * has no `user`, and watchers a, b and c: a and nothing for b come from the members, b and c from
 * the watchers, which gives a, b, c. This relies on `members` being keyed by user id.
 */
function usersOf(
  channel: People,
  { members = channel.members, watchers = channel.watchers }: Partial<People>,
) {
  const users = Object.values(members).flatMap(({ user }) => user ?? []);
  return [...users, ...Object.values(watchers).filter(({ id }) => !members[id]?.user)];
}

/** The bar in which a member writes, at the bottom of a `Channel`. */
export const MessageComposer = memo(function MessageComposer(props: MessageComposerProps) {
  const { SendMessageDisallowedIndicator } = useComponentsContext();
  const context = useMessageComposerContext();
  // The three fields of the recording phase are taken out first, because they go over the
  // recorder's state and not over the settings.
  const { isRecordingStateIdle, micLocked, recordingStatus, ...others } = props;
  // What is left in `inputs` after the named fields is meant for the message-input context and is
  // laid over it in the next step.
  const { channel, editing, isKeyboardVisible, members, TextInputComponent, watchers, ...inputs } =
    withInputs({ channel: context.channel, editing: Boolean(context.editing) }, others);
  const settings = useSteadyRecord(withInputs(useMessageInputContext(), inputs));
  const { sendMessage: maySend } = useOwnCapabilitiesContext();
  // `maySend` comes from the capabilities context, where a screen can override it, while the
  // channel's state tells whether the rights are known at all.
  const isRefused = useStateStore(channel.state, selectAreRightsKnown) && !maySend;
  const recorder = useStateStore(settings.audioRecorderManager.state, audioRecorderSelector);
  const phase = withInputs(recorder, { isRecordingStateIdle, micLocked, recordingStatus });
  const micPosition = useMicPosition();
  // Stands after all the hooks, which have to run in each render. A member being refused still
  // gets the composer while editing, and also when the indicator's slot is empty.
  if (isRefused && !editing && SendMessageDisallowedIndicator) return <SendMessageDisallowedIndicator />;
  return (
    <MessageInputContext value={settings}>
      <MicPositionProvider value={micPosition}>
        <ComposerBar {...{ channel, isKeyboardVisible, members, TextInputComponent, watchers }} {...phase} />
      </MicPositionProvider>
      <PollCreationDialog />
    </MessageInputContext>
  );
});

MessageComposer.displayName = 'MessageComposer{messageComposer}';

/**
 * Both values start at 0, the place of rest. The record is memoized so that a render of the
 * composer does not hand its pieces a new context value; a shared value can move without any
 * render.
 */
function useMicPosition() {
  const micPositionX = useSharedValue(0);
  const micPositionY = useSharedValue(0);
  return useMemo(() => ({ micPositionX, micPositionY }), [micPositionX, micPositionY]);
}

/**
 * Has to run below the `MessageInputContext` that `MessageComposer` provides, since it reads the
 * merged settings. Being called in `ComposerBar`, its cleanups also run when the refusal replaces
 * the bar.
 */
function useComposerLifecycle() {
  const { messageComposer } = useMessageComposerContext();
  const { audioRecorderManager, closeAttachmentPicker, inputBoxRef } = useMessageInputContext();
  const { attachmentPickerStore, disableAttachmentPicker } = useAttachmentPickerContext();
  const { quotedId } = useStateStore(messageComposer.state, selectQuotedId);
  const { count } = useStateStore(messageComposer.attachmentManager.state, selectCount);
  useScreenReaderMountFocus(inputBoxRef);
  // At a real keyboard, whoever answers a message or adds a file wants to type at once.
  const inviteToType = useStableCallback(() => textBox.hasHardwareKeyboard() && inputBoxRef.current?.focus());
  // Also runs on mount, so a composer that opens with a quote asks for the focus. Dropping the
  // quote makes the id undefined and does nothing.
  useEffect(() => {
    if (quotedId) inviteToType();
  }, [inviteToType, quotedId]);
  useEffect(() => {
    // The focus would shut the grid at the first of several photos.
    const showsGrid =
      !disableAttachmentPicker && attachmentPickerStore.state.getLatestValue().selectedPicker === 'images';
    // Any change of the count leads here, not only an addition: going from 3 files to 2 focuses
    // the box, going to 0 does not.
    if (count && !showsGrid) inviteToType();
  }, [attachmentPickerStore, count, disableAttachmentPicker, inviteToType]);
  // The function is returned, not called: it is the cleanup, and closes the picker when the bar
  // goes.
  useEffect(() => closeAttachmentPicker, [closeAttachmentPicker]);
  // The bar can go while its screen stays, as when the member may no longer send. Its controls go with it.
  useEffect(() => () => void interruptRecording(audioRecorderManager), [audioRecorderManager]);
  // The draft is asked for here for a thread's composer alone, on mount and whenever another
  // composer takes over.
  useEffect(() => {
    if (messageComposer.threadId) void messageComposer.getDraft();
  }, [messageComposer]);
}

/**
 * `isKeyboardVisible` is kept back from the props passed on, so a keyboard that opens or closes
 * does not by itself render the memoized content again.
 */
function ComposerBar({ isKeyboardVisible, ...props }: BarProps) {
  const styles = useStyles();
  const { floatingWrapper, wrapper } = useTheme().theme.messageComposer;
  const { layout } = useAnimationsContext().transitions.composer;
  // `bottom` is used in two ways: a floating bar is lifted by it, a docked one takes it as padding
  // at its lower edge. A floating bar is out of the flow, so an empty view with `pickerSpace`
  // holds the room for the picker in its place.
  const { bottom, isFloating, onLayout, pickerSpace } = useComposerLayout(isKeyboardVisible);
  useComposerLifecycle();

  return (
    // What the composer opens with is simply there; only later changes zoom and fade.
    <LayoutAnimationConfig skipEntering>
      {isFloating && <View style={{ paddingBottom: pickerSpace }} />}
      <Animated.View
        layout={layout}
        style={isFloating ? [styles.floating, { bottom }, floatingWrapper] : styles.shrinking}
      >
        <PortalWhileClosingView portalHostName="overlay-composer" portalName="message-composer">
          {/* Measured from outside: a browser reports no layout when only a padding has changed. */}
          <View onLayout={onLayout} style={styles.shrinking}>
            <View
              style={[styles.wrapper, !isFloating && [styles.docked, { paddingBottom: bottom }, wrapper]]}
              testID="message-composer"
              {...textBox.keepsFocus}
            >
              <ComposerContent {...props} />
              {!props.isRecordingStateIdle && <RecordingLock {...props} />}
            </View>
          </View>
        </PortalWhileClosingView>
      </Animated.View>
    </LayoutAnimationConfig>
  );
}

const ComposerContent = memo(function ComposerContent({
  channel,
  members,
  TextInputComponent,
  watchers,
  ...phase
}: BarProps) {
  const styles = useStyles();
  const { Input, MessageComposerLeadingView, MessageComposerTrailingView } = useComponentsContext();
  const { InputView, MessageInputHeaderView, MessageInputTrailingView } = useComponentsContext();
  const { additionalTextInputProps } = useMessageInputContext();

  // Below this width the row wraps in reverse: the first line, with the leading button, ends up at
  // the bottom and the box above it. A width of exactly 260 still keeps them side by side.
  const isNarrow = useWindowContentWidth() < NARROW;

  // An app's own `Input` replaces the whole row, with the header and the recording pieces in it.
  // `getUsers` reads the channel when it is called, so it gives the people of that moment unless
  // the props fix the lists.
  if (Input)
    return (
      <Input
        additionalTextInputProps={additionalTextInputProps}
        getUsers={() => usersOf(channel.state, { members, watchers })}
      />
    );
  return (
    <View style={[styles.row, isNarrow && styles.stacked]}>
      <MessageComposerLeadingView />
      <InputBox>
        <RecordingHeader {...phase} />
        <MessageInputHeaderView />
        <ContentView style={styles.inputRow}>
          {phase.isRecordingStateIdle ? (
            <InputView TextInputComponent={TextInputComponent} {...additionalTextInputProps} />
          ) : (
            <RecordingRow />
          )}
          <MessageInputTrailingView />
        </ContentView>
      </InputBox>
      <MessageComposerTrailingView />
    </View>
  );
});

function InputBox({ children }: PropsWithChildren) {
  const styles = useStyles();
  const slots = useTheme().theme.messageComposer;
  const { inputBoxRef, messageInputFloating } = useMessageInputContext();
  // The hook stands on the left so that it runs in each render. It is also what brings the render
  // about: a ref does not announce a change of focus, so `isFocused` is read again when the
  // keyboard's visibility changes.
  const isFocused = useKeyboardVisibility() && inputBoxRef.current?.isFocused();
  return (
    <ContentView
      style={[
        styles.box,
        messageInputFloating && [floatingShadow, slots.inputFloatingContainer],
        slots.inputBoxWrapper,
        isFocused && slots.focusedInputBoxContainer,
      ]}
    >
      <View style={styles.boxContent}>{children}</View>
    </ContentView>
  );
}

/**
 * The `flexShrink` runs from the outer view down to the row of the text, because a single level
 * that refused to shrink would stop those inside it from giving way. The theme's slots are spread
 * last and win over the defaults.
 */
const useStyles = createStyles(({ messageComposer, semantics }) => ({
  floating: { end: 0, position: 'absolute', start: 0 },
  // With little room, as above an open keyboard, the upper part of the box scrolls and the text stays in sight.
  shrinking: { flexShrink: 1 },
  wrapper: { flexShrink: 1, paddingHorizontal: primitives.spacingMd, paddingTop: primitives.spacingMd },
  docked: {
    backgroundColor: semantics.backgroundCoreElevation1,
    borderTopColor: semantics.borderCoreDefault,
    borderTopWidth: 1,
  },
  stacked: { flexWrap: 'wrap-reverse' },
  row: { ...row, flexShrink: 1, gap: primitives.spacingSm, ...messageComposer.container },
  box: {
    backgroundColor: semantics.backgroundCoreElevation1,
    borderColor: semantics.borderCoreDefault,
    borderRadius: primitives.radius3xl,
    borderWidth: 1,
    flex: 1,
    flexDirection: 'row',
    maxHeight: '100%',
    minWidth: NARROWEST_BOX,
  },
  boxContent: { flex: 1, ...messageComposer.inputBoxContainer },
  inputRow: { ...row, flexShrink: 1, ...messageComposer.inputContainer },
}));
