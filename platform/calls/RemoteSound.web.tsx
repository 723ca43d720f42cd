import { useEffect, useRef } from 'react';
import { playWhenAllowed } from './playWhenAllowed';
import type { RemoteSoundProps } from './types';

/** Sound has an element of its own: it must go on when the person's tile shows no picture or is scrolled away. */
export function RemoteSound({ stream, muted }: RemoteSoundProps) {
  const ref = useRef<HTMLAudioElement>(null);
  useEffect(() => {
    const element = ref.current;
    if (!element) return;
    const shown = new AbortController();
    element.srcObject = stream;
    playWhenAllowed(element, shown.signal).catch((error) => console.warn('A voice cannot be played.', error));
    return () => {
      shown.abort();
      element.srcObject = null;
    };
  }, [stream]);
  return <audio ref={ref} muted={muted} />;
}
