import { FileTypes, isVoiceRecordingAttachment, type MessageAttachment } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useMessageContext } from '../../root/contexts/MessageContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { useSideStyles } from '../cardStyles';
import { useUploadIndicator } from '../upload/useUploadIndicator';

/** The player card as it stands in a message, in the colours of its side. */
export function MessageAudioAttachment({ attachment }: { attachment: MessageAttachment }) {
  const styles = useStyles();
  const { AudioAttachment } = useComponentsContext();
  const { isMyMessage, message, messageHasOnlySingleAttachment } = useMessageContext();
  const { surface, text } = useSideStyles();
  const indicator = useUploadIndicator(attachment);

  const isQuoting = Boolean(message.quoted_message ?? message.quoted_message_id);
  const isAloneUnderQuote = isQuoting && message.attachments?.length === 1 && !message.text?.trim();
  const isBare = messageHasOnlySingleAttachment || isAloneUnderQuote;
  const outline = isMyMessage ? styles.outgoingOutline : styles.incomingOutline;
  const type = isVoiceRecordingAttachment(attachment) ? FileTypes.VoiceRecording : FileTypes.Audio;

  return (
    <AudioAttachment
      indicator={indicator}
      item={{ ...attachment, id: '', type }}
      message={message}
      showSpeedSettings
      showTitle={false}
      styles={{
        container: [styles.card, isAloneUnderQuote && styles.cardUnderQuote, !isBare && surface],
        durationText: [text, styles.time],
        leftContainer: isAloneUnderQuote && styles.leftUnderQuote,
        playPauseButton: outline,
        speedSettingsButton: outline,
      }}
      testID="audio-attachment"
    />
  );
}

const useStyles = createStyles(({ semantics }) => ({
  card: { borderWidth: 0 },
  cardUnderQuote: {
    paddingEnd: primitives.spacingXxs,
    paddingStart: 0,
    paddingVertical: primitives.spacingXxs,
  },
  leftUnderQuote: { paddingVertical: 0 },
  time: { fontWeight: primitives.typographyFontWeightSemiBold },
  incomingOutline: { borderColor: semantics.chatBorderOnChatIncoming },
  outgoingOutline: { borderColor: semantics.chatBorderOnChatOutgoing },
}));
