import { useRef } from 'react';
import { arePicksEqual } from '../../clients/chat';
import { useAccessibilityContext } from '../root/accessibility/AccessibilityContext';
import type { MessageContextValue } from '../root/contexts/MessageContext';

/** The value for the parts of one message. It stays the identical record while none of its fields changes. */
export function useCreateMessageContext(
  fields: Omit<MessageContextValue, 'hasInteractiveAccessibilityContent'>,
): MessageContextValue {
  const { hasInteractiveAccessibilityContent: isInteractive } = useAccessibilityContext();
  const next = { ...fields, hasInteractiveAccessibilityContent: isInteractive(fields.message) };
  const value = useRef(next);
  if (!arePicksEqual(value.current, next)) value.current = next;
  return value.current;
}
