import { readdirSync } from 'node:fs';
import { findProgram } from './findProgram.mjs';

export const findFirefox = () =>
  process.env.FIREFOX ||
  findProgram(['firefox-esr', 'firefox'], ['/Applications/Firefox.app/Contents/MacOS/firefox']);

/** WebKit's driver. Its browser cannot do without a display, so it counts only together with a virtual one. */
export const findWebKit = () => findProgram(['Xvfb']) && findProgram(['WebKitWebDriver']);

/** The same browser without the driver, which lies beside its library. */
export const findMiniBrowser = () =>
  findWebKit() &&
  findProgram(
    ['MiniBrowser'],
    readdirSync('/usr/lib').map((folder) => `/usr/lib/${folder}/webkit2gtk-4.1/MiniBrowser`),
  );
