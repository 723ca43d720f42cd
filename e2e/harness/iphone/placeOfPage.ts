/** In the page: it is open in an iPhone's Safari, where it can do less than on the home screen. */
export function openInSafari() {
  Object.defineProperties(navigator, { maxTouchPoints: { value: 5 }, standalone: { value: false } });
}

/** In the page: it was opened from an iPhone's home screen. */
export function openOnHomeScreen() {
  Object.defineProperties(navigator, { maxTouchPoints: { value: 5 }, standalone: { value: true } });
}
