const RETRY_MS = 3000;

/**
 * A new page helps where an update has taken this one's files from the server, and in Firefox, which never imports what
 * failed once. Where there is no text box nothing is lost by it; without HTTPS the session would be.
 */
async function renewPage() {
  const wasRenewed = performance
    .getEntriesByType('navigation')
    .some((entry) => entry.toJSON().type === 'reload');
  if (wasRenewed || !isSecureContext || document.querySelector('input, textarea')) return;
  if ((await fetch('/')).ok) location.reload();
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
