import type { ViewProps } from 'react-native';
import { Aim } from './Aim';

export const aim = new Aim();

/** Here the whole page is watched. */
export const aimedPresses: ViewProps = {};

/** What a finger was put on last, and everything around that. */
let touched: EventTarget[] = [];
let countsNoClick = false;

function take({ clientX, clientY, timeStamp }: MouseEvent) {
  countsNoClick = !aim.take({ at: timeStamp, x: clientX, y: clientY });
}

function onPointerDown(event: PointerEvent) {
  touched = event.pointerType === 'mouse' ? [] : event.composedPath();
  if (touched.length > 0) take(event);
}

/** A finger that scrolls clicks nothing. The next click may be a screen reader's, and belongs elsewhere. */
function onPointerCancel() {
  touched = [];
}

function onMouseDown(event: MouseEvent) {
  // A browser sends one for a finger, too.
  if (touched.length > 0) return;
  // With a mouse the system knows a double click, by the speed that its owner has set.
  if (event.detail < 2) aim.forget();
  take(event);
}

/**
 * A browser clicks what lies under a finger at its release. Where something has moved meanwhile this is another thing,
 * so the click goes to what the finger was put on, or to what that lay in if it is gone.
 */
function onClick(click: MouseEvent) {
  const meant = touched.find((each) => each instanceof Element && each.isConnected);
  const isRefused = countsNoClick;
  touched = [];
  countsNoClick = false;
  const isElsewhere = meant && meant !== click.target;
  // A click that the keyboard or a screen reader made has no count.
  if (click.detail === 0 || !(isRefused || isElsewhere)) return;
  click.stopPropagation();
  click.preventDefault();
  if (!isRefused) meant?.dispatchEvent(new MouseEvent('click', click));
}

window.addEventListener('pointerdown', onPointerDown, true);
window.addEventListener('pointercancel', onPointerCancel, true);
window.addEventListener('mousedown', onMouseDown, true);
window.addEventListener('click', onClick, true);
