import { useCallback, useState } from 'react';
import { useChatContext } from '../contexts/ChatContext';
import { useNetworkReturn } from './useNetworkReturn';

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
  useNetworkReturn(client, isLoadingImageError, onReloadImage);

  return { isLoadingImage, isLoadingImageError, onReloadImage, setLoadingImage, setLoadingImageError };
}
