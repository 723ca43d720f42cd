/*
 * Draws the row above a reply that stands both in a thread and in the channel, with a link to the
 * other place. Whether a thread is at hand, from the props or the context, settles both the
 * wording and the direction of the link. From a thread the app's handler is called at once; from
 * the channel the parent message may have to be fetched before the thread can open.
 */
import { Pressable, Text, View } from 'react-native';
import type { ChatThread } from '../../../clients/chat';
import { useOpenThreadAtMessage } from '../../channel/useOpenThreadAtMessage';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useMessageContext } from '../../root/contexts/MessageContext';
import { useMessagesContext } from '../../root/contexts/MessagesContext';
import { useThreadContext } from '../../root/contexts/ThreadContext';
import { withInputs } from '../../root/contexts/withInputs';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { finePrint, strongFinePrint } from '../../ui/textStyles';
import { META_ICON_SIZE, metaLine } from '../metaLine';
import { createLiftableStyles } from '../overlayStyles';

export interface SentToChannelHeaderProps {
  /** Takes the place of what the link does. */
  onPress?: () => void;
  /** By default the link shows when the screen can go to the reply's other place. */
  showViewText?: boolean;
  /**
   * Its presence means that the reply is being shown inside a thread.
   */
  thread?: ChatThread;
}

/** Shows the reply in its other place: from the thread in the channel, and from the channel in the thread. */
function useViewElsewhere(thread?: ChatThread) {
  const { onAlsoSentToChannelHeaderPress } = useMessagesContext();
  const { id: targetedMessageId, parent_id: parentId } = useMessageContext().message;
  const openThreadAtMessage = useOpenThreadAtMessage();
  // Without the app's handler there is nowhere to go, and the missing function is also what hides
  // the link by default.
  if (!onAlsoSentToChannelHeaderPress) return undefined;
  return () => {
    // The thread case needs only the reply's id, since the way leads back to the channel. In the
    // channel the parent's id is needed too, and a message without one makes the press do nothing.
    if (thread) onAlsoSentToChannelHeaderPress({ targetedMessageId });
    else if (parentId) void openThreadAtMessage({ parentId, targetedMessageId });
  };
}

export function SentToChannelHeader(props: SentToChannelHeaderProps) {
  const styles = useStyles();
  const { icons } = useComponentsContext();
  const { t } = useTranslationContext();
  // A thread that is undefined in the props does not hide the one from the context.
  const { thread } = withInputs(useThreadContext(), props);
  const viewElsewhere = useViewElsewhere(thread);
  // The default for the link looks at viewElsewhere and not at onPress. A caller that gives its
  // own onPress on a screen without the app's handler must therefore set showViewText as well.
  const { onPress = viewElsewhere, showViewText = Boolean(viewElsewhere) } = props;

  return (
    <View aria-label="Message Sent To Channel Header" style={styles.container}>
      <icons.ArrowUpRight size={META_ICON_SIZE} stroke={styles.link.color} />
      <Text style={styles.label}>
        {thread
          ? t('message.sentToChannelHeader.alsoSent.text', 'Also sent in channel')
          : t('message.sentToChannelHeader.repliedToThread.text', 'Replied to a thread')}
      </Text>
      {showViewText && (
        <>
          <Text aria-hidden style={styles.dot}>
            ·
          </Text>
          <Pressable onPress={onPress} role="button" testID="sent-to-channel-header-view-button">
            <Text style={styles.link}>{t('message.sentToChannelHeader.view.label', 'View')}</Text>
          </Pressable>
        </>
      )}
    </View>
  );
}

const useStyles = createLiftableStyles(
  ({ messageItemView: { sentToChannelHeader: slot }, semantics }, ink) => ({
    container: { ...metaLine, ...slot.container },
    label: { ...strongFinePrint, color: ink(semantics.textPrimary), flexShrink: 1, ...slot.label },
    dot: { ...strongFinePrint, color: ink(semantics.textPrimary), ...slot.dot },
    link: {
      ...finePrint,
      color: ink(semantics.accentPrimary, semantics.buttonPrimaryTextOnAccent),
      ...slot.link,
    },
  }),
);
