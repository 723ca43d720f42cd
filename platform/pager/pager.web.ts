import type { ViewStyle } from 'react-native';
import type { holdPager as holdOnPhone } from './pager';

export const pagerStrip = { flexDirection: 'row', writingDirection: 'ltr' } as ViewStyle;

// On a layer of its own the row moves without being painted again. But that layer is not cut to the window, so each
// frame of a pinch would paint the whole zoomed page.
export const pagerLayer = { resting: { willChange: 'transform' }, zoomed: { willChange: 'auto' } };

const STEPS: Record<string, 1 | -1> = { ArrowLeft: -1, ArrowRight: 1 };

function stepFocus(cover: HTMLElement, step: number) {
  const controls = [...cover.querySelectorAll<HTMLElement>('[tabindex="0"]')].filter((control) => {
    const { left, right } = control.getBoundingClientRect();
    return right > 0 && left < window.innerWidth;
  });
  const index = controls.indexOf(document.activeElement as HTMLElement);
  controls.at((index < 0 && step < 0 ? -1 : index + step) % controls.length)?.focus({ preventScroll: true });
}

export const holdPager: typeof holdOnPhone = (view, turnPage) => {
  const cover = view as unknown as HTMLElement;
  const onKeyDown = (event: KeyboardEvent) => {
    // The focus falls to the body when its control goes. Anywhere else, it is in a sheet or an alert above.
    const isOurs = event.target === document.body || cover.contains(event.target as Node);
    if (!isOurs || event.altKey || event.ctrlKey || event.metaKey) return;
    const step = STEPS[event.key];
    if (step) turnPage(step);
    else if (event.key === 'Tab') stepFocus(cover, event.shiftKey ? -1 : 1);
    else return;
    event.preventDefault();
  };

  // The toolkit's pressables keep some keys from bubbling.
  window.addEventListener('keydown', onKeyDown, { capture: true });
  cover.tabIndex = -1;
  cover.style.outline = 'none';
  cover.focus({ preventScroll: true });
  return () => window.removeEventListener('keydown', onKeyDown, { capture: true });
};
