import { useCallback, useEffect, useState } from 'react';
import { useChatContext } from '../contexts/ChatContext';

/** The load state of a remote picture. A failed one is loaded again when the network comes back. */
export function useLoadingImage() {
  const { client } = useChatContext();
  const [isLoadingImage, setLoadingImage] = useState(false);
  const [isLoadingImageError, setLoadingImageError] = useState(false);

  const onReloadImage = useCallback(() => {
    setLoadingImage(true);
    setLoadingImageError(false);
  }, []);

  // Only failed pictures listen, so a change of network redraws none of the others.
  useEffect(() => {
    if (!isLoadingImageError) return;
    const network = client.networkConnection.state;
    let wasOnline = network.getLatestValue().isOnline;
    return network.subscribe(({ isOnline }) => {
      if (isOnline && !wasOnline) onReloadImage();
      wasOnline = isOnline;
    });
  }, [client, isLoadingImageError, onReloadImage]);

  return { isLoadingImage, isLoadingImageError, onReloadImage, setLoadingImage, setLoadingImageError };
}
