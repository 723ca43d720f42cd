import { findProgram } from './findProgram.mjs';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
const MAC_APPS = [
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
];

export const findChromium = () => process.env.CHROMIUM || findProgram(NAMES, MAC_APPS);

/** The same browser without windows, whose unseen tabs and bars take a quarter of a journey's time. */
export const findWindowless = () =>
  process.env.CHROMIUM || findProgram(['chromium-headless-shell']) || findChromium();

// Every profile would draw the pop-ups of an address bar that nobody sees, which costs more than loading the app.
const UNSEEN = ['WebUIOmniboxPopup', 'WebUIOmniboxAimPopup', 'WebUIOmniboxFullPopup'];
// Only the last such argument counts, so it must name again what Playwright switches off.
const DISTURBING = `AvoidUnnecessaryBeforeUnloadCheckSync DestroyProfileOnBrowserClose HttpsUpgrades
  HttpsFirstBalancedModeAutoEnable LensOverlay MediaRouter PaintHolding SuppressFullscreenFromUnfocusedView
  ThirdPartyStoragePartitioning AvoidCorsURLLoaderRestartOnRedirect OptimizationHints NetworkTimeServiceQuerying
  AimEnabled PreconnectToSearch`.split(/\s+/);

export const LEAN_CHROMIUM = `--disable-features=${[...UNSEEN, ...DISTURBING]}`;

/**
 * Where there is no graphics card, Chromium emulates one, which costs more than all else that a journey does. Not for
 * what measures frames.
 */
export const NO_GRAPHICS_CARD = ['--disable-gpu', '--disable-software-rasterizer'];
