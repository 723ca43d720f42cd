import { type ComponentType, memo } from 'react';
import { type ImageProps, StyleSheet, View } from 'react-native';
import {
  FileTypes,
  getAttachmentPreviewUrl,
  isGiphyAttachment,
  isImageAttachment,
  isVideoAttachment,
  type MessageAttachment,
} from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { VideoPlayIndicator } from '../../ui/badges/VideoPlayIndicator';
import { centred, square } from '../../ui/shapes';

export interface ReplyThumbnailProps {
  attachments?: MessageAttachment[];
  /** Draws the picture in place of the registry's component. */
  ImageComponent?: ComponentType<ImageProps>;
}

const SIDE = 40;

const isPicture = (attachment: MessageAttachment) =>
  isImageAttachment(attachment) || isGiphyAttachment(attachment) || attachment.type === FileTypes.Imgur;

/** Shows only for a message with exactly one attachment. */
export const ReplyThumbnail = memo(function ReplyThumbnail(props: ReplyThumbnailProps) {
  const styles = useStyles();
  const components = useComponentsContext();
  const { attachments = [], ImageComponent = components.ImageComponent } = props;
  const [attachment] = attachments;
  if (!attachment || attachments.length > 1) return null;

  const isVideo = isVideoAttachment(attachment);
  if (!isVideo && !isPicture(attachment)) return null;

  const { image_url, thumb_url } = attachment;
  const uri = isVideo ? thumb_url : getAttachmentPreviewUrl(attachment, image_url, thumb_url);
  return (
    <View style={styles.box} testID="reply-thumbnail">
      {uri ? <ImageComponent source={{ uri }} style={StyleSheet.absoluteFill} /> : null}
      {isVideo && <VideoPlayIndicator size="sm" />}
    </View>
  );
});

const useStyles = createStyles(({ semantics }) => ({
  box: {
    ...centred,
    ...square(SIDE),
    borderColor: semantics.borderCoreOpacitySubtle,
    borderRadius: primitives.radiusMd,
    borderWidth: 1,
    overflow: 'hidden',
  },
}));
