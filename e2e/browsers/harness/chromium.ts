/*
 * Starts Chromium with a given profile folder and fake camera and microphone, on request with a
 * small disk that a test can fill up. `openChromiumOnSmallDisk` builds on `openChromium`,
 * replacing the executable by a script and adding `fillDisk` to the driver.
 */
import { closeSync, openSync, rmSync, writeSync } from 'node:fs';
import path from 'node:path';
import type { LaunchOptions } from 'puppeteer-core';
import { findChromium, LEAN_CHROMIUM, NO_GRAPHICS_CARD } from '../../../testing/chromium.mjs';
import { openPuppet } from './puppet';

/**
 * 200 MiB, or 209,715,200 bytes.
 */
const DISK_BYTES = 200 * 2 ** 20;

export const openChromium = (profile: string, options?: LaunchOptions) =>
  openPuppet({
    executablePath: findChromium(),
    userDataDir: profile,
    args: [
      // For the system's administrator Chromium does not start without.
      ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
      '--no-proxy-server',
      LEAN_CHROMIUM,
      ...NO_GRAPHICS_CARD,
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
    ],
    ...options,
  });

/** Takes all the room that there is, and what the browser gives back. Gives what frees it. */
function fill(disk: string) {
  const filler = path.join(disk, 'filler');
  const file = openSync(filler, 'w');
  const block = Buffer.alloc(2 ** 20);
  const takeRest = () => {
    try {
      // Each write returns the number of bytes written, so the loop ends by the error of a full
      // disk.
      while (writeSync(file, block));
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'ENOSPC') throw error;
    }
  };
  takeRest();
  const timer = setInterval(takeRest, 50);
  return () => {
    // The timer has to stop first, or it would write to a closed file.
    clearInterval(timer);
    closeSync(file);
    rmSync(filler);
  };
}

/** The disk goes with the browser. */
export async function openChromiumOnSmallDisk(profile: string) {
  const driver = await openChromium(profile, {
    executablePath: path.join(__dirname, 'chromiumOnSmallDisk.sh'),
    env: { ...process.env, CHROMIUM: findChromium(), DISK_BYTES: `${DISK_BYTES}`, PROFILE: profile },
  });
  // The path goes through the browser process's own root, so the filler lands on the disk as that
  // process sees it.
  return { ...driver, fillDisk: () => fill(`/proc/${driver.pid}/root${profile}`) };
}
