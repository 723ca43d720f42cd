const isTextInput = (target: EventTarget | null): target is HTMLElement =>
  target instanceof HTMLElement && target.matches(':read-write');

const follow = (type: 'focusin' | 'focusout') => (listener: () => void) => {
  const onFocusMove = (event: FocusEvent) => {
    if (isTextInput(event.target) && !isTextInput(event.relatedTarget)) listener();
  };
  document.addEventListener(type, onFocusMove);
  return () => document.removeEventListener(type, onFocusMove);
};

/** A browser does not tell of its keyboard, so a focused text input counts as an open one. */
export const keyboard = {
  isVisible: () => isTextInput(document.activeElement),
  dismiss() {
    if (isTextInput(document.activeElement)) document.activeElement.blur();
  },
  onDidShow: follow('focusin'),
  onDidHide: follow('focusout'),
};
