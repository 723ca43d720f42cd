import { type MediaStream as PhoneStream, RTCView } from 'react-native-webrtc';
import { reportSize } from './sizes';
import type { VideoViewProps } from './types';

export function VideoView({ stream, objectFit = 'contain', ...props }: VideoViewProps) {
  return (
    <RTCView
      {...props}
      objectFit={objectFit}
      streamURL={(stream as unknown as PhoneStream).toURL()}
      onDimensionsChange={({ nativeEvent }) => reportSize(stream, nativeEvent)}
    />
  );
}
