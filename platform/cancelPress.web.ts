function swallow(click: MouseEvent) {
  // A click that the keyboard or a screen reader made has no count and did not come from the drag.
  if (click.detail === 0) return;
  click.stopPropagation();
  click.preventDefault();
}

function isInListThatScrolls(element: Element | null, drag: 'up' | 'down'): boolean {
  if (!element) return false;
  const { clientHeight, scrollHeight, scrollTop } = element;
  const scrolls = scrollHeight > clientHeight && /auto|scroll/.test(getComputedStyle(element).overflowY);
  if (scrolls && (drag === 'up' || scrollTop > 0)) return true;
  return isInListThatScrolls(element.parentElement, drag);
}

/**
 * Ends the press under a drag that has just begun: a browser would still send a click at the release. Told the drag's
 * direction, it lets the browser take the drag over for a list under the finger, unless that is at its start already.
 */
export function cancelPress(direction?: 'up' | 'down') {
  // The toolkit gives a press up, with its highlight and its long-press timer, when an ancestor scrolls.
  document.dispatchEvent(new Event('scroll'));

  const drag = new AbortController();
  const options = { capture: true, signal: drag.signal };
  const end = () => drag.abort();
  window.addEventListener('click', swallow, options);
  window.addEventListener('pointerup', () => setTimeout(end), options);
  window.addEventListener('pointercancel', end, options);
  window.addEventListener('pointerdown', end, options);
  // Or Chromium takes a quick drag for a fling, though nothing scrolls, and the next tap only for its end.
  const keep = (move: TouchEvent) => {
    const isForList = direction && isInListThatScrolls(move.target as Element, direction);
    if (move.cancelable && !isForList) move.preventDefault();
  };
  window.addEventListener('touchmove', keep, { ...options, passive: false });
}
