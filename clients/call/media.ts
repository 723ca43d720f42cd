/** The platform's WebRTC, in the browser's terms. A failure to open a device should be a sentence for people. */
export interface CallMedia {
  /** A connection that has once failed sends nothing any more, though it seems to recover. */
  losesFailedLinks?: boolean;
  createPeerConnection(configuration: RTCConfiguration): RTCPeerConnection;
  createStream(tracks: MediaStreamTrack[]): MediaStream;
  getUserMedia(constraints: MediaStreamConstraints): Promise<MediaStream>;
  getDisplayMedia(options: DisplayMediaStreamOptions): Promise<MediaStream>;
  /**
   * Frees what a phone holds natively for a stream. A received one goes before its connection closes, which disposes
   * of the tracks: a stream that still held them would do so a second time.
   */
  releaseStream?(stream: MediaStream): void;
}

let registered: CallMedia | undefined;

/** For every client that is given no media of its own. The kit calls it as it loads. */
export function setCallMedia(media: CallMedia): void {
  registered = media;
}

export function registeredMedia(): CallMedia {
  if (!registered) throw new Error('Calls do not work on this device.');
  return registered;
}
