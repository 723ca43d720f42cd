/*
 * Connects a native video view with the player that belongs to its asset. Playback state flows
 * from the player's store into the view's props, and the view's events flow back as duration,
 * position, stop, pause and failure. The player is bound after mounting and let go on unmounting.
 * Autoplay starts it when its slide becomes the current one.
 */
import { useEffect, useRef, useState } from 'react';
import type { NativeVideoPlayer } from '../../../../platform';
import { defaultHandlePlaybackStarted, markPlayedMessage } from '../../../root/audio/markPlayed';
import { ONE_SECOND_IN_MILLISECONDS } from '../../../root/constants';
import { useChatConfigContext } from '../../../root/contexts/ChatConfigContext';
import type { PlaybackStatus, VideoProps } from '../../../root/native/mediaTypes';
import { NativeHandlers } from '../../../root/native/NativeHandlers';
import { useStateStore } from '../../../root/useStateStore';
import { getUrlOfImageAttachment } from '../../media/getUrlOfImageAttachment';
import type { GalleryVideoPlayerState } from '../GalleryVideoPlayer';
import { useImageGalleryContext, useImageGalleryVideoPlayer } from '../ImageGalleryContext';
import type { ImageGalleryAsset } from '../ImageGalleryStateStore';
import { useIsWithin } from './Slide';

const selectPlayback = ({ currentPlaybackRate, hasFailed, isPlaying }: GalleryVideoPlayerState) => ({
  hasFailed,
  isPlaying,
  rate: currentPlaybackRate,
});

function usePlayerOf(id: string, { messageId, uri }: ImageGalleryAsset) {
  const { options, state } = useImageGalleryContext().imageGalleryStateStore;
  const handlePlaybackStarted = useChatConfigContext().handlePlaybackStarted ?? defaultHandlePlaybackStarted;

  // The message is looked up when playback starts, not when the slide renders, so the latest
  // loaded messages count. It reads the player declared below, so it must not be called before
  // that hook has returned.
  function onPlaybackStarted(): boolean {
    const { channel, messages } = state.getLatestValue();
    const message = messages.find((held) => held.id === messageId);
    const attachment = message?.attachments?.find(
      (held) => getUrlOfImageAttachment(held, options.giphyVersion) === uri,
    );
    // Without the message or its attachment there is nothing to hand over, so the configured
    // handler is not asked and nothing is marked as played here.
    if (!message || !attachment) return true;
    const markPlayed = () => markPlayedMessage(channel, messageId);
    return handlePlaybackStarted({ attachment, markPlayed, message, player });
  }

  const player = useImageGalleryVideoPlayer({ id, onPlaybackStarted });
  return player;
}

/** Binds a video view to its asset's player for as long as the calling view is mounted. */
export function useVideoSlide(id: string, photo: ImageGalleryAsset, index: number) {
  const player = usePlayerOf(id, photo);
  const { hasFailed, isPlaying, rate } = useStateStore(player.state, selectPlayback);
  // It starts as true so that the spinner shows until the view reports that it has loaded.
  const [isWaiting, setWaiting] = useState(true);
  const videoRef = useRef<NativeVideoPlayer>(null);

  useEffect(() => {
    // An effect runs after the view is mounted, so the ref is already filled here.
    if (NativeHandlers.Video) player.initPlayer({ playerRef: videoRef.current });
    return () => player.onRemove();
  }, [player]);

  const { autoPlayVideo } = useImageGalleryContext();
  const isCurrent = useIsWithin(0, index);
  useEffect(() => {
    // This effect must stay below the binding one: effects run in order, so the player has its
    // view before it is told to play.
    if (autoPlayVideo && isCurrent) player.play();
  }, [autoPlayVideo, isCurrent, player]);

  /** From a view of an app's own that reports records in place of the single events. */
  function onPlaybackStatusUpdate(status: PlaybackStatus) {
    // A record that is not loaded counts as waiting too, and that includes one that carries an
    // error.
    setWaiting(!status.isLoaded || status.isBuffering);
    if (status.isLoaded) {
      player.duration = status.durationMillis;
      // Records of a paused view leave the player's position as it was.
      if (status.isPlaying) player.position = status.positionMillis;
      // A looping view finishes each round without having ended, so it is not stopped.
      if (status.didJustFinish && !status.isLooping) player.stop();
    } else if (status.error) {
      console.error(`Encountered a fatal error during playback: ${status.error}`);
      player.fail();
    }
  }

  const video: VideoProps = {
    onBuffer: ({ isBuffering }) => setWaiting(isBuffering),
    onEnd: () => player.stop(),
    onError: () => player.fail(),
    onLoad({ duration }) {
      setWaiting(false);
      // The view reports seconds while the player keeps milliseconds: 2.5 becomes 2500.
      player.duration = duration * ONE_SECOND_IN_MILLISECONDS;
    },
    onLoadStart: () => setWaiting(true),
    onPause: () => player.pause(),
    onPlaybackStatusUpdate,
    onProgress({ currentTime }) {
      player.position = currentTime * ONE_SECOND_IN_MILLISECONDS;
    },
    paused: !isPlaying,
    rate,
    repeat: true,
    resizeMode: 'contain',
    testID: 'video-player',
    uri: photo.uri,
    videoRef,
  };
  return { hasFailed, isWaiting, video };
}
