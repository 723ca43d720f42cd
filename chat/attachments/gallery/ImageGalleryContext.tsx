/*
 * Creates the gallery's store once per provider and shares it, with the options, through a
 * context. The hooks below read that context, so they must be called under the provider.
 * Components pick what they need from the state with a selector, and videos get their player from
 * the store's pool.
 */
import { type PropsWithChildren, useEffect, useMemo, useState } from 'react';
import {
  createScopedContext,
  useRequiredContext,
  withDocumentation,
} from '../../root/contexts/scopedContext';
import { useStateStore } from '../../root/useStateStore';
import type { GalleryVideoPlayerOptions } from './GalleryVideoPlayer';
import {
  type ImageGalleryOptions,
  type ImageGalleryState,
  ImageGalleryStateStore,
} from './ImageGalleryStateStore';

export interface ImageGalleryContextValue extends ImageGalleryOptions {
  imageGalleryStateStore: ImageGalleryStateStore;
}

const MISSING = withDocumentation(
  'The useImageGalleryContext hook was called outside the ImageGalleryContext Provider. Make sure you have configured OverlayProvider component correctly',
);

export const ImageGalleryContext = createScopedContext<ImageGalleryContextValue>('ImageGalleryContext');
export const useImageGalleryContext = () => useRequiredContext(ImageGalleryContext, MISSING);

/** Owns the gallery's store, which takes its options from the first `value` only. */
export function ImageGalleryProvider({
  children,
  value,
}: PropsWithChildren<{ value?: ImageGalleryOptions }>) {
  const [imageGalleryStateStore] = useState(() => new ImageGalleryStateStore(value));
  // registerSubscriptions returns its undo, which the effect passes on, so following the channel
  // and audio interruptions ends with the provider.
  useEffect(() => imageGalleryStateStore.registerSubscriptions(), [imageGalleryStateStore]);
  // Unlike the store, the context follows later values. A caller that builds a new value object on
  // each draw also renews the context each time.
  const context = useMemo(
    () => ({ autoPlayVideo: undefined, imageGalleryStateStore, ...value }),
    [imageGalleryStateStore, value],
  );
  return <ImageGalleryContext value={context}>{children}</ImageGalleryContext>;
}

export function useImageGalleryState<Picked>(selector: (state: ImageGalleryState) => Picked) {
  return useStateStore(useImageGalleryContext().imageGalleryStateStore.state, selector);
}

/** The one player of a gallery's video. */
export function useImageGalleryVideoPlayer(options: GalleryVideoPlayerOptions) {
  return useImageGalleryContext().imageGalleryStateStore.videoPlayerPool.getOrAddPlayer(options);
}

/**
 * In an empty gallery the asset is undefined, with count and index both 0.
 */
export const selectCurrent = ({ assets, currentIndex }: ImageGalleryState) => ({
  asset: assets[currentIndex],
  count: assets.length,
  index: currentIndex,
});
