import { useEventListener } from 'expo';
import type { VideoPlayer } from 'expo-video';
import { useImperativeHandle } from 'react';
import { moduleOf } from '../optionalModules';
import type { VideoPlayerViewProps } from './types';

function setUp(player: VideoPlayer) {
  player.timeUpdateEventInterval = 0.5;
  player.bufferOptions = {
    maxBufferBytes: 6_000_000,
    minBufferForPlayback: 1,
    preferredForwardBufferDuration: 10,
  };
}

/** A video without controls of its own. */
export function VideoPlayerView(props: VideoPlayerViewProps) {
  const { onBuffer, onEnd, onError, onLoad, onLoadStart, onPause, onProgress } = props;
  const { useVideoPlayer, VideoView } = moduleOf('video');
  const player = useVideoPlayer(props.uri, setUp);
  useImperativeHandle(props.videoRef, () => player, [player]);

  useEventListener(player, 'statusChange', ({ oldStatus = 'idle', status }) => {
    if (status === 'error') onError?.();
    else if (status === 'loading' && oldStatus === 'idle') onLoadStart?.();
    else if (status === 'loading' && oldStatus === 'readyToPlay') onBuffer?.({ isBuffering: true });
    else if (status === 'readyToPlay') {
      onLoad?.({ duration: player.duration });
      onBuffer?.({ isBuffering: false });
    }
  });
  // Without a decoder for the picture, the player plays the sound alone and reports nothing.
  useEventListener(player, 'sourceLoad', ({ availableVideoTracks: tracks }) => {
    if (tracks.length > 0 && tracks.every(({ isSupported }) => isSupported === false)) onError?.();
  });
  // A stall does not count as playing either.
  useEventListener(player, 'playingChange', () => {
    if (!player.playing && player.status === 'readyToPlay') onPause?.();
  });
  useEventListener(player, 'playToEnd', () => {
    player.replay();
    onEnd?.();
  });
  useEventListener(player, 'timeUpdate', ({ currentTime }) =>
    onProgress?.({ currentTime, seekableDuration: player.duration }),
  );

  return (
    <VideoView
      contentFit={props.resizeMode}
      fullscreenOptions={{ enable: true }}
      nativeControls={false}
      player={player}
      style={props.style}
      // The default surface lies behind the window, and is neither clipped nor moved in step with its view.
      surfaceType="textureView"
      testID={props.testID}
    />
  );
}
