import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  FileTypes,
  getAttachmentPreviewUrl,
  isFileAttachment,
  isGiphyAttachment,
  isImageAttachment,
  isVideoAttachment,
  type MessageAttachment,
} from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { VideoPlayIndicator } from '../../ui/badges/VideoPlayIndicator';
import { thumbnailBox } from '../look';
import { Thumbnail, type ThumbnailProps } from '../Thumbnail';

export interface ReplyThumbnailProps extends Pick<ThumbnailProps, 'ImageComponent'> {
  attachments?: MessageAttachment[];
}

const SIDE = 40;

const isPicture = (attachment: MessageAttachment) =>
  isImageAttachment(attachment) || isGiphyAttachment(attachment) || attachment.type === FileTypes.Imgur;

/** Shows only for a message with exactly one attachment. */
export const ReplyThumbnail = memo(function ReplyThumbnail({
  attachments = [],
  ImageComponent,
}: ReplyThumbnailProps) {
  const styles = useStyles();
  const { FileAttachmentIcon } = useComponentsContext();
  const [attachment] = attachments;
  if (!attachment || attachments.length > 1) return null;

  if (isFileAttachment(attachment)) return <FileAttachmentIcon mimeType={attachment.custom?.mime_type} />;
  const isVideo = isVideoAttachment(attachment);
  if (!isVideo && !isPicture(attachment)) return null;

  const { image_url, thumb_url } = attachment;
  const uri = isVideo ? thumb_url : getAttachmentPreviewUrl(attachment, image_url, thumb_url);
  return (
    <View style={styles.box}>
      <Thumbnail ImageComponent={ImageComponent} side={SIDE} style={StyleSheet.absoluteFill} uri={uri} />
      {isVideo && <VideoPlayIndicator size="sm" />}
    </View>
  );
});

const useStyles = createStyles(({ semantics }) => ({
  box: { ...thumbnailBox(SIDE, semantics), borderRadius: primitives.radiusMd },
}));
