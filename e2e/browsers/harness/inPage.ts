// These run in the page, from their source text: each can use nothing outside itself.

declare global {
  interface Window {
    faults: string[];
  }
}

export function watchForFaults() {
  const faults: string[] = [];
  window.faults = faults;
  addEventListener('error', ({ message }) => faults.push(message));
  addEventListener('unhandledrejection', ({ reason }) => faults.push(String(reason)));
  addEventListener('securitypolicyviolation', (event) =>
    faults.push(`The content policy refused ${event.blockedURI} (${event.violatedDirective}).`),
  );
  console.error = (...parts) => faults.push(parts.join(' '));
}

/** The system's file dialog would stop the driver, which fills the input instead. */
export function keepFileDialogShut() {
  addEventListener(
    'click',
    (event) => (event.target as HTMLInputElement).type === 'file' && event.preventDefault(),
    true,
  );
}

export function twoFrames() {
  return new Promise<void>((resolve) => requestAnimationFrame(() => requestAnimationFrame(() => resolve())));
}

/** The middle of the last element with this text, label or test id, and whether a press there would reach it. */
export function locate(name: string) {
  const element = [...document.querySelectorAll<HTMLElement>('body *')].findLast(
    (own) =>
      (own.getAttribute('aria-label') === name || own.dataset.testid === name || own.textContent === name) &&
      own.getBoundingClientRect().width > 0,
  );
  if (!element) return null;
  const { left, top, width, height } = element.getBoundingClientRect();
  const [x, y] = [left + width / 2, top + height / 2];
  const front = document.elementFromPoint(x, y);
  const isUncovered = element.contains(front) || Boolean(front?.contains(element));
  return { x, y, isInReach: isUncovered && !element.closest('[aria-disabled="true"]') };
}
