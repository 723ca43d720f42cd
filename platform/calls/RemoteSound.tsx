import { useEffect } from 'react';
import type { MediaStreamTrack as PhoneTrack } from 'react-native-webrtc';
import type { RemoteSoundProps } from './types';

/** A phone plays whatever sound it receives, so only the volume is left to set. */
export function RemoteSound({ stream, muted }: RemoteSoundProps) {
  useEffect(() => {
    for (const track of stream.getAudioTracks()) (track as unknown as PhoneTrack)._setVolume(muted ? 0 : 1);
  }, [stream, muted]);
  return null;
}
