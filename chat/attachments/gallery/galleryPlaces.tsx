import { useEffect } from 'react';
import { useOverlayContext } from '../../root/contexts/OverlayContext';
import { useStateStore } from '../../root/useStateStore';
import { ImageGallery } from './ImageGallery';
import { useImageGalleryContext } from './ImageGalleryContext';

const selectIsInModal = ({ isInModal }: { isInModal: boolean }) => isInModal;

/** The open gallery above the app's screens, unless a modal shows it. */
export function RootImageGallery() {
  const { overlay, overlayOpacity } = useOverlayContext();
  const isInModal = useStateStore(useImageGalleryContext().imageGalleryStateStore.place, selectIsInModal);
  return overlay === 'gallery' && !isInModal ? <ImageGallery overlayOpacity={overlayOpacity} /> : null;
}

/** A modal covers the root's gallery, so one that opens pictures draws this. The gallery closes with it. */
export function ModalImageGallery() {
  const { overlay, overlayOpacity, setOverlay } = useOverlayContext();
  const { place } = useImageGalleryContext().imageGalleryStateStore;
  useEffect(() => {
    place.next({ isInModal: true });
    return () => {
      setOverlay('none');
      place.next({ isInModal: false });
    };
  }, [place, setOverlay]);
  return overlay === 'gallery' ? <ImageGallery overlayOpacity={overlayOpacity} /> : null;
}
