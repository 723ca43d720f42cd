/**
 * The toolkit gives up a press, and with it a long one, when something above it scrolls. While a finger rests on a list
 * that `movesByItself`, as when a message comes in, nobody hears of those scrolls. Returns the undo.
 */
export function keepPresses(element: HTMLElement, movesByItself: () => boolean): () => void {
  const watching = new AbortController();
  const options = { capture: true, passive: true, signal: watching.signal };
  let isTouched = false;
  const onTouch = ({ target, touches }: TouchEvent) => {
    isTouched = touches.length > 0 && element.contains(target as Node);
  };
  const onScroll = (event: Event) => {
    if (isTouched && event.target === element && movesByItself()) event.stopPropagation();
  };
  for (const type of ['touchstart', 'touchend', 'touchcancel'] as const)
    window.addEventListener(type, onTouch, options);
  window.addEventListener('scroll', onScroll, options);
  return () => watching.abort();
}
