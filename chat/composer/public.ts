export * from './AttachmentRemoveControl';
export * from './progress/CircularProgressIndicator';
export * from './progress/MediaUploadProgressOverlay';
export * from './reply/Reply';
export * from './reply/ReplyBlock';
export { ReplyComposerAnnouncer } from './reply/ReplyComposerAnnouncer';
export * from './reply/ReplyMessageView';
