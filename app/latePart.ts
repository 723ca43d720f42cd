const RETRY_MS = 3000;
/** Where a new page does not help either, it must not be one after the other. */
const RENEWAL_MS = 5 * 60_000;

/** Somebody writes, speaks, or reads a code out of an alert. */
const IN_USE = 'input, textarea, dialog, [data-testid="chat-screen"]';

/**
 * A new page helps where an update has taken this one's files from the server, and in Firefox, which never imports what
 * failed once. Without HTTPS the session would be lost by it.
 */
async function renewPage() {
  const renewedAt = Number(sessionStorage.getItem('vinto-renewed'));
  if (!isSecureContext || Date.now() - renewedAt < RENEWAL_MS || !(await fetch('/')).ok) return;
  // Last, since over a poor line the answer takes its time.
  if (document.querySelector(IN_USE)) return;
  sessionStorage.setItem('vinto-renewed', `${Date.now()}`);
  location.reload();
}

/** In a browser, a part of the app that comes after the first screen, however often the line breaks. */
export async function latePart<Part>(load: () => Promise<Part>, tries = 1): Promise<Part> {
  try {
    return await load();
  } catch {
    if (tries > 1) await renewPage().catch(() => {});
    await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
    return latePart(load, tries + 1);
  }
}
