import {
  FileTypes,
  isAudioAttachment,
  isFileAttachment,
  isImageAttachment,
  isScrapedContent,
  isVideoAttachment,
  isVoiceRecordingAttachment,
  type MessageAttachment,
} from '../../clients/chat';
import { useComponentsContext } from '../root/components/ComponentsContext';
import { useMessagesContext } from '../root/contexts/MessagesContext';
import { isSoundPackageAvailable, isVideoPlayerAvailable } from '../root/native/NativeHandlers';
import { MessageAudioAttachment } from './audio/MessageAudioAttachment';

export interface AttachmentProps {
  attachment?: MessageAttachment;
}

const isSound = (attachment: MessageAttachment) =>
  isAudioAttachment(attachment) || isVoiceRecordingAttachment(attachment);

const FILE_CARD_KINDS = [isFileAttachment, isSound, isVideoAttachment];

/** Chooses the view for one attachment of a message. */
export function Attachment({ attachment }: AttachmentProps) {
  const { FileAttachment, Gallery, Giphy, UnsupportedAttachment, URLPreviewCompact, UrlPreview } =
    useComponentsContext();
  const { urlPreviewType } = useMessagesContext();
  if (!attachment) return null;

  if (attachment.type === FileTypes.Giphy || attachment.type === FileTypes.Imgur)
    return <Giphy attachment={attachment} />;
  if (isScrapedContent(attachment)) {
    const Card = urlPreviewType === 'compact' ? URLPreviewCompact : UrlPreview;
    return <Card attachment={attachment} />;
  }
  // A list that is left out would be filled with the message's own, which its grid shows already.
  if (isImageAttachment(attachment)) return <Gallery images={[attachment]} videos={[]} />;
  if (isVideoAttachment(attachment) && isVideoPlayerAvailable())
    return <Gallery images={[]} videos={[attachment]} />;
  if (isSound(attachment) && isSoundPackageAvailable())
    return <MessageAudioAttachment attachment={attachment} />;
  if (FILE_CARD_KINDS.some((isOfKind) => isOfKind(attachment)))
    return <FileAttachment attachment={attachment} />;
  return <UnsupportedAttachment attachment={attachment} />;
}
