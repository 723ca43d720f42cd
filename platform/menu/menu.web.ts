import type { View, ViewStyle } from 'react-native';
import { isRightToLeft } from '../direction';

// In a wide window the app is only a column.
export const coverWindow = {
  bottom: 0,
  left: 0,
  position: 'fixed',
  right: 0,
  top: 0,
} as unknown as ViewStyle;

const STEPS: Record<string, number> = { ArrowDown: 1, ArrowLeft: -1, ArrowRight: 1, ArrowUp: -1, Tab: 1 };

function getStep(key: string) {
  const step = STEPS[key];
  const isSideways = key === 'ArrowLeft' || key === 'ArrowRight';
  return step && isSideways && isRightToLeft() ? -step : step;
}

function stepFocus(layer: HTMLElement, { key, shiftKey }: KeyboardEvent, forward: number) {
  const step = key === 'Tab' && shiftKey ? -1 : forward;
  const controls = [
    ...layer.querySelectorAll<HTMLElement>(':is([role="menu"], [role="toolbar"]) [tabindex="0"]'),
  ];
  const current = document.activeElement as HTMLElement;
  const index = controls.indexOf(current);
  const firstEntry = controls.find(({ role }) => role === 'menuitem');
  // The arrow down leaves a row of buttons for the list under it.
  if (key === 'ArrowDown' && firstEntry && current.role !== 'menuitem') return firstEntry.focus();
  controls.at((index < 0 && step < 0 ? -1 : index + step) % controls.length)?.focus();
}

function followKeys(layer: HTMLElement, signal: AbortSignal) {
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.altKey || event.ctrlKey || event.metaKey) return;
    const target = event.target as HTMLElement;
    const step = getStep(event.key);
    if (step) stepFocus(layer, event, step);
    else if (event.key === ' ' && target.role === 'menuitem') target.click();
    else return;
    event.preventDefault();
  };
  // The toolkit's pressables keep some keys from bubbling.
  layer.addEventListener('keydown', onKeyDown, { capture: true, signal });
}

/** The press that opened the menu is still down: its release would click whatever lies under it by then. */
function ignoreOpeningPress(menu: AbortSignal) {
  const press = new AbortController();
  const options = { capture: true, signal: press.signal };
  const swallow = (event: MouseEvent) => {
    // A click that the keyboard or a screen reader made has no count.
    if (event.detail === 0) return;
    event.preventDefault();
    event.stopPropagation();
  };
  window.addEventListener('mousedown', swallow, options);
  window.addEventListener('click', swallow, options);
  window.addEventListener('pointerdown', () => press.abort(), options);
  menu.addEventListener('abort', () => press.abort());
}

export function holdMenu(view: View): (() => void) | undefined {
  const layer = view as unknown as HTMLElement;
  const opener = document.activeElement;
  const menu = new AbortController();
  const { signal } = menu;

  ignoreOpeningPress(signal);
  followKeys(layer, signal);
  // A held finger asks for the browser's own menu, and for a selection, a moment after ours has opened.
  for (const type of ['contextmenu', 'selectstart']) {
    window.addEventListener(type, (event) => event.preventDefault(), { signal });
  }
  getSelection()?.removeAllRanges();
  layer.tabIndex = -1;
  layer.style.outline = 'none';
  layer.focus({ preventScroll: true });

  return () => {
    menu.abort();
    const focused = document.activeElement;
    if (focused instanceof HTMLElement && layer.contains(focused)) {
      focused.blur();
      if (opener instanceof HTMLElement) opener.focus({ preventScroll: true });
    }
    layer.removeAttribute('tabindex');
  };
}
