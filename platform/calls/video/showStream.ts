import { reportSize } from './sizes';

/** Plays a stream in a browser's element and reports its size. Muted, it may play untouched. Returns the undo. */
export function showStream(element: HTMLVideoElement, stream: MediaStream): () => void {
  element.onresize = () => reportSize(stream, { width: element.videoWidth, height: element.videoHeight });
  Object.assign(element, { muted: true, playsInline: true, autoplay: true, srcObject: stream });
  // Chromium paints over the last picture when the other phone is gone, and the tile stays for a moment.
  const [track] = stream.getVideoTracks();
  const keepPicture = () => element.pause();
  track?.addEventListener('ended', keepPicture);
  return () => {
    track?.removeEventListener('ended', keepPicture);
    element.onresize = null;
    element.srcObject = null;
  };
}
