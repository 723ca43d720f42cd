import puppeteer from 'puppeteer-core';
import { findFirefox } from '../../../testing/otherBrowsers.mjs';
import type { Driver } from './Driver';

const FINE_AND_HOVERING = 6;

const PREFERENCES = {
  // Without a screen Firefox believes that it has no mouse.
  'ui.primaryPointerCapabilities': FINE_AND_HOVERING,
  'ui.allPointerCapabilities': FINE_AND_HOVERING,
  'network.proxy.type': 0,
  // A made-up loudspeaker: on a machine without one, playing a sound fails.
  'media.cubeb.force_mock_context': true,
  // A made-up camera and microphone, given without asking, and calls over loopback.
  'media.navigator.streams.fake': true,
  'media.navigator.permission.disabled': true,
  'media.peerconnection.ice.loopback': true,
  'media.peerconnection.ice.relay_only': true,
  'media.peerconnection.ice.obfuscate_host_addresses': false,
};

export async function openFirefox(): Promise<Driver> {
  const browser = await puppeteer.launch({
    browser: 'firefox',
    executablePath: findFirefox(),
    defaultViewport: { width: 390, height: 844 },
    extraPrefsFirefox: PREFERENCES,
    timeout: 60_000,
  });
  const page = await browser.newPage();
  return {
    goTo: (url) => page.goto(url),
    evaluate: (expression) => page.evaluate(expression),
    async mouseDown({ x, y }) {
      await page.mouse.move(x, y);
      await page.mouse.down();
    },
    mouseUp: () => page.mouse.up(),
    type: (text) => page.keyboard.type(text),
    chooseFile: async (file) => (await page.$('input[type=file]'))!.uploadFile(file),
    screenshot: () => page.screenshot(),
    close: () => browser.close(),
  };
}
