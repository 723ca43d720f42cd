/*
 * Keeps the rectangles of views that may move to a portal host during a close, and the lists of
 * hosts that must not receive any. A view registers its rectangle under a host name and then asks
 * whether it should move. Both collections live in the module and work as stacks: the latest entry
 * counts, and when it leaves, the one before it takes over.
 */
import { useEffect } from 'react';
import { makeMutable, type SharedValue } from 'react-native-reanimated';
import { StateStore } from '../../../clients/chat';
import type { OverlayRect } from '../contexts/MessageOverlayContexts';
import { useStateStore } from '../useStateStore';
import { overlayStore, useClosingPortalHostBlacklistState, useIsOverlayClosing } from './overlayStore';

interface Registry {
  /** By host name; the last registration of a host is its current one. */
  layouts: Record<string, { id: string; layout: SharedValue<OverlayRect> }[]>;
}

const registry = new StateStore<Registry>({ layouts: {} });

/**
 * Counts across all hosts, so two views for the same host can be told apart.
 */
let createdRegistrations = 0;

export const createClosingPortalLayoutRegistrationId = () =>
  `closing-portal-layout-${createdRegistrations++}`;

/** Only a first registration redraws anything: later rectangles go straight to the slot's animated style. */
export function setClosingPortalLayout(hostName: string, id: string, rect: OverlayRect) {
  const { layouts } = registry.getLatestValue();
  const registrations = layouts[hostName] ?? [];
  const known = registrations.find((registration) => registration.id === id);
  // The shared value changes inside the unchanged store state, so subscribers of the store are not
  // notified.
  if (known) return known.layout.set(rect);
  registry.next({
    layouts: { ...layouts, [hostName]: [...registrations, { id, layout: makeMutable(rect) }] },
  });
}

export function clearClosingPortalLayout(hostName: string, id: string) {
  const { [hostName]: registrations, ...others } = registry.getLatestValue().layouts;
  // A view that was never measured has no registration to clear; nothing is published for it.
  if (!registrations) return;
  const rest = registrations.filter((registration) => registration.id !== id);
  // A host without registrations loses its key. With `[a, b]`, clearing `b` makes `a` current
  // again.
  registry.next({ layouts: rest.length ? { ...others, [hostName]: rest } : others });
}

const selectLayouts = ({ layouts }: Registry) => ({ layouts });
export const useClosingPortalLayouts = () => useStateStore(registry, selectLayouts).layouts;

export function useShouldTeleportToClosingPortal(hostName: string, id: string) {
  const closing = useIsOverlayClosing();
  const blacklist = useClosingPortalHostBlacklistState();
  const layouts = useClosingPortalLayouts();
  // Before its first measurement a view has no registration, so it stays in place: there would be
  // no rectangle to draw it at.
  return closing && !blacklist.includes(hostName) && layouts[hostName]?.at(-1)?.id === id;
}

let blacklists: string[][] = [];

function publishBlacklists(next: string[][]) {
  blacklists = next;
  overlayStore.partialNext({ closingPortalHostBlacklist: next.at(-1) ?? [] });
}

/** Keeps the content of these hosts in its place while an overlay closes. The latest caller's list holds. */
export function useClosingPortalHostBlacklist(hostNames: string[], enabled = true) {
  // An array written inline is new at each redraw and would restart the effect; its JSON text
  // compares by content.
  const distinctNames = JSON.stringify([...new Set(hostNames)]);
  useEffect(() => {
    if (!enabled) return;
    const own: string[] = JSON.parse(distinctNames);
    publishBlacklists([...blacklists, own]);
    // Removal goes by identity, so two callers with the same names don't take away each other's
    // list.
    return () => publishBlacklists(blacklists.filter((other) => other !== own));
  }, [distinctNames, enabled]);
}
