import { aim } from './aim/presses';

const handlers: { run: () => boolean }[] = [];

function runHandlers() {
  // Whoever went back in between has aimed anew.
  aim.forget();
  return [...handlers].reverse().some(({ run }) => run());
}

/**
 * Escape counts when it is released, as it does for the toolkit's modals: an open modal stops the event on its
 * way here, as it would keep a phone's back press. A view keeps the key by preventing the default of its keydown.
 */
function followEscape() {
  let pressed: KeyboardEvent | undefined;
  window.addEventListener(
    'keydown',
    (event) => {
      pressed = event.key === 'Escape' && !event.isComposing ? event : undefined;
    },
    { capture: true },
  );
  // Forgotten on the way down: a release that is stopped must not leave its press to the next one.
  let released: KeyboardEvent | undefined;
  window.addEventListener(
    'keyup',
    (event) => {
      if (event.key === 'Escape') [released, pressed] = [pressed, undefined];
    },
    { capture: true },
  );
  window.addEventListener('keyup', (event) => {
    if (event.key === 'Escape' && released && !released.defaultPrevented) runHandlers();
  });
}

/** Offers the press to an open alert or modal, which know only Escape, and then to the handlers. */
function isPressTaken() {
  let reachedWindow = false;
  const note = () => {
    reachedWindow = true;
  };
  const release = new KeyboardEvent('keyup', { key: 'Escape', bubbles: true });
  window.addEventListener('keyup', note);
  document.body.dispatchEvent(release);
  window.removeEventListener('keyup', note);
  return !reachedWindow || runHandlers();
}

/**
 * The page stands on a guard entry of the history, so that going back only reaches the base entry below it.
 * Browsers skip entries that were added without a gesture: the guard is added during one, and after a taken
 * press it is entered again rather than added anew.
 */
function followHistory() {
  const entry = (): unknown => history.state?.backEntry;
  let wasOnGuard = entry() === 'guard';
  const guard = () => {
    if (entry() === 'guard' || handlers.length === 0) return;
    history.replaceState({ ...history.state, backEntry: 'base' }, '');
    history.pushState({ ...history.state, backEntry: 'guard' }, '');
    wasOnGuard = true;
  };
  window.addEventListener('pointerup', guard, { capture: true });
  window.addEventListener('keydown', guard, { capture: true });
  window.addEventListener('popstate', () => {
    const wentBack = wasOnGuard && entry() === 'base';
    wasOnGuard = entry() === 'guard';
    if (wentBack) history.go(isPressTaken() ? 1 : -1);
  });
}

let isFollowing = false;

/** Escape and the browser's back run the handlers, newest first, until one answers true. Returns the undo. */
export function onBackPress(handler: () => boolean): () => void {
  if (!isFollowing) {
    isFollowing = true;
    followEscape();
    followHistory();
  }
  const entry = { run: handler };
  handlers.push(entry);
  return () => {
    if (handlers.includes(entry)) handlers.splice(handlers.indexOf(entry), 1);
  };
}
