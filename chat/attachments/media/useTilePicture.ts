import { useEffect, useState } from 'react';
import type { ImageErrorEvent } from 'react-native';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useLoadingImage } from '../../root/state-hooks/useLoadingImage';

// Longer than a cached picture takes, and than a row lives that is flung past.
const SHIMMER_AFTER_MS = 150;
const MOST_REMEMBERED = 500;

// Outlives the rows, which are mounted again whenever they are scrolled back to.
const loadedLately = new Set<string>();

function remember(uri: string) {
  loadedLately.delete(uri);
  loadedLately.add(uri);
  const [oldest] = loadedLately;
  if (oldest && loadedLately.size > MOST_REMEMBERED) loadedLately.delete(oldest);
}

/** The load state of a tile's picture. Until an own upload has come back from the service, its file stands in. */
export function useTilePicture(uri: string) {
  const { uploadManager } = useChatContext().client;
  const { isLoadingImage, isLoadingImageError, onReloadImage, setLoadingImage, setLoadingImageError } =
    useLoadingImage();
  const [loadedUri, setLoadedUri] = useState(loadedLately.has(uri) ? uri : undefined);
  const isLoaded = loadedUri === uri;
  const [unreadable, setUnreadable] = useState<string>();
  const localCopy = isLoaded ? undefined : uploadManager.localCopyOf(uri);
  const standIn = localCopy === unreadable ? undefined : localCopy;

  useEffect(() => {
    // Also for a loaded picture: a reused row may have shown a failed one in between.
    setLoadingImageError(false);
    if (!uri || isLoaded) return;
    const timer = setTimeout(() => setLoadingImage(true), SHIMMER_AFTER_MS);
    return () => clearTimeout(timer);
  }, [isLoaded, setLoadingImage, setLoadingImageError, uri]);

  return {
    hasFailed: isLoadingImageError,
    // The timer can still fire between the load and the draw that follows it.
    isLoading: isLoadingImage && !isLoaded && !isLoadingImageError && !standIn,
    onError({ nativeEvent }: ImageErrorEvent) {
      console.warn(nativeEvent.error);
      setLoadingImageError(true);
    },
    onLoad() {
      remember(uri);
      setLoadedUri(uri);
      setLoadingImage(false);
    },
    onReloadImage,
    onStandInError: () => setUnreadable(standIn),
    standIn,
  };
}
