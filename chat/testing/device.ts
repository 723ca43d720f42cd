import { onTestFinished } from 'vitest';

/** Shadows what the browser reports, until the test ends. */
function pretend(owner: object, field: string, value: unknown, announce: () => void) {
  Object.defineProperty(owner, field, { configurable: true, value });
  onTestFinished(() => void Reflect.deleteProperty(owner, field));
  announce();
}

/** Takes the app to the background, or brings it back. */
export function setInFront(isInFront: boolean) {
  pretend(document, 'visibilityState', isInFront ? 'visible' : 'hidden', () =>
    document.dispatchEvent(new Event('visibilitychange')),
  );
}

/** What the device says of its network. `service.cut()` is what makes requests fail. */
export function setOnline(isOnline: boolean) {
  pretend(navigator, 'onLine', isOnline, () =>
    window.dispatchEvent(new Event(isOnline ? 'online' : 'offline')),
  );
}
