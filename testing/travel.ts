import { onTestFinished } from 'vitest';
import { cdp } from 'vitest/browser';

async function setTimeZone(timezoneId: string) {
  await cdp().send('Emulation.setTimezoneOverride', { timezoneId });
}

/** Brings the device into a time zone until the test ends, and the app to its front there. */
export async function travelTo(timezoneId: string) {
  onTestFinished(() => setTimeZone(''));
  // The browser refuses a second one over the first.
  await setTimeZone('');
  await setTimeZone(timezoneId);
  document.dispatchEvent(new Event('visibilitychange'));
}
