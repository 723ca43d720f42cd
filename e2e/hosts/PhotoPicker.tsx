import { useState } from 'react';
import { registerNativeHandlers } from '../../chat';
import { makePhotoLibrary } from '../../clients/chat/testing';
import { pictures } from '../../platform';
import Conversation from './Conversation';
import type { HostProps } from './shell/signIn';

const library = makePhotoLibrary(5000);

/** The server reads no bitmaps, so every asset becomes a real JPEG. */
async function getPhotos(query: { after?: string; first: number }) {
  const page = await library(query);
  const photos = page.assets.filter(({ thumb_url }) => !thumb_url);
  const assets = photos.map(async (photo) => ({ ...photo, uri: await pictures.jpeg(photo.uri, 0.8) }));
  return { ...page, assets: await Promise.all(assets) };
}

/** The chat `cid` on a phone that has a photo library. */
export default function PhotoPicker(props: HostProps) {
  useState(() =>
    registerNativeHandlers({
      getPhotos,
      iOS14RefreshGallerySelection: async () => {},
      oniOS14GalleryLibrarySelectionChange: () => ({ unsubscribe() {} }),
    }),
  );
  return <Conversation {...props} />;
}
