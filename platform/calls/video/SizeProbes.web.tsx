import { showStream } from './showStream';

export const probeSize = (stream: MediaStream) => showStream(document.createElement('video'), stream);

/** A browser's probes need no place on the page. */
export function SizeProbes() {
  return null;
}
