const PRESSES = ['pointerup', 'keydown'];

/** A browser may refuse sound to a page that nobody has touched: then it begins with the next press. */
export async function playWhenAllowed(element: HTMLMediaElement, signal: AbortSignal): Promise<void> {
  try {
    await element.play();
  } catch (error) {
    if (signal.aborted) return;
    if ((error as Error).name !== 'NotAllowedError') throw error;
    const retry = () => void element.play().catch(() => {});
    for (const press of PRESSES) window.addEventListener(press, retry, { capture: true, signal });
  }
}
