export const PRESSES = ['click', 'keydown'];
const TRY_AGAIN_MS = 1000;

/**
 * Plays until the signal. A browser may refuse sound to a page that nobody has touched: then it begins with the next
 * press. An iPhone pauses it for a phone call or Siri, and gives no sign when that is over.
 */
export async function playWhenAllowed(element: HTMLMediaElement, signal: AbortSignal): Promise<void> {
  const goOn = () => void (element.paused && element.play().catch(() => {}));
  for (const press of PRESSES) window.addEventListener(press, goOn, { capture: true, signal });
  const trying = setInterval(goOn, TRY_AGAIN_MS);
  signal.addEventListener('abort', () => clearInterval(trying));
  try {
    await element.play();
  } catch (error) {
    if (!signal.aborted && (error as Error).name !== 'NotAllowedError') throw error;
  }
}
