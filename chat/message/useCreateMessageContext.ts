import { useRef } from 'react';
import { useAccessibilityContext } from '../root/accessibility/AccessibilityContext';
import type { MessageContextValue } from '../root/contexts/MessageContext';
import { isAlike } from '../root/steadyInputs';

type Field = keyof MessageContextValue;

const COMPARED_BY_IDENTITY: Field[] = ['goToMessage', 'groupStyles', 'unregisterMessageOverlayTarget'];

function drawsTheSame(field: Field, held: unknown, next: unknown) {
  if (held === next) return true;
  if (COMPARED_BY_IDENTITY.includes(field)) return false;
  // Of a handler a part shows only whether there is one.
  if (typeof held === 'function' || field === 'messageActionHandlers') return Boolean(held && next);
  return isAlike(held, next);
}

/**
 * The value for the parts of one message. It stays the identical record while a new one would draw the same, and
 * keeps its handlers meanwhile: give it handlers that act on the latest state.
 */
export function useCreateMessageContext(
  fields: Omit<MessageContextValue, 'hasInteractiveAccessibilityContent'>,
): MessageContextValue {
  const { hasInteractiveAccessibilityContent: isInteractive } = useAccessibilityContext();
  const next = { ...fields, hasInteractiveAccessibilityContent: isInteractive(fields.message) };
  const value = useRef(next);
  const held = value.current;
  const isUnchanged =
    held === next ||
    (Object.keys({ ...held, ...next }) as Field[]).every((field) =>
      drawsTheSame(field, held[field], next[field]),
    );
  if (!isUnchanged) value.current = next;
  return value.current;
}
