export * from './files/FileIcon';
export * from './files/FilePreview';
export * from './media/ImageLoadingIndicator';
export * from './upload/AttachmentFileUploadProgressIndicator';
export * from './upload/AttachmentUploadIndicator';
export * from './upload/usePendingAttachmentUpload';
