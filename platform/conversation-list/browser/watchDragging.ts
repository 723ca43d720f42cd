export type DragPhase =
  'onMomentumScrollBegin' | 'onMomentumScrollEnd' | 'onScrollBeginDrag' | 'onScrollEndDrag';

/** Scrolling has ended when nothing has moved for this long. */
const REST_MS = 120;
const SCROLL_KEYS = new Set(['ArrowDown', 'ArrowUp', 'End', 'Home', 'PageDown', 'PageUp', ' ']);

/**
 * Derives a phone's drag and momentum events. A finger or the scroll bar drags while it is held, the wheel and
 * the keys until the list rests. Returns its undo.
 */
export function watchDragging(element: HTMLElement, tell: (phase: DragPhase) => void): () => void {
  const watching = new AbortController();
  const options = { passive: true, signal: watching.signal };
  let state: 'coasting' | 'dragging' | 'released' | 'resting' = 'resting';
  let heldBy: 'bar' | 'finger' | undefined;
  let restTimer: ReturnType<typeof setTimeout>;

  function enter(next: typeof state) {
    const left = state;
    if (next === left) return;
    state = next;
    if (left === 'dragging') tell('onScrollEndDrag');
    if (left === 'coasting') tell('onMomentumScrollEnd');
    if (next === 'dragging') tell('onScrollBeginDrag');
    if (next === 'coasting') tell('onMomentumScrollBegin');
  }

  function awaitRest() {
    clearTimeout(restTimer);
    restTimer = setTimeout(() => heldBy || enter('resting'), REST_MS);
  }

  function nudge() {
    enter('dragging');
    awaitRest();
  }

  function hold(by: typeof heldBy, target: EventTarget, endings: string[]) {
    const holding = new AbortController();
    const release = () => {
      holding.abort();
      if (watching.signal.aborted) return;
      heldBy = undefined;
      if (state === 'dragging') enter('released');
      awaitRest();
    };
    heldBy = by;
    for (const ending of endings) target.addEventListener(ending, release, { signal: holding.signal });
  }

  function onScroll() {
    if (heldBy === 'bar') enter('dragging');
    else if (!heldBy && state === 'released') enter('coasting');
    if (state !== 'resting') awaitRest();
  }

  // A touch ends on the element where it began, which may have left the list by then.
  const onTouch = ({ target }: TouchEvent) => hold('finger', target ?? element, ['touchend', 'touchcancel']);
  const onMouse = ({ target }: MouseEvent) => target === element && hold('bar', window, ['mouseup']);

  element.addEventListener('scroll', onScroll, options);
  element.addEventListener('touchstart', onTouch, options);
  // Under a finger that only rests, it is the list itself that scrolls.
  element.addEventListener('touchmove', () => enter('dragging'), options);
  element.addEventListener('mousedown', onMouse, options);
  element.addEventListener('wheel', nudge, options);
  element.addEventListener('keydown', ({ key }) => SCROLL_KEYS.has(key) && nudge(), options);
  return () => {
    watching.abort();
    clearTimeout(restTimer);
  };
}
