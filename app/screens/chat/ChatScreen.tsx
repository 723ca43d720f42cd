import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import {
  Channel,
  Message,
  type MessageActionsChooser,
  type MessageActionType,
  MessageComposer,
  MessageList,
  type MessageProps,
  messageActions,
  noTransitions,
  useChannelPreviewDisplayName,
  useTheme,
  WithAnimations,
  WithComponents,
} from '../../../chat';
import type { ChatChannel } from '../../../clients/chat';
import { useIsHidden } from '../../hiddenMessages';
import { TEXTS } from '../../texts';
import { Bar } from '../../ui/Bar';
import { s } from '../../ui/styles';
import { P } from '../../ui/text';
import { Attach } from './Attach';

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
  return (
    <View style={s.centredColumn}>
      <P center>{TEXTS.chat.empty}</P>
    </View>
  );
}

const styles = StyleSheet.create({ shrinking: { flex: 1, minHeight: 0 } });

const OVERRIDES = { Message: TimedMessage, EmptyStateIndicator: NoMessages, AttachButton: Attach };
const KEYBOARD_VIEW = { style: styles.shrinking };

interface ChatScreenProps {
  channel: ChatChannel;
  onBack: () => void;
  onInfo: () => void;
}

export function ChatScreen({ channel, onBack, onInfo }: ChatScreenProps) {
  const title = useChannelPreviewDisplayName(channel) || TEXTS.chat.title;
  const backgroundColor = useTheme().theme.semantics.backgroundCoreApp;
  const { top } = useSafeAreaInsets();
  return (
    <View style={[s.fill, { backgroundColor }]} testID="chat-screen">
      <Bar title={title} onBack={onBack} onTitle={onInfo} />
      <WithAnimations overrides={noTransitions}>
        <WithComponents overrides={OVERRIDES}>
          <Channel
            channel={channel}
            messageActions={Menu}
            initialScrollToFirstUnreadMessage
            shouldRenderAttachmentPicker={false}
            additionalKeyboardAvoidingViewProps={KEYBOARD_VIEW}
            keyboardVerticalOffset={top}
          >
            <MessageList />
            <MessageComposer />
          </Channel>
        </WithComponents>
      </WithAnimations>
    </View>
  );
}
