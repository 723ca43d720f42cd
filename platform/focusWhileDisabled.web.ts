import { type Ref, useLayoutEffect, useRef } from 'react';
import type { View } from 'react-native';

/** A browser takes the focus from a disabled button, and the next Tab would begin at the top of the page. */
export function useFocusWhileDisabled(isDisabled = false): Ref<View> {
  const ref = useRef<View & HTMLButtonElement>(null);
  const hadFocus = useRef(false);
  useLayoutEffect(() => {
    const button = ref.current;
    const follow = ({ type }: FocusEvent) => {
      if (!button?.disabled) hadFocus.current = type === 'focus';
    };
    button?.addEventListener('focus', follow);
    button?.addEventListener('blur', follow);
  }, []);
  useLayoutEffect(() => {
    if (!isDisabled && hadFocus.current && document.activeElement === document.body) ref.current?.focus();
  }, [isDisabled]);
  return ref;
}
