import { useSyncExternalStore } from 'react';
import { StateStore } from '../../../clients/chat';
import type { OverlayRect } from '../contexts/MessageOverlayContexts';
import { useStateStore } from '../useStateStore';

export interface OverlayStoreState {
  /** The lifted message is on its way back. */
  closing: boolean;
  /** The closing-portal hosts whose content stays where it is. */
  closingPortalHostBlacklist: string[];
  /** Present while an overlay is open or closing. */
  id?: string;
  messageId?: string;
}

/** How rectangles reach a host layer's animations without a redraw. */
export interface OverlaySharedValueController {
  incrementCloseCorrectionY: (distance: number) => void;
  reset: () => void;
  resetCloseCorrectionY: () => void;
  setBottomH: (rect: OverlayRect) => void;
  setMessageH: (rect: OverlayRect) => void;
  setTopH: (rect: OverlayRect) => void;
}

export const overlayStore = new StateStore<OverlayStoreState>({
  closing: false,
  closingPortalHostBlacklist: [],
});

let controllers: OverlaySharedValueController[] = [];
const topController = () => controllers.at(-1);

export function registerOverlaySharedValueController(controller: OverlaySharedValueController) {
  controllers.push(controller);
  return () => {
    controllers = controllers.filter((other) => other !== controller);
  };
}

export const setOverlayMessageH = (rect: OverlayRect) => topController()?.setMessageH(rect);
export const setOverlayTopH = (rect: OverlayRect) => topController()?.setTopH(rect);
export const setOverlayBottomH = (rect: OverlayRect) => topController()?.setBottomH(rect);

/** Tells that the place to which the lifted message returns has moved down by this distance. */
export const bumpOverlayLayoutRevision = (distance = 0) =>
  topController()?.incrementCloseCorrectionY(distance);

/** Tells how far that place has moved down in all, when it could be measured. */
export function setOverlayCloseCorrection(distance: number) {
  topController()?.resetCloseCorrectionY();
  bumpOverlayLayoutRevision(distance);
}

const isOpen = () => overlayStore.getLatestValue().id !== undefined;

/** The lifted view's rectangle must have been given before. */
export function openOverlay(overlay: string | { id: string; messageId?: string }) {
  const { id, messageId } = typeof overlay === 'string' ? { id: overlay, messageId: undefined } : overlay;
  topController()?.resetCloseCorrectionY();
  overlayStore.partialNext({ closing: false, id, messageId });
}

export function closeOverlay() {
  if (!isOpen()) return;
  requestAnimationFrame(() => {
    if (isOpen()) overlayStore.partialNext({ closing: true });
  });
}

type Action = () => unknown;

let queue: Action[] = [];
const runningBatches = new Set<Action[]>();

/** Runs the action once the overlay is gone, after those chosen before it; at once when none is open. */
export function scheduleActionOnClose(action: Action) {
  if (isOpen()) queue.push(action);
  else action();
}

async function runQueue() {
  const batch = queue;
  queue = [];
  runningBatches.add(batch);
  for (const action of batch) {
    try {
      await action();
    } catch (error) {
      console.warn('A message overlay action failed after the overlay closed:', error);
    }
  }
  runningBatches.delete(batch);
}

/** Ends the overlay without any movement and runs what waited for that. */
export function finalizeCloseOverlay() {
  if (!isOpen()) return;
  overlayStore.partialNext({ closing: false, id: undefined, messageId: undefined });
  topController()?.reset();
  void runQueue();
}

/** Ends the overlay and drops what waited: it must not run in the session of whoever signs in next. */
export function abandonOverlay() {
  for (const batch of [queue, ...runningBatches]) batch.length = 0;
  finalizeCloseOverlay();
}

/** @public For whoever subscribes to the store without a view. */
export const activeIdSelector = ({ id }: OverlayStoreState) => ({ id });

const selectController = ({ closing, id, messageId }: OverlayStoreState) => ({ closing, id, messageId });
export const useOverlayController = () => useStateStore(overlayStore, selectController);

const subscribe = (onChange: () => void) => overlayStore.subscribe(onChange);

/** Lighter than `useStateStore`, for every row of a list. The selector must give a value that keeps its identity. */
const useOverlayValue = <T>(select: (state: OverlayStoreState) => T) =>
  useSyncExternalStore(subscribe, () => select(overlayStore.getLatestValue()));

const RESTING = { active: false, closing: false };
const LIFTED = { active: true, closing: false };
const RETURNING = { active: true, closing: true };

export const useIsOverlayActive = (overlayId: string) =>
  useOverlayValue(({ closing, id }) => {
    if (id !== overlayId) return RESTING;
    return closing ? RETURNING : LIFTED;
  });

export const useHasActiveId = () => useOverlayValue(({ id }) => id !== undefined);
export const useIsOverlayClosing = () => useOverlayValue(({ closing }) => closing);
export const useClosingPortalHostBlacklistState = () =>
  useOverlayValue(({ closingPortalHostBlacklist }) => closingPortalHostBlacklist);
