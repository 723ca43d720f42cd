import { type SyntheticEvent, useEffect, useImperativeHandle, useRef } from 'react';
import { View } from 'react-native';
import type { VideoPlayerViewProps } from './types';

type VideoEvent = SyntheticEvent<HTMLVideoElement>;

// WebKit learns the picture's size a moment after it has said that it is ready.
const PICTURE_WITHIN_MS = 2000;

// What a browser has recorded tells its length only once it has been played through.
const lengthOf = ({ duration }: HTMLVideoElement) => (Number.isFinite(duration) ? duration : 0);

export function VideoPlayerView(props: VideoPlayerViewProps) {
  const { onBuffer, onEnd, onError, onLoad, onLoadStart, onPause, onProgress, uri } = props;
  const element = useRef<HTMLVideoElement>(null);
  const patience = useRef<ReturnType<typeof setTimeout>>(undefined);
  useImperativeHandle(props.videoRef, () => element.current as HTMLVideoElement, []);

  useEffect(() => {
    const video = element.current;
    if (!video) return;
    video.src = uri;
    // Left alone, an element keeps its decoder and its download until it is collected.
    return () => {
      clearTimeout(patience.current);
      video.removeAttribute('src');
      video.load();
    };
  }, [uri]);

  function reportReady({ currentTarget: video }: VideoEvent) {
    onLoad?.({ duration: lengthOf(video) });
    onBuffer?.({ isBuffering: false });
  }

  // Without a decoder for the picture, a browser plays the sound alone and reports nothing.
  function lookForPicture({ currentTarget: video }: VideoEvent) {
    clearTimeout(patience.current);
    patience.current = setTimeout(() => video.videoWidth === 0 && onError?.(), PICTURE_WITHIN_MS);
  }

  function replay({ currentTarget: video }: VideoEvent) {
    video.currentTime = 0;
    // Pausing in `onEnd` rejects it.
    video.play().catch(() => {});
    onEnd?.();
  }

  return (
    <View style={props.style} testID={props.testID}>
      {/* biome-ignore lint/a11y/useMediaCaption: a family's videos have none */}
      <video
        onCanPlay={reportReady}
        onEnded={replay}
        onError={() => onError?.()}
        onLoadedData={lookForPicture}
        // Some browsers fetch no more than this before the first play.
        onLoadedMetadata={reportReady}
        onLoadStart={() => onLoadStart?.()}
        onPause={({ currentTarget: video }) => video.paused && !video.ended && onPause?.()}
        onTimeUpdate={({ currentTarget: video }) =>
          onProgress?.({ currentTime: video.currentTime, seekableDuration: lengthOf(video) })
        }
        onWaiting={() => onBuffer?.({ isBuffering: true })}
        playsInline
        preload="metadata"
        ref={element}
        style={{ height: '100%', objectFit: props.resizeMode, position: 'absolute', width: '100%' }}
      />
    </View>
  );
}
