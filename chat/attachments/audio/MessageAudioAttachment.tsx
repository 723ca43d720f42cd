/*
 * Fits the audio card into a message. The component passes on the attachment with its upload
 * indicator and the settings that hold inside a message, while the hook builds a styles object of
 * the shape that the component takes as audioAttachmentStyles. The hook reads its message from the
 * context, the component gets it as a prop.
 */
import { type ComponentType, useMemo } from 'react';
import {
  FileTypes,
  isVoiceRecordingAttachment,
  type Message,
  type MessageAttachment,
} from '../../../clients/chat';
import { useMessageContext } from '../../root/contexts/MessageContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { useSideStyles } from '../cardStyles';
import { useUploadIndicator } from '../upload/useUploadIndicator';
import type { AudioAttachmentProps } from './AudioAttachment';

interface MessageAudioAttachmentProps {
  AudioAttachment: ComponentType<AudioAttachmentProps>;
  attachment: MessageAttachment;
  audioAttachmentStyles: AudioAttachmentProps['styles'];
  /** Its position in the message. */
  index?: number;
  message: Message;
}

/** The player card as it stands in a message, with the progress of its upload. */
export function MessageAudioAttachment({
  AudioAttachment,
  attachment,
  audioAttachmentStyles,
  index,
  message,
}: MessageAudioAttachmentProps) {
  // Whatever is not a voice recording becomes plain audio. This type and the id are written after
  // the spread below, so they replace the attachment's own: index 2 gives the id '2', and no index
  // gives an empty one.
  const type = isVoiceRecordingAttachment(attachment) ? FileTypes.VoiceRecording : FileTypes.Audio;
  return (
    <AudioAttachment
      indicator={useUploadIndicator(attachment)}
      item={{ ...attachment, id: `${index ?? ''}`, type }}
      message={message}
      showSpeedSettings
      showTitle={false}
      styles={audioAttachmentStyles}
      testID="audio-attachment"
    />
  );
}

/** The card's look in the colours of its message's side. */
export function useAudioAttachmentStyles(): AudioAttachmentProps['styles'] {
  const styles = useStyles();
  const { isMyMessage, message, messageHasOnlySingleAttachment } = useMessageContext();
  const { surface, text } = useSideStyles();

  const isQuoting = Boolean(message?.quoted_message ?? message?.quoted_message_id);
  // Text of nothing but spaces counts as none. The message can be read without a check here, since
  // isQuoting is true only if there is one.
  const isAloneUnderQuote = isQuoting && message.attachments?.length === 1 && !message.text?.trim();
  // A bare card gets no surface of its own; one that shares the message with other content does.
  const isBare = messageHasOnlySingleAttachment || isAloneUnderQuote;
  const outline = isMyMessage ? styles.outgoingOutline : styles.incomingOutline;

  // The same object is returned until one of the inputs changes, so a draw for another reason does
  // not hand the card new styles.
  return useMemo(
    () => ({
      container: [styles.card, isAloneUnderQuote && styles.cardUnderQuote, !isBare && surface],
      durationText: [text, styles.time],
      leftContainer: isAloneUnderQuote && styles.leftUnderQuote,
      playPauseButton: outline,
      speedSettingsButton: outline,
    }),
    [isAloneUnderQuote, isBare, outline, styles, surface, text],
  );
}

/**
 * The zero border width overrides the card's own width of 1, because this container style comes
 * last in the card's array.
 */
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
