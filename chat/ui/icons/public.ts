export {
  ArrowShareLeft,
  ChevronLeft,
  ChevronRight,
  CurveLineLeftUp,
  Reload,
  Resend,
  SendRight,
  Share,
} from './arrows';
export type { IconName, Icons } from './defaultIcons';
export type { IconComponent, IconProps } from './IconProps';
export { Loading, type LoadingProps } from './Loading';
export { Audio, DOC, GiphyIcon, PDF, Video, ZIP } from './marks';
export { Camera, ImageGrid, Mute, Pause, Picture, Play, Recorder, Sound, Stop, VideoIcon } from './media';
export {
  BlockUser,
  MessageBubbleEmpty,
  Smile,
  ThreadReply,
  UnreadIndicator,
  UserAdd,
  UserDelete,
} from './people';
export { RootPath, type RootPathProps, RootSvg } from './RootSvg';
export {
  Check,
  CheckAll,
  Checkmark,
  CircleBan,
  CommandsIcon,
  MenuPointHorizontal,
  Minus,
  Plus,
  Time,
} from './signs';
export {
  Archive,
  Bell,
  Bookmark,
  Copy,
  Delete,
  Edit,
  FilePickerIcon,
  Flag,
  Folder,
  MessageFlag,
  Pin,
  PollThumbnail,
  Search,
  Unpin,
} from './things';
export { Unknown } from './Unknown';
