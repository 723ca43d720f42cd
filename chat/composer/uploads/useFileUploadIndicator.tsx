/*
 * Chooses the indicator for a file from the kind that its upload state maps to, and gives it just
 * the props it needs. The indicators come from the components context, so they can be replaced
 * while the choice stays here.
 */
import { resolveAttachmentFullByteSize } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { getIndicatorTypeForFileState, ProgressIndicatorTypes } from './indicatorType';
import type { UploadPreviewProps } from './PreviewFrame';

/** The line that tells how a file's upload stands; nothing when there is nothing to tell. */
export function useFileUploadIndicator({
  attachment,
  handleRetry,
}: Omit<UploadPreviewProps, 'removeAttachments'>) {
  const slots = useComponentsContext();
  const { localMetadata } = attachment;
  switch (getIndicatorTypeForFileState(localMetadata.uploadState)) {
    case ProgressIndicatorTypes.IN_PROGRESS:
      // The source is the attachment's asset_url if it has one, otherwise the uri of the local
      // file.
      return (
        <slots.FileUploadInProgressIndicator
          localId={localMetadata.id}
          sourceUrl={attachment.asset_url ?? localMetadata.file.uri}
          totalBytes={resolveAttachmentFullByteSize(attachment)}
        />
      );
    // The indicator's onPress carries no argument, so the attachment is bound here.
    case ProgressIndicatorTypes.RETRY:
      return <slots.FileUploadRetryIndicator onPress={() => handleRetry(attachment)} />;
    case ProgressIndicatorTypes.NOT_SUPPORTED:
      return <slots.FileUploadNotSupportedIndicator localMetadata={localMetadata} />;
    default:
      return undefined;
  }
}
