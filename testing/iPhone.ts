import { onTestFinished } from 'vitest';

/** For the calling test: an iPhone's page, which knows whether it was opened from the home screen. A Mac's has no touch. */
export function beOnIPhone(standalone: boolean, maxTouchPoints = 5) {
  const facts = { maxTouchPoints, standalone };
  for (const [name, value] of Object.entries(facts)) {
    Object.defineProperty(navigator, name, { configurable: true, value });
    onTestFinished(() => void Reflect.deleteProperty(navigator, name));
  }
}
