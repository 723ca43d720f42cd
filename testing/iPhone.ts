import { onTestFinished } from 'vitest';

/** For the calling test: an iPhone's page, which knows whether it was opened from the home screen. */
export function beOnIPhone(standalone: boolean) {
  Object.defineProperty(navigator, 'standalone', { configurable: true, value: standalone });
  onTestFinished(() => void Reflect.deleteProperty(navigator, 'standalone'));
}
