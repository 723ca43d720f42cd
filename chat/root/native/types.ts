import type { ComponentType, ReactNode } from 'react';
import type { TextProps, ViewProps } from 'react-native';
import type { PickedFile } from '../../../clients/chat';
import type { ConversationListProps, NativeMultipartPart } from '../../../platform';
import type { AudioHandler, SoundHandler, VideoProps } from './mediaTypes';

/** The list that holds a conversation: the toolkit's on the phone, one of our own in the browser. */
export type ConversationList = <Item>(props: ConversationListProps<Item>) => ReactNode;

export type HapticKind =
  | 'impactHeavy'
  | 'impactLight'
  | 'impactMedium'
  | 'notificationError'
  | 'notificationSuccess'
  | 'notificationWarning'
  | 'selection';

export interface PickImageOptions {
  /** The most files that the user may pick at once. */
  maxNumberOfFiles?: number;
}

export interface TakePhotoOptions {
  compressImageQuality?: number;
  mediaType?: 'image' | 'video' | 'mixed';
}

export interface CompressImageOptions {
  compressImageQuality: number;
  height: number;
  uri: string;
  width: number;
}

export interface PickRefusal {
  cancelled: true;
  /** The permission was denied for good: only the phone's settings can grant it. */
  askToOpenSettings?: boolean;
}

export type PickResult = { cancelled: false; assets: PickedFile[] } | PickRefusal;
export type CaptureResult = (PickedFile & { cancelled: false }) | PickRefusal;

export interface PhotoPage {
  assets: PickedFile[];
  endCursor?: string;
  hasNextPage: boolean;
  iOSLimited: boolean;
}

/** An `AbortSignal`, or an older object that has only `onabort`. */
export interface UploadSignal extends Partial<Pick<EventTarget, 'addEventListener' | 'removeEventListener'>> {
  readonly aborted: boolean;
  onabort?: ((event: Event) => void) | null;
}

export interface NativeMultipartRequest {
  headers: Record<string, string>;
  method: string;
  onProgress?: (progress: { loaded: number; total?: number }) => void;
  parts: NativeMultipartPart[];
  /** Handed to the native side unread. */
  progress?: Record<string, unknown>;
  signal?: UploadSignal;
  timeoutMs?: number;
  url: string;
}

export interface NativeMultipartResponse {
  body: string;
  headers?: Record<string, string>;
  status: number;
  statusText?: string;
}

export interface NativeShimmerViewProps extends ViewProps {
  baseColor?: string;
  duration?: number;
  enabled?: boolean;
  gradientColor?: string;
}

/** A member is null where the phone lacks the service: ask its probe, or test it, before calling. */
export interface NativeHandlerTable {
  Audio: AudioHandler | null;
  compressImage: (options: CompressImageOptions) => Promise<string>;
  deleteFile: ((file: { uri: string }) => Promise<boolean>) | null;
  FlatList: ConversationList;
  getLocalAssetUri: ((assetId: string) => Promise<string | undefined>) | null;
  getPhotos: ((page: { after?: string; first: number }) => Promise<PhotoPage>) | null;
  iOS14RefreshGallerySelection: (() => Promise<void>) | null;
  multipartUpload: ((request: NativeMultipartRequest) => Promise<NativeMultipartResponse>) | null;
  NativeShimmerView: ComponentType<NativeShimmerViewProps> | null;
  oniOS14GalleryLibrarySelectionChange: ((onChange: () => void) => { unsubscribe: () => void }) | null;
  PerfText: ComponentType<TextProps> | null;
  pickDocument: (() => Promise<PickResult>) | null;
  pickImage: ((options?: PickImageOptions) => Promise<PickResult>) | null;
  saveFile: ((file: { fileName: string; fromUrl: string }) => Promise<string>) | null;
  /** Names the adapters that registered the handlers. */
  SDK: string;
  setClipboardString:
    | ((text: string, outcome?: { onFailure?: (error: unknown) => void; onSuccess?: () => void }) => void)
    | null;
  shareImage: ((image: { type?: string; url: string }) => Promise<unknown>) | null;
  Sound: SoundHandler | null;
  takePhoto: ((options: TakePhotoOptions) => Promise<CaptureResult>) | null;
  triggerHaptic: ((kind: HapticKind) => void) | null;
  Video: ComponentType<VideoProps> | null;
}
