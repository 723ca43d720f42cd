import type { HostInstance } from 'react-native';
import { makeMutable } from 'react-native-reanimated';
import {
  type ChatChannel,
  type ChatEvent,
  FileTypes,
  getUrlWithoutParams,
  isImageAttachment,
  isVideoAttachment,
  type Message,
  StateStore,
} from '../../../clients/chat';
import { onAudioInterrupted } from '../../root/audio/interruptAudio';
import { getUrlOfImageAttachment } from '../media/getUrlOfImageAttachment';
import { VideoPlayerPool } from './GalleryVideoPlayer';

export interface ImageGalleryOptions {
  /** A video starts as soon as it is the one shown. */
  autoPlayVideo?: boolean;
  /** The rendition of animated images. */
  giphyVersion?: string;
  numberOfImageGalleryGridColumns?: number;
}

export interface ImageGalleryAsset {
  created_at: Message['created_at'];
  id: string;
  messageId: string;
  mime_type?: string;
  original_height?: number;
  original_width?: number;
  /** A video's still, or the small copy of a picture that the pressed tile has loaded already. */
  thumb_url?: string;
  type: string;
  uri: string;
  user?: { id: string; name?: string };
}

export interface ImageGalleryState {
  assets: ImageGalleryAsset[];
  channel?: ChatChannel;
  currentIndex: number;
  messages: Message[];
}

export interface OpenImageGalleryOptions {
  channel: ChatChannel;
  messages: Message[];
  /** Gets the focus back when the gallery closes. */
  requesterNode?: HostInstance | null;
  /** The address of the picture or video to show first, in any size. */
  selectedAttachmentUrl: string;
}

const EMPTY: ImageGalleryState = { assets: [], currentIndex: 0, messages: [] };

function assetsOf({ attachments = [], created_at, id: messageId, user }: Message, giphyVersion?: string) {
  return attachments.flatMap((attachment, position): ImageGalleryAsset[] => {
    const uri = getUrlOfImageAttachment(attachment, giphyVersion);
    const isVideo = isVideoAttachment(attachment);
    if (!uri || !(isVideo || isImageAttachment(attachment))) return [];
    const { custom, original_height, original_width, thumb_url } = attachment;
    return [
      {
        created_at,
        id: `${messageId}-${position}`,
        messageId,
        mime_type: custom?.mime_type,
        original_height,
        original_width,
        thumb_url,
        type: isVideo ? FileTypes.Video : FileTypes.Image,
        uri,
        user: user && { id: user.id, name: user.name },
      },
    ];
  });
}

function indexOfUrl(assets: ImageGalleryAsset[], url: string) {
  const exact = assets.findIndex(({ uri }) => uri === url);
  if (exact >= 0) return exact;
  return assets.findIndex(({ uri }) => getUrlWithoutParams(uri) === getUrlWithoutParams(url));
}

/** What the full-screen gallery shows. Fill it with `openImageGallery`, then set the overlay to "gallery". */
export class ImageGalleryStateStore {
  readonly state = new StateStore(EMPTY);
  /** The state's `currentIndex`, for the interface thread. */
  readonly currentIndexShared = makeMutable(0);
  /** Whether a modal draws the gallery in place of the root. */
  readonly place = new StateStore({ isInModal: false });
  readonly videoPlayerPool = new VideoPlayerPool();
  requesterNode: HostInstance | null = null;

  constructor(readonly options: ImageGalleryOptions = {}) {}

  get assets() {
    return this.state.getLatestValue().assets;
  }

  get currentIndex() {
    return this.state.getLatestValue().currentIndex;
  }

  /** An index beyond either end selects the asset at that end. */
  set currentIndex(currentIndex: number) {
    this.publish({ ...this.state.getLatestValue(), currentIndex });
  }

  openImageGallery({ channel, messages, requesterNode, selectedAttachmentUrl }: OpenImageGalleryOptions) {
    const assets = this.assetsOf(messages);
    const currentIndex = indexOfUrl(assets, selectedAttachmentUrl);
    const selected = assets[currentIndex];
    if (selected?.type === FileTypes.Image && selected.uri !== selectedAttachmentUrl)
      selected.thumb_url = selectedAttachmentUrl;
    this.requesterNode = requesterNode ?? null;
    this.publish({ assets, channel, currentIndex, messages });
  }

  clear() {
    this.publish(EMPTY);
  }

  /** Follows the messages on show, so that what is deleted meanwhile goes. Returns the undo. */
  registerSubscriptions() {
    let ofChannel: { unsubscribe(): void } | undefined;
    const stopFollowing = this.state.subscribeWithSelector(
      ({ channel }) => channel,
      (channel) => {
        ofChannel?.unsubscribe();
        ofChannel = channel?.on('all', (event) => this.follow(event));
      },
    );
    const stopListening = onAudioInterrupted(() => this.videoPlayerPool.pauseAll());
    return () => {
      stopFollowing();
      stopListening();
      ofChannel?.unsubscribe();
    };
  }

  private follow(event: ChatEvent) {
    if (event.type === 'channel.removed') this.changeMessages(() => []);
    if (event.type === 'message.removed')
      this.changeMessages((held) => (event.message_ids.includes(held.id) ? [] : [held]));
    if (event.type === 'message.updated' || event.type === 'message.new') {
      const replacement = event.message.type === 'deleted' ? [] : [event.message];
      this.changeMessages((held) => (held.id === event.message.id ? replacement : [held]));
    }
  }

  /** The asset on show stays on show. If it goes, the one that moves into its place follows. */
  private changeMessages(change: (message: Message) => Message[]) {
    const before = this.state.getLatestValue();
    const messages = before.messages.flatMap(change);
    if (before.messages.every((message, index) => message === messages[index])) return;

    const assets = this.assetsOf(messages);
    const earlier = new Set(before.assets.slice(0, before.currentIndex).map(({ id }) => id));
    const place = assets.filter(({ id }) => earlier.has(id)).length;
    const onShow = before.assets[before.currentIndex];
    const isOnShow = (index: number) =>
      assets[index]?.messageId === onShow?.messageId && assets[index]?.uri === onShow?.uri;
    // An edit that takes a picture out of its message moves the later ones up.
    const currentIndex = [place, ...assets.keys()].find(isOnShow) ?? place;
    this.publish({ ...before, assets, currentIndex, messages });
  }

  private assetsOf(messages: Message[]) {
    return messages.flatMap((message) => assetsOf(message, this.options.giphyVersion));
  }

  private publish(next: ImageGalleryState) {
    const currentIndex = Math.max(0, Math.min(next.currentIndex, next.assets.length - 1));
    // A video's neighbours stay mounted, and it would play on beside the window.
    if (next.assets[currentIndex]?.id !== this.assets[this.currentIndex]?.id) this.videoPlayerPool.pauseAll();
    this.currentIndexShared.set(currentIndex);
    this.state.next({ ...next, currentIndex });
  }
}
