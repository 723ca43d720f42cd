import { useEffect, useRef } from 'react';
import { useWindowDimensions } from 'react-native';
import { type MediaStreamTrack as PhoneTrack, RTCView } from 'react-native-webrtc';
import { addressOfStream } from './addressOfStream';
import { reportSize } from './sizes';
import type { VideoSize, VideoViewProps } from './types';

const isOwn = (stream: MediaStream) =>
  stream.getVideoTracks().some((track) => !(track as unknown as PhoneTrack).remote);

/**
 * Reports the size of what is drawn. The library tells a frame's size as the camera took it, before it is turned: wide,
 * however the phone is held. An own picture stands as the window does; how another's phone is held cannot be known.
 */
function useSizeReport(stream: MediaStream) {
  const { height, width } = useWindowDimensions();
  const isUpright = height > width;
  const frame = useRef<VideoSize>(undefined);

  function report() {
    const { current } = frame;
    if (!current) return;
    const [short, long] = [Math.min(current.width, current.height), Math.max(current.width, current.height)];
    const turned = isUpright ? { width: short, height: long } : { width: long, height: short };
    reportSize(stream, isOwn(stream) ? turned : current);
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: only a turn of the phone reports a known size anew
  useEffect(report, [isUpright]);

  return (size: VideoSize) => {
    frame.current = size;
    report();
  };
}

export function VideoView({ stream, objectFit = 'contain', onPicture, ...props }: VideoViewProps) {
  const report = useSizeReport(stream);
  return (
    <RTCView
      {...props}
      objectFit={objectFit}
      streamURL={addressOfStream(stream)}
      onDimensionsChange={({ nativeEvent }) => {
        report(nativeEvent);
        onPicture?.();
      }}
    />
  );
}
