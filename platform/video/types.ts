import type { Ref } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

/** What the phone's player and a browser's video element have in common. */
export interface NativeVideoPlayer {
  /** In seconds. */
  currentTime: number;
  pause(): void;
  /** A browser answers with a promise, and may refuse. */
  play(): unknown;
  playbackRate: number;
}

/** Times are in seconds. */
export interface VideoPlayerViewProps {
  onBuffer?: (state: { isBuffering: boolean }) => void;
  /** The video has started again from its beginning by then. */
  onEnd?: () => void;
  /** The video cannot be fetched, or there is no decoder for its picture. */
  onError?: () => void;
  /** Also after each stall. */
  onLoad?: (loaded: { duration: number }) => void;
  onLoadStart?: () => void;
  /** Also when the system paused it: headphones were pulled, or another app plays. */
  onPause?: () => void;
  onProgress?: (progress: { currentTime: number; seekableDuration?: number }) => void;
  resizeMode?: 'contain';
  style?: StyleProp<ViewStyle>;
  testID?: string;
  uri: string;
  /** Receives the player, through which the video is played, paused and moved. */
  videoRef?: Ref<NativeVideoPlayer>;
}
