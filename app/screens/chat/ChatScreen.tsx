import { useEffect } from 'react';
import { StyleSheet, Text, useColorScheme, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { DravelVideoClient } from '../../../call';
import {
  AndroidAudioEncoder,
  AndroidOutputFormat,
  Channel,
  Message,
  type MessageActionsChooser,
  type MessageActionType,
  MessageComposer,
  MessageList,
  type MessageProps,
  messageActions,
  noTransitions,
  registerNativeHandlers,
  useChannelPreviewDisplayName,
  useMessageInputContext,
  useTheme,
  WithAnimations,
  WithComponents,
} from '../../../chat';
import type { ChatChannel } from '../../../clients/chat';
import type { MeRecord } from '../../../clients/protocol';
import { textBox } from '../../../platform';
import { startCall } from '../../calls/startCall';
import { useIsHidden } from '../../hiddenMessages';
import { TEXTS } from '../../texts';
import { Bar, BarButton } from '../../ui/Bar';
import { restScreens } from '../../ui/restScreens';
import { s } from '../../ui/styles';
import { useLostPerson } from '../directChat';
import { Attach } from './Attach';
import { AboveFrameBottom } from './frameInsets';
import { Notice } from './Notice';
import { WhyNotWrite } from './WhyNotWrite';

const NEVER_OFFERED = new Set<MessageActionType>([
  'threadReply',
  'pinMessage',
  'unpinMessage',
  'banUser',
  'flagMessage',
  'muteUser',
]);

const Menu: MessageActionsChooser = (params) =>
  messageActions(params).filter(({ actionType }) => !NEVER_OFFERED.has(actionType));

function TimedMessage(props: MessageProps) {
  return useIsHidden(props.message.id) ? null : <Message {...props} />;
}

function NoMessages() {
  // It stands on the kit's ground, where the app's own grey cannot be read on a dark phone.
  const onDark = { color: useTheme().theme.semantics.textSecondary };
  const isDark = useColorScheme() === 'dark';
  return (
    <View style={s.centredColumn}>
      <Text textBreakStrategy="balanced" style={[s.p, s.centredText, isDark && onDark]}>
        {TEXTS.chat.empty}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  shrinking: { flex: 1, minHeight: 0 },
  // Spares a browser the painting. A phone passes it over.
  covered: { visibility: 'hidden' } as object as ViewStyle,
});

// In a browser whatever has zoomed in stays visible within what is hidden: the Tab key would still find it.
const OUT_OF_REACH = { 'aria-hidden': true, inert: true };

const OVERRIDES = {
  Message: TimedMessage,
  EmptyStateIndicator: NoMessages,
  Notification: Notice,
  AttachButton: Attach,
  SendMessageDisallowedIndicator: WhyNotWrite,
};

// In plain AAC, which the kit records, Android's player finds no place: wherever it is sent, it begins anew.
const VOICE_ON_ANDROID = {
  audioEncoder: AndroidAudioEncoder.AAC,
  extension: '.m4a',
  outputFormat: AndroidOutputFormat.MPEG_4,
};
registerNativeHandlers({
  overrideAudioRecordingConfiguration: ({ mode, options }) => ({
    mode,
    options: { ...options, android: VOICE_ON_ANDROID },
  }),
});

const KEYBOARD_VIEW = { style: styles.shrinking };
// A touch keyboard would cover what one came to read.
const TEXT_BOX = { autoFocus: textBox.hasHardwareKeyboard() };

/** Whom the call buttons ring. The service leaves out those who were removed from Vinto. */
function othersIn(channel: ChatChannel, myId: string) {
  const { data, members = {} } = channel.state.getLatestValue();
  if (data?.departed) return [data.departed];
  return Object.entries(members).flatMap(([id, { user }]) => (id === myId ? [] : [user ?? { id }]));
}

function Rest() {
  const { inputBoxRef } = useMessageInputContext();
  useEffect(() => {
    const wake = restScreens();
    return () => {
      wake();
      // Whoever comes back to a real keyboard types on.
      if (textBox.hasHardwareKeyboard()) inputBoxRef.current?.focus();
    };
  }, [inputBoxRef]);
  return null;
}

interface ChatScreenProps {
  channel: ChatChannel;
  me: MeRecord;
  video?: DravelVideoClient;
  /** By another page, for as long as that is open. */
  isCovered?: boolean;
  onBack: () => void;
  onInfo: () => void;
}

export function ChatScreen({ channel, me, video, isCovered = false, onBack, onInfo }: ChatScreenProps) {
  const title = useChannelPreviewDisplayName(channel) || TEXTS.chat.title;
  const backgroundColor = useTheme().theme.semantics.backgroundCoreApp;
  const { top } = useSafeAreaInsets();
  const canAnswer = !useLostPerson(channel);

  const call = (withVideo: boolean) => void startCall(video, me.id, othersIn(channel, me.id), withVideo);

  return (
    <View
      {...(isCovered && OUT_OF_REACH)}
      style={[s.fill, { backgroundColor }, isCovered && styles.covered]}
      testID="chat-screen"
    >
      <Bar title={title} onBack={onBack} onTitle={onInfo}>
        <BarButton label={TEXTS.calls.voiceCall} icon={TEXTS.calls.call} onPress={() => call(false)} />
        <BarButton label={TEXTS.calls.videoCall} icon={TEXTS.calls.video} onPress={() => call(true)} />
      </Bar>
      <WithAnimations overrides={noTransitions}>
        <WithComponents overrides={OVERRIDES}>
          <Channel
            channel={channel}
            messageActions={Menu}
            audioRecordingEnabled
            enableSwipeToReply={canAnswer}
            initialScrollToFirstUnreadMessage
            shouldRenderAttachmentPicker={false}
            additionalKeyboardAvoidingViewProps={KEYBOARD_VIEW}
            additionalTextInputProps={TEXT_BOX}
            keyboardVerticalOffset={top}
          >
            <MessageList />
            {isCovered && <Rest />}
            <AboveFrameBottom>
              <MessageComposer />
            </AboveFrameBottom>
          </Channel>
        </WithComponents>
      </WithAnimations>
    </View>
  );
}
