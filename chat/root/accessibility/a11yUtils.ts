import type { AccessibilityActionInfo, AccessibilityValue } from 'react-native';
import { clamp } from '../../../common';

/** Joins the texts among `parts`, so that a caller can pass `isMuted && label`. */
export const composeAccessibilityLabel = (...parts: unknown[]): string =>
  parts.filter((part) => typeof part === 'string' && part !== '').join(', ');

/** One action for each name: a later one takes the place of the earlier. */
export function mergeAccessibilityActions(
  ...lists: (readonly AccessibilityActionInfo[] | undefined)[]
): AccessibilityActionInfo[] {
  const actions = lists.flatMap((list) => list ?? []);
  return [...new Map(actions.map((action) => [action.name, action])).values()];
}

export function formatAccessibilityValue({
  max,
  min = 0,
  now,
  text,
}: AccessibilityValue & { max: number; now: number }): AccessibilityValue {
  return { max, min, now: clamp(now, min, max), ...(text ? { text } : {}) };
}
