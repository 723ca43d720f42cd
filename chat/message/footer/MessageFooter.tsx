/*
 * Draws the line under a bubble, from the author's name to the edited label. `MessageFooter` fills
 * absent props from the message context and decides whether there is anything to show, and
 * `FooterLine` lays it out. Styles, translations and the subscription to the channel's state
 * belong to `FooterLine`, so a message inside a run that shows nothing doesn't pay for them. The
 * decision that shapes the line is `isMarkOnly`, which leaves just the played mark.
 */
import { Text } from 'react-native';
import {
  type ChannelState,
  type ChatChannel,
  isEditedMessage,
  type Message,
  MessageStatusTypes,
} from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChannelContext } from '../../root/contexts/ChannelContext';
import { useChatContext } from '../../root/contexts/ChatContext';
import { type MessageContextValue, useMessageContext } from '../../root/contexts/MessageContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useStateStore } from '../../root/useStateStore';
import { Box } from '../../ui/box/Box';
import { finePrint, strongFinePrint } from '../../ui/textStyles';
import { getPlayedCount } from '../helpers/messageTraits';
import { metaLine } from '../metaLine';
import { createLiftableStyles } from '../overlayStyles';

/**
 * These come from the context unless given as props, so the footer can also be drawn with single
 * values replaced.
 */
type FromContext = Pick<
  MessageContextValue,
  'alignment' | 'lastGroupMessage' | 'message' | 'showMessageStatus'
>;

export interface MessageFooterProps extends Partial<FromContext> {
  /**
   * Handed on as the timestamp's `timestamp`; the message's own time isn't put in its place here.
   */
  date?: Date;
  /** A ready text in place of the formatted time. */
  formattedDate?: string;
}

/**
 * Zero means that no mark is drawn. That is the result for a deleted message, for one nobody has
 * played, and for a channel whose config is absent or doesn't list `played`.
 */
function getShownPlayedCount(message: Message, channel: ChatChannel) {
  const count = message.type === 'deleted' ? 0 : getPlayedCount(message);
  return count > 0 && channel.config?.markTypes?.includes('played') ? count : 0;
}

/** The line under a bubble. Inside a run of messages it shows only what the run's last line can't tell. */
export function MessageFooter(props: MessageFooterProps) {
  const context = useMessageContext();
  const { channel } = useChannelContext();
  const { lastGroupMessage = context.lastGroupMessage, message = context.message } = props;
  const playedCount = getShownPlayedCount(message, channel);
  // Only an explicit false counts, so an unknown place in the run gets the full line. A message
  // that isn't received yet, or has failed, also keeps it, since the run's last line says nothing
  // of that. In the middle of a run, a received message with no plays draws nothing, one with 99
  // draws the mark alone, and a failed one still shows its time.
  const isMarkOnly = lastGroupMessage === false && message.status === MessageStatusTypes.RECEIVED;
  if (isMarkOnly && !playedCount) return null;

  return (
    <FooterLine
      alignment={props.alignment ?? context.alignment}
      channel={channel}
      date={props.date}
      formattedDate={props.formattedDate}
      isMarkOnly={isMarkOnly}
      message={message}
      playedCount={playedCount}
      showMessageStatus={props.showMessageStatus ?? context.showMessageStatus}
    />
  );
}

/**
 * Required here although optional above: `MessageFooter` has settled these before it renders the
 * line.
 */
interface FooterLineProps extends MessageFooterProps {
  channel: ChatChannel;
  isMarkOnly: boolean;
  message: Message;
  playedCount: number;
}

/**
 * Gives a plain boolean, so a group growing from five to six members yields the same value as
 * before.
 */
const selectIsDirect = (state: ChannelState) => state.memberCount === 2;

function FooterLine({
  alignment,
  channel,
  date,
  formattedDate,
  isMarkOnly,
  message,
  playedCount,
  showMessageStatus,
}: FooterLineProps) {
  const styles = useStyles();
  const { MessageMark, MessageStatus, MessageTimestamp } = useComponentsContext();
  const { isMessageAIGenerated } = useChatContext();
  const { t } = useTranslationContext();
  const isDirectChannel = useStateStore(channel.state, selectIsDirect);
  // The name goes by the side, not by the author: where all messages are forced to the left, own
  // ones carry it too. The result may also be false, undefined or empty, which is why the markup
  // tests it with `!!`.
  const name = !isMarkOnly && !isDirectChannel && alignment === 'left' && message.user?.name;

  return (
    <Box accessibilityRole="text" accessible style={styles.container} testID="message-status-time">
      {!!name && (
        <Text numberOfLines={1} style={styles.name}>
          {name}
        </Text>
      )}
      {playedCount > 0 && (
        <MessageMark
          isDirectChannel={isDirectChannel}
          playedCount={playedCount}
          showSeparator={!isMarkOnly}
        />
      )}
      {!isMarkOnly && (
        <>
          {showMessageStatus && <MessageStatus message={message} />}
          <MessageTimestamp formattedDate={formattedDate} timestamp={date} />
          {isEditedMessage(message) && !isMessageAIGenerated(message) && (
            <Text style={styles.edited}>{t('message.edited.text', 'Edited')}</Text>
          )}
        </>
      )}
    </Box>
  );
}

/**
 * When space is short the name gives way and is cut to its single line, while the edited label
 * keeps its width. The theme's footer styles are spread last and so win over the defaults.
 */
const useStyles = createLiftableStyles(({ messageItemView: { footer }, semantics }, ink) => ({
  container: { ...metaLine, ...footer.container },
  name: { ...strongFinePrint, color: ink(semantics.chatTextUsername), flexShrink: 1, ...footer.name },
  edited: { ...finePrint, color: ink(semantics.chatTextTimestamp), flexShrink: 0, ...footer.editedText },
}));
