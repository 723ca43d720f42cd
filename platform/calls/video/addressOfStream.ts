import type { MediaStream as PhoneStream } from 'react-native-webrtc';

/** What native views and modules know a stream by. */
export const addressOfStream = (stream: MediaStream): string => (stream as unknown as PhoneStream).toURL();
