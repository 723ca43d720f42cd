/** Nobody watches a screen for longer without a move of the hand. Meanwhile it may stay on by itself. */
const LEFT_ALONE_MS = 5 * 60_000;
const SIGNS = ['click', 'keydown', 'pointerdown', 'pointermove', 'visibilitychange', 'wheel'];

const listeners = new Set<() => void>();
let lastSign = Date.now();

/** A clock that was put back must not make the last sign one of the future. */
const isLeftAlone = () => Math.abs(Date.now() - lastSign) > LEFT_ALONE_MS;

function noteSign() {
  const isBack = isLeftAlone();
  lastSign = Date.now();
  if (isBack) for (const listener of [...listeners]) listener();
}

for (const sign of SIGNS) window.addEventListener(sign, noteSign, { capture: true, passive: true });

/** Whether somebody is at the device while the app is in front. */
export const deviceUse = {
  isLeftAlone,

  /** Tells when somebody is back. Returns its undo. */
  onReturn(listener: () => void): () => void {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
