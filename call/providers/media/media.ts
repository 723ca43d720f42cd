export { mediaPermissions, useVideoSize, VideoView, type VideoViewProps } from '../../../platform';
