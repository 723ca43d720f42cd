import { findProgram } from './findProgram.mjs';

export const findFirefox = () =>
  process.env.FIREFOX ||
  findProgram(['firefox-esr', 'firefox'], ['/Applications/Firefox.app/Contents/MacOS/firefox']);

/** WebKit's driver. Its browser cannot do without a display, so it counts only together with a virtual one. */
export const findWebKit = () => findProgram(['Xvfb']) && findProgram(['WebKitWebDriver']);
