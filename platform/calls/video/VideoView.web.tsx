/*
 * Draws a stream in a video element that fills a styled view; showStream does the playing and the
 * size reports.
 */
import { useCallback } from 'react';
import { View } from 'react-native';
import { showStream } from './showStream';
import type { VideoViewProps } from './types';

const FILL = { position: 'absolute', width: '100%', height: '100%', pointerEvents: 'none' } as const;

export function VideoView({ stream, mirror, objectFit = 'contain', onPicture, style }: VideoViewProps) {
  // A new function makes React undo the old ref and run this one, so only another stream restarts
  // playback.
  const show = useCallback((element: HTMLVideoElement) => showStream(element, stream), [stream]);
  return (
    <View style={style}>
      <video
        ref={show}
        muted
        disablePictureInPicture
        onLoadedData={onPicture}
        style={{ ...FILL, objectFit, transform: mirror ? 'scaleX(-1)' : undefined }}
      />
    </View>
  );
}
