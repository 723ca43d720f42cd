import { useEffect } from 'react';
import { VideoView, type VideoViewProps } from '../../../platform';
import { useCall } from '../bindings/contexts';
import { useObservable } from '../bindings/useObservable';

export interface CameraPreviewProps extends Omit<VideoViewProps, 'stream'> {
  active: boolean;
}

/** Shows the call's own camera, with its facing and size: a phone cannot open one twice, and the join finds it open. */
export function CameraPreview({ active, ...look }: CameraPreviewProps) {
  const camera = useCall()?.camera;
  const stream = useObservable(camera?.state.mediaStream$, undefined);
  useEffect(() => (active ? camera?.hold() : undefined), [active, camera]);
  return active && stream ? <VideoView {...look} stream={stream} /> : null;
}
