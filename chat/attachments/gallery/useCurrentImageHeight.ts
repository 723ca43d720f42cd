/*
 * Keeps a shared value with the fitted height of the current gallery asset, starting from the
 * window's height. A store subscription recomputes it when the current asset changes, from the
 * asset's own measures or, for an image without them, from a lookup by address.
 */
import { useEffect } from 'react';
import { Image } from 'react-native';
import { useSharedValue } from 'react-native-reanimated';
import { FileTypes } from '../../../clients/chat';
import { fittedHeight } from './geometry';
import type { ImageGalleryStateStore } from './ImageGalleryStateStore';

interface CurrentImageHeightOptions {
  fullWindowHeight: number;
  fullWindowWidth: number;
  imageGalleryStateStore: ImageGalleryStateStore;
}

/** The height of the current asset when it is fitted into the window. */
export function useCurrentImageHeight({
  fullWindowHeight,
  fullWindowWidth,
  imageGalleryStateStore: { state },
}: CurrentImageHeightOptions) {
  const currentImageHeight = useSharedValue(fullWindowHeight);

  useEffect(() => {
    let requests = 0;
    const unsubscribe = state.subscribeWithSelector(
      ({ assets, currentIndex }) => assets[currentIndex],
      (asset) => {
        // Lookups may answer out of order. If a swipe raises the counter from 1 to 2, the late
        // answer to request 1 is dropped.
        const request = ++requests;
        const adopt = (width?: number, height?: number) => {
          if (request !== requests) return;
          const window = { height: fullWindowHeight, width: fullWindowWidth };
          currentImageHeight.set(fittedHeight({ height, width }, window));
        };
        const { original_height: height, original_width: width } = asset ?? {};
        if (asset?.type === FileTypes.Image && !(height && width))
          Image.getSize(asset.uri, adopt, () => adopt());
        else adopt(width, height);
      },
    );
    return () => {
      // Raising the counter also discards a lookup that is still pending when the window's size
      // changes or the gallery closes.
      requests++;
      unsubscribe();
    };
  }, [currentImageHeight, fullWindowHeight, fullWindowWidth, state]);

  return currentImageHeight;
}
