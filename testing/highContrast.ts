import { onTestFinished } from 'vitest';
import { cdp } from 'vitest/browser';

async function setForcedColors(value: 'active' | 'none') {
  await cdp().send('Emulation.setEmulatedMedia', { features: [{ name: 'forced-colors', value }] });
}

/** The system's high contrast, until the test ends. */
export async function turnOnHighContrast() {
  onTestFinished(() => setForcedColors('none'));
  await setForcedColors('active');
}
