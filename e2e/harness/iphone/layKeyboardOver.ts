/** In the page: an iPhone lays its keyboard over it, and tells of that before the height has changed, but not after. */
export function layKeyboardOver() {
  const seen = window.visualViewport!;
  const whole = seen.height;
  let height = whole;
  Object.defineProperty(seen, 'height', { get: () => height });
  const change = (keyboard: number) => () => {
    seen.dispatchEvent(new Event('resize'));
    setTimeout(() => {
      height = whole - keyboard;
    }, 300);
  };
  document.addEventListener('focusin', change(336));
  document.addEventListener('focusout', change(0));
}
