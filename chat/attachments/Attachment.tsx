/*
 * Tests the kind of an attachment in a fixed order and draws it with the first component that
 * fits, down to one for unsupported kinds. The outer component reads the equality test and the
 * preview type from the context and passes them on as props, so that the memoised inner one can
 * compare them between draws. A video or a sound without a player ends as a file card.
 */
import { memo } from 'react';
import {
  FileTypes,
  getAttachmentPreviewUrl,
  isAudioAttachment,
  isFileAttachment,
  isImageAttachment,
  isScrapedContent,
  isVideoAttachment,
  isVoiceRecordingAttachment,
  type MessageAttachment,
} from '../../clients/chat';
import { useComponentsContext } from '../root/components/ComponentsContext';
import { useMessageContext } from '../root/contexts/MessageContext';
import { type MessagesContextValue, useMessagesContext } from '../root/contexts/MessagesContext';
import { isSoundPackageAvailable, isVideoPlayerAvailable } from '../root/native/NativeHandlers';
import { MessageAudioAttachment, useAudioAttachmentStyles } from './audio/MessageAudioAttachment';

export interface AttachmentProps {
  attachment?: MessageAttachment;
}

const isSound = (attachment: MessageAttachment) =>
  isAudioAttachment(attachment) || isVoiceRecordingAttachment(attachment);

/**
 * Sounds and videos are listed because they come this far when the phone can't play them.
 */
const FILE_CARD_KINDS = [isFileAttachment, isSound, isVideoAttachment];

/** Chooses the view for one attachment of a message. */
export function Attachment({ attachment }: AttachmentProps) {
  const { isAttachmentEqual, urlPreviewType } = useMessagesContext();
  return attachment ? <AttachmentWithContext {...{ attachment, isAttachmentEqual, urlPreviewType }} /> : null;
}

interface Inputs
  extends Required<AttachmentProps>,
    Pick<MessagesContextValue, 'isAttachmentEqual' | 'urlPreviewType'> {}

/**
 * Gives one string, so that two attachments can be compared at once. Of the actions only the
 * number counts, so a changed label alone is left to `isAttachmentEqual`.
 */
const essentialsOf = (attachment: MessageAttachment) => {
  const { actions = [], asset_url, image_url, thumb_url, type } = attachment;
  const previewUrl = getAttachmentPreviewUrl(attachment, asset_url, image_url);
  return JSON.stringify([actions.length, image_url, previewUrl, thumb_url, type]);
};

/** A channel's `isAttachmentEqual` can spare a draw, but not hold back another file. */
function drawsTheSame(held: Inputs, { attachment, isAttachmentEqual, urlPreviewType }: Inputs) {
  if (held.urlPreviewType !== urlPreviewType) return false;
  if (held.attachment === attachment) return true;
  // Without an equality test any new object is drawn. With one, the test is asked only after the
  // essentials agree, so a test that always says true still lets a new picture address through.
  if (!isAttachmentEqual || essentialsOf(held.attachment) !== essentialsOf(attachment)) return false;
  return isAttachmentEqual(held.attachment, attachment);
}

const AttachmentWithContext = memo(function AttachmentWithContext({ attachment, urlPreviewType }: Inputs) {
  const {
    AudioAttachment,
    FileAttachment,
    Gallery,
    Giphy,
    UnsupportedAttachment,
    URLPreviewCompact,
    UrlPreview,
  } = useComponentsContext();
  const { message } = useMessageContext();
  const audioAttachmentStyles = useAudioAttachmentStyles();

  if (attachment.type === FileTypes.Giphy || attachment.type === FileTypes.Imgur)
    return <Giphy attachment={attachment} />;
  // Has to come before the image test, because a picture with a title link is shown as a card and
  // not in the gallery.
  if (isScrapedContent(attachment)) {
    const Card = urlPreviewType === 'compact' ? URLPreviewCompact : UrlPreview;
    return <Card attachment={attachment} />;
  }
  // A list that is left out would be filled with the message's own, which its grid shows already.
  if (isImageAttachment(attachment)) return <Gallery images={[attachment]} videos={[]} />;
  // Without a player nothing is returned here, and the video goes on to the file card below.
  if (isVideoAttachment(attachment) && isVideoPlayerAvailable())
    return <Gallery images={[]} videos={[attachment]} />;
  if (isSound(attachment) && isSoundPackageAvailable())
    return <MessageAudioAttachment {...{ AudioAttachment, attachment, audioAttachmentStyles, message }} />;
  if (FILE_CARD_KINDS.some((isOfKind) => isOfKind(attachment)))
    return <FileAttachment attachment={attachment} />;
  return <UnsupportedAttachment attachment={attachment} />;
}, drawsTheSame);
