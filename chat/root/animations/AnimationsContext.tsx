/*
 * Hands the layout transition of each screen area down through a context. A provider lays its
 * overrides over the value from above and passes the result on, so nested providers add up. Merged
 * values are kept outside the components, where separate providers with the same inputs share
 * them.
 */
import { type PropsWithChildren, useContext, useState } from 'react';
import { createScopedContext } from '../contexts/scopedContext';
import { transitions } from './transitions';
import type { LayoutTransition } from './types';

/**
 * The keys here define the areas: the type and `noTransitions` are both derived from them, so a
 * new area needs an entry only here.
 */
const defaultTransitions = {
  attachmentUploadPreviews: { layout: transitions.layout200 },
  composer: { layout: transitions.layout200 },
  composerContent: { layout: transitions.layout200 },
  messageList: { layout: transitions.layout200 },
  notificationList: { layout: transitions.layout200 },
  pollComposer: { layout: transitions.layout200 },
  pollComposerOption: { layout: transitions.springLayout200 },
  scrollToBottomButton: { layout: transitions.layout200 },
  suggestionList: { layout: transitions.layout200 },
  suggestionListContent: { layout: transitions.layout200 },
};

type AreaTransitions = Record<keyof typeof defaultTransitions, { layout?: LayoutTransition }>;

export interface AnimationsContextValue {
  transitions: AreaTransitions;
}

export interface AnimationOverrides {
  /** An area that is given nothing has no transition. */
  transitions?: Partial<AreaTransitions>;
}

export const DEFAULT_ANIMATIONS: AnimationsContextValue = { transitions: defaultTransitions };

/**
 * It names every area, so given as overrides it switches off whatever was set above it.
 */
export const noTransitions: AnimationsContextValue = {
  transitions: Object.fromEntries(
    Object.keys(defaultTransitions).map((area) => [area, { layout: undefined }]),
  ) as AreaTransitions,
};

/**
 * Keyed first by the value above, then by the overrides, both by identity: an equal but newly
 * written record is merged anew. Weak keys let unused records be collected.
 */
const merges = new WeakMap<AnimationsContextValue, WeakMap<AnimationOverrides, AnimationsContextValue>>();

/** The areas of `overrides` win, empty ones included. The same two records always give the identical result. */
function mergeAnimations(above: AnimationsContextValue, overrides: AnimationOverrides) {
  const known = merges.get(above) ?? new WeakMap<AnimationOverrides, AnimationsContextValue>();
  // An area given as undefined becomes an empty record, so `{ messageList: undefined }` gives `{
  // messageList: {} }` and reading its `layout` does not throw.
  const own = Object.entries(overrides.transitions ?? {}).map(([area, named]) => [area, named ?? {}]);
  const merged = known.get(overrides) ?? {
    transitions: { ...above.transitions, ...Object.fromEntries(own) },
  };
  merges.set(above, known.set(overrides, merged));
  return merged;
}

const AnimationsContext = createScopedContext('AnimationsContext', DEFAULT_ANIMATIONS);

export const useAnimationsContext = () => useContext(AnimationsContext);

/** Changes or switches off the layout transitions below it. `overrides` is read once, at the first draw. */
export function WithAnimations({
  overrides,
  children,
}: PropsWithChildren<{ overrides: AnimationOverrides }>) {
  const above = useAnimationsContext();
  // The value from above is fixed at the first draw too, so a later change there does not get
  // through.
  const [value] = useState(() => mergeAnimations(above, overrides));
  return <AnimationsContext value={value}>{children}</AnimationsContext>;
}
