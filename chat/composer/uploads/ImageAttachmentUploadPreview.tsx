/*
 * Shows a picture that is being attached as a square tile, with at most one indicator over it. The
 * upload state, mapped to an indicator type, and the local loading flag together decide which one.
 * The thumbnail clears that flag through its handlers, and the frame around the tile receives the
 * removal callback.
 */
import { useCallback, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { thumbnailBox } from '../look';
import { Thumbnail } from '../Thumbnail';
import { getIndicatorTypeForFileState, ProgressIndicatorTypes } from './indicatorType';
import { PreviewFrame, type UploadPreviewProps } from './PreviewFrame';

const SIDE = 72;

export function ImageAttachmentUploadPreview({
  attachment,
  handleRetry,
  removeAttachments,
}: UploadPreviewProps) {
  const styles = useStyles();
  const slots = useComponentsContext();
  // Starts true and is never set back, so a later change of `uri` does not bring the loading
  // indicator back. Errors clear it too; otherwise a picture that cannot be shown would keep the
  // retry button hidden.
  const [isLoading, setIsLoading] = useState(true);
  // A browser loads the picture anew whenever these handlers change.
  const endLoading = useCallback(() => setIsLoading(false), []);
  const { id, previewUri, uploadState } = attachment.localMetadata;
  // The local preview comes first, and the attachment's own address serves when there is none.
  const uri = previewUri ?? attachment.image_url;
  const type = getIndicatorTypeForFileState(uploadState);

  // Order matters: a running upload outranks loading, and loading outranks retry and "not
  // supported". A failed upload whose picture is still loading thus shows the loader first, then
  // retry. For other states the last line yields false, which draws nothing.
  function indicator() {
    if (type === ProgressIndicatorTypes.IN_PROGRESS)
      return <slots.ImageUploadInProgressIndicator localId={id} sourceUrl={uri} />;
    if (isLoading) return <slots.ImageLoadingIndicator />;
    if (type === ProgressIndicatorTypes.RETRY)
      return <slots.ImageUploadRetryIndicator onRetryHandler={() => handleRetry(attachment)} />;
    return type === ProgressIndicatorTypes.NOT_SUPPORTED && <slots.ImageUploadNotSupportedIndicator />;
  }

  return (
    <PreviewFrame
      attachment={attachment}
      removeAttachments={removeAttachments}
      style={styles.wrapper}
      testID="image-attachment-upload-preview"
    >
      <View style={styles.tile}>
        <Thumbnail
          onError={endLoading}
          onLoadEnd={endLoading}
          side={SIDE}
          style={StyleSheet.absoluteFill}
          testID="image-attachment-upload-preview-image"
          uri={uri}
        />
        {indicator()}
      </View>
    </PreviewFrame>
  );
}

const useStyles = createStyles(({ messageComposer: { imageAttachmentUploadPreview: slot }, semantics }) => ({
  wrapper: slot.wrapper,
  tile: { ...thumbnailBox(SIDE, semantics), borderRadius: primitives.radiusLg, ...slot.upload },
}));
