/*
 * Tracks the mounted layers of portal hosts in order of registration and tells a view whether its
 * layer is the top one. A layer registers its id and passes it down through the context, where
 * views read it. The function returned by the registration must be called when the layer goes.
 */
import { createContext, useContext } from 'react';
import { StateStore } from '../../../clients/chat';
import { useStateStore } from '../useStateStore';
import { abandonOverlay } from './overlayStore';

/** The portal hosts of the top layer. */
export const OVERLAY_HOSTS = { bottom: 'bottom-item', message: 'message-overlay', top: 'top-item' };

interface HostLayers {
  hostLayerIds: string[];
}

const hostLayers = new StateStore<HostLayers>({ hostLayerIds: [] });
let createdLayers = 0;

export const createOverlayHostLayerId = () => `overlay-host-layer-${createdLayers++}`;

/** The layer registered last is the top one. With the last layer the overlay goes too. */
export function registerOverlayHostLayer(id: string) {
  hostLayers.next({ hostLayerIds: [...hostLayers.getLatestValue().hostLayerIds, id] });
  return () => {
    // Filtering by id lets layers leave in any order; the top changes only if the last one left.
    const hostLayerIds = hostLayers.getLatestValue().hostLayerIds.filter((other) => other !== id);
    hostLayers.next({ hostLayerIds });
    if (hostLayerIds.length === 0) abandonOverlay();
  };
}

const selectTop = ({ hostLayerIds }: HostLayers) => ({ top: hostLayerIds.at(-1) });

export function useIsTopOverlayHostLayer(id?: string) {
  const { top } = useStateStore(hostLayers, selectTop);
  // A view outside any layer counts as being on top, and so does every view while no layer is
  // registered.
  return id === undefined || top === undefined || top === id;
}

export const OverlayHostLayerContext = createContext<string | undefined>(undefined);
export const useOverlayHostLayerId = () => useContext(OverlayHostLayerContext);
