const SIDE_EFFECTS_OF_A_MOVE = ['focusin', 'focusout', 'focus', 'blur'];

/**
 * Asking any element for its offset lays out the page, in the middle of an update. That is slow, and a list that is
 * a row short at that moment loses its place. So only those are asked that have ever scrolled.
 */
const everScrolled = new WeakSet<EventTarget>();
window.addEventListener('scroll', ({ target }) => target && everScrolled.add(target), true);

function noteScrollOffsets(elements: Element[]) {
  const scrolled = elements
    .filter((element) => everScrolled.has(element))
    .map((element) => ({ element, left: element.scrollLeft, top: element.scrollTop }))
    .filter(({ left, top }) => left || top);
  return () => {
    // Not `scrollTo`: the toolkit puts its own in that name's place.
    for (const { element, left, top } of scrolled)
      Object.assign(element, { scrollLeft: left, scrollTop: top });
  };
}

function notePlayingMedia(elements: Element[]) {
  const playing = elements.filter((element) => element instanceof HTMLMediaElement).filter((m) => !m.paused);
  return () => {
    for (const media of playing) if (media.paused) media.play().catch(() => {});
  };
}

function noteFocus(root: Element) {
  const focused = document.activeElement;
  if (!(focused instanceof HTMLElement) || !root.contains(focused)) return () => {};
  const { selectionDirection, selectionEnd, selectionStart } = focused as HTMLInputElement;
  const isTextBox = typeof selectionStart === 'number';
  return () => {
    if (document.activeElement === focused) {
      // It would close a phone's keyboard.
      if (isTextBox) return;
      // Chromium scrolls to what it moved with the focus, unless that is given anew.
      focused.blur();
    }
    focused.focus({ preventScroll: true });
    if (!isTextBox) return;
    (focused as HTMLInputElement).setSelectionRange(
      selectionStart,
      selectionEnd,
      selectionDirection ?? 'none',
    );
  };
}

function noteAnimationTimes(root: Element) {
  const running = () =>
    root.getAnimations({ subtree: true }).filter((animation) => animation instanceof CSSAnimation);
  const targetOf = ({ effect }: Animation) => (effect as KeyframeEffect).target;
  const before = running().map((animation) => ({
    name: animation.animationName,
    target: targetOf(animation),
    time: animation.currentTime,
  }));
  return () => {
    for (const animation of before.length ? running() : []) {
      const was = before.find(
        ({ name, target }) => name === animation.animationName && target === targetOf(animation),
      );
      if (was) animation.currentTime = was.time;
    }
  };
}

/** The focus does not really leave, so nobody is told that it did. */
function withoutFocusEvents(act: () => void) {
  const hush = (event: Event) => event.stopImmediatePropagation();
  for (const type of SIDE_EFFECTS_OF_A_MOVE) window.addEventListener(type, hush, true);
  try {
    act();
  } finally {
    for (const type of SIDE_EFFECTS_OF_A_MOVE) window.removeEventListener(type, hush, true);
  }
}

/** Moves an element of the page with its focus, selection, scroll offsets, playing media and animations. */
export function moveElement(element: Element, parent: Element) {
  if (element.parentNode === parent) return;
  if (!element.isConnected || !parent.isConnected) return parent.append(element);

  const inside = [...element.querySelectorAll('*')];
  const restorers = [noteFocus(element), noteScrollOffsets(inside), notePlayingMedia(inside)];
  withoutFocusEvents(() => {
    if (typeof parent.moveBefore === 'function') {
      parent.moveBefore(element, null);
    } else {
      restorers.push(noteAnimationTimes(element));
      parent.append(element);
    }
    for (const restore of restorers) restore();
  });
}
