import type { CallKit, callKit as phoneCallKit } from './callKit';

const RETRY_MS = 3000;

let setUp = (_kit: CallKit) => {};
let loading: Promise<CallKit> | undefined;

/**
 * After an update the server may not have this page's files any more. Only a new page helps then, and where there is no
 * text box nothing is lost by it. Without HTTPS the session would be.
 */
async function renewOutdatedPage() {
  const page = await fetch('/').then((answer) => answer.text());
  const isOutdated = page.includes('id="root"') && !page.includes(new URL(import.meta.url).pathname);
  if (isOutdated && isSecureContext && !document.querySelector('input, textarea')) location.reload();
}

/** Firefox never asks again for a file that failed to come, but it does under another address. */
function fetchAgain(error: unknown): Promise<CallKit> {
  const [address] = /https?:[^\s?]+/.exec(String(error)) ?? [];
  return address ? import(/* @vite-ignore */ `${address}?${Date.now()}`) : import('./parts');
}

async function arrive(arrival: Promise<CallKit>): Promise<CallKit> {
  try {
    return await arrival;
  } catch (error) {
    await renewOutdatedPage().catch(() => {});
    await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
    return arrive(fetchAgain(error));
  }
}

async function load() {
  const parts = await arrive(import('./parts'));
  setUp(parts);
  callKit.parts = parts;
  return parts;
}

/** Fetched apart from the app, which is there sooner without it. */
export const callKit: typeof phoneCallKit = {
  load: () => (loading ??= load()),
  prepare(how) {
    setUp = how;
  },
};
