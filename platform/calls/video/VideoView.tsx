import { RTCView } from 'react-native-webrtc';
import { addressOfStream } from './addressOfStream';
import { reportSize } from './sizes';
import type { VideoViewProps } from './types';

export function VideoView({ stream, objectFit = 'contain', onPicture, ...props }: VideoViewProps) {
  return (
    <RTCView
      {...props}
      objectFit={objectFit}
      streamURL={addressOfStream(stream)}
      onDimensionsChange={({ nativeEvent }) => {
        reportSize(stream, nativeEvent);
        onPicture?.();
      }}
    />
  );
}
