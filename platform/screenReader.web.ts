import type { screenReader as phoneScreenReader } from './screenReader';

/** Long enough to be spoken; after that a text would only be in the way of someone reading through the page. */
const TEXT_LIFETIME_MS = 7000;

// Made while the code loads: screen readers speak only what is added to a region that they already know.
const liveRegion = document.body.appendChild(document.createElement('div'));
liveRegion.dataset.testid = 'live-region';
liveRegion.setAttribute('aria-live', 'polite');
liveRegion.setAttribute('aria-relevant', 'additions');
liveRegion.style.cssText =
  'position:fixed;top:0;width:1px;height:1px;overflow:hidden;clip-path:inset(50%);white-space:nowrap';

export const screenReader: typeof phoneScreenReader = {
  speaksNewRegions: false,

  // Each text is a new element, so that a repeated one is spoken again and none cuts another off.
  speak(text) {
    const line = document.createElement('div');
    line.textContent = text;
    liveRegion.append(line);
    setTimeout(() => line.remove(), TEXT_LIFETIME_MS);
  },

  focus: (view) => (view as unknown as HTMLElement).focus({ preventScroll: true }),

  // Browsers keep it secret whether a screen reader runs.
  isRunning: async () => false,
  onChange: () => () => {},
};
